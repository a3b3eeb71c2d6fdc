/*
 * Computes the properties of R134a from an equation of state for the vapour and fitted curves for
 * saturation, liquid and transport properties. The equation gives pressure from temperature and
 * volume, so the volume at a given pressure is found by iteration, while enthalpy and entropy
 * follow directly once the volume is known. Temperatures at a given enthalpy or entropy are found
 * by a second search around that one. The public functions set the status to good, refuse inputs
 * out of range and hand the status down; the internal ones work in double precision and rely on
 * that first step.
 */
#include "refrig/families/r134a_family.h"

#include <cmath>

#include "base/temperature.h"
#include "refrig/common/family_patterns.h"

namespace refrig {
namespace {

using base::zero_celsius;

constexpr double critical_temperature = 374.15;       // K
constexpr double critical_pressure = 4056070;         // Pa
constexpr double critical_volume = 0.0019640587;      // m³/kg
constexpr double covolume = 0.21249138;               // of the reduced volume
constexpr double decay = 7.250023581;                 // of the exponential terms with the reduced temperature
// Times `reduced_entropy` this is 0.0815107 kJ/(kg K), the amount subtracted in the first heat
// capacity coefficient; the three have to change together.
constexpr double gas_constant = 3.828249;             // reduced
// 4056070 · 0.0019640587 = 7966.36 J/kg, over 1000. It does not follow the critical constants by
// itself.
constexpr double reduced_energy = 7.966360761039328;  // critical pressure · volume, kJ/kg
constexpr double reduced_entropy = 0.02129189;        // the same / critical temperature, kJ/(kg K)
constexpr Real lowest_temperature = -108;             // °C

/// Terms of the equation of state: (a + b·T + c·exp(-decay·T)) / w^(i + 1) in the reduced temperature and volume.
struct Term {
  // The enthalpy uses `a` and `c`, the entropy `b` and `c`: a part proportional to the temperature
  // cancels in the energy, and a constant part has no temperature derivative.
  double a, b, c;
};
constexpr Term terms[] = {
    {-10.729649406, 5.0713498381, -467.15522467},
    {14.034313767, -8.6811368103, -679.27189635},
    {-11.321632367, 8.0404407351, 1661.953119},
    {3.201606791, -2.3711553933, -620.50640774},
};

/// Ideal-gas heat capacity at constant volume, kJ/(kg K), powers of K: that at constant pressure less the gas constant.
constexpr double heat_capacity[] = {0.143897 - 0.0815107, 0.003005, -2.866246e-6, 1.7812019e-9};

// Has to be positive for the logarithm in the entropy, so volumes must exceed 0.21249 ·
// 0.0019640587, about 0.000417 m³/kg. A volume of 0.02 gives 10.183 - 0.212 = 9.971.
double reduced_volume(double volume) {
  return volume / critical_volume - covolume;
}

/// Sum over the terms of coefficient / (i·w^i): what the caloric properties take from the equation of state.
double caloric_sum(double w, double Term::*coefficient) {
  double sum = 0, power = 1;
  // `power` is multiplied before it divides, so term 0 already has w to the first power. For w = 2
  // the divisors are 2, 8, 24 and 64.
  for (int i = 0; i < 4; ++i) sum += terms[i].*coefficient / ((i + 1) * (power *= w));
  return sum;
}

/// The equation of state at one temperature, pressure in Pa.
class Isotherm {
 public:
  // Everything that depends on the temperature is worked out once, so each step of the volume
  // search costs only a short polynomial.
  explicit Isotherm(double celsius) {
    const double t = (celsius + zero_celsius) / critical_temperature, e = std::exp(-decay * t);
    linear = gas_constant * t;
    for (int i = 0; i < 4; ++i) factor[i] = terms[i].a + terms[i].b * t + terms[i].c * e;
  }
  double pressure(double volume) const {
    const double x = 1 / reduced_volume(volume);
    // Nested form in 1/w: `linear` goes with the first power, `factor[0]` with the second and
    // `factor[3]` with the fifth.
    return critical_pressure * x * (linear + x * (factor[0] + x * (factor[1] + x * (factor[2] + x * factor[3]))));
  }

