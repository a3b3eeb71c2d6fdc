/*
 * Builds the property functions of secondary fluids, which take °C while the formulas inside work
 * in kelvin. Water and the heat transfer oil have formulas of their own; the salt brines and
 * glycols share one table of polynomials in temperature and concentration. A code or concentration
 * that finds no table entry ends in an empty function, so callers must test for that before they
 * call it.
 */
#include "hxplate/fluids/brine_functions.h"

#include <cmath>

#include "base/arithmetic.h"
#include "hxplate/fluids/fitted_properties.h"

namespace hxplate {
namespace {

using base::polynomial;

using namespace model_code;

/// One quadratic in T (K) for each power of the fraction x, from x^0 up.
using Surface = double[3][3];

// Each row belongs to one power of the fraction and is evaluated in temperature first. The first
// row alone therefore describes the solution at 0 %.
struct Solution {
  int code;
  Surface density, specificHeat, conductivity;
  double logViscosity[4][4];  // cubics in 1/T; the viscosity is in 0.01 mPa s
};

// The glycols' specific heat and viscosity, and the conductivity of ethylene glycol, follow Conde (2011).
// Below 0 °C that viscosity of ethylene glycol lies 10 to 25 % above the handbooks, which errs towards more plates.
constexpr Solution solutions[] = {
    {sodium_chloride,
     {{1002, 0, 0}, {1053.5, 0, -0.0044486}, {0, 0, 0.0035604}},
     {{3898.8, 0, 0.002733}, {-3253.3, 0, -0.014091}, {397.6, 0, 0.04923}},
     {{0.19513, 0.0013448, 0}, {-0.74507, 0, 9.8543e-06}, {0, 0.020859, -8.0927e-05}},
     {{1.6162, 0, 256100, 0}, {-4.9748, 0, 0, 159310000}, {0, 0, -316230, 0}, {619.15, -224350, 0, 4521300000}}},
    {calcium_chloride,
     {{826.58526, 1.3933534, -0.0027784265}, {1267.2367, -2.30482, 0.0027507757}, {1622.3966, -7.4328047, 0.011346115}},
     {{4630.7014, -3.642345, 0.0083403625}, {-16231.368, 51.959259, -0.074959238}, {24518.726, -103.11444, 0.15936311}},
     {{-0.71158188, 0.0071338327, -9.11792e-6}, {1.2468383, -0.0081692901, 1.1952151e-5}, {0, 0, 0}},
     {{10.513873, -5462.0995, 1093251, 0},
      {-48.029419, 30326.572, -4606149.6, 0},
      {167.17664, -99053.374, 15348545, 0}}},
    {ethylene_glycol,
     {{872.97, 1.0873, -0.0022672}, {654.19, -2.6733, 0.0036994}, {-50.606, -0.059941, 0}},
     {{5134.9876, -6.1431326, 0.010065023},
      {-6785.6044, 23.235907, -0.022840962},
      {88.561848, 2.0314434, -0.0054054708}},
     {{-0.29935661, 0.0046420168, -5.4712641e-6},
      {1.3278804, -0.0083800549, 8.3702916e-6},
      {0.23255905, -0.0013322189, 2.3736792e-6}},
     {{6.93283, -3500.8188, 825057.99, 0},
      {-2.0347373, 1325.2091, 60174.589, 0},
      {0.10685516, 9.3924009, -43575.562, 0}}},
    {propylene_glycol,
     {{846.69344, 1.261954, -0.00258}, {646.23397, -2.509991, 0.00257}, {-305.47316, 0.9600861, -0.000747}},
     {{5269.2839, -6.2874599, 0.009127224}, {-5573.8311, 24.828327, -0.026824828}, {814.05604, -12.29445, 0.018128844}},
     {{0.15711019, 0.0013667259, 3.5602903e-7},
      {0.54484429, -0.002359444, -3.1735847e-6},
      {-0.1297774, -0.00091130063, 4.7030392e-6}},
     {{10.484945, -5445.2371, 1090849, 0}, {-10.03298, 4003.8382, 0, 0}, {0, 0, 0, 0}}},
};

// The pointer leads into a table that lives as long as the program, so the property functions may
// keep it.
const Solution* find_solution(int code, float concentration) {
  const auto found = std::ranges::find(solutions, code, &Solution::code);
  return found != std::end(solutions) && given(concentration) ? found : nullptr;
}

double on_surface(const Surface& surface, double x, double T) {
  return polynomial({polynomial(surface[0], T), polynomial(surface[1], T), polynomial(surface[2], T)}, x);
}

// The surfaces of ethylene glycol are by volume: its share is x times the density over that of the pure glycol.
double fraction_on_surface(const Solution& solution, double x, double T) {
  // The density depends on the volume share that is sought, so the share is found by repetition,
  // starting from x. At 20 °C a share of 0.5 becomes 0.481 after the first step and settles near
  // 0.480. Shares of 0 and 1 stay as they are.
  if (solution.code != ethylene_glycol) return x;
  const double pure = on_surface(solution.density, 1, T);
  double by_volume = x;
  for (int step = 0; step < 6; ++step) by_volume = x * on_surface(solution.density, by_volume, T) / pure;
  return by_volume;
}

// Just above zero, so that a division by the property remains possible.
constexpr double least_density = 1e-10, least_specific_heat = 1e-10, least_conductivity = 1e-12;

/// A formula in kelvin whose extrapolation is kept above `least`.
template <class Formula>
PropertyFunction floored(double least, Formula formula) {
  return of_temperature([=](double t) { return std::max<double>(formula(t + zero_celsius), least); });
}

template <class Formula>
PropertyFunction from_logarithm(Formula formula) {
  // One factor serves two units. The solutions' logarithm is of 0.01 mPa s, so the factor gives
  // mPa s; that of water is of mPa s, so the factor gives poise. The clamp keeps the result finite
  // and above zero far outside the fitted range.
  return of_temperature([=](double t) { return 0.01 * std::clamp(std::exp(formula(t + zero_celsius)), 1e-30, 1e30); });
}

// The member pointer chooses the surface, so density, specific heat and conductivity share this
// path. The concentration comes in % and is used as a fraction.
PropertyFunction solution_property(int code, float concentration, const Surface Solution::*surface, double least) {
  const Solution* solution = find_solution(code, concentration);
  if (!solution) return {};
  return floored(least, [=](double T) {
    return on_surface(solution->*surface, fraction_on_surface(*solution, concentration * 0.01, T), T);
  });
}

/// Water has one formula from its freezing point up to `limit` and another beyond.
bool is_cool_water(double T, double limit) {
  // The lower bound lies a little under 273.15 K, so that 0 °C itself counts as cool in spite of
  // rounding.
  return T > 273.149 && T <= limit;
}

}  // namespace

PropertyFunction BrineDensity(int code, float concentration) {
  // The formula gives the volume of a kg, 0.001 m³ at 0 °C. At 100 °C it adds 0.0000436 m³, which
  // makes 958 kg/m³. Below zero the temperature is held at 0, since a negative number has no real
  // power of 1.85.
  if (code == water)
    return of_temperature([](double t) { return 1 / (8.7e-9 * std::pow(std::max(t, 0.0), 1.85) + 0.001); });
  if (code == heat_transfer_oil)
    return floored(least_density, [](double T) { return polynomial({1095, -0.89229, 0.00076401, -1.2784e-06}, T); });
  return solution_property(code, concentration, &Solution::density, least_density);
}

PropertyFunction BrineSpecificHeat(int code, float concentration) {
  // The oil also goes this way; it has no row in the table and so gets an empty function.
  if (code != water) return solution_property(code, concentration, &Solution::specificHeat, least_specific_heat);
  return floored(least_specific_heat, [](double T) {
    // Each property of water changes its formula at a temperature of its own: specific heat at 157
    // °C, conductivity at 127 °C and viscosity at 77 °C.
    if (is_cool_water(T, 430.15)) return polynomial({17661.1, -147.914, 0.608619, -0.00111867, 7.80297e-07}, T);
    return polynomial({-96615.9, 635.694, -1.33872, 0.000944662, 0}, T);
  });
}

PropertyFunction BrineConductivity(int code, float concentration) {
  if (code != water) return solution_property(code, concentration, &Solution::conductivity, least_conductivity);
  return floored(least_conductivity, [](double T) {
    if (is_cool_water(T, 400.15)) return polynomial({-0.61694, 0.00717851, -1.167e-05, 4.70358e-09}, T);
    return polynomial({-0.14532, 0.00402217, -4.64993e-06, -4.89256e-10}, T);
  });
}

PropertyFunction BrineViscosity(int code, float concentration) {
  if (code == water)
    return from_logarithm([](double T) {
      if (is_cool_water(T, 350.15)) return polynomial({0.030185, -2191.6, 638605}, 1 / T);
      return polynomial({-3.2295, 13.18574, 265531}, 1 / T);
    });
  if (code == heat_transfer_oil)
    return from_logarithm([](double T) { return polynomial({-4.6915, 3874.6, 0, -182720000, 2.4291e10}, 1 / T); });
  const Solution* solution = find_solution(code, concentration);
  if (!solution) return {};
  return from_logarithm([=](double T) {
    double by_power[4];
    // Same scheme as `on_surface`, but with four powers and in 1/T. The powers are summed as
    // logarithms, and the exponential is taken once at the end.
    for (int power = 0; power < 4; ++power) by_power[power] = polynomial(solution->logViscosity[power], 1 / T);
    return polynomial(by_power, fraction_on_surface(*solution, concentration * 0.01, T));
  });
}

}  // namespace hxplate
