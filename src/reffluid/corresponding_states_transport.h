#pragma once
#include "reffluid/fluid_file.h"

namespace reffluid {

/// Whether a viscosity or conductivity model is this method.
inline bool by_corresponding_states(const ModelCode& model) {
  return model.bytes[0] == 'E' && model.bytes[1] == 'C';
}

ReferenceSectionSetUp SETTRN;

/// Viscosity (µPa·s) and thermal conductivity (W/(m K)) of the loaded system from those of the reference fluid in slot
/// 0. Warnings -35 to -37, -45 to -47, -55 to -57: the reference fluid's range is left, the properties concerned are
/// `not_calculated`. Without a reference fluid both are, with error 59.
void TRNECS(double t, double d, const Composition& x, double& viscosity, double& conductivity, ErrorReport& report);

/// Scale factors from the reference fluid: f for temperatures, h for volumes, of each component and the whole.
struct ConformalRatios {
  Composition f_component{}, h_component{};
  double f = 1, h = 1;
};
/// Which limits of a reference correlation a conformal state has left, and the last such temperature and density.
struct RangeFlags {
  bool temperature = false, density = false;
  double temperature_out = 0, density_out = 0;
};

/// Conductivity of a mixture without its critical enhancement. `scale` is the factor on the reference fluid's.
double TCBKMX(double t, double d, const Composition& x, const ConformalRatios& ratios, double& scale, RangeFlags& flags,
              ErrorReport& report);
/// Internal-energy factor of a slot; viscosity and conductivity shape factors at reduced temperature and density.
double FINT(int slot, double t);
double PSI(int slot, double reduced_temperature, double reduced_density);
double CHI(int slot, double reduced_temperature, double reduced_density);
/// Sets the flags that (`t`, `d`) earns; clears none.
void ECSLIM(double t, double d, const Limits& limits, RangeFlags& flags);

/// Dilute-gas conductivity with its translational part, and its initial-density coefficient in L/mol.
struct ConductivityVirial {
  double dilute = 0, translational = 0, coefficient = 0;
};
ConductivityVirial TCKVIR(int slot, double t, ErrorReport& report);

}  // namespace reffluid
