/*
 * Computes R23 properties from a Martin-Hou equation of state whose constants are in US units, so
 * arguments are converted on the way in and results on the way out. The equation gives pressure
 * from temperature and volume; the vapour volume is therefore found by iteration, and the searches
 * for a temperature repeat that at each trial. Latent heat joins the slope of the saturation curve
 * to the volumes of both phases, and liquid enthalpy builds on it. Liquid volume, heat capacity
 * and the transport properties of the liquid come from separate fits.
 */
#include "refrig/families/r23_family.h"

#include <cmath>

#include "refrig/common/family_patterns.h"
#include "refrig/common/martin_hou_equation.h"

namespace refrig {
namespace {

constexpr Real lowest_temperature = -120, critical_temperature = 25.911f;  // °C
constexpr Real highest_temperature = 225.911f;                             // of the equation of state
constexpr double critical_pressure = 4.836e6, critical_volume = 0.001905;
// Dividing m³/kg by this gives ft³/lb.
constexpr double cubic_metre_per_kg = 0.0624279737;  // of 1 ft³/lb
constexpr double kj_per_btu = 4.1868;                // kJ/(kg K) of 1 Btu/(lb °R)

// Temperatures are in °R, volumes in ft³/lb and pressures in psia. The critical 538.33 °R is
// rankine(25.911), so it belongs with critical_temperature above.
constexpr MartinHou equation = {
    .critical_temperature = 538.33,
    .gas_constant = 0.15327,
    .covolume = 0.00125,
    .decay = 5.5,
    .a = {-4.679499, -0.012475, 0.002068042, -3.868546e-05, 75023570},
    .b = {0.003472778, 7.733388e-05, -3.684238e-06, 6.455643e-08, -111420.2},
    .c = {-159.775232, 5.941212, 0, -0.0007394214, 0},
    .alpha = 520,
    .alpha_correction = 0,
    .heat_capacity = {0.07628087, -7.561805e-06, 3.9065696e-07, -2.454905e-10, 0},
};

double rankine(double celsius) {
  return 1.8 * celsius + 32 + 459.69;
}
double kelvin(double celsius) {
  return celsius + 273.16;
}
MartinHouIsotherm isotherm(double celsius) {
  return {equation, rankine(celsius)};
}

Real vapour_volume(double pressure, double celsius, Status& status) {
  if (outside(celsius, lowest_temperature, highest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  // Near the critical point the isotherm is almost flat and a pressure hardly fixes a volume, so
  // within 10 kPa and 0.2 °C the critical volume is returned without a search.
  if (std::abs(pressure - critical_pressure) <= 1e4 && std::abs(celsius - critical_temperature) <= 0.2)
    return critical_volume;
  // Built once outside the search, since temperature stays the same while volume varies.
  const MartinHouIsotherm state = isotherm(celsius);
  // 14508 is 0.003·4.836e6, so the guess is 0.003 m³/kg divided by the reduced pressure. At 1 MPa
  // the two starting values are 0.0145 and 0.0161.
  const double guess = 14508 / pressure;
  return solve({guess, guess / 0.9, 0.001, 3, guess / 1e5, pressure / 1e6}, status, [&](double volume, Status&) {
    return pressure - state.pressure(volume / cubic_metre_per_kg) * pascal_per_psia;
  });
}

double enthalpy(double pressure, double celsius, double volume) {
  const double btu = isotherm(celsius).enthalpy(volume / cubic_metre_per_kg, pressure / pascal_per_psia);
  // An enthalpy is per pound without the degree, so the factor is 4.1868/1.8 = 2.326 kJ/kg per
  // Btu/lb. The added constant shifts the zero point and is already in kJ/kg.
  return btu * kj_per_btu / 1.8 + 239.39537;
}

double entropy(double celsius, double volume) {
  // Entropy is per degree, so kj_per_btu applies without the 1.8.
  return isotherm(celsius).entropy(volume / cubic_metre_per_kg) * kj_per_btu - 0.29223132;
}

double enthalpy_at(double pressure, double celsius, Status& status) {
  const double volume = vapour_volume(pressure, celsius, status);
  return status ? 0 : enthalpy(pressure, celsius, volume);
}

/// Distance from the critical point that the fits of the liquid use.
double critical_distance(double celsius) {
  // The value is 0 at 299.071 K and grows as the liquid cools; at seven eighths of that
  // temperature, 261.69 K, it is 0.5.
  return std::cbrt(1 - kelvin(celsius) / 299.071);
}

// Shared checks of the vapour fits; the first failure decides the status. For a saturation of 0
// °C, 210 °C gives bad_temperature and -10 °C gives below_saturation. The callers store the result
// in `status` and return 0 unless it is good.
Status check_vapour(Real saturation, Real celsius, Real highest_saturation) {
  if (!(celsius >= lowest_temperature) || !(celsius <= saturation + 200)) return member::bad_temperature;
  if (outside(saturation, lowest_temperature, highest_saturation)) return member::bad_saturation;
  return celsius < saturation ? member::below_saturation : member::good;
}

/// Bounds of a search for the temperature at `pressure`: from the saturation temperature on, or the whole range when
/// there is none.
struct Bounds {
  double lowest, highest;
};
Bounds search_bounds(Real pressure, double width, double highest) {
  Status failed = 0;
  const double saturation = r23_saturation_temperature(pressure, failed);
  // A failed saturation search is not an error for the caller: it only widens the range, and
  // `failed` is dropped.
  return failed ? Bounds{lowest_temperature, highest} : Bounds{saturation, saturation + width};
}

}  // namespace

Real r23_saturation_pressure(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, critical_temperature)) return refuse(member::bad_saturation, status);
  const double t = rankine(celsius);
  // Decimal logarithm of the pressure in psia, with t in °R. r23_latent_heat() holds the
  // derivative of these terms, so both have to change together.
  const double logarithm = 328.90853 - 7952.76913 / t - 144.5142304 * std::log10(t) +
                           t * (0.2421150182 + t * (-0.0002128066524 + t * 9.43495542e-08));
  return Real(std::pow(10, logarithm) * pascal_per_psia);
}

Real r23_saturation_temperature(Real pressure, Status& status) {
  status = member::good;
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  // The search range is the same as the range that r23_saturation_pressure() accepts.
  return solve({-40, -30, lowest_temperature, critical_temperature, 0.3, pressure / 1e5}, status,
               [&](Real t, Status& failed) { return pressure - r23_saturation_pressure(t, failed); });
}

Real r23_state_pressure(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, highest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(isotherm(celsius).pressure(volume / cubic_metre_per_kg) * pascal_per_psia);
}

Real r23_vapour_volume(Real pressure, Real celsius, Status& status) {
  status = member::good;
  return vapour_volume(pressure, celsius, status);
}

// Pressure and volume are not checked against each other here, so the caller has to pass values of
// one state, such as a volume from r23_vapour_volume().
Real r23_vapour_enthalpy(Real pressure, Real celsius, Real volume, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, highest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  return Real(enthalpy(pressure, celsius, volume));
}

Real r23_vapour_entropy(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, highest_temperature)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  return Real(entropy(celsius, volume));
}

