#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

/// Models 3 to 6 are reserved: their set-up answers error 49.
SectionSetUp SETVS1, SETVS2, SETVS3, SETVS4, SETVS5, SETVS6;

/// Dilute-gas viscosity in µPa·s.
double ETA1DG(int slot, double t);
double ETA2DG(int slot, double t);
/// Initial-density coefficient in L/mol; the second model has none.
double ETA1B2(int slot, double t);
/// Residual viscosity in µPa·s at `d` in mol/L.
double ETA1RS(int slot, double t, double d);
double ETA2RS(int slot, double t, double d);
/// The residual form of model 2 for coefficients `g`; the critical enhancement of the conductivity has its own set.
double dense_viscosity(const std::array<double, 11>& g, double t, double d, double d_crit);

}  // namespace reffluid
