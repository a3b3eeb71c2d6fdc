#pragma once

// Transport properties of the loaded refrigerant (there must be one) at `t` in °F and `p` in psia. Viscosities in
// mPa s, conductivities in Btu/(h ft °F).

namespace kestofluids {

/// Saturated liquid: heat capacity in Btu/(lbm °F), viscosity, conductivity, surface tension in N/m.
double CPLFT(double t);
double VISLFT(double t);
double TKLFT(double t);
double STFT(double t);

/// Dilute gas and saturated vapour.
double VISGFT(double t);
double TKGFT(double t);
double VISVFT(double t);
double TKVFT(double t);

/// Gas at any density. The viscosity of a polar gas that is denser than the correlation goes is 0, with a box.
double VIPT(double p, double t);
double TKPT(double p, double t);
constexpr auto gas_viscosity = VIPT;
constexpr auto gas_conductivity = TKPT;

}  // namespace kestofluids