Real r23_latent_heat(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, critical_temperature)) return refuse(member::bad_saturation, status);
  const auto at = saturated_volumes<r23_saturation_pressure, r23_liquid_volume, r23_vapour_volume>(celsius, status);
  if (status) return 0;
  const double t = rankine(celsius);
  // Term by term the derivative of the logarithm in r23_saturation_pressure(): -0.0004256133 is
  // twice its square coefficient, 2.8304865e-7 three times its cubic one, and 62.761723 =
  // 144.5142304/ln 10.
  const double slope =
      0.24211502 + t * (-0.0004256133 + t * 2.8304865e-7) - 62.761723 / t + 7952.769 / (t * t);  // of log10 p per °R
  // 12.5 kPa/K of 1 psia/°R, as the fit was made.
  return Real((at.vapour - at.liquid) * kelvin(celsius) * slope * 2.3025851 * at.pressure / pascal_per_psia * 12.5);
}

Real r23_liquid_enthalpy(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, critical_temperature)) return refuse(member::bad_saturation, status);
  return condensed_enthalpy<r23_saturation_pressure, r23_latent_heat>(celsius, status, enthalpy_at);
}

Real r23_liquid_volume(Real celsius, Status& status) {
  status = member::good;
  // std::cbrt accepts negative values, so a temperature above the critical one would give a
  // plausible number, not NaN; it has to be refused here.
  if (!(kelvin(celsius) <= 299.071) || !(celsius >= lowest_temperature)) return refuse(member::bad_temperature, status);
  const double x = critical_distance(celsius);
  // The sum is the density in kg/m³. At x = 0.5 it is 1113.7, or 0.000898 m³/kg; at x = 0 it is
  // 525.019, which matches critical_volume.
  return Real(1 / (525.019 + x * (1015.21 + x * (-405.35 + x * (2309.25 - x * 1700.08)))));
}

