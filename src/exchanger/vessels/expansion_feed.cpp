/*
 * Sizes the way of a refrigerant from the expansion valve into an evaporator's tubes: the
 * distributor's orifices and the line in front of them. The work goes against the flow.
 * size_distributor starts at the evaporator's pressure and finds the one before the orifices;
 * size_feed_nozzle goes on from there through the line, and what is left up to the liquid's
 * pressure is the valve's. Both guess a drop, expand the liquid to that pressure and repeat until
 * the drop agrees. check_expansion_feed runs them on the shared plant data and stores sizes and
 * messages.
 */
#include "exchanger/vessels/expansion_feed.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/temperature.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/common/positions.h"
#include "exchanger/common/refrigerant_values.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/slot_scope.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/state_points.h"

namespace exchanger {
namespace {

using records::Stage;

namespace medium = records::medium;
namespace message = records::message;

constexpr int most_passes = 100;
constexpr double first_guess = 100000;  // Pa
constexpr double close_enough = 1000;   // Pa

/// A two-phase mixture without slip.
struct Mixture {
  double temperature;  // °C
  double quality;
  double density;  // kg/m³

  /// Velocity in m/s and pressure drop in Pa through `section` m².
  double velocity(double mass_flow, double section) const { return mass_flow / (section * density); }
  double drop(double velocity) const { return 1.3 * density * velocity * velocity; }
};

/// What the refrigerant is like at `pressure` behind the valve. Status 2: all of it is liquid, 4: properties.
Mixture expand(const ExpansionFeed& feed, double pressure, Status& status) {
  refrig::StatePoint point;
  point.pressure = Real(pressure);
  point.enthalpy = feed.liquid_enthalpy;
  refrig::find_state_point(feed.refrigerant, point, status);
  // Already the answer for the early returns below: a state that was found but isn't a mixture
  // leaves as all liquid, whether by its phase or by a quality outside 0 to 1.
  status = status != 0 ? feed_status::no_properties : feed_status::all_liquid;
  const double heat = double(point.vapour_enthalpy) - point.liquid_enthalpy;
  const double quality = (double(feed.liquid_enthalpy) - point.liquid_enthalpy) / heat;
  if (status == feed_status::no_properties || !(point.liquid_density > 0)) return {};
  if (point.phase != refrig::two_phases || !(quality >= 0 && quality <= 1))
    return {point.temperature, 0, point.liquid_density};
  status = 0;
  // Volumes add up by mass, not densities: quality 0.2 with 20 and 1200 kg/m³ gives 0.01 + 0.00067
  // m³/kg, so 93.75 kg/m³.
  return {point.temperature, quality, 1 / (quality / point.vapour_density + (1 - quality) / point.liquid_density)};
}

/// Saturated refrigerant and what of a two-phase flow depends on it alone.
class TwoPhaseFlow {
 public:
  TwoPhaseFlow(Int refrigerant, double celsius, double quality, Status& status) : quality_(quality) {
    refrig::SaturatedState state;
    state.dew_temperature = Real(celsius);
    refrig::find_saturated_state(refrigerant, refrig::SaturationKind::one_pressure, state, status);
    const bool failed = status != 0;
    status = failed ? 2 : 1;
    const double vapour = state.vapour_density, liquid = state.liquid_density;
    if (failed || !(vapour > 0) || !(liquid > 0)) return;
    status = 0;
    pressure = state.dew_pressure;
    const double tension = refrig::surface_tension(refrigerant, Real(celsius), Real(1 / liquid));
    density_group_ = std::sqrt(vapour * liquid / 1230);
    const double water_like = 1000 / liquid;
    liquid_group_ = 0.072 / tension * std::cbrt(state.liquid_viscosity / 0.001 * water_like * water_like);

    // Omega method of Leung
    const double volume = quality / vapour + (1 - quality) / liquid, expansion = 1 / vapour - 1 / liquid;
    const double latent_heat = (double(state.vapour_enthalpy) - state.liquid_enthalpy) * 1000;
    const double flashing = expansion / latent_heat;
    // The first term stands for the vapour already there, the second for what flashes as the
    // pressure falls. Heat capacity and latent heat are brought to J, as the pressure is in Pa.
    const double omega = quality * expansion / volume + state.liquid_heat_capacity * 1000.0 *
                                                            (celsius + base::zero_celsius) * pressure / volume *
                                                            flashing * flashing;
    // The formula gives a mass flux; times the mixture's volume it is a velocity.
    critical_velocity = 0.66 * std::sqrt(pressure / volume) / std::pow(omega, 0.39) * volume;
  }

