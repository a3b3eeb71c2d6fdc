/*
 * Makes the properties of two kinds of brine as functions of the temperature, together with a
 * freezing temperature. One kind is described by its concentration through closed formulas, the
 * other by its freezing point through a table of grades. `MakeSpecialBrine` chooses by the model
 * code; the functions it hands out hold copies of their numbers or point into the constant table,
 * so they can outlive the call.
 */
#include <cmath>

#include "base/arithmetic.h"
#include "hxplate/fluids/brine_functions.h"
#include "hxplate/fluids/fluid_data.h"

namespace hxplate {
namespace {

using base::polynomial;

// ---- By concentration; w is the mass fraction

float freezing_temperature(double w) {
  // Looks for the t at which the polynomial, in percent, equals w. It falls as t rises, so adding
  // the excess moves t the right way: for w = 0.3 the start gives 0.372, and t goes from -0.3 to
  // -0.228.
  double t = -0.3;  // in 100 °C
  for (int step = 0; step < 100; ++step) {
    const double excess = polynomial({5.37, -151, -173, -77}, t) * 0.01 - w;
    // A w whose solution lies outside -70 to -1 °C holds t at one end with the excess still there,
    // until the steps run out.
    t = std::clamp(t + excess, -0.7, -0.01);
    if (std::abs(excess) < 0.00001) return float(100 * t);
  }
  return not_given;
}

SpecialBrine by_concentration(double w) {
  const auto density = [w](double T) { return (polynomial({1.015, 0.462, 0.406}, w) - 0.0004 * T) * 1000; };
  const auto viscosity = [=](double T) {
    const double log_kinematic = polynomial({0.32, -0.7, 2.26}, w) + polynomial({0, -1.26, 1.12, -0.894}, T / 100);
    // mm²/s times kg/m³ times 0.001 is mPa s.
    return std::pow(10, log_kinematic) * density(T) * 0.001;
  };
  return {of_temperature(density),
          of_temperature([w](double T) { return (4.15 * std::exp(-0.9 * w) + 0.0063 * w * T) * 1000; }),
          of_temperature([w](double T) { return 0.55 - 0.15 * w + 0.0018 * T - 0.0016 * T * w; }),
          of_temperature(viscosity), freezing_temperature(w)};
}

// ---- By freezing point: five grades, and straight lines between them

constexpr double warm_from = 20;  // °C

/// Pairs and triples are polynomials in T (°C).
struct Grade {
  double freezing_point;  // K below 0 °C
  double density[2], specific_heat[2], cold_conductivity[2], warm_conductivity[2];
  struct {
    double a, b, c;  // a exp(b / (T + c))
  } viscosity;
  double warm_viscosity[3];
  bool warm_viscosity_replaces;  // else it is added
};

// clang-format off
constexpr Grade grades[] = {
    {20, {1202.2, -0.42918},  {2955, 2.3}, {0.5172, 0.001978}, {0.5368, 0.001005},
         {0.0719, 524.75, 142.05}, {2.8536, -0.06281, 0.0005524}, true},
    {30, {1257.5, -0.47535},  {2783, 2.3}, {0.498,  0.00184},  {0.514,  0.001},
         {0.111,  408.17, 123.15}, {2.6836, -0.0441, 0.000295}, true},
    {40, {1304.5, -0.51229},  {2646, 2.3}, {0.4826, 0.00173},  {0.4826, 0.00173},
         {0.0783, 498.13, 130.25}, {}, false},
    {45, {1328.7, -0.530754}, {2578, 2.3}, {0.475,  0.001674}, {0.475,  0.001674},
         {0.0899, 479.09, 126.55}, {}, false},
    {50, {1359,   -0.5523},   {2498, 2.3}, {0.466,  0.00161},  {0.466,  0.00161},
         {0.0491, 581.12, 129.05}, {0.2}, false},
};
// clang-format on

double grade_density(const Grade& grade, double T) {
  return polynomial(grade.density, T);
}

double grade_specific_heat(const Grade& grade, double T) {
  return polynomial(grade.specific_heat, T);
}

double grade_conductivity(const Grade& grade, double T) {
  return polynomial(T < warm_from ? grade.cold_conductivity : grade.warm_conductivity, T);
}

double grade_viscosity(const Grade& grade, double T) {
  const auto [a, b, c] = grade.viscosity;
  // The limits keep the exponential finite where T comes near -c and the quotient grows without
  // bound.
  const double curve = a * std::exp(std::clamp(b / (T + c), -50.0, 50.0));
  if (T < warm_from) return curve;
  return polynomial(grade.warm_viscosity, T) + (grade.warm_viscosity_replaces ? 0 : curve);
}

SpecialBrine by_freezing_point(double value) {
  // The search ends at the last pair of grades, so `weaker[1]` stays within the table. A value of
  // 42 stops at the grade 40, with a share of 2 / 5 = 0.4.
  const Grade* weaker = grades;
  while (weaker + 2 < std::end(grades) && value * 0.9999 > weaker[1].freezing_point) ++weaker;
  // Values beyond the table follow the end lines: 15 gives a share of -0.5, and 55 gives 2.
  const double share = (value - weaker[0].freezing_point) / (weaker[1].freezing_point - weaker[0].freezing_point);
  const auto between = [=](double (*property)(const Grade&, double)) {
    // The property values are interpolated, not the coefficients, so each grade keeps its own
    // curve and its switch at `warm_from`.
    return of_temperature([=](double T) { return std::lerp(property(weaker[0], T), property(weaker[1], T), share); });
  };
  return {between(grade_density), between(grade_specific_heat), between(grade_conductivity), between(grade_viscosity),
          float(-value)};
}

}  // namespace

// `value` is in percent for the first code and in K below 0 °C for the second, so 35 there means
// freezing at -35 °C.
SpecialBrine MakeSpecialBrine(int code, float value) {
  if (!given(value)) return {};
  if (code == model_code::brine_by_concentration) return by_concentration(value / 100.0);
  if (code == model_code::brine_by_freezing_point) return by_freezing_point(value);
  return {};
}

}  // namespace hxplate
