/*
 * Turns a specific volume and a temperature into pressure, energy, entropy and their derivatives.
 * One of two equations of state, chosen by the group, gives the part that depends on density, in
 * SI. gas_point adds the ideal-gas functions of temperature and converts the sums to US units. The
 * functions of `v` and `t` read the global `loaded`, so a refrigerant has to be loaded before
 * them, while the members of GasPoint work from the numbers stored in the point.
 */
#include "kestofluids/ruroduru_equation.h"

#include <cmath>

#include "kestofluids/units.h"

namespace kestofluids {
namespace {

// With f(T) = A + B T + C E for each term, the caloric parts follow from the pressure: u
// integrates T dp/dT - p from the thin gas to v, s integrates dp/dT, and cv integrates T d²p/dT².
// That is why `energy` is f - T f', in which B cancels.
EquationTerms martin_hou(const RurodUruCoefficients& c, double v, double T) {
  const double decay = double(c.k) / c.Tc, E = std::exp(-decay * T), E_energy = E * (1 + decay * T);
  const double free_volume = v - c.b, r = 1 / free_volume;
  EquationTerms sum{.p = c.R * T * r, .dp_dT = c.R * r, .dp_dv = -c.R * T * r * r, .free_volume = free_volume};

  // Each term is a function of temperature times one of volume, which has a slope and an integral up to the thin gas.
  const auto add_term = [&](std::size_t i, double of_volume, double slope, double integral) {
    const double pressure = c.A[i] + c.B[i] * T + c.C[i] * E, rise = c.B[i] - decay * E * c.C[i];
    const double energy = c.A[i] + c.C[i] * E_energy;
    sum.p += pressure * of_volume;
    sum.dp_dT += rise * of_volume;
    sum.dp_dv += pressure * slope;
    sum.u += energy * integral;
    sum.du_dv -= energy * of_volume;
    sum.s -= rise * integral;
    sum.cv -= decay * decay * T * E * c.C[i] * integral;
  };
  // `lower_power` is r to the power - 1. For power 3 it is r², so the term is r³, its slope -3 r⁴
  // and its integral r²/2, with the coefficients at index 2.
  double lower_power = r;
  for (int power = 2; power <= 5; ++power, lower_power *= r)
    add_term(std::size_t(power - 1), lower_power * r, -power * lower_power * r * r, lower_power / (power - 1));

  constexpr double largest_exponent = 88.7;  // that a 4-byte real can take
  // A tiny alpha means that there is no such term, and the test also keeps the division by alpha
  // away from zero. At the upper limit the factor is about 3e-39, so leaving the term out changes
  // nothing noticeable.
  if (c.alpha > 0.001f && c.alpha * v < largest_exponent) {
    const double fading = std::exp(-c.alpha * v);
    add_term(5, fading, -c.alpha * fading, fading / c.alpha);
  }
  return sum;
}

EquationTerms benedict_webb_rubin(const RurodUruCoefficients& coefficients, double v, double T) {
  const auto& w = coefficients.BWR;
  const double R = coefficients.R, gamma = coefficients.gamma;
  const double B0 = w.B0, A0 = w.A0, b = w.b, a = w.a, a_alpha = a * w.alpha;
  // Both already contain 1/T², so each derivative by temperature brings a factor -2/T. This gives
  // the 2 C0 / T in the slope and the 3 C0 in the energy.
  const double C0 = w.C0 / (T * T), c = w.c / (T * T);
  const double d = 1 / v, d2 = d * d, d3 = d2 * d, d5 = d3 * d2;
  const double g = gamma * d2, fading = std::exp(-g);
  const double second = B0 * R * T - A0 - C0, third = b * R * T - a;
  // `dense_integral` is the integral of dense · d over the density from 0 to d, and vanishes in a
  // thin gas. It divides by gamma, which must not be 0.
  const double dense = c * (1 + g) * fading, dense_integral = c / gamma * (1 - fading * (1 + g / 2));
  return {
      .p = d * R * T + second * d2 + (third + dense) * d3 + a_alpha * d5 * d,
      .dp_dT = d * R + (B0 * R + 2 * C0 / T) * d2 + (b * R - 2 * dense / T) * d3,
      .dp_dv = -d2 *
               (R * T + 2 * second * d + 3 * third * d2 + 6 * a_alpha * d5 + c * d2 * (3 + 3 * g - 2 * g * g) * fading),
      .u = -(A0 + 3 * C0) * d - a * d2 / 2 + a_alpha * d5 / 5 + 3 * dense_integral,
      .du_dv = -d2 * (-(A0 + 3 * C0) - a * d + a_alpha * d2 * d2 + 3 * dense * d),
      .cv = 6 * (C0 * d - dense_integral) / T,
      .s = -(R * B0 + 2 * C0 / T) * d - R * b * d2 / 2 + 2 * dense_integral / T,
      .free_volume = v,
  };
}

struct IdealGas {
  double cv, u, s;
};

// Integrates the cv polynomial term by term: cv dT for u and cv/T dT for s. The constants of
// integration are left out, because gas_point adds h0 and s0.
IdealGas ideal_gas(double T) {
  const auto& c = loaded.CV0;
  const double ln_T = std::log(T);
  IdealGas gas{.cv = c[0] / T + c[1] + c[9] / (T * T),
               .u = c[0] * ln_T + c[1] * T - c[9] / T,
               .s = -c[0] / T + c[1] * ln_T - c[9] / (2 * T * T)};
  double power = T;
  // `power` is T to the i - 1. For i = 3 the term is c3 T², which adds c3 T³/3 to u and c3 T²/2 to
  // s.
  for (int i = 2; i <= 8; ++i, power *= T) {
    const double term = c[std::size_t(i)] * power;
    gas.cv += term;
    gas.u += term * T / i;
    gas.s += term / (i - 1);
  }
  return gas;
}

}  // namespace

EquationTerms equation_terms(const RurodUruCoefficients& c, Group group, double v, double T) {
  return group == Group::hydrocarbon ? benedict_webb_rubin(c, v, T) : martin_hou(c, v, T);
}

// The derivatives by `t` hold the volume, so dh_dt is cv + v dp/dT and not cp. ds_dv equals dp_dT
// by Maxwell's relation. The extra division by 1.8 turns a slope per kelvin into one per °F.
GasPoint gas_point(double v, double t) {
  const double T = kelvin(t), volume = v * volume_to_si;
  const EquationTerms real = equation_terms(loaded, loaded.group, volume, T);
  const IdealGas ideal = ideal_gas(T);
  const double cv = ideal.cv + real.cv;
  return {
      .v = v,
      .t = t,
      .p = real.p * pressure_to_us,
      .h = (ideal.u + real.u + real.p * volume + loaded.h0) * energy_to_us,
      .s = (ideal.s + loaded.R * std::log(real.free_volume) + real.s + loaded.s0) * entropy_to_us,
      .cv = cv * heat_capacity_to_us,
      .dp_dt = real.dp_dT * pressure_to_us / 1.8,
      .dp_dv = real.dp_dv * volume_to_si * pressure_to_us,
      .dh_dt = (cv + volume * real.dp_dT) * heat_capacity_to_us,
      .dh_dv = (real.du_dv + real.p + volume * real.dp_dv) * volume_to_si * energy_to_us,
      .ds_dt = cv / T * heat_capacity_to_us / 1.8,
      .ds_dv = real.dp_dT * volume_to_si * heat_capacity_to_us,
  };
}

double pressure_of_vt(double v, double t) {
  return equation_terms(loaded, loaded.group, v * volume_to_si, kelvin(t)).p * pressure_to_us;
}
// Works out the whole point for one number, as do the entropy and cv below. Call gas_point once
// when several values of a state are needed.
double enthalpy_of_vt(double v, double t) {
  return gas_point(v, t).h;
}
double entropy_of_vt(double v, double t) {
  return gas_point(v, t).s;
}
double cv_of_vt(double v, double t) {
  return gas_point(v, t).cv;
}

// In a stable gas dp_dv is negative, so cp comes out above cv. Where dp_dv reaches 0 the result is
// not finite.
double GasPoint::cp() const {
  return cv - rankine(t) * btu_per_psia_ft3 * dp_dt * dp_dt / dp_dv;
}
double GasPoint::ds_dt_isobaric() const {
  return cp() / rankine(t);
}
// In an ideal gas T dv/dt equals v and the result is 0. The factor here is its own constant, apart
// from the one that the neighbouring methods share.
double GasPoint::dh_dp_isothermal() const {
  constexpr double table_btu_per_psia_ft3 = 0.18505301;
  return (v - rankine(t) * dv_dt_isobaric()) * table_btu_per_psia_ft3;
}
double GasPoint::ds_dp_isothermal() const {
  return -dv_dt_isobaric() * btu_per_psia_ft3;
}
double GasPoint::dt_dp_isentropic() const {
  return btu_per_psia_ft3 * rankine(t) * dv_dt_isobaric() / cp();
}

}  // namespace kestofluids