 private:
  double linear, factor[4];
};

bool too_hot(double celsius) {
  return !(celsius + zero_celsius <= 574.15);
}

// Does not reset the status, so callers pass one that is good. Between -108 and -60 °C the failure
// is `failed_call`, not `bad_temperature`.
Real vapour_volume(double pressure, double celsius, Status& status) {
  if (outside(celsius, lowest_temperature, 301)) return refuse(member::bad_temperature, status);
  if (not_positive(pressure) || pressure > 4.055e6) return refuse(member::bad_pressure, status);
  // The equation of state holds from -60 °C on.
  if (celsius < -60 || too_hot(celsius)) return refuse(member::failed_call, status);
  const Isotherm isotherm(celsius);
  // The start is inversely proportional to the pressure: 100000 Pa gives 0.157 m³/kg, with 0.174
  // as the second point. The search is bounded by 0.002034782 and 2.5.
  const double guess = 15676.979 / pressure;
  return solve({guess, guess / 0.9, 0.002034782, 2.5, guess / 1e5, pressure / 1e5}, status,
               [&](double volume, Status&) { return pressure - isotherm.pressure(volume); });
}

// The constants of enthalpy and entropy give the liquid at 0 °C 200 kJ/kg and 1 kJ/(kg K).
double enthalpy(double pressure, double celsius, double volume) {
  const double kelvin = celsius + zero_celsius, t = kelvin / critical_temperature, w = reduced_volume(volume);
  const double residual = caloric_sum(w, &Term::a) + std::exp(-decay * t) * (1 + decay * t) * caloric_sum(w, &Term::c);
  const auto& c = heat_capacity;
  // Energy from the equation of state, plus the integral of the ideal-gas heat capacity, plus
  // pressure · volume. The factor 0.001 turns J into kJ: 100000 Pa · 0.2 m³/kg adds 20 kJ/kg.
  return reduced_energy * residual + kelvin * (c[0] + kelvin * (c[1] / 2 + kelvin * (c[2] / 3 + kelvin * c[3] / 4))) +
         270.4444 + 0.001 * pressure * volume;
}

double entropy(double celsius, double volume) {
  const double kelvin = celsius + zero_celsius, t = kelvin / critical_temperature, w = reduced_volume(volume);
  const double residual =
      gas_constant * std::log(w) - caloric_sum(w, &Term::b) + decay * std::exp(-decay * t) * caloric_sum(w, &Term::c);
  const auto& c = heat_capacity;
  // The heat capacity divided by the temperature and integrated, which is why its constant term
  // gives a logarithm and the divisors lag one behind those in `enthalpy`.
  return reduced_entropy * residual + c[0] * std::log(kelvin) +
         kelvin * (c[1] + kelvin * (c[2] / 2 + kelvin * c[3] / 3)) + 0.369105;
}

double enthalpy_at(double pressure, double celsius, Status& status) {
  const double volume = vapour_volume(pressure, celsius, status);
  return status ? 0 : enthalpy(pressure, celsius, volume);
}

/// Distance from the critical point that the fits of the liquid use.
double critical_distance(double celsius) {
  // Zero at 374.15 K, about 0.646 at 273.15 K. A cube root also exists for negative numbers, so
  // slightly above the critical point the result is negative instead of NaN.
  return std::cbrt(1 - (celsius + zero_celsius) / critical_temperature);
}

bool liquid_out_of_range(double celsius) {
  return !(celsius + zero_celsius <= critical_temperature) || !(celsius >= lowest_temperature);
}

// Shared by viscosity and conductivity. The temperature is judged first, so an input wrong in both
// respects reports `bad_temperature`; the negations catch NaN.
Status check_vapour(double saturation, double celsius) {
  if (!(celsius >= -60) || !(celsius <= saturation + 200)) return member::bad_temperature;
  if (outside(saturation, -60, 100)) return member::bad_saturation;
  return celsius < saturation ? member::below_saturation : member::good;
}

}  // namespace

Real r134a_saturation_pressure(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 101)) return refuse(member::bad_saturation, status);
  const double kelvin = celsius + zero_celsius;
  // The exponential is in bar, the result in Pa: at 273.15 K it is about 2.93 bar, hence 293000
  // Pa. `r134a_latent_heat` holds the derivative of this expression and must follow any change to
  // it.
  return Real(1e5 * std::exp(137.1371 - 6068.7402 / kelvin + 0.035196 * kelvin - 22.0068 * std::log(kelvin)));
}

