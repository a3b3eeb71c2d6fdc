/*
 * Gives the properties of a fluid by its code as functions of the temperature in °C. Each lookup
 * first picks out the codes with a formula of their own and leaves the rest to tables of rows. The
 * concentration is worked in when the function is built, so that a call evaluates only the
 * temperature. An unknown code, or a missing concentration where one is needed, gives an empty
 * function, or `not_given` where a temperature is asked for.
 */
#include "hxplate/fluids/coded_properties.h"

#include <array>
#include <cmath>
#include <span>

#include "base/arithmetic.h"
#include "hxplate/fluids/brine_functions.h"
#include "hxplate/fluids/coded_rows.h"
#include "hxplate/fluids/fitted_properties.h"

namespace hxplate {
namespace {

using base::polynomial;

using namespace coded_rows;
using namespace model_code;

using Cubic = std::array<double, 4>;

// Row i holds the polynomial in w for the factor of T^i. What remains is one cubic in T.
Cubic at_concentration(const Coefficients& coefficients, double w) {
  Cubic cubic;
  for (int i = 0; i < 4; ++i) cubic[i] = polynomial(coefficients[i], w);
  return cubic;
}

// The first row whose range holds the code decides, both ends included; later rows are not tried,
// even when this one lacks its concentration.
PropertyFunction from_rows(std::span<const CodedRow> rows, int code, float concentration) {
  for (const CodedRow& row : rows) {
    if (code < row.first_code || code > row.last_code) continue;
    // The linear term of the first polynomial marks a row that depends on concentration. A new row
    // that varies with it must have a value there, or it is evaluated at 0 %.
    const bool needs_concentration = row.coefficients[0][1] != 0;
    if (needs_concentration && !given(concentration)) return {};
    const Cubic cubic = at_concentration(row.coefficients, needs_concentration ? concentration : 0);
    return of_temperature([cubic, unit = row.unit](double T) { return unit * polynomial(cubic, T); });
  }
  return {};
}

// The table describes the logarithm of the property, so the result is above zero at any
// temperature.
PropertyFunction from_logarithm(const Coefficients& coefficients, double unit, float concentration) {
  if (!given(concentration)) return {};
  const Cubic cubic = at_concentration(coefficients, concentration);
  return of_temperature([=](double T) { return unit * std::exp(polynomial(cubic, T)); });
}

PropertyFunction acid_density(float concentration) {
  if (!given(concentration)) return {};
  // Both the density at 0 °C and its fall per K are fitted as logarithms over the concentration in
  // %. At 0 % they are about 1004 and 0.42.
  const double at_zero =
      std::exp(polynomial({6.9114, 8.23592e-3, -1.0018e-4, 2.062265e-6, -1.27117e-8}, concentration));
  const double fall = std::exp(polynomial({-0.8676, 0.0351606, -1.03812e-3, 1.51883e-5, -7.560097e-8}, concentration));
  return of_temperature([=](double T) { return at_zero - fall * T; });
}

/// Saturated steam as an ideal gas.
double SteamDensity(double T) {
  return WaterSaturationPressure(T) * 0.018016 / ((T + zero_celsius) * 8.3143);
}

bool has_graded_viscosity(int code, float grade) {
  constexpr float ungraded = 11;  // the grade of `plain_oil`
  // A graded oil within 0.1 of that grade is left to the plain tables: 11.05 goes there, while 32
  // uses `OilViscosity`.
  if (code == graded_oil) return std::abs(grade - ungraded) > 0.1;
  return code >= first_oil && code <= last_oil && code != plain_oil;
}

double OilViscosity(double grade, double T) {
  // The grade only shifts and stretches the temperature, and three curves in u then serve all
  // grades. Grade 50 at 40 °C gives u = 50.9; the middle curve gives 31.9, and times the density
  // of 0.8925 the result is 28.5.
  const double u = (1 + 0.0018 * grade) * T + 0.00056 * (50 - grade) * (50 - grade) + 0.174 * grade - 1.4;
  const double density = 0.9125 - 0.0005 * T;  // kg/l
  if (T < 40) return 13.55 * std::exp(5.14 * std::exp(-0.034207 * u)) * density;
  if (T < 100) return 4.25 * std::exp(4.948 * std::exp(-0.017643 * u)) * density;
  return 56.62 * std::exp(-0.01737 * u) * density;
}

PropertyFunction solution_viscosity(const SolutionViscosityRow& row, float concentration) {
  if (!given(concentration)) return {};
  const double a = polynomial(row.a, concentration / 100.0), b = polynomial(row.b, concentration / 100.0);
  // The function of water is looked up once, while this one is built. That call cannot recurse
  // further, because without a concentration this function returns before it reaches the lookup.
  return of_temperature([a, b, of_water = LiquidViscosityByCode(water, not_given)](double T) {
    // The solution's viscosity is a multiple of water's. At 20 °C the bracket is 148 / 148 - 1 =
    // 0, so a alone sets the ratio there and b how it changes with temperature.
    return of_water(T) * std::exp(a + b * (148 / (T + 128) - 1));
  });
}

}  // namespace

double WaterSaturationPressure(double T) {
  // In Pa, from °C. At 100 °C the exponent is 4.619, which gives about 101400 Pa.
  return 1000 * std::exp(16.34873 - 3865 / (T + 229.51));
}

PropertyFunction DensityByCode(int code, float concentration) {
  if (code == steam) return of_temperature(SteamDensity);
  if (code == acid) return acid_density(concentration);
  if (code == calcium_chloride) return from_logarithm(calcium_chloride_density, 1000, concentration);
  return from_rows(density_rows, code, concentration);
}

PropertyFunction SpecificHeatByCode(int code, float concentration) {
  // At exactly 30 %, or below, the general rows still apply.
  if (code == alcohol && concentration > 30) return from_logarithm(strong_alcohol_specific_heat, kcal, concentration);
  return from_rows(specific_heat_rows, code, concentration);
}

PropertyFunction ConductivityByCode(int code, float concentration) {
  return from_rows(conductivity_rows, code, concentration);
}

PropertyFunction GasViscosityByCode(int code) {
  return from_rows(gas_viscosity_rows, code, not_given);
}

PropertyFunction LiquidViscosityByCode(int code, float concentration) {
  // For these oils the concentration is the grade. They must be taken out before the tables, which
  // would read it as a strength or ignore it; without a grade they go on to the tables.
  if (given(concentration) && has_graded_viscosity(code, concentration))
    return of_temperature([=](double T) { return OilViscosity(concentration, T); });
  // The salt brines' own viscosity meets that of water at 0 %, so it also serves outside their usual strengths.
  if (code == sodium_chloride || code == calcium_chloride) return BrineViscosity(code, concentration);
  for (const SolutionViscosityRow& row : solution_viscosity_rows)
    if (row.code == code) return solution_viscosity(row, concentration);
  for (const ViscosityRow& row : liquid_viscosity_rows)
    if (row.code == code) return VogelProperty(row.a, row.b, row.c);
  return {};
}

float FreezingTemperatureByCode(int code, float concentration) {
  if (code == water) return 0;
  const double fraction = concentration / 100.0;
  // A fraction beyond a row's strongest solution is not extrapolated. The small margin lets the
  // limit itself pass in spite of rounding in the division by 100.
  for (const FreezingRow& row : freezing_rows)
    if (row.code == code && fraction >= 0 && fraction <= row.strongest + 1e-7)
      return float(polynomial(row.coefficients, fraction));
  return not_given;
}

float LowestTemperatureByCode(int code, float concentration) {
  if (!given(concentration)) return not_given;
  const double c = concentration;
  switch (code) {
    case acid:
      if (c <= 35) return polynomial({-0.5, 0.13, -0.02805}, c);
      if (c < 70) return -30;
      return c <= 95 ? polynomial({-1386, 33, -0.195}, c) : 7 * c - 686;
    case sodium_chloride:
      // The two curves meet near -20.5 °C at 22.8 %, the lowest point; with more salt the limit
      // rises again.
      return c > 22.8 ? 118.4 - 0.904 * c * (29.535 - c) : -0.01868 * c * (c + 25.33);
    case calcium_chloride:
      // Each curve has a pole, at 26.216 % and at 47.143 %. The change at 32 % keeps both out of
      // reach.
      return c >= 32 ? 53.8378 - 623.71 / (c - 26.216) : 1144.9 / (c - 47.143) + 24.2857;
    case sugar:
      return c > 65 ? 5.8 * c - 377 : 0;
    case alcohol:
      return std::max(polynomial({0, -0.824, 0.00794, -0.0001128}, c), -20.0);
    case ethylene_glycol:
      // Both curves give about -68 °C at 70 %.
      return c > 70 ? polynomial({-320, 4.79, -0.017}, c) : polynomial({-1.95, -0.182, -0.01088}, c);
    case propylene_glycol:
      return c >= 60 ? -60 : 1703 / (c - 81) + 21;
    default:
      return not_given;
  }
}

// Starts from the specific heat of the ideal gas at constant volume and adds what the equation of
// state says about the real vapour. That needs the slopes of the pressure in T and in v, and the
// integral of its second derivative in T from v to infinite volume. The loops below gather all
// three term by term.
PropertyFunction MartinHouVapourCp(PropertyFunction vapourDensity, PropertyFunction vapourPressure) {
  // In °R, ft³/lb, psia and Btu/lb. Each term of the pressure is (a + b T + c exp(-k T / Tc)) f(v).
  struct Term {
    double a, b, c;
  };
  static constexpr Term powers[] = {{-96.09789, 0.07107742, -2541.153},  // f = (v - covolume)^-2 to ^-5
                                    {11.03863, -0.0109852, -522.1944},
                                    {-0.8921248, 0.0009766443, 93.7217},
                                    {0.02434443, -2.690884e-5, -3.180668}};
  static constexpr Term exponentials[] = {{-2.086078e8, 237475.23, 2.902128e10},  // f = exp(-alpha v), its square
                                          {6.05643e10, -6.694515e7, -6.467787e12}};
  constexpr double R = 0.629923, covolume = 0.00124722, alpha = 210.691, k_over_Tc = 6.42419 / 729.79;
  constexpr double btu_per_psia_ft3 = 0.185053;

  return PropertyFunction([=](double celsius, double p, double) {
    // The pressure only serves to find the density. When it is missing, saturation is assumed, or
    // 1 bar if there is no vapour pressure function.
    if (!given(p)) p = vapourPressure ? vapourPressure(celsius) : 1e5;
    const double T = (celsius + zero_celsius) * 1.8 - 1.342773e-5;
    const double v = 1 / (vapourDensity(celsius, p) * 0.062428012), u = 1 / (v - covolume);
    const double decay = std::exp(-k_over_Tc * T);
    // The first term of the pressure, R T / (v - covolume), gives these starting slopes. It is
    // linear in T and so adds nothing to the integral.
    double dp_dT = R * u, dp_dv = -R * T * u * u, integral = 0;
    const auto add = [&](Term term, double f, double df_dv, double f_to_infinity) {
      dp_dT += (term.b - k_over_Tc * term.c * decay) * f;
      dp_dv += (term.a + term.b * T + term.c * decay) * df_dv;
      // Only the exponential part of a term has a second derivative in T. Its common factors are
      // left for the end.
      integral += term.c * f_to_infinity;
    };
    for (int n = 2; n <= 5; ++n) {
      const double f = std::pow(u, n);
      // With f = u^n the slope is -n u^(n+1), and the integral from v to infinity is u^(n-1) / (n
      // - 1).
      add(powers[n - 2], f, -n * f * u, f / u / (n - 1));
    }
    // In thin vapour these terms vanish: exp(-40) is about 4e-18, so they are left out.
    for (int n = 1; n <= 2 && alpha * v < 40; ++n) {
      const double f = std::exp(-n * alpha * v);
      add(exponentials[n - 1], f, -n * alpha * f, f / (n * alpha));
    }
    const double ideal_cv = polynomial({0.3850476, -0.0002940767, 7.002768e-7, -2.947966e-10}, T);
    // The first part corrects the heat at constant volume, the second leads from there to constant
    // pressure. Since dp_dv is negative in a stable vapour, the second part raises the result.
    const double departure = k_over_Tc * k_over_Tc * decay * integral + dp_dT * dp_dT / dp_dv;
    return (ideal_cv - btu_per_psia_ft3 * T * departure) * kcal;
  });
}

}  // namespace hxplate
