/*
 * Gives the properties of pure oils from two constant tables. A graded oil has its viscosity at
 * two temperatures and takes the rest from its kind; `fit` brings it into the form of a fitted
 * oil, so that `pure_oil` evaluates both in one way. A code must pass `oil_known` before
 * `pure_oil` is called, while `find_oil_constants` takes any code and reports failure by status.
 */
#include "auxfluids/oils.h"

#include <algorithm>
#include <cmath>

#include "base/temperature.h"

namespace auxfluids {
namespace {

/// a + b·t, t in °C.
struct Line {
  // `a` is the value at 0 °C and `b` the change per kelvin. Density of kind M at 40 °C: 889.8 -
  // 0.599 · 40 = 865.84 kg/m³.
  double a, b;
  double at(double celsius) const { return a + b * celsius; }
};

/// Oils of one kind share everything but their viscosity.
struct Kind {
  // The constants are initialised by position: reordering these members would still compile but
  // mix up the properties.
  Line density, heat_capacity, conductivity;
};
// The lines of M, P, E and G also stand in rows 372, 379, 381 and 386 of `fitted_oils`; a change
// in one place does not reach the other.
constexpr Kind M = {{889.8, -0.599}, {1.760, 0.00537}, {0.1335, -7.4e-5}};   // mineral oils, alkyl benzenes
constexpr Kind P = {{849.3, -0.506}, {2.105, 0.00301}, {0.1599, -6.2e-5}};   // polyalphaolefins
constexpr Kind E = {{971.9, -0.734}, {1.687, 0.00279}, {0.1281, 0}};         // esters
constexpr Kind G = {{1015.3, -0.634}, {1.966, 0.00226}, {0.1483, -3.1e-5}};  // glycols

/// Oil by its viscosity grade.
struct GradedOil {
  // A code should stand once in both tables together: the searches return the first match, and a
  // graded row hides a fitted one in `pure_oil`.
  Int code;
  // The value at 100 °C has to be the smaller one, or the oil would thicken with heat. Both must
  // exceed 0.3, so that the inner logarithm in `fit` is positive.
  double viscosity_40, viscosity_100;  // mm²/s at 40 and 100 °C
  Kind kind;
  // `find_oil_constants` tests the molar mass alone, so a row states both values or neither.
  Real molar_mass, flash_point;  // g/mol and °C, typical of the kind; -1 not known
};

// clang-format off
// code  ν40  ν100  kind M   flash
constexpr GradedOil graded_oils[] = {
    {301,  46,  6.6, M,   -1,  -1},
    {302,  56,  7.5, M,   -1,  -1},
    {303,  68,  8.5, M,   -1,  -1},
    {304, 100, 11.1, M,   -1,  -1},
    {305, 150, 14.5, M,   -1,  -1},
    {306,  46,  6.0, M,   -1,  -1},
    {307,  56,  6.7, M,   -1,  -1},
    {308,  68,  7.5, M,   -1,  -1},
    {309, 100,  9.5, M,   -1,  -1},
    {310,  46,  5.5, M,   -1,  -1},
    {311,  56,  6.1, M,   -1,  -1},
    {312,  68,  6.8, M,   -1,  -1},
    {313, 100,  8.4, M,   -1,  -1},
    {314, 150, 10.7, M,   -1,  -1},
    {315,  46,  6.2, M,   -1,  -1},
    {316,  68,  7.7, M,   -1,  -1},
    {317, 100,  9.9, M,   -1,  -1},
    {318,  46,  7.2, M,   -1,  -1},
    {319,  68, 10.2, P,   -1,  -1},
    {320, 100, 13.5, P,   -1,  -1},
    {321, 150, 18.2, P,   -1,  -1},
    {322, 220, 23.9, P,   -1,  -1},
    {323, 320, 31.2, P,   -1,  -1},
    {324, 384, 35.5, P,   -1,  -1},
    {325, 460, 40.3, P,   -1,  -1},
    {326,  32,  5.6, E,   -1,  -1},
    {327,  46,  7.2, E,   -1,  -1},
    {328,  68,  9.3, E,   -1,  -1},
    {329,  82, 10.7, E,   -1,  -1},
    {330, 100, 12.3, E,   -1,  -1},
    {331, 122, 14.1, E,   -1,  -1},
    {332, 150, 16.3, E,   -1,  -1},
    {333, 182, 18.7, E,   -1,  -1},
    {334, 220, 21.3, E,   -1,  -1},
    {335, 265, 24.2, E,   -1,  -1},
    {336, 320, 27.5, E,   -1,  -1},
    {337, 384, 31.2, E,   -1,  -1},
    {338, 150, 23.7, G,   -1,  -1},
    {339, 182, 27.6, G,   -1,  -1},
    {351,  68,  8.5, M,  400, 205},
    {352, 100,  8.4, M,  380, 192},
    {353,  68,  7.7, M,  420, 205},
    {354,  68, 10.2, P,  560, 250},
    {355, 100, 13.5, P,  620, 262},
    {356,  68,  8.5, M,  430, 232},
    {357, 220, 23.9, P,  800, 276},
    {358,  68,  9.3, E,  640, 266},
    {359, 100, 12.3, E,  700, 270},
    {360, 150, 16.3, E,  780, 275},
    {361, 180, 18.5, E,  820, 280},
    {362, 220, 21.3, E,  880, 290},
    {363, 370, 30.4, E, 1000, 300},
    {364,  32,  5.6, E,  520, 250},
    {365,  85, 10.9, E,  700, 270},
    {366, 100, 17.3, G, 1100, 230},
    {367, 100, 17.3, G, 1300, 235},
    {368, 150, 23.7, G, 1620, 240},
    {369,  68,  8.5, M,   -1,  -1},
    {399,  68,  8.5, M,   -1,  -1},
};

/// Oil by the constants of its viscosity line.
struct FittedOil {
  Int code;
  // Constants of the line that `fit` describes, with T in kelvin and logarithms to base 10.
  double a, b;
  Line density, heat_capacity, conductivity;
};

// code  viscosity line      density           heat capacity     conductivity
constexpr FittedOil fitted_oils[] = {
    {371, 11.02509, 4.321065,  {876.1, -0.634}, {1.824, 0.00426}, {0.1356,  -7.3e-5}},
    {372,   9.4252, 3.670919,  {889.8, -0.599}, {1.760, 0.00537}, {0.1335,  -7.4e-5}},
    {373, 9.393986, 3.647839,  {889.7, -0.600}, {1.757, 0.00532}, {0.1335,  -7.4e-5}},
    {374, 12.28212, 4.856515,  {934.3, -0.626}, {1.660, 0.00398}, {0.1285,  -7.2e-5}},
    {375, 11.17517, 4.409731,  {880.8, -0.656}, {1.766, 0.00256}, {0.1073,        0}},
    {376, 11.26781, 4.413405,  {948.3, -1.823}, {1.766, 0.00256}, {0.1073,        0}},
    {377,  9.29922, 3.625369,  {875.7, -0.538}, {1.985, 0.00287}, {0.1516,  -2.9e-4}},
    {378,  9.29922, 3.625369,  {875.7, -0.538}, {1.985, 0.00287}, {0.1516,  -2.9e-4}},
    {379, 8.555042, 3.337812,  {849.3, -0.506}, {2.105, 0.00301}, {0.1599,  -6.2e-5}},
    {380, 6.596631, 2.512524, {1008.5, -0.971}, {1.854, 0.00301}, {0.1720, -1.56e-4}},
    {381, 8.966974,  3.48956,  {971.9, -0.734}, {1.687, 0.00279}, {0.1281,        0}},
    {382, 8.403941,  3.26257,  {841.0, -0.618}, {2.147, 0.00301}, {0.1633,  -6.2e-5}},
    {383, 8.683288, 3.361587,  {913.7, -0.986}, {2.092, 0.00226}, {0.1530, -1.56e-4}},
    {384, 8.826018, 3.402644,  {914.8, -0.961}, {2.134, 0.00226}, {0.1593, -1.87e-4}},
    {385, 5.975005, 2.266221, {1065.1, -0.729}, {1.924, 0.00226}, {0.1720, -1.56e-4}},
    {386,  7.71953, 2.991258, {1015.3, -0.634}, {1.966, 0.00226}, {0.1483,  -3.1e-5}},
    {387, 6.289056, 2.403048,  {992.2,      0}, {1.854, 0.00301}, {0.1500,  -3.1e-5}},
    {388, 6.382259,  2.41017,  {997.0,      0}, {1.968,       0}, {0.1500,  -3.1e-5}},
    {389, 9.359138, 3.679827,  {974.2, -0.462}, {1.796,       0}, {0.1362,  -3.1e-5}},
    {390, 6.289056, 2.403048,  {992.2,      0}, {1.854, 0.00301}, {0.1500,  -3.1e-5}},
    {391, 8.683288, 3.361587,  {913.7, -0.986}, {2.092, 0.00226}, {0.1530, -1.56e-4}},
};
// clang-format on

const GradedOil* find_graded(Int oil) {
  // The row has to be a reference: the address of a copy would be invalid after the return.
  for (const auto& row : graded_oils)
    if (row.code == oil) return &row;
  return nullptr;
}

const FittedOil* find_fitted(Int oil) {
  for (const auto& row : fitted_oils)
    if (row.code == oil) return &row;
  return nullptr;
}

/// The viscosity line log log (ν + 0.7) = a - b·log T through the two grades.
FittedOil fit(const GradedOil& oil) {
  const double warm = std::log10(313.15), hot = std::log10(373.15);
  const double at_40 = std::log10(std::log10(oil.viscosity_40 + 0.7));
  const double at_100 = std::log10(std::log10(oil.viscosity_100 + 0.7));
  // Code 303 has 68 and 8.5 mm²/s. The double logarithms are 0.2641 and -0.0160; their difference
  // over 0.0761 gives b = 3.68, and a = 0.2641 + 3.68 · 2.4958, about 9.45.
  const double b = (at_40 - at_100) / (hot - warm);
  return {oil.code, at_40 + b * warm, b, oil.kind.density, oil.kind.heat_capacity, oil.kind.conductivity};
}

}  // namespace

// Numbers within the range of oil codes can still be unknown, such as 340 to 350.
bool oil_known(Int oil) {
  return find_graded(oil) != nullptr || find_fitted(oil) != nullptr;
}

OilProperties pure_oil(Int oil, double celsius) {
  // Beyond these limits each property keeps its value at the nearer end.
  const double t = std::clamp(celsius, -40.0, 200.0);
  const auto* graded = find_graded(oil);
  // The dereference needs a code that `oil_known` accepts, because the second search may return
  // null.
  const FittedOil data = graded ? fit(*graded) : *find_fitted(oil);
  const double density = data.density.at(t);
  // Undoes the double logarithm of `fit`, so code 303 at 40 °C comes back to 68 mm²/s.
  const double kinematic = std::pow(10, std::pow(10, data.a - data.b * std::log10(t + base::zero_celsius))) - 0.7;
  // The factor 1e-6 turns mm²/s times kg/m³ into Pa s: 68 · 865.84 · 1e-6 is about 0.059.
  return {density, data.heat_capacity.at(t), std::max(0.05, data.conductivity.at(t)), kinematic * density * 1e-6};
}

Status find_oil_constants(Int oil, Real& molar_mass, Real& flash_point) {
  molar_mass = flash_point = -1;
  const auto* row = find_graded(oil);
  // Fitted oils end here as well, since only graded rows carry these constants. Code 301 fails
  // with both at -1; code 351 gives 400 g/mol and 205 °C.
  if (row == nullptr || row->molar_mass < 0) return 1;
  molar_mass = row->molar_mass;
  flash_point = row->flash_point;
  return 0;
}

}  // namespace auxfluids