Real r134a_saturation_temperature(Real pressure, Status& status) {
  status = member::good;
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  // 569330 Pa is the saturation pressure at about 20 °C. The brackets on both sides overlap from
  // 19 to 21, so a root near the split lies inside either one.
  const bool cold = pressure < 569330;
  const double start = cold ? -20 : 60, second = start + 10;
  // The cold branch has -10 as its second point, hence the absolute value.
  const Search search{start, second, cold ? -60.0 : 19.0, cold ? 21.0 : 100.0, std::abs(second) / 100, pressure / 1e5};
  return solve(search, status, [&](Real t, Status& failed) { return pressure - r134a_saturation_pressure(t, failed); });
}

Real r134a_state_pressure(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (!(celsius >= -60)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  if (too_hot(celsius)) return refuse(member::bad_temperature, status);
  return Real(Isotherm(celsius).pressure(volume));
}

Real r134a_vapour_volume(Real pressure, Real celsius, Status& status) {
  status = member::good;
  return vapour_volume(pressure, celsius, status);
}

// Pressure, temperature and volume must describe the same state; they are tested one by one, not
// against each other. A caller that has the volume saves the search that `enthalpy_at` would
// repeat.
Real r134a_vapour_enthalpy(Real pressure, Real celsius, Real volume, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  return Real(enthalpy(pressure, celsius, volume));
}

Real r134a_vapour_entropy(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(entropy(celsius, volume));
}

Real r134a_latent_heat(Real celsius, Status& status) {
  status = member::good;
  if (liquid_out_of_range(celsius)) return refuse(member::bad_saturation, status);
  const auto at =
      saturated_volumes<r134a_saturation_pressure, r134a_liquid_volume, r134a_vapour_volume>(celsius, status);
  if (status) return 0;
  const double kelvin = celsius + zero_celsius;
  // Clapeyron relation: temperature · volume change · slope of the saturation pressure. The slope
  // is the analytic derivative of the fit in `r134a_saturation_pressure`; at 273.15 K the bracket
  // is about 0.036, so the slope is some 10500 Pa/K. The 1000 below turns J into kJ.
  const double slope = at.pressure * (-22.0068 / kelvin + 0.035196 + 6068.74 / (kelvin * kelvin));
  return Real(kelvin * (at.vapour - at.liquid) * slope / 1000);
}

Real r134a_liquid_enthalpy(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, -60, 100)) return refuse(member::bad_saturation, status);
  return condensed_enthalpy<r134a_saturation_pressure, r134a_latent_heat>(celsius, status, enthalpy_at);
}

Real r134a_liquid_volume(Real celsius, Status& status) {
  status = member::good;
  if (liquid_out_of_range(celsius)) return refuse(member::bad_temperature, status);
  const double x = critical_distance(celsius);
  // The polynomial is the density. At the critical point it is 509.15 kg/m³, the reciprocal of
  // `critical_volume`; at 273.15 K about 1295, so the volume is 0.000772 m³/kg.
  return Real(1 / (509.15 + x * (902.402 + x * (637.097 + x * (-504.31 + x * 415.766)))));
}

Real r134a_liquid_heat_capacity(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 100)) return refuse(member::bad_temperature, status);
  const double x = critical_distance(celsius);
  return Real(12.5 + x * (-80.112 + x * (258.841 + x * (-447.223 + x * (395.684 - x * 139.578)))));
}

Real r134a_liquid_viscosity(Real celsius, Status& status) {
  status = member::good;
  if (liquid_out_of_range(celsius)) return refuse(member::bad_temperature, status);
  const double i = 1 / (celsius + zero_celsius);
  // The logarithm of the viscosity is a cubic in 1/T; at 273.15 K the result is about 0.000283.
  return Real(0.001 * std::exp(-6.78686 + i * (2329.766 + i * (-294565 + i * 19252702))));
}

