#include "auxfluids/oil_solutions.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "auxfluids/oils.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/slot_scope.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"

namespace auxfluids {
namespace {

namespace medium = records::medium;
namespace message = records::message;
using records::Messages;

using records::medium::r717;  // does not dissolve in these oils
constexpr Real pure_share = 99.99f;

/// Vapour pressure in bar over a solution: the sum over i, j = 0 to 3 of c[4i + j]·T^j·Y^i,
/// T in °C, Y the mass fraction of the refrigerant.
struct MeasuredPair {
  Int oil, refrigerant;
  double c[16];
};

// clang-format off
constexpr MeasuredPair measured_pairs[] = {
    {352,  6,   {-7.276054,           0,             0, -4.248574e-06, 83.89944,  2.325243,           0,  5.279585e-05, -149.3154,  -12.20626,            0,             0,        0,  19.86869,   0.06554253, -0.0004607217}},
    {353,  6,    {1.103512, -0.02386779,             0,             0, 12.29189, 0.9657981, 0.009136948, -5.710613e-05, -8.694815,  -1.681258, -0.006536383,  6.123704e-05,        0,  0.902638,            0,             0}},
    {354,  6,   {0.1956973,  -0.0383691, -0.0006396755, -5.231907e-06, 16.81089,  1.056743,  0.01926669,             0, -12.19686,  -2.060994,  -0.05152284,  7.016652e-05,        0,  1.200203,   0.03528793, -5.432803e-05}},
    {355,  6,   {0.3540137, -0.09292351, -0.0001399466,             0, 16.69428,  1.840289, 0.006832574,             0, -12.04654,  -4.777434, -0.004449297,  1.434163e-05,        0,  3.182132,            0,             0}},
    {358, 61, {-0.08903581,           0,             0,  3.533886e-07, 28.14174,  1.164447, 0.007618799,  -2.91377e-05, -37.94264,  -2.443275,            0,  0.0001847707, 15.58609,  1.622081,  -0.01247256, -6.364065e-05}},
    {358, 66, {-0.09990702,           0, -6.814011e-05,  7.875237e-07, 16.17817,  1.489884,  0.00566911, -1.953174e-05, -17.84252,  -3.897321,   0.01560071,             0, 6.392016,  2.570724,   -0.0197481,  4.342118e-05}},
    {359, 14,  {-0.1782785, 0.003970919,  9.391356e-05, -1.186598e-06, 13.54851, 0.3107945, 0.005310254,  1.669673e-05, -18.03803, -0.1994355, -0.005228546,             0, 7.559432,         0, 0.0008215475,             0}},
    {359, 61,   {0.1754509,           0, -0.0004517912,  4.967359e-06, 22.59054,  1.355818, 0.009594129, -6.853088e-05, -16.79869,  -3.372661,            0,  0.0002812071,        0,  2.221601, -0.007333731, -0.0002006079}},
    {359, 62,   {0.1942158, -0.01269432,  6.843412e-05,             0, 24.41739, 0.9011021, 0.009482324, -5.614203e-06, -35.52919,  -1.590674,            0,             0, 17.37497, 0.8883348, -0.007007328,  2.032414e-05}},
    {361, 63,  {-0.9946529,           0,             0,             0, 63.63292,  0.432923,   0.0192762,             0, -225.5553,          0,            0, -0.0004150033,  306.041,  1.660588,  -0.08285488,   0.001429639}},
    {362, 14,  {-0.1512758,  0.01788126, -0.0002751025,  9.873023e-07, 11.99346,  0.314084, 0.008917942,  -4.00441e-06, -8.931914,  -1.124165,            0,             0,        0, 0.9026308, -0.007487237,  1.731163e-05}},
    {362, 61,  {-0.1938046,  0.02562676, -0.0003097047,  1.189003e-06, 35.21604, 0.2117861,  0.02089918, -2.375682e-05, -70.68628,          0,  -0.02582149,             0, 41.58741,         0,  0.005675403,  5.628651e-05}},
    {362, 62,   {0.1060258,           0,             0,  -1.01324e-07, 23.30574, 0.7147607,  0.01005648, -8.367982e-06, -36.08671, -0.8231752, -0.006947673,  3.879081e-05, 18.93749,  0.326736, -0.002094843,             0}},
    {362, 66,   {0.3866338, -0.01215713,             0,  6.524957e-07,  19.3041, 0.9560716, 0.009845546,             0, -41.89006, -0.6775844,   -0.0168093,             0, 25.51845,         0,  0.007526923,  2.156287e-05}},
    {363, 63,  {-0.1350166,           0,   0.001871838, -2.553307e-05, 23.23104,  1.579486,           0,  0.0001163372,         0,  -3.862209,            0,             0,        0,   5.14408,            0,             0}},
};
// clang-format on

const MeasuredPair* find_pair(const OilSolution& solution) {
  for (const auto& pair : measured_pairs)
    if (pair.oil == solution.oil && pair.refrigerant == medium::filed_refrigerant(solution.refrigerant)) return &pair;
  return nullptr;
}

double solution_pressure(const MeasuredPair& pair, double t, double refrigerant_fraction) {
  double sum = 0;
  for (int i = 3; i >= 0; --i) {
    const double* c = pair.c + 4 * i;
    sum = sum * refrigerant_fraction + c[0] + t * (c[1] + t * (c[2] + t * c[3]));
  }
  return sum;
}

/// Refrigerant fraction with the given pressure: where the sum first rises through it. At high fractions it may fall.
std::optional<double> refrigerant_fraction(const MeasuredPair& pair, double t, double bar) {
  constexpr int steps = 200;
  double below = -1;
  for (int step = 0; step <= steps; ++step) {
    double above = double(step) / steps;
    if (solution_pressure(pair, t, above) < bar) {
      below = above;
      continue;
    }
    if (below < 0) continue;
    for (int half = 0; half < 40; ++half) {
      const double middle = (below + above) / 2;
      (solution_pressure(pair, t, middle) < bar ? below : above) = middle;
    }
    return (below + above) / 2;
  }
  return std::nullopt;
}

/// Finds the share from the saturation temperature; it stays 0 on failure.
Status find_share(OilSolution& solution) {
  if (solution.refrigerant == r717) {
    solution.oil_share = 100;
    return 0;
  }
  if (solution.saturation_temperature > solution.temperature) return 1;
  const auto* pair = find_pair(solution);
  if (pair == nullptr) return 5;
  Status status = 0, member_status = 0;
  const double pressure =
      refrig::saturation_pressure(solution.refrigerant, solution.saturation_temperature, status, member_status);
  if (status != 0) return 3;
  const auto fraction = refrigerant_fraction(*pair, solution.temperature, pressure / 1e5);
  if (!fraction) return 4;
  solution.oil_share = Real(100 * (1 - *fraction));
  return 0;
}

Status find_saturation_temperature(OilSolution& solution) {
  if (solution.refrigerant == r717 || solution.oil_share >= pure_share) return 0;
  const auto* pair = find_pair(solution);
  if (pair == nullptr) return 5;
  const double bar = solution_pressure(*pair, solution.temperature, 1 - solution.oil_share / 100.0);
  Status status = 0, member_status = 0;
  const Real found = refrig::saturation_temperature(solution.refrigerant, Real(std::clamp(bar, 1e-4, 200.0) * 1e5),
                                                    status, member_status);
  if (status != 0) return 3;
  solution.saturation_temperature = found;
  return 0;
}

Status find_properties(OilSolution& solution) {
  if (solution.oil_share == 0 && find_share(solution) != 0) solution.oil_share = 100;
  const auto oil = pure_oil(solution.oil, solution.temperature);
  double density = oil.density, heat_capacity = oil.heat_capacity;
  double conductivity = oil.conductivity, viscosity = oil.viscosity;
  if (solution.oil_share < pure_share) {
    const Int medium = solution.refrigerant;
    const Real t = std::min(solution.temperature, refrig::critical_temperature(medium) - 10);
    Status status[4] = {}, member_status = 0;
    const Real volume = refrig::liquid_volume(medium, t, status[0], member_status);
    const Real liquid_heat = refrig::liquid_heat_capacity(medium, t, status[1], member_status);
    const Real liquid_conductivity = refrig::liquid_conductivity(medium, volume, t, status[2], member_status);
    const Real liquid_viscosity = refrig::liquid_viscosity(medium, t, status[3], member_status);
    if (std::any_of(status, status + 4, [](Status s) { return s != 0; }) || !(liquid_viscosity > 0)) return 6;

    const double w = 1 - solution.oil_share / 100.0;
    density = 1 / (w * volume + (1 - w) / oil.density);
    heat_capacity = w * liquid_heat + (1 - w) * oil.heat_capacity;
    conductivity = w * liquid_conductivity + (1 - w) * oil.conductivity;
    // The thin liquid counts for more than its mass; 1.45 is an estimate, good for 30 % of the viscosity.
    const double weight = 1.45 * w / (1.45 * w + 1 - w);
    viscosity = std::exp(weight * std::log(double(liquid_viscosity)) + (1 - weight) * std::log(oil.viscosity));
  }
  solution.density = Real(density);
  solution.heat_capacity = Real(heat_capacity);
  solution.conductivity = Real(conductivity);
  solution.viscosity = Real(viscosity);
  return 0;
}

}  // namespace

Status QH1513(SolutionOperation operation, OilSolution& solution) {
  if (!oil_known(solution.oil) || !medium::is_plant_refrigerant(solution.refrigerant)) return 2;
  constexpr Int plant_slot = 1;
  const Int slot = refrig::slot_holds(solution.refrigerant) ? records::medium_slots.current_slot : plant_slot;
  const records::SlotScope refrigerant(slot, true);
  if (operation == SolutionOperation::properties) return find_properties(solution);
  return solution.oil_share == 0 ? find_share(solution) : find_saturation_temperature(solution);
}

Status QH0257(SolutionOperation operation, OilSolution& solution, Status& detail) {
  return detail = find_solution_properties(operation, solution);
}

Status QH0258(Int mode, Int position, Int refrigerant, Int oil, Real celsius, Real& oil_share,
              Real& equilibrium_temperature) {
  namespace slots = records::message_slot;
  constexpr Int message_slots[] = {slots::evaporator,
                                   slots::condenser,
                                   slots::subcooler,
                                   slots::high_stage_superheater,
                                   slots::low_stage_superheater,
                                   slots::desuperheater,
                                   slots::high_stage_oil_cooler,
                                   slots::low_stage_oil_cooler,
                                   slots::high_stage_economizer};
  if (oil == 999) {
    oil_share = 100;
    return 0;
  }
  const Int slot = message_slots[std::clamp(position, 1, 9) - 1];
  if (refrigerant > medium::secondary_offset && medium::is_refrigerant(refrigerant))
    refrigerant -= medium::secondary_offset;
  if (!medium::is_plant_refrigerant(refrigerant)) {
    Messages{slot}.raise(message::evaporator::refrigerant_unknown, Real(refrigerant));
    return 1;
  }
  if (oil < 301 || oil > 398) {
    Messages{slot}.raise(message::evaporator::oil_unknown, Real(oil));
    return 1;
  }
  (mode == 1 ? oil_share : equilibrium_temperature) = 0;
  OilSolution solution;
  solution.refrigerant = refrigerant;
  solution.oil = oil;
  solution.temperature = celsius;
  solution.saturation_temperature = equilibrium_temperature;
  solution.oil_share = oil_share;
  if (find_solution_properties(SolutionOperation::equilibrium, solution) != 0) {
    oil_share = 100;
    Messages{slot}.raise(message::evaporator::pure_oil_used);
    return 0;
  }
  oil_share = solution.oil_share;
  equilibrium_temperature = solution.saturation_temperature;
  Messages{slot}.clear(message::evaporator::pure_oil_used);
  return 0;
}

}  // namespace auxfluids
