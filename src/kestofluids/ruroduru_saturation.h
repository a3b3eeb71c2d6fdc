#pragma once

// The saturation lines of the loaded refrigerant and what lies between them: °F, psia, ft³/lbm, Btu/lbm and
// Btu/(lbm °R). Above the critical point a curve answers 0, with a box while messages are on.

namespace kestofluids {

/// Pressure, its slope in psia/°F, and temperature on the one curve of a pure refrigerant.
double PFTFN(double t);
double DPDT(double t);
double TFP(double p);
/// The same on the bubble curve and on the dew curve of a blend.
double PFTBUBFN(double t);
double DPDTB(double t);
double TFPBUB(double p);
double PFTDPTFN(double t);
double DPDTD(double t);
double TFPD(double p);

/// On the curve that the loaded refrigerant has for that side.
double dew_pressure(double t);
double bubble_pressure(double t);
double dew_temperature(double p);
double bubble_temperature(double p);

/// Density of the saturated liquid in lbm/ft³.
double DFTFN(double t);
constexpr auto liquid_density = DFTFN;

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
inline double HFGFT(double t) {
  return saturation_at(t).hfg;
}
inline double HFFT(double t) {
  return saturation_at(t).hf;
}
inline double SFGFT(double t) {
  return saturation_at(t).sfg;
}
inline double SFFT(double t) {
  return saturation_at(t).sf;
}
inline double XFTH(double t, double h) {
  return saturation_at(t).quality_of_enthalpy(h);
}
inline double XFTS(double t, double s) {
  return saturation_at(t).quality_of_entropy(s);
}
inline double XFPH(double p, double h) {
  return XFTH(bubble_temperature(p), h);
}

/// Speed of sound in ft/s of a mixture whose phases stay in equilibrium.
double two_phase_speed_of_sound(double t, double s);

}  // namespace kestofluids
