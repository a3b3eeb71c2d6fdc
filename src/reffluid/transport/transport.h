#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Viscosity (µPa·s) and thermal conductivity (W/(m K)) at `t` (K) and `d` (mol/L).
/// A pure fluid uses its own correlations inside their range, everything else the corresponding-states method.
/// Warnings -31 to -53 stand beside good values of that method. A property without a value is `not_calculated`.
void TRNPRP(double t, double d, const Composition& x, double& viscosity, double& conductivity, ErrorReport& report);

// Correlations of one slot (0 to 5) by the model that it names: viscosity in µPa·s, conductivity in W/(m K), the
// initial-density coefficient in L/mol. An unknown or unimplemented model answers 0 and error 49 (viscosity) or 39.
// The report of a sum is that of its last part.

/// The whole viscosity, and what the density adds to the dilute gas.
double ETAK(int slot, double t, double d, ErrorReport& report);
double ETAKB(int slot, double t, double d, ErrorReport& report);
/// Dilute gas, initial-density coefficient, residual.
double ETAK0(int slot, double t, ErrorReport& report);
double ETAK1(int slot, double t, ErrorReport& report);
double ETAKR(int slot, double t, double d, ErrorReport& report);
/// The whole conductivity; dilute gas, background, critical enhancement.
double TCXK(int slot, double t, double d, ErrorReport& report);
double TCXK0(int slot, double t, ErrorReport& report);
double TCXKB(int slot, double t, double d, ErrorReport& report);
double TCXKC(int slot, double t, double d, ErrorReport& report);

}  // namespace reffluid
