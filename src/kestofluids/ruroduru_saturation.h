#pragma once

// The saturation lines of the loaded refrigerant and what lies between them: °F, psia, ft³/lbm, Btu/lbm and
// Btu/(lbm °R). Above the critical point a curve answers 0, with a box while messages are on.

namespace kestofluids {

/// Pressure, its slope in psia/°F, and temperature on the one curve of a pure refrigerant.
double saturation_pressure(double t);
constexpr auto PFTFN = saturation_pressure;
double saturation_slope(double t);
constexpr auto DPDT = saturation_slope;
double saturation_temperature(double p);
constexpr auto TFP = saturation_temperature;
/// The same on the bubble curve and on the dew curve of a blend.
double bubble_curve_pressure(double t);
constexpr auto PFTBUBFN = bubble_curve_pressure;
double bubble_curve_slope(double t);
constexpr auto DPDTB = bubble_curve_slope;
double bubble_curve_temperature(double p);
constexpr auto TFPBUB = bubble_curve_temperature;
double dew_curve_pressure(double t);
constexpr auto PFTDPTFN = dew_curve_pressure;
double dew_curve_slope(double t);
constexpr auto DPDTD = dew_curve_slope;
double dew_curve_temperature(double p);
constexpr auto TFPD = dew_curve_temperature;

/// On the curve that the loaded refrigerant has for that side.
double dew_pressure(double t);
double bubble_pressure(double t);
double dew_temperature(double p);
double bubble_temperature(double p);

/// Density of the saturated liquid in lbm/ft³.
double liquid_density(double t);
constexpr auto DFTFN = liquid_density;

/// Both phases at one temperature. The liquid lies below the dew state by Clapeyron's latent heat. Nothing limits a
/// quality `x` to 0..1.
struct Saturation {
  double vf, vg, hf, hfg, sf, sfg;

  double volume(double x) const { return vf + x * (vg - vf); }
  double enthalpy(double x) const { return hf + x * hfg; }
  double entropy(double x) const { return sf + x * sfg; }
  double quality_of_enthalpy(double h) const { return (h - hf) / hfg; }
  double quality_of_entropy(double s) const { return (s - sf) / sfg; }
};
Saturation saturation_at(double t);

/// Single values of `saturation_at`.
inline double latent_heat(double t) {
  return saturation_at(t).hfg;
}
constexpr auto HFGFT = latent_heat;
inline double liquid_enthalpy(double t) {
  return saturation_at(t).hf;
}
constexpr auto HFFT = liquid_enthalpy;
inline double evaporation_entropy(double t) {
  return saturation_at(t).sfg;
}
constexpr auto SFGFT = evaporation_entropy;
inline double liquid_entropy(double t) {
  return saturation_at(t).sf;
}
constexpr auto SFFT = liquid_entropy;
inline double quality_of_th(double t, double h) {
  return saturation_at(t).quality_of_enthalpy(h);
}
constexpr auto XFTH = quality_of_th;
inline double quality_of_ts(double t, double s) {
  return saturation_at(t).quality_of_entropy(s);
}
constexpr auto XFTS = quality_of_ts;
inline double quality_of_ph(double p, double h) {
  return quality_of_th(bubble_temperature(p), h);
}
constexpr auto XFPH = quality_of_ph;

/// Speed of sound in ft/s of a mixture whose phases stay in equilibrium.
double two_phase_speed_of_sound(double t, double s);

}  // namespace kestofluids
