/*
 * Computes R13B1 properties from one reduced equation of state, which gives pressure directly from
 * temperature and volume. The vapour volume at a given pressure therefore has to be found by
 * iteration, and the searches for a temperature repeat that iteration at each trial. The
 * coefficients of pressure, enthalpy and entropy follow from one another, as do those of the
 * saturation curve and of its slope in the latent heat, so changing one set alone makes the
 * results disagree. Transport properties are separate fits with ranges of their own.
 */
#include "refrig/families/r13b1_family.h"

#include <cmath>

#include "base/temperature.h"
#include "refrig/common/family_patterns.h"

namespace refrig {
namespace {

constexpr double kelvin_offset = 273.16;
constexpr double critical_temperature = 340.16;  // K
constexpr double critical_pressure = 3.9846e6;
// This is 1/744.8. enthalpy() writes that density out again, so both have to change together.
constexpr double critical_volume = 0.0013426423200859291;
constexpr double gas_constant = 0.0558296;       // kJ/(kg K)
constexpr double reduced_energy = 18.990996736;  // gas constant · critical temperature, kJ/kg
constexpr Real critical_celsius = 67, lowest_temperature = -80;

/// Sum of coefficient[n]·x^(n + 1)
template <int N>
double series(const double (&coefficient)[N], double x) {
  // Horner's scheme from the last coefficient down; the extra factor x raises each power by one.
  // For {1, 3} and x = 2 the sum runs 2·3 = 6, then 2·(1 + 6) = 14 = 1·2 + 3·4.
  double sum = 0;
  for (int n = N - 1; n >= 0; --n) sum = x * (coefficient[n] + sum);
  return sum;
}

// The leading 3.5502 and the 1.4498 in pressure() add up to 5. That makes the pressure tend to
// 3.5502·t·r critical pressures at low density, which is the ideal gas law.
constexpr double linear_terms[] = {3.5502, 5.53764, -0.87414, -5.1321, 4.83318, -1.0};  // with temperature - 1
constexpr double quadratic_terms[] = {-6.5163, 11.4711, -4.36165};                      // with its square / temperature
// Integrated from linear_terms: entry n is -0.28167·linear_terms[n + 1]/(n + 1), with 0.28167 =
// 1/3.5502. The first is -0.28167·5.53764 = -1.5598. A change to either table needs the matching
// change in the other.
constexpr double residual_terms[] = {-1.5599, 0.12311, 0.48186, -0.340346, 0.056335};   // of the caloric properties

double pressure(double celsius, double volume) {
  const double t = (celsius + kelvin_offset) / critical_temperature, r = critical_volume / volume, u = 1 - r;
  const double s1 = (t - 1) * series(linear_terms, r);
  const double s2 = (t - 1) * (t - 1) / t * r * series(quadratic_terms, r);
  const double s3 = 4.5272 * r * r * (1.72509 - r) / (4 * u * u + 1);
  const double u2 = u * u;
  // At the critical point t = 1 and r = 1, so u, s1 and s2 are zero and the result is exactly
  // critical_pressure.
  return critical_pressure * (1 - u2 * u2 * u * (1 + 1.4498 * r + s3) + s1 + s2);
}

/// The part of the caloric residuals that changes with temperature.
double temperature_part(double r) {
  // Integrated from quadratic_terms and tied to them: each coefficient is
  // -2·0.28167·quadratic_terms[n]/(n + 1). For n = 0 both sides give 2.45713·1.494 =
  // 2·0.28167·6.5163 = 3.671.
  return 2.45713 * r * (1.494 + r * (-1.315 + r / 3));
}

double enthalpy(double pressure, double celsius, double volume) {
  const double kelvin = celsius + kelvin_offset, t = kelvin / critical_temperature;
  const double r = 1 / (744.8 * volume), u = 1 - r, u2 = u * u, u4 = u2 * u2, u5 = u4 * u;
  const double w = std::sqrt(1 + 4 * u2) / 2;
  const double su = u + u2 / 2 + u * u2 / 3 + u4 / 4 + u5 / 5;
  const double m = 0.057789 * (std::log(w) / 4 + u4 - u2 / 2 - 0.5279) + su - 0.28167 * (1 - u5) * u / r - 0.87497;
  const double q = u5 / 5 - u * u2 / 12 + u / 16 - std::atan(2 * u) / 32 - 0.1446;
  const double residual = m + 0.318799 * q + series(residual_terms, r) + (1 - 1 / t) * temperature_part(r);
  const double y = kelvin / 100;
  // The factor 0.001 turns Pa·m³/kg into kJ/kg. Pressure enters only in this term and the residual
  // uses volume alone, so the caller has to pass a pressure and a volume of the same state.
  return 0.001 * pressure * volume + reduced_energy * residual +
         y * (5.15904 + y * (8.5055 + y * (-0.63283 + y * 0.0201343))) + 221.7024;
}

double entropy(double celsius, double volume) {
  const double kelvin = celsius + kelvin_offset, t = kelvin / critical_temperature, r = critical_volume / volume;
  const double y = kelvin / 100;
  // Integral of the heat capacity behind the polynomial in enthalpy(), divided by temperature:
  // 0.0515904 = 5.15904/100 and 0.170109 = 2·8.5055/100. Change both polynomials together.
  const double ideal = 0.5333744 + y * (0.170109 + y * (-0.0094924 + y * 0.00026846)) + 0.0515904 * std::log(kelvin);
  // 1 - 1/t² is the derivative of the (t - 1)²/t that weighs the quadratic terms in pressure().
  return gas_constant * (series(residual_terms, r) - std::log(r) + 0.5 * temperature_part(r) * (1 - 1 / (t * t))) +
         ideal;
}

Real vapour_volume(double pressure, double celsius, Status& status) {
  // Written as a negated comparison so that NaN is refused too. There is no upper temperature
  // limit here.
  if (!(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  // The critical isotherm is flat at this point, so pressure gives the iteration no direction; the
  // known volume is returned instead.
  if (pressure == critical_pressure && celsius == critical_celsius) return Real(critical_volume);
  const double guess = 0.0025510203761521777 / (pressure / critical_pressure);
  // The first guess is 1.9 critical volumes divided by the reduced pressure, about 0.0051 m³/kg at
  // half the critical pressure. The qualified refrig::pressure is needed because the parameter
  // hides the function of that name.
  const Real volume = solve({guess, 2 * guess, 0.0004, 8, 0.00011, pressure / 1e6}, status,
                            [&](double v, Status&) { return pressure - refrig::pressure(celsius, v); });
  // The limit lies just above critical_volume, so a root on the dense side is reported as a bad
  // pressure. The volume is still returned; only `status` tells the caller to discard it.
  if (!status && volume < 0.0013426423838580172) status = member::bad_pressure;
  return volume;
}

// Finds the volume first, so each call costs a full iteration. On failure it returns 0 and leaves
// the reason in `status` for the search that called it.
double enthalpy_at(double pressure, double celsius, Status& status) {
  const double volume = vapour_volume(pressure, celsius, status);
  return status ? 0 : enthalpy(pressure, celsius, volume);
}

}  // namespace

Real r13b1_saturation_pressure(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, critical_celsius)) return refuse(member::bad_saturation, status);
  const double t = (celsius + kelvin_offset) / critical_temperature;
  // The coefficients satisfy 8.1208 + 0.2127 = 8.3335, so at t = 1 the logarithm is zero and the
  // curve ends exactly at critical_pressure. r13b1_latent_heat() uses the derivative of this
  // expression.
  const double logarithm = 8.1208 - 8.3335 / t - 2.9602 * std::log(t) + 0.2127 * std::pow(t, 6);
  return Real(std::exp(logarithm) * critical_pressure);
}

Real r13b1_saturation_temperature(Real pressure, Status& status) {
  status = member::good;
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  // Inverts the saturation curve numerically. The lambda hands on its own status, so a trial
  // temperature refused by r13b1_saturation_pressure() is reported to solve().
  const Real celsius = solve({-10, 10, -110, critical_celsius, pressure / 1e6, 0.1}, status,
                             [&](Real t, Status& s) { return pressure - r13b1_saturation_pressure(t, s); });
  if (!status && celsius > critical_celsius) status = member::bad_saturation;
  return celsius;
}

Real r13b1_state_pressure(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (!(celsius + kelvin_offset >= 0)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(pressure(celsius, volume));
}

Real r13b1_vapour_volume(Real pressure, Real celsius, Status& status) {
  status = member::good;
  return vapour_volume(pressure, celsius, status);
}

// Takes volume first and pressure last, while the internal enthalpy() takes them the other way
// round.
Real r13b1_vapour_enthalpy(Real volume, Real celsius, Real pressure, Status& status) {
  status = member::good;
  // Absolute zero itself is excluded, because enthalpy() divides by the reduced temperature.
  if (!(celsius > -273.16f)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  return Real(enthalpy(pressure, celsius, volume));
}

Real r13b1_vapour_entropy(Real celsius, Real volume, Status& status) {
  status = member::good;
  // entropy() takes the logarithm of the absolute temperature and divides by its square, so the
  // temperature must be above absolute zero.
  if (!(celsius > -273.16f)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(entropy(celsius, volume));
}

// Clapeyron's equation: latent heat is the volume change times absolute temperature times the
// slope of the saturation pressure.
Real r13b1_latent_heat(Real celsius, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  const auto at =
      saturated_volumes<r13b1_saturation_pressure, r13b1_liquid_volume, r13b1_vapour_volume>(celsius, status);
  if (status) return 0;
  const double kelvin = celsius + kelvin_offset;
  // Pressure times the derivative of the logarithm in r13b1_saturation_pressure(): 1.2762 =
  // 6·0.2127, the divisor is 340.16 to the sixth power, and 2834.72336 = 8.3335·340.16.
  const double slope = at.pressure * (1.2762 * std::pow(kelvin, 5) / 1549171351455160.75 +
                                      2834.72336 / (kelvin * kelvin) - 2.9602 / kelvin);
  return Real((at.vapour - at.liquid) * kelvin * slope / 1000);
}

Real r13b1_liquid_enthalpy(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, critical_celsius)) return refuse(member::bad_saturation, status);
  return condensed_enthalpy<r13b1_saturation_pressure, r13b1_latent_heat>(celsius, status, enthalpy_at);
}

Real r13b1_liquid_volume(Real celsius, Status& status) {
  status = member::good;
  // Above the critical temperature d would be negative and its square root NaN. No lower limit is
  // checked.
  if (!(celsius <= critical_celsius)) return refuse(member::bad_temperature, status);
  const double d = critical_celsius - double(celsius);
  // At 40 °C, d = 27 and the density is 0.74479 + 0.54396 + 0.09179 + 0.03102 = 1.4116 kg/L, which
  // gives 0.000708 m³/kg.
  const double density =
      0.74479 + 0.18132 * std::cbrt(d) + 0.0176642 * std::sqrt(d) + d * (0.0011477 + 4.78467e-8 * d);  // kg/L
  return Real(1 / (1000 * density));
}

Real r13b1_liquid_heat_capacity(Real celsius, Status& status) {
  status = member::good;
  // The upper limit of 60 keeps the root below well away from its zero at 67 °C. At 58 °C the last
  // term is 2.43/3 = 0.81 and the result 1.323.
  if (outside(celsius, -90, 60)) return refuse(member::bad_temperature, status);
  return Real(0.482 + 0.000533 * celsius + 2.43 / std::sqrt(critical_celsius - double(celsius)));
}

Real r13b1_liquid_viscosity(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, -90, 60)) return refuse(member::bad_temperature, status);
  const double kelvin = celsius + kelvin_offset;
  // The second exponential falls about five times as fast with temperature, so it matters mainly
  // in the cold. At 235.41 K the terms are 0.000219 and 0.0000797.
  return Real(0.00049 * std::exp(-0.0062 * (kelvin - 105.16)) + 7.97e-5 * std::exp(0.0312 * (235.41 - kelvin)));
}

