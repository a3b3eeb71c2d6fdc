#pragma once
#include <vector>

#include "base/types.h"

/// Vapour of a blend by the reference equations. Enthalpy and entropy count from the zeros of those equations, which
/// are those of the saturation fits too (liquid at 0 °C has about 200 kJ/kg).
struct VapourSample {
  double pressure, celsius;  // Pa, °C
  double dew, dew_enthalpy;  // of the saturation fits at this pressure: °C, kJ/kg
  double density;            // kg/m³
  double enthalpy, entropy;  // kJ/kg, kJ/(kg K)
  double heat_capacity;      // kJ/(kg K)
  double viscosity;          // 1e-5 Pa s
  double conductivity;       // W/(m K)
  double importance;         // 1; far less near the critical point, where no machine runs and everything bends
};

/// An isobar from the dew line to 300 °C, dense near the dew line. `medium` is the code of the fits (15 to 20); the
/// reference fluid must be loaded.
std::vector<VapourSample> sample_isobar(Int medium, double pressure, int count);
