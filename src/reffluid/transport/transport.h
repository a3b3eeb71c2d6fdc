#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Viscosity (µPa·s) and thermal conductivity (W/(m K)) at `t` (K) and `d` (mol/L).
/// A pure fluid uses its own correlations inside their range, everything else the corresponding-states method.
/// Warnings -31 to -53 stand beside good values of that method. A property without a value is `not_calculated`.
void find_transport_properties(double t, double d, const Composition& x, double& viscosity, double& conductivity,
                               ErrorReport& report);
constexpr auto TRNPRP = find_transport_properties;

// Correlations of one slot (0 to 5) by the model that it names: viscosity in µPa·s, conductivity in W/(m K), the
// initial-density coefficient in L/mol. An unknown or unimplemented model answers 0 and error 49 (viscosity) or 39.
// The report of a sum is that of its last part.

/// The whole viscosity, and what the density adds to the dilute gas.
double slot_viscosity(int slot, double t, double d, ErrorReport& report);
constexpr auto ETAK = slot_viscosity;
double slot_background_viscosity(int slot, double t, double d, ErrorReport& report);
constexpr auto ETAKB = slot_background_viscosity;
/// Dilute gas, initial-density coefficient, residual.
double slot_dilute_viscosity(int slot, double t, ErrorReport& report);
constexpr auto ETAK0 = slot_dilute_viscosity;
double slot_initial_viscosity(int slot, double t, ErrorReport& report);
constexpr auto ETAK1 = slot_initial_viscosity;
double slot_residual_viscosity(int slot, double t, double d, ErrorReport& report);
constexpr auto ETAKR = slot_residual_viscosity;
/// The whole conductivity; dilute gas, background, critical enhancement.
double slot_conductivity(int slot, double t, double d, ErrorReport& report);
constexpr auto TCXK = slot_conductivity;
double slot_dilute_conductivity(int slot, double t, ErrorReport& report);
constexpr auto TCXK0 = slot_dilute_conductivity;
double slot_background_conductivity(int slot, double t, double d, ErrorReport& report);
constexpr auto TCXKB = slot_background_conductivity;
double slot_critical_enhancement(int slot, double t, double d, ErrorReport& report);
constexpr auto TCXKC = slot_critical_enhancement;

}  // namespace reffluid