// Only `volume` sets the value, through the density; `celsius` is merely checked against the range
// of the fit.
Real r13b1_liquid_conductivity(Real volume, Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, -90, 60)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(0.0096 + 4.54e-12 * std::pow(1 / double(volume), 3.087));
}

Real r13b1_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status) {
  status = member::good;
  if (not_positive(pressure)) return refuse(member::bad_pressure, status);
  if (not_positive(enthalpy)) return refuse(member::bad_enthalpy, status);
  // A separate status keeps the inner refusal from reaching the caller. A pressure above the
  // critical one is first caught in this call and so comes back as failed_call, not bad_pressure.
  Status failed = 0;
  const double saturation = r13b1_saturation_temperature(pressure, failed);
  if (failed) return refuse(member::failed_call, status);
  const double second = saturation + 40;
  // Starts 30 and 40 degrees above saturation and searches up to 200 degrees above it. Saturation
  // is the lower bound because the vapour state does not reach below it.
  return solve(
      {saturation + 30, second, saturation, saturation + 200, (second + base::zero_celsius) / 1e4, pressure / 1e6},
      status, [&](double t, Status& s) { return enthalpy - enthalpy_at(pressure, t, s); });
}

Real r13b1_temperature_from_entropy(Real pressure, Real entropy, Status& status) {
  status = member::good;
  // The limit lies a little below the critical pressure.
  if (not_positive(pressure) || pressure > 3.9486e6) return refuse(member::bad_pressure, status);
  if (not_positive(entropy)) return refuse(member::bad_entropy, status);
  Status failed = 0;
  const double saturation = r13b1_saturation_temperature(pressure, failed);
  if (failed) return refuse(member::failed_call, status);
  // The upper bound is a fixed 467 °C here, not an offset from saturation as in the enthalpy
  // search.
  return solve({saturation + 30, saturation + 50, saturation, 467, 0.001, entropy / 1000}, status,
               [&](double t, Status& s) {
                 // A failed volume must not reach the logarithm in entropy(), so the lambda
                 // returns 0 and leaves the refusal in s.
                 const double volume = vapour_volume(pressure, t, s);
                 return s ? 0 : entropy - refrig::entropy(t, volume);
               });
}

