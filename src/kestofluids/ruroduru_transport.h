#pragma once

// Transport properties of the loaded refrigerant (there must be one) at `t` in °F and `p` in psia. Viscosities in
// mPa s, conductivities in Btu/(h ft °F).

namespace kestofluids {

/// Saturated liquid: heat capacity in Btu/(lbm °F), viscosity, conductivity, surface tension in N/m.
double liquid_cp(double t);
constexpr auto CPLFT = liquid_cp;
double liquid_viscosity(double t);
constexpr auto VISLFT = liquid_viscosity;
double liquid_conductivity(double t);
constexpr auto TKLFT = liquid_conductivity;
double surface_tension(double t);
constexpr auto STFT = surface_tension;

/// Dilute gas and saturated vapour.
double dilute_gas_viscosity(double t);
constexpr auto VISGFT = dilute_gas_viscosity;
double dilute_gas_conductivity(double t);
constexpr auto TKGFT = dilute_gas_conductivity;
double vapour_viscosity(double t);
constexpr auto VISVFT = vapour_viscosity;
double vapour_conductivity(double t);
constexpr auto TKVFT = vapour_conductivity;

/// Gas at any density. The viscosity of a polar gas that is denser than the correlation goes is 0, with a box.
double gas_viscosity(double p, double t);
constexpr auto VIPT = gas_viscosity;
double gas_conductivity(double p, double t);
constexpr auto TKPT = gas_conductivity;

}  // namespace kestofluids