  FlowPattern pattern(double mass_flow, double diameter) const {
    const double flux = mass_flow / circle_area(diameter);
    constexpr double to_pounds = 737.338;  // kg/(m² s) to lb/(ft² h)
    // The diameter enters the ordinate alone, so a wider line moves the point straight down the
    // map. The quality divides and must be above 0; 0.2 gives a factor of 4 in the abscissa.
    return {Real(density_group_ * liquid_group_ * (1 - quality_) / quality_),
            Real(to_pounds * quality_ * flux / density_group_)};
  }

  double pressure = 0;           // Pa
  double critical_velocity = 0;  // m/s

 private:
  double quality_;
  double density_group_ = 0, liquid_group_ = 0;  // of Baker's map
};

/// Statuses of `find_critical_velocity` by flow regime.
constexpr Status regime_status[] = {0, 3, 4, 4, 5};

/// The pipe from the expansion valve to the distributor.
struct FeedLine {
  double diameter = 0;  // m
  Mixture mixture{};
  double velocity = 0;  // m/s
  double drop = 0;      // Pa
};

constexpr int line_sizes = 95;

FeedLine line_of(int size, const ExpansionFeed& feed, const Mixture& mixture) {
  // Size 1 is 12 mm and size 95 is 106 mm, in steps of 1 mm.
  const double diameter = 0.011 + 0.001 * size;
  const double velocity = mixture.velocity(feed.mass_flow, circle_area(diameter));
  return {diameter, mixture, velocity, mixture.drop(velocity)};
}

/// The smallest line whose flow has a good pattern below the critical velocity. Statuses of `size_feed_nozzle`.
FeedLine find_first_line(const ExpansionFeed& feed, const Mixture& mixture, Status& status) {
  constexpr Status wavy = 3, separated = 4, too_fast = 5;
  for (int size = 1; size <= line_sizes; ++size) {
    const FeedLine line = line_of(size, feed, mixture);
    CriticalFlow flow;
    find_critical_velocity(feed.refrigerant, Real(mixture.temperature), feed.mass_flow, Real(mixture.quality),
                           Real(line.diameter), flow, status);
    // A line that is too fast by the map or by the critical velocity is passed over. The first
    // other one ends the search, even with a bad pattern, which then goes out as the status.
    if (status == too_fast || (status == 0 && line.velocity >= flow.velocity)) continue;
    if (status != 0)
      status = status == wavy || status == separated ? feed_status::bad_pattern : feed_status::no_properties;
    return line;
  }
  status = too_fast;
  return {};
}

/// That line at the density which its own drop gives; when it takes `most` Pa or more, the smallest that takes less.
FeedLine choose_line(const ExpansionFeed& feed, double distributor_pressure, double most, Status& status) {
  // Drop and line depend on each other: the drop fixes the mixture's density, and the density
  // fixes the line and its drop. So the drop starts as a guess of 100000 Pa and is replaced by the
  // one found until two in a row differ by less than 1000 Pa.
  FeedLine line{.drop = first_guess};
  for (int pass = 0;; ++pass) {
    const double assumed = line.drop;
    const Mixture mixture = expand(feed, distributor_pressure + assumed, status);
    if (status == 0) line = find_first_line(feed, mixture, status);
    // The pattern counts at the line's own pressure, not at a guess of it.
    if (status != 0 && status != feed_status::bad_pattern) return line;
    if (std::abs(line.drop - assumed) < close_enough) break;
    if (pass < most_passes) continue;
    status = feed_status::not_settled;
    return line;
  }
  if (status != 0) return line;
  if (line.drop <= most) return line;
  // The density stays that of the settled line, so the drop goes with 1 / diameter^4. If 20 mm
  // take 80000 Pa and 30000 are allowed, 25 mm take 32768 and 26 mm 28010, so 26 mm is chosen.
  // With `most` at 0 or below no size fits.
  for (int size = 1; size <= line_sizes; ++size) {
    line = line_of(size, feed, line.mixture);
    if (line.drop < most) return line;
  }
  status = feed_status::line_takes_too_much;
  return line;
}

/// Pressure in front of the expansion valve; none when it cannot be found.
std::optional<double> liquid_pressure(const ExpansionFeed& feed) {
  refrig::SaturatedState state;
  // The liquid counts as just about to boil at its temperature, so its bubble pressure is the
  // pressure wanted.
  state.bubble_temperature = feed.liquid_temperature;
  Status status;
  refrig::find_saturated_state(feed.refrigerant, refrig::SaturationKind::one_pressure, state, status);
  return status == 0 ? std::optional<double>(state.bubble_pressure) : std::nullopt;
}

/// The liquid comes from the condenser, or cooled from the economizer exchanger.
Real temperature_before_valve(const records::TwoPhaseDuty& duty) {
  const auto& high = records::stage_data.stage.high;
  // Liquid cooled in a closed economizer is colder than its pressure tells, so the condensing
  // temperature stands for it in liquid_pressure.
  return has_compressor(Stage::high) && high.economizer_mode == records::economizer::closed
             ? high.condensing_temperature
             : duty.liquid_temperature;
}

void report(FeedFinding finding, const FeedSizes& sizes) {
  const records::Messages messages{records::message_slot::evaporator};
  messages.raise_if(finding == FeedFinding::weak_distributor, message::evaporator::weak_distributor,
                    sizes.distributor_drop);
  messages.raise_if(finding == FeedFinding::outside_limits, message::evaporator::feed_outside_limits);
  messages.raise_if(finding == FeedFinding::low_valve_share, message::evaporator::low_valve_share, sizes.valve_share);
  // No finding raises these three, so they are cleared whatever the finding is.
  messages.clear(message::evaporator::low_valve_drop);
  messages.clear({message::evaporator::feed_nozzle_velocity, message::evaporator::no_feed_found});
}

}  // namespace

void check_expansion_feed() {
  const auto& duty = records::unit_equipment.evaporator;
  auto& geometry = records::exchanger_results.geometry[result_index(Position::evaporator)];
  // These zeros stay when the cycle values can't be found; the finding is then the outside_limits
  // set below.
  geometry.orifice_diameter = geometry.feed_nozzle_diameter = 0;
  geometry.valve_pressure_drop = geometry.nozzle_inlet_pressure = 0;
  const records::SlotScope plant_slot(medium_slot_of::plant);
  const Int refrigerant = records::refrigerant_selection.code;
  const bool hydrocarbons = refrigerant >= medium::lpg_mixture && refrigerant <= medium::r410l;
  const Real t = duty.saturation_temperature, liquid = std::max(duty.liquid_temperature, t);
  records::CycleValues states;
  FeedSizes sizes;
  FeedFinding finding = FeedFinding::outside_limits;
  // Medium codes in the range above take a fixed superheat of 10 K in place of the duty's.
  if (copy_cycle_values(refrigerant, {t, liquid, t + (hydrocarbons ? 10 : duty.superheat)}, states) == 0) {
    finding = size_expansion_feed(
        {.refrigerant = refrigerant,
         .pressure = states.evaporating_pressure,
         .liquid_enthalpy = states.liquid_enthalpy,
         .liquid_temperature = temperature_before_valve(duty),
         .mass_flow = duty.refrigerant_flow,
         .tubes = geometry.tube_count,
         .passes = records::exchanger_results.definition[result_index(Position::evaporator)].passes},
        sizes);
    geometry.orifice_diameter = sizes.orifice_diameter;
    geometry.feed_nozzle_diameter = sizes.nozzle_diameter;
    geometry.valve_pressure_drop = sizes.valve_pressure_drop;
    geometry.nozzle_inlet_pressure = sizes.nozzle_inlet_pressure;
  }
  report(finding, sizes);
}

FeedFinding size_expansion_feed(const ExpansionFeed& feed, FeedSizes& sizes) {
  sizes = {};
  Real distributor_pressure;
  Status status;
  size_distributor(feed, sizes, distributor_pressure, status);
  const bool good = status == 0 || status == feed_status::weak_distributor;
  // Kept now, as size_feed_nozzle overwrites the status. A line that takes too much later wins
  // over a weak distributor.
  const FeedFinding so_far =
      status == feed_status::weak_distributor ? FeedFinding::weak_distributor : FeedFinding::good;
  if (good) size_feed_nozzle(feed, distributor_pressure, sizes, status);
  switch (status) {
    case 0:
      return so_far;
    case feed_status::line_takes_too_much:
      return FeedFinding::low_valve_share;
    default:
      // The distributor may have been sized already; its values must go too.
      sizes = {};
      return FeedFinding::outside_limits;
  }
}

void size_distributor(const ExpansionFeed& feed, FeedSizes& sizes, Real& inlet_pressure, Status& status) {
  constexpr int most_sizes = 20;
  constexpr double least_drop = 80000;  // Pa; below it the orifices don't share the flow evenly
  const records::SlotScope plant_slot(medium_slot_of::plant);
  // With two passes half of the tubes are fed, so 60 tubes count as 30. A single tube with two
  // passes gives 0 and ends like a missing input.
  const int fed_tubes = feed.passes == 2 ? feed.tubes / 2 : feed.tubes;
  inlet_pressure = 0;
  status = feed_status::no_properties;
  if (fed_tubes < 1 || !(feed.mass_flow > 0) || !(feed.pressure > 0)) return;
  double drop = first_guess;
  for (int pass = 0; pass < most_passes; ++pass) {
    const Mixture mixture = expand(feed, feed.pressure + drop, status);
    if (status != 0) return;
    int size = 0;
    double diameter, found;
    // Tries 1.1 mm, 1.2 mm and so on up to 3.0 mm until the drop is below 80000 Pa; the last size
    // is taken whatever its drop.
    do {
      ++size;
      diameter = 0.001 + 0.0001 * size;
      found = mixture.drop(mixture.velocity(feed.mass_flow, fed_tubes * circle_area(diameter)));
    } while (found >= least_drop && size < most_sizes);
    if (std::abs(found - drop) < close_enough) {
      // Size 1 means that even the narrowest orifice takes less than 80000 Pa at this flow.
      status = size == 1 ? feed_status::weak_distributor : 0;
      sizes.orifice_diameter = Real(diameter);
      sizes.distributor_drop = Real(found / 100000);
      inlet_pressure = Real(feed.pressure + found);
      return;
    }
    drop = found;
  }
  status = feed_status::not_settled;
}

void size_feed_nozzle(const ExpansionFeed& feed, Real distributor_pressure, FeedSizes& sizes, Status& status) {
  const records::SlotScope plant_slot(medium_slot_of::plant);
  const std::optional<double> before_valve = liquid_pressure(feed);
  status = feed_status::no_properties;
  if (!before_valve) return;
  // With 900000 Pa available and 80000 Pa in the distributor, the line may take 300000 - 80000 =
  // 220000 Pa.
  const double available = *before_valve - feed.pressure,
               distributor_drop = double(distributor_pressure) - feed.pressure;
  // Two thirds and more of the pressure are the valve's.
  const FeedLine line = choose_line(feed, distributor_pressure, available / 3 - distributor_drop, status);
  const double taken = distributor_drop + line.drop;
  // If the widest line still took 250000 Pa in that case, the valve would keep 100 - 100 * 330000
  // / 900000 = 63.3 %. The sizes are filled in for this status too.
  if (status == feed_status::line_takes_too_much) sizes.valve_share = Real(100 - 100 * taken / available);
  if (status != 0 && status != feed_status::line_takes_too_much) return;
  sizes.nozzle_diameter = Real(line.diameter);
  sizes.nozzle_velocity = Real(line.velocity);
  sizes.nozzle_inlet_pressure = Real(distributor_pressure + line.drop);
  sizes.valve_pressure_drop = Real(available - taken);
}

void find_critical_velocity(Int refrigerant, Real celsius, Real mass_flow, Real quality, Real diameter,
                            CriticalFlow& flow, Status& status) {
  flow = {};
  // Reads the medium slot that is current; size_feed_nozzle has made it the plant's before its
  // search comes here.
  const TwoPhaseFlow two_phases(refrigerant, celsius, quality, status);
  if (status != 0) return;
  flow.pressure = Real(two_phases.pressure);
  flow.velocity = Real(two_phases.critical_velocity);
  flow.pattern = two_phases.pattern(mass_flow, diameter);
  // Regimes 1 to 4 give a status other than 0 but still leave pressure, velocity and pattern in
  // `flow`.
  status = regime_status[find_flow_regime(flow.pattern)];
}

Int find_flow_regime(const FlowPattern& pattern) {
  const double x = pattern.abscissa, y = pattern.ordinate;
  const double fall = std::pow(x, -0.9), log_x = std::log(x);
  // The tests must keep their order, as a later one takes for granted that the earlier ones
  // failed. At abscissa 1 the limits are 273040, 84000 and 19732: an ordinate of 300000 gives 4,
  // 100000 gives 0, 50000 gives 1 and 10000 gives 2. Regime 3 can't occur there, since the right
  // side of its test never falls below about 129.
  if (y >= 178776 * fall + 94264) return 4;
  if (x > 9.028575e13 * std::pow(y, 0.2373 * std::log(y) - 5.0878)) return 3;
  if (y >= 55000 * fall + 29000) return 0;
  return y >= 19732.078 * std::pow(x, log_x * (0.03256 * log_x - 0.05516) - 0.6251) ? 1 : 2;
}

}  // namespace exchanger