Real r13b1_vapour_viscosity(Real saturation, Real celsius, Status& status) {
  status = member::good;
  if (!(celsius >= lowest_temperature) || !(celsius <= saturation + 200))
    return refuse(member::bad_temperature, status);
  if (outside(saturation, lowest_temperature, 60)) return refuse(member::bad_saturation, status);
  if (saturation > celsius) return refuse(member::below_saturation, status);
  // At 300 K, s = 634000 + 482333 - 12111 = 1104222 and √T/s is 1.569e-5. The pressure factor in
  // the result is 1 at 101300 Pa.
  const double kelvin = celsius + kelvin_offset, s = 634000 + (1.447e8 - 1.09e9 / kelvin) / kelvin;
  Status failed = 0;
  const double pressure = r13b1_saturation_pressure(saturation, failed);
  if (failed) return refuse(member::bad_saturation, status);
  return Real(std::sqrt(kelvin) / s * (1 + 1.3e-13 * (pressure - 101300) * std::pow(saturation + 130.0, 2.59)));
}

Real r13b1_vapour_heat_capacity(Real saturation, Real celsius, Status& status) {
  status = member::good;
  if (!(celsius >= -70) || !(celsius <= saturation + 200)) return refuse(member::bad_temperature, status);
  if (celsius < saturation) return refuse(member::below_saturation, status);
  Status failed = 0;
  const double pressure = r13b1_saturation_pressure(saturation, failed);
  if (failed) return refuse(member::bad_saturation, status);
  // The lambda holds pressure at its saturation value while t varies, so the slope of enthalpy is
  // the heat capacity at constant pressure.
  return heat_capacity_from_slope(celsius, saturation, 0.5, status,
                                  [&](double t, Status& s) { return enthalpy_at(pressure, t, s); });
}

Real r13b1_vapour_conductivity(Real saturation, Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 460)) return refuse(member::bad_temperature, status);
  if (outside(saturation, lowest_temperature, 60)) return refuse(member::bad_saturation, status);
  if (saturation > celsius) return refuse(member::below_saturation, status);
  // The base is negative below -57.75 °C saturation, which the whole-number exponent allows; at
  // -80 the term is only -3.2e-6.
  return Real(0.00795 + 5e-5 * celsius + 2.9e-10 * std::pow(saturation + 57.75, 3));
}

}  // namespace refrig
