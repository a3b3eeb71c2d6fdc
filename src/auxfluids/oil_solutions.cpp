/*
 * Relates oil share, saturation temperature and properties of a refrigerant dissolved in oil.
 * `find_solution_properties` checks both codes, settles the medium slot and then mixes the
 * properties or solves the equilibrium, whose direction depends on whether the share is 0. Both
 * directions rest on the same measured pressure: the share is searched for in it, the saturation
 * temperature follows from one evaluation. `find_oil_share` wraps this for an exchanger and turns
 * failures into messages.
 */
#include "auxfluids/oil_solutions.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "auxfluids/measured_solutions.h"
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

// The values are the status numbers callers see, and `answer_oil` compares with 2, so the order
// must stay.
enum : Status { would_boil = 1, unknown_code, saturation_failed, no_share_fits, never_measured, refrigerant_failed };

const MeasuredPair* find_pair(const OilSolution& solution) {
  return find_measured_pair(solution.oil, solution.refrigerant);
}

/// Refrigerant fraction with the given pressure: where the sum first rises through it. At high fractions it may fall.
std::optional<double> refrigerant_fraction(const MeasuredPair& pair, double t, double bar) {
  constexpr int steps = 200;
  // Negative until a sample below `bar` is seen, so samples that start out too high are passed
  // over. The next sample at or above `bar` then closes a bracket one step wide, such as 0.100 to
  // 0.105, which 40 halvings narrow down.
  double below = -1;
  for (int step = 0; step <= steps; ++step) {
    double above = double(step) / steps;
    if (pair.pressure(t, above) < bar) {
      below = above;
      continue;
    }
    if (below < 0) continue;
    for (int half = 0; half < 40; ++half) {
      const double middle = (below + above) / 2;
      (pair.pressure(t, middle) < bar ? below : above) = middle;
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
  if (solution.saturation_temperature > solution.temperature) return would_boil;
  const auto* pair = find_pair(solution);
  if (pair == nullptr) return never_measured;
  Status status = 0, member_status = 0;
  const double pressure =
      refrig::saturation_pressure(solution.refrigerant, solution.saturation_temperature, status, member_status);
  if (status != 0) return saturation_failed;
  // The saturation pressure comes in Pa, the measured pairs use bar. A fraction of 0.2 becomes an
  // oil share of 80 %.
  const auto fraction = refrigerant_fraction(*pair, solution.temperature, pressure / 1e5);
  if (!fraction) return no_share_fits;
  solution.oil_share = Real(100 * (1 - *fraction));
  return 0;
}

Status find_saturation_temperature(OilSolution& solution) {
  if (solution.refrigerant == r717 || solution.oil_share >= pure_share) return 0;
  const auto* pair = find_pair(solution);
  if (pair == nullptr) return never_measured;
  const double bar = pair->pressure(solution.temperature, 1 - solution.oil_share / 100.0);
  Status status = 0, member_status = 0;
  // Far from the measurements the pressure may be negative, so it is held between 1e-4 and 200 bar
  // before the lookup.
  const Real found = refrig::saturation_temperature(solution.refrigerant, Real(std::clamp(bar, 1e-4, 200.0) * 1e5),
                                                    status, member_status);
  if (status != 0) return saturation_failed;
  solution.saturation_temperature = found;
  return 0;
}

Status find_properties(OilSolution& solution) {
  // The share is replaced in `solution` itself, so the caller can read which share the properties
  // belong to.
  if (solution.oil_share == 0 && find_share(solution) != 0) solution.oil_share = 100;
  const auto oil = pure_oil(solution.oil, solution.temperature);
  double density = oil.density, heat_capacity = oil.heat_capacity;
  double conductivity = oil.conductivity, viscosity = oil.viscosity;
  if (solution.oil_share < pure_share) {
    const Int medium = solution.refrigerant;
    // Above its critical temperature the refrigerant has no liquid state to evaluate, so it is
    // taken at least 10 K below; the oil keeps the true temperature.
    const Real t = std::min(solution.temperature, refrig::critical_temperature(medium) - 10);
    Status status[4] = {}, member_status = 0;
    const Real volume = refrig::liquid_volume(medium, t, status[0], member_status);
    const Real liquid_heat = refrig::liquid_heat_capacity(medium, t, status[1], member_status);
    const Real liquid_conductivity = refrig::liquid_conductivity(medium, volume, t, status[2], member_status);
    const Real liquid_viscosity = refrig::liquid_viscosity(medium, t, status[3], member_status);
    // The viscosity test protects the logarithm further down. Returning here leaves the four
    // property fields as they were.
    if (std::any_of(status, status + 4, [](Status s) { return s != 0; }) || !(liquid_viscosity > 0))
      return refrigerant_failed;

    const double w = 1 - solution.oil_share / 100.0;
    // Volumes add up by mass share, densities do not, hence the reciprocals.
    density = 1 / (w * volume + (1 - w) / oil.density);
    heat_capacity = w * liquid_heat + (1 - w) * oil.heat_capacity;
    conductivity = w * liquid_conductivity + (1 - w) * oil.conductivity;
    // The thin liquid counts for more than its mass; 1.45 is an estimate, good for 30 % of the viscosity.
    const double weight = 1.45 * w / (1.45 * w + 1 - w);
    // With 80 % oil, w is 0.2 and the weight 0.29 / 1.09, about 0.27. It is applied to the
    // logarithms, as the two viscosities can lie far apart.
    viscosity = std::exp(weight * std::log(double(liquid_viscosity)) + (1 - weight) * std::log(oil.viscosity));
  }
  solution.density = Real(density);
  solution.heat_capacity = Real(heat_capacity);
  solution.conductivity = Real(conductivity);
  solution.viscosity = Real(viscosity);
  return 0;
}

}  // namespace

Status find_solution_properties(SolutionOperation operation, OilSolution& solution) {
  // `pure_oil` relies on this check: it needs a code from one of its tables.
  if (!oil_known(solution.oil) || !medium::is_plant_refrigerant(solution.refrigerant)) return unknown_code;
  constexpr Int plant_slot = 1;
  const Int slot = refrig::slot_holds(solution.refrigerant) ? records::medium_slots.current_slot : plant_slot;
  // A named object, so that it lasts until the calculation below has returned.
  const records::SlotScope refrigerant(slot, true);
  if (operation == SolutionOperation::properties) return find_properties(solution);
  return solution.oil_share == 0 ? find_share(solution) : find_saturation_temperature(solution);
}

Status find_detailed_solution_properties(SolutionOperation operation, OilSolution& solution, Status& detail) {
  return detail = find_solution_properties(operation, solution);
}

Status find_oil_share(Int mode, Int position, Int refrigerant, Int oil, Real celsius, Real& oil_share,
                      Real& equilibrium_temperature) {
  namespace slots = records::message_slot;
  // In the order of `position`; a number outside 1 to 9 takes the nearest end.
  constexpr Int message_slots[] = {slots::evaporator,
                                   slots::condenser,
                                   slots::subcooler,
                                   slots::high_stage_superheater,
                                   slots::low_stage_superheater,
                                   slots::desuperheater,
                                   slots::high_stage_oil_cooler,
                                   slots::low_stage_oil_cooler,
                                   slots::high_stage_economizer};
  // Leaves the equilibrium temperature and the exchanger's messages untouched.
  if (oil == medium::stated) {
    oil_share = 100;
    return 0;
  }
  const Int slot = message_slots[std::clamp(position, 1, 9) - 1];
  if (medium::is_refrigerant(refrigerant)) refrigerant = medium::own_code(refrigerant);
  if (!medium::is_plant_refrigerant(refrigerant)) {
    Messages{slot}.raise(message::evaporator::refrigerant_unknown, Real(refrigerant));
    return 1;
  }
  if (!medium::is_listed_oil(oil)) {
    Messages{slot}.raise(message::evaporator::oil_unknown, Real(oil));
    return 1;
  }
  (mode == 1 ? oil_share : equilibrium_temperature) = 0;
  // The quantity asked for was set to 0 only after the code checks, so a wrong code leaves both
  // arguments as they came. Mode 2 needs a share other than 0, because 0 makes
  // `find_solution_properties` look for the share.
  OilSolution solution;
  solution.refrigerant = refrigerant;
  solution.oil = oil;
  solution.temperature = celsius;
  solution.saturation_temperature = equilibrium_temperature;
  solution.oil_share = oil_share;
  // A failure still returns 0, and only the message tells it from real pure oil.
  if (find_solution_properties(SolutionOperation::equilibrium, solution) != 0) {
    oil_share = 100;
    Messages{slot}.raise(message::evaporator::pure_oil_used);
    return 0;
  }
  oil_share = solution.oil_share;
  equilibrium_temperature = solution.saturation_temperature;
  // Takes back the note that an earlier call may have left for this exchanger.
  Messages{slot}.clear(message::evaporator::pure_oil_used);
  return 0;
}

}  // namespace auxfluids