Real r23_liquid_heat_capacity(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 25)) return refuse(member::bad_temperature, status);
  const double x = critical_distance(celsius);
  // The terms are large and nearly cancel, so rounding the coefficients would show in the result.
  // At x = 0.5 the sum is 1.504.
  return Real(9.0565 + x * (-10.809 + x * (-133.96 + x * (503.99 + x * (-653.17 + x * 293.33)))));
}

Real r23_liquid_viscosity(Real celsius, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 25)) return refuse(member::bad_temperature, status);
  const double t = kelvin(celsius);
  // The first term fades faster with rising temperature. At 211 K the terms are 0.0000761 and
  // 0.000169.
  return Real(7.61e-5 * std::exp(0.0285 * (211 - t)) + 0.000298 * std::exp(-0.00609 * (t - 118)));
}

Real r23_liquid_conductivity(Real celsius, Real volume, Status& status) {
  status = member::good;
  if (outside(celsius, lowest_temperature, 25)) return refuse(member::bad_temperature, status);
  if (not_positive(volume)) return refuse(member::bad_volume, status);
  // The value depends on `volume` alone; `celsius` serves only the range check.
  return Real(0.031 + 1.157e-10 * std::pow(double(volume), -2.84));
}

Real r23_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status) {
  status = member::good;
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  if (not_positive(enthalpy)) return refuse(member::bad_enthalpy, status);
  // The highest saturation, 25.911 °C, plus 200 gives 225.911 °C, so the search never goes beyond
  // the range that vapour_volume() accepts.
  const auto [lowest, highest] = search_bounds(pressure, 200, highest_temperature);
  const double second = lowest + 100;
  // Without a saturation temperature the search starts at -30 and -20 °C, counted from the -120 °C
  // that search_bounds() then supplies.
  return solve({lowest + 90, second, lowest, highest, second / 1000, pressure / 1e6}, status,
               [&](double t, Status& s) { return enthalpy - enthalpy_at(pressure, t, s); });
}

Real r23_temperature_from_entropy(Real pressure, Real entropy, Status& status) {
  status = member::good;
  if (not_positive(pressure) || pressure > critical_pressure) return refuse(member::bad_pressure, status);
  if (not_positive(entropy)) return refuse(member::bad_entropy, status);
  const auto [lowest, highest] = search_bounds(pressure, 205, 230.911);
  const double second = lowest + 50;
  return solve({lowest + 40, second, lowest, highest, second / 1000, entropy / 1000}, status, [&](double t, Status& s) {
    // Entropy needs the volume at each trial temperature. When that fails, s carries the refusal
    // and 0 is returned without evaluating the equation.
    const double volume = vapour_volume(pressure, t, s);
    return s ? 0 : entropy - refrig::entropy(t, volume);
  });
}

Real r23_vapour_viscosity(Real saturation, Real celsius, Status& status) {
  // This assignment also clears an old status, so no separate reset is needed.
  status = check_vapour(saturation, celsius, critical_temperature);
  if (status) return 0;
  Status failed = 0;
  const double bar = r23_saturation_pressure(saturation, failed) * 1e-5;
  if (failed) return refuse(member::failed_call, status);
  const double t = kelvin(celsius), s = 626900 + (148783008 + 3557270016 / t) / t, shifted = celsius + 130.0;
  // The pressure correction vanishes at 1.013 bar. `shifted` uses the vapour temperature, while
  // r13b1_vapour_viscosity() uses the saturation temperature in the same place.
  return Real(std::sqrt(t) / s * (1 + shifted * shifted * (bar - 1.013) * 5.2e-7));
}

Real r23_vapour_heat_capacity(Real saturation, Real celsius, Status& status) {
  status = check_vapour(saturation, celsius, 25.92102f);
  if (status) return 0;
  Status failed = 0;
  const double pressure = r23_saturation_pressure(saturation, failed);
  if (failed) return refuse(member::failed_call, status);
  // Pressure is fixed at the saturation value and only t varies, so the slope of enthalpy is the
  // heat capacity at constant pressure.
  return heat_capacity_from_slope(celsius, saturation, 0.1, status,
                                  [&](double t, Status& s) { return enthalpy_at(pressure, t, s); });
}

Real r23_vapour_conductivity(Real saturation, Real celsius, Status& status) {
  status = check_vapour(saturation, celsius, critical_temperature);
  if (status) return 0;
  // Below -82.02 °C saturation the fifth power is negative and lowers the result slightly, by
  // 7.3e-5 at -120 °C.
  return Real(0.01271 + 7.89e-5 * celsius + 9.2e-13 * std::pow(saturation + 82.02, 5));
}

}  // namespace refrig