Real r134a_liquid_conductivity(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 100)) return refuse(member::bad_temperature, status);
  const double x = critical_distance(celsius);
  return Real(0.0460164 + x * (0.0533949 + x * (-0.120467 + x * 0.2424306)));
}

Real r134a_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status) {
  status = member::good;
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  if (not_positive(enthalpy)) return refuse(member::bad_enthalpy, status);
  Status failed = 0;
  // Starting 0.1 below saturation leaves room for rounding when the enthalpy is that of the
  // saturated vapour.
  const double lowest = r134a_saturation_temperature(pressure, failed) - 0.1;
  if (failed) return refuse(member::failed_call, status);
  const double second = lowest + 100;
  return solve_below_bound({lowest, second, lowest, lowest + 200.2, second / 1000, pressure / 1000}, status,
                           [&](double t, Status& s) { return enthalpy - enthalpy_at(pressure, t, s); });
}

Real r134a_temperature_from_entropy(Real pressure, Real entropy, Status& status) {
  status = member::good;
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  if (not_positive(entropy)) return refuse(member::bad_entropy, status);
  Status failed = 0;
  const double saturation = r134a_saturation_temperature(pressure, failed);
  // No saturation temperature, as above the critical pressure, is not a refusal here: the search
  // then spans -60 to 301 °C. With a saturation temperature of 40 it starts at 40 and 135 and is
  // bounded by 40 and 240.
  const double lowest = failed ? -60 : saturation, highest = failed ? 301 : saturation + 200;
  const double second = lowest + 95;
  return solve({lowest, second, lowest, highest, second / 1000, entropy / 1000}, status, [&](double t, Status& s) {
    const double volume = vapour_volume(pressure, t, s);
    // Qualified because the parameter `entropy` hides the function of that name.
    return s ? 0 : entropy - refrig::entropy(t, volume);
  });
}

Real r134a_vapour_viscosity(Real saturation, Real celsius, Status& status) {
  status = check_vapour(saturation, celsius);
  if (status) return 0;
  Status ignored = 0;  // the saturation temperature is in range
  const double bar = r134a_saturation_pressure(saturation, ignored) * 1e-5;
  const double kelvin = celsius + zero_celsius, i = 1 / kelvin;
  const double s = 535000 + i * (2.53e8 - i * 1.27e10);
  // The last bracket is 1 at 1.013 bar. `check_vapour` keeps the temperature at -60 or more, so
  // the base of the fractional power is at least 30.
  return Real(std::sqrt(kelvin) / s * (1 + 2.5e-7 * (bar - 1.013) * std::pow(celsius + 90.0, 1.93)));
}

Real r134a_vapour_heat_capacity(Real saturation, Real celsius, Status& status) {
  status = member::good;
  if (!(celsius >= -60)) return refuse(member::bad_temperature, status);
  if (outside(saturation, -60, 101)) return refuse(member::bad_saturation, status);
  if (celsius < saturation) return refuse(member::below_saturation, status);
  Status failed = 0;
  const double pressure = r134a_saturation_pressure(saturation, failed);
  if (failed) return refuse(member::failed_call, status);
  // The pressure stays fixed while the temperature varies, so the slope of the enthalpy is the
  // heat capacity at constant pressure. A failed volume search reaches the caller through `s`.
  return heat_capacity_from_slope(celsius, saturation, 0.1, status,
                                  [&](double t, Status& s) { return enthalpy_at(pressure, t, s); });
}

Real r134a_vapour_conductivity(Real saturation, Real celsius, Status& status) {
  status = check_vapour(saturation, celsius);
  if (status) return 0;
  const double s = saturation + zero_celsius, d = double(celsius) - saturation;
  // A cubic in the saturation temperature gives the saturated vapour, about 0.0115 at 273.15 K;
  // the part in `d` adds the superheat, 0.00164 for 20 degrees, and vanishes at saturation.
  return Real(-0.012605 + s * (0.000109279 + s * (-1.604876e-7 + s * 3.036155e-10)) + d * (8.2e-5 + d * 5e-9));
}

}  // namespace refrig
