#pragma once
#include <cmath>

// The Martin-Hou equation of state of the classic refrigerants in the units of its tables: °R, psia, ft³/lb, Btu/lb.

namespace refrig {

/// Coefficients of one refrigerant. `a`, `b` and `c` belong to the powers 2 to 5 of the volume and, as the last one, to
/// the exponential term.
struct MartinHou {
  double critical_temperature;  // °R
  double gas_constant;          // psia ft³/(lb °R)
  double covolume;              // ft³/lb
  double decay;                 // of the terms `c` with temperature / critical temperature
  double a[5], b[5], c[5];
  double alpha;             // of the exponential term with the volume
  double alpha_correction;  // its second order
  double heat_capacity[5];  // ideal gas at constant volume: g0 + g1·T + g2·T² + g3·T³ + g4/T², Btu/(lb °R)
};

constexpr double pascal_per_psia = 6894.757;
constexpr double btu_per_psia_cubic_foot = 0.185053;

/// The equation at one temperature in °R. Volumes in ft³/lb.
class MartinHouIsotherm {
 public:
  MartinHouIsotherm(const MartinHou& equation, double rankine)
      : eq(equation), t(rankine), k(eq.decay / eq.critical_temperature), e(std::exp(-k * t)) {
    for (int i = 0; i < 5; ++i) factor[i] = eq.a[i] + eq.b[i] * t + eq.c[i] * e;
  }

  /// psia
  double pressure(double volume) const {
    const double y = 1 / (volume - eq.covolume);
    const double powers =
        y * (eq.gas_constant * t + y * (factor[0] + y * (factor[1] + y * (factor[2] + y * factor[3]))));
    if (!(eq.alpha * volume < vanishing) || factor[4] == 0) return powers;
    const double growth = std::exp(eq.alpha * volume);
    return powers + factor[4] / (growth * (1 + eq.alpha_correction * growth));
  }

  /// Btu/lb above the constant of the refrigerant's reference state; `pressure` in psia.
  double enthalpy(double volume, double pressure) const {
    const auto& g = eq.heat_capacity;
    const double ideal = t * (g[0] + t * (g[1] / 2 + t * (g[2] / 3 + t * g[3] / 4))) - g[4] / t;
    const double w = exponential_integral(volume);
    return ideal + btu_per_psia_cubic_foot *
                       (pressure * volume + sum(eq.a, volume, w) + (1 + k * t) * e * sum(eq.c, volume, w));
  }

  /// Btu/(lb °R), likewise
  double entropy(double volume) const {
    const auto& g = eq.heat_capacity;
    const double ideal = g[0] * std::log(t) + t * (g[1] + t * (g[2] / 2 + t * g[3] / 3)) - g[4] / (2 * t * t);
    const double w = exponential_integral(volume);
    return ideal + btu_per_psia_cubic_foot * (eq.gas_constant * std::log(volume - eq.covolume) - sum(eq.b, volume, w) +
                                              k * e * sum(eq.c, volume, w));
  }

 private:
  static constexpr double vanishing = 87;  // exponent beyond which the exponential term counts as 0

  double exponential_integral(double volume) const {
    const double exponent = eq.alpha * volume;
    if (eq.alpha == 0 || !(exponent <= vanishing)) return 0;
    const double c = eq.alpha_correction;
    const double second_order = c == 0 ? 0 : c * std::log1p(1 / (c * std::exp(exponent)));
    return (std::exp(-exponent) - second_order) / eq.alpha;
  }

  /// The terms of one coefficient, integrated over the volume.
  double sum(const double (&coefficient)[5], double volume, double exponential) const {
    const double y = 1 / (volume - eq.covolume);
    return y * (coefficient[0] + y * (coefficient[1] / 2 + y * (coefficient[2] / 3 + y * coefficient[3] / 4))) +
           coefficient[4] * exponential;
  }

  const MartinHou& eq;
  double t, k, e;
  double factor[5];
};

}  // namespace refrig
