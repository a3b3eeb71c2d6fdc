/*
 * Gives the properties of an oil at a temperature in °F from a table of fitted coefficients. The
 * oil is found by either of its numbers, then density, heat capacity, enthalpy and conductivity
 * are evaluated, and the full lookup adds the viscosities. Only look_up_oil reports a status; the
 * other two public functions hand back a default record for an unknown oil, after the box that the
 * search shows.
 */
#include "kesto/package_oils.h"

#include <cmath>

#include "base/temperature.h"
#include "kesto/diagnostics.h"
#include "kesto/us_units.h"

namespace kesto {
namespace {

// Gallons in the volume that a density is given for.
constexpr double per_ft3 = 7.48052, per_gal = 1;

struct Oil {
  Int number, second_number;
  // Divides the density of the row to give lb/gal: 55.4 per ft³ becomes 55.4 / 7.48052 = 7.406.
  double gallons;
  double density[2];                // powers of °F
  double cp0, cp1;                  // powers of °R
  double viscosity_a, viscosity_b;  // of the double logarithm
  double conductivity[3];           // powers of °F
};

// clang-format off
constexpr Oil oils[] = {
//   numbers          density                 cp0         cp1        A         B         conductivity
    { 2,  0, per_ft3, {55.4, -0.022},         0.15774,    0.0005651, 11.02509, 4.321065, {0.0791, -2.341665e-05}},
    { 3,  0, per_ft3, {56.21, -0.02077},      0.070361,   0.0007119, 9.4252,   3.670919, {0.0779, -2.366667e-05}},
    { 4,  0, per_ft3, {56.21, -0.02082},      0.07238911, 0.0007064, 9.393986, 3.647839, {0.0779, -2.366667e-05}},
    { 5,  0, per_ft3, {59.02, -0.02171},      0.136572,   0.0005287, 12.28212, 4.856515, {0.075, -2.3e-05}},
    { 6,  0, per_ft3, {55.71328, -0.02274},   0.25471,    0.00034,   11.17517, 4.409731, {0.062}},
    { 7,  0, per_ft3, {61.22293, -0.06324},   0.25471,    0.00034,   11.26781, 4.413405, {0.062}},
    { 9, 31, per_ft3, {55.2644, -0.01865},    0.286812,   0.0003809, 9.29922,  3.625369, {0.0907, -0.0001, 1e-07}},
    {11,  0, per_gal, {7.163, -0.002347},     0.30613,    0.0004,    8.555042, 3.337812, {0.093, -2e-05}},
    {12, 26, per_gal, {8.56, -0.0045},        0.24613,    0.0004,    6.596631, 2.512524, {0.101, -5e-05}},
    {13, 30, per_gal, {8.22, -0.003403},      0.22092,    0.00037,   8.966974, 3.48956,  {0.07399}},
    {14, 28, per_gal, {7.11, -0.002866667},   0.31613,    0.0004,    8.403941, 3.26257,  {0.095, -2e-05}},
    {20,  0, per_gal, {7.7714, -0.004571429}, 0.3521,     0.0003,    8.683288, 3.361587, {0.09, -5e-05}},
    {21,  0, per_gal, {7.7771, -0.004457143}, 0.3621,     0.0003,    8.826018, 3.402644, {0.093981, -5.993691e-05}},
    {23,  0, per_gal, {8.9971, -0.003380281}, 0.3121,     0.0003,    5.975005, 2.266221, {0.101, -5e-05}},
    {24,  0, per_gal, {8.567, -0.002938},     0.3221,     0.0003,    7.71953,  2.991258, {0.086, -1e-05}},
    {25,  0, per_gal, {8.28},                 0.24613,    0.0004,    6.289056, 2.403048, {0.087, -1e-05}},
    {27,  0, per_gal, {8.32},                 0.47,       0,         6.382259, 2.41017,  {}},
    {29,  0, per_ft3, {61.331, -0.01604},     0.429,      0,         9.359138, 3.679827, {0.079, -1e-05}},
    {40,  0, per_gal, {7.6, -0.004},          0.350432,   0.0003,    9.026783, 3.493118, {0.090167, -5e-05}},
};
// clang-format on

const Oil* find_oil(Int number) {
  // A second number of 0 means that there is none, so a request for oil 0 must not match it.
  for (const Oil& oil : oils)
    if (number == oil.number || (number == oil.second_number && number != 0)) return &oil;
  show_message("Error in GetOilProps_L!",
               "Requested oil #" + std::to_string(number) + " is not available - no calculations made.");
  return nullptr;
}

OilProperties caloric_properties(const Oil& oil, double t) {
  const double rankine = t + rankine_at_0_f;
  // The enthalpy is the integral of cp from 0 °R, hence the half on `cp1`. As an example of the
  // density, oil 11 at 100 °F has 7.163 - 0.2347 = 6.9283 lb/gal.
  return {.density = (oil.density[0] + oil.density[1] * t) / oil.gallons,
          .cp = oil.cp0 + oil.cp1 * rankine,
          .enthalpy = (oil.cp0 + oil.cp1 / 2 * rankine) * rankine,
          .conductivity = oil.conductivity[0] + (oil.conductivity[1] + oil.conductivity[2] * t) * t};
}

}  // namespace

Status look_up_oil(Int number, double t, OilProperties& properties) {
  const Oil* oil = find_oil(number);
  if (!oil) {
    // Resets every property but the enthalpy, which keeps the caller's value.
    properties = {.enthalpy = properties.enthalpy};
    return oil_not_available;
  }
  constexpr double kg_m3_per_lb_gal = 119.8264;
  const double kelvin = (t - 32) / 1.8 + base::zero_celsius;
  // Has to come before the viscosities, because it replaces the whole record and the dynamic
  // viscosity needs its density.
  properties = caloric_properties(*oil, t);
  // The double logarithm of the viscosity plus 0.7 falls linearly with the logarithm of the kelvin
  // temperature. Oil 11 at 104 °F, which is 313.15 K, comes to about 47 cSt.
  properties.kinematic_viscosity =
      std::pow(10, std::pow(10, oil->viscosity_a - oil->viscosity_b * std::log10(kelvin))) - 0.7;
  // From cSt to cP through the density in kg/m³: those 47 cSt at about 829 kg/m³ give about 39 cP.
  properties.viscosity = properties.kinematic_viscosity * 0.001 * properties.density * kg_m3_per_lb_gal;
  // This status comes with the other properties filled in; oil 27 is such a row.
  return oil->conductivity[0] == 0 ? oil_without_conductivity : 0;
}

OilProperties oil_properties(Int oil, double t) {
  OilProperties properties;
  look_up_oil(oil, t, properties);
  return properties;
}

// Works out no viscosity, and a missing conductivity goes unreported.
OilProperties caloric_oil_properties(Int number, double t) {
  const Oil* oil = find_oil(number);
  return oil ? caloric_properties(*oil, t) : OilProperties{};
}

}  // namespace kesto
