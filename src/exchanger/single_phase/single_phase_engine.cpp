/*
 * Rates one exchanger for a duty record, writes the results back and reports findings in the
 * message slot of its position. Old messages are cleared first; then the rating runs, both sides
 * are stored, and vibration, nozzles and verdicts are worked out. A failure in rating or storing
 * raises its error and skips those later steps. The order matters: storing can mark a side as
 * changing phase, which the verdicts read, and the nozzle step fills velocities in the geometry
 * that is filed last. The effectiveness function stands apart and uses no records.
 */
#include "exchanger/single_phase/single_phase_engine.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "exchanger/checks/nozzle_velocities.h"
#include "exchanger/checks/tube_vibration.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/single_phase/single_phase_rating.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/poller_state.h"
#include "records/unit_results.h"

namespace exchanger {
namespace {

namespace medium = records::medium;
namespace oil_cooling = records::oil_cooling;
namespace message = records::message;
using records::Message;
using records::Messages;

// Clears first, so that a warning from an earlier rating goes away when the limits are kept.
void warn_of_limits(const Messages& messages, bool broken, Message warning, const SinglePhaseSide& side) {
  messages.clear(warning);
  if (broken) messages.raise(warning, {side.lowest, side.span});
}

// A status that is not in this table raises no error message in `report_failure`.
constexpr struct {
  Status status;
  Message error;
} failure_errors[] = {
    {single_phase_status::input, message::subcooler::input},
    {single_phase_status::other_construction, message::subcooler::tube_data},
    {single_phase_status::first_outside_limits, message::subcooler::primary_data},
    {single_phase_status::second_outside_limits, message::subcooler::secondary_data},
    {single_phase_status::wrong_tube_side, message::subcooler::side_invalid},
    {single_phase_status::no_convergence, message::subcooler::iteration},
    {single_phase_status::correlation_failed, message::subcooler::transfer},
    {single_phase_status::first_without_oil_data, message::subcooler::primary_solution},
    {single_phase_status::second_without_oil_data, message::subcooler::secondary_solution},
    {single_phase_status::no_design_velocity, message::subcooler::no_design_flow},
};

// Done up front because a failing rating returns before the later checks. The exchanger status is
// reset as a whole, not just for one position.
void forget_last_rating(const Messages& messages) {
  for (const auto& failure : failure_errors) messages.clear(failure.error);
  messages.clear(message::subcooler::medium_limits);
  messages.clear(message::subcooler::vibration_not_analysed);
  messages.clear(message::subcooler::low_reynolds_in_tubes);
  messages.clear(message::subcooler::low_reynolds_in_shell);
  std::ranges::fill(records::unit_results.exchanger_status, 0);
}

void report_failure(const Messages& messages, const SinglePhaseRating& rating, Status status) {
  const auto found = std::ranges::find(failure_errors, status, [](const auto& f) { return f.status; });
  if (found != std::end(failure_errors)) messages.raise(found->error);
  if (status != single_phase_status::first_outside_limits && status != single_phase_status::second_outside_limits)
    return;
  // Relies on the two limit statuses being consecutive, so that the difference is the side's
  // index, 0 or 1.
  const SinglePhaseSide& side = rating.side[status - single_phase_status::first_outside_limits];
  messages.raise(message::subcooler::medium_limits, {side.lowest, side.span, side.highest});
}

/// Pressure drop of one side in the unit that its medium has in the duty record. False when a refrigerant's cannot be
/// turned into kelvin.
bool store_pressure_drop(SinglePhaseSide& side, Real head, Real& pressure_drop, Real& highest) {
  const double pascal = head * double(side.state.fluid.density) * gravity;
  pressure_drop = head;
  if (medium::is_refrigerant(side.medium)) {
    // The loss expressed as the fall of the saturation temperature. The negated test below also
    // catches NaN.
    const double kelvin = pascal * side.saturation_slope();
    if (!(kelvin > 0)) return false;
    highest = pressure_drop = Real(kelvin);
    const double saturation = side.reference - kelvin;
    const bool vapour_in = side.inlet > side.reference;
    // Vapour condenses if the lowered saturation temperature is still above its outlet; liquid
    // boils if it falls below its outlet. A liquid with reference 40 °C, inlet 35 °C and outlet 30
    // °C boils at a loss of 12 K, as 28 is below 30. An inlet exactly at the reference marks
    // nothing.
    if (vapour_in ? saturation > side.outlet : side.inlet < side.reference && saturation < side.outlet)
      side.changed_phase = true;
  } else if (medium::is_air(side.medium)) {
    highest = head;
    pressure_drop = Real(pascal);
  }
  // Comes last, so it replaces kelvin and metres alike, while `highest` keeps what it got above.
  if (records::poller_state.options.pressure_unit_switch == 1) pressure_drop = Real(pascal);
  return true;
}

/// Writes what was found on one side into the duty record. False as `store_pressure_drop`.
bool store_side(SinglePhaseRating& rating, int i, records::SinglePhaseDuty& duty,
                records::PositionResult& position_result) {
  // Not const, since storing the pressure drop may set `changed_phase`.
  SinglePhaseSide& side = rating.side[i];
  const FluidProperties& fluid = side.state.fluid;
  duty.reference_temperature[i] = side.reference;
  duty.companion_value[i] = side.companion;
  duty.flow_kind[i] = side.flow_kind;
  duty.flow[i] = side.flow;
  duty.inlet_temperature[i] = side.inlet;
  duty.outlet_temperature[i] = side.outlet;
  duty.heat_capacity[i] = fluid.heat_capacity;
  duty.density[i] = fluid.density;
  duty.conductivity[i] = fluid.conductivity;
  duty.viscosity[i] = fluid.viscosity;
  duty.mean_temperature[i] = side.state.temperature;
  duty.velocity[i] = rating.films.velocity[i];
  duty.reynolds[i] = rating.films.reynolds[i];
  duty.lowest_temperature[i] = side.lowest;
  duty.largest_difference[i] = side.span;
  duty.highest_temperature[i] = side.highest;
  const Real head = rating.films.head[i];
  // Here always in m and kPa, whatever unit the duty record uses.
  position_result.pressure_head[i] = head;
  position_result.pressure_drop[i] = Real(head * fluid.density * gravity / 1000);
  return store_pressure_drop(side, head, duty.pressure_drop[i], duty.rated_pressure_drop(i));
}

void check_vibration(const Messages& messages, const SinglePhaseRating& rating, Position position, Int tube_side) {
  // Tube side 1 gives the indices 0 and 1, tube side 2 gives 1 and 0.
  const SinglePhaseSide &in_tubes = rating.side[tube_side - 1], &around = rating.side[2 - tube_side];
  const auto check = [&](FlowPlace place, const SinglePhaseSide& side, int index) -> VibrationResult {
    // A medium lighter than the lightest liquid is not analysed and yields an empty result.
    if (side.state.fluid.density < media::lightest_liquid) return {};
    const FluidProperties &tube_fluid = in_tubes.state.fluid, &shell_fluid = around.state.fluid;
    return check_tube_vibration(rating.apparatus, position,
                                {place, rating.films.velocity[index], side.state.volume_flow, tube_fluid.density,
                                 shell_fluid.density, shell_fluid.viscosity / shell_fluid.density});
  };
  using Finding = VibrationFinding;
  const VibrationResult tubes = check(FlowPlace::tubes, in_tubes, tube_side - 1);
  const VibrationResult shell = check(FlowPlace::shell, around, 2 - tube_side);
  messages.raise_if(tubes.not_analysed || shell.not_analysed, message::subcooler::vibration_not_analysed);
  messages.raise_if(tubes.finding == Finding::too_slow_in_hard_tubes || tubes.finding == Finding::too_slow_in_tubes,
                    message::subcooler::too_slow_in_tubes, tubes.limit);
  messages.raise_if(tubes.finding == Finding::too_fast_in_tubes, message::subcooler::too_fast_in_tubes, tubes.limit);
  messages.raise_if(shell.finding == Finding::too_slow_in_shell, message::subcooler::too_slow_in_shell, shell.limit);
  messages.raise_if(shell.finding == Finding::too_fast_in_shell, message::subcooler::too_fast_in_shell, shell.limit);
  // Thick oil damps the tubes more than the analysis knows.
  const SinglePhaseSide& hot = rating.side[hot_side];
  const bool vibrates = shell.finding == Finding::tubes_vibrate;
  // The hot side is asked whether it flows in the tubes or around them.
  if (vibrates && medium::is_oil(hot.medium) && hot.state.fluid.viscosity >= 0.002f) return;
  messages.raise_if(vibrates, message::subcooler::tubes_vibrate);
  messages.raise_if(tubes.finding == Finding::no_tube_limits || shell.finding == Finding::no_shell_limits ||
                        tubes.not_checked || shell.not_checked,
                    message::subcooler::speeds_not_checked);
}

void find_nozzles(const Messages& messages, SinglePhaseRating& rating, Position position,
                  records::SinglePhaseDuty& duty) {
  const auto& stages = records::stage_data.stage;
  // An oil cooler counts as cooled by refrigerant in every mode but water. All other positions
  // give false and so get the mark.
  const bool refrigerant_cooled =
      (position == Position::high_oil_cooler && stages.high.oil_cooling_mode != oil_cooling::water) ||
      (position == Position::low_oil_cooler && stages.low.oil_cooling_mode != oil_cooling::water);
  if (!refrigerant_cooled) records::mark_single_phase(rating.apparatus.definition.designation);
  NozzleFlows flows;
  flows.flow_factor = duty.number;
  flows.tube_side = duty.tube_side;
  flows.vapour_temperature = rating.side[hot_side].outlet;
  for (int i = 0; i < 2; ++i) {
    flows.flow_kind[i] = rating.side[i].flow_kind;
    flows.flow[i] = rating.side[i].flow;
    flows.density[i] = rating.side[i].state.fluid.density;
  }
  report_nozzle_finding(messages.slot, find_nozzle_velocities(rating.apparatus, flows));
  std::ranges::copy(rating.apparatus.geometry.nozzle_velocity, duty.nozzle_velocity);
}

SideVerdict phase_verdict(const SinglePhaseSide& side) {
  // Phase 1 is reported as vapour for a refrigerant; for other media it counts as outside the
  // limits.
  if (side.phase != 1) return SideVerdict::fine;
  return medium::is_refrigerant(side.medium) ? SideVerdict::vapour : SideVerdict::outside_limits;
}

SideVerdict regime_verdict(FlowRegime regime) {
  switch (regime) {
    case FlowRegime::slow_in_finned_tubes:
      return SideVerdict::slow_in_finned_tubes;
    case FlowRegime::slow_around_tubes:
      return SideVerdict::slow_around_tubes;
    case FlowRegime::viscous_in_tubes:
      return SideVerdict::viscous_in_tubes;
    case FlowRegime::water_between_regimes:
      return SideVerdict::water_between_regimes;
    // `convection_outside_range` lands here too: it changes no verdict and has a message of its
    // own in `judge_sides`.
    default:
      return SideVerdict::fine;
  }
}

// Later findings overwrite earlier ones in the verdict, and most messages follow from its final
// value, so each side shows one of these causes at a time.
void judge_sides(const Messages& messages, const SinglePhaseRating& rating, Int tube_side, SideVerdict (&verdict)[2]) {
  using enum SideVerdict;
  const SinglePhaseSide &hot = rating.side[hot_side], &cold = rating.side[cold_side],
                        &in_tubes = rating.side[tube_side - 1];
  SideVerdict& second = verdict[cold_side] = phase_verdict(cold);
  // Water in the tubes may be on either side, yet its verdict is filed with the cold side. It
  // replaces `vapour` but not `outside_limits`.
  if (second != outside_limits && in_tubes.medium == medium::water && in_tubes.coldest() < 1)
    second = water_near_freezing;
  // Overrides everything before it, even broken limits, whose warning is then cleared by the next
  // call.
  if (hot.changed_phase || cold.changed_phase) second = changes_phase;
  warn_of_limits(messages, second == outside_limits, message::subcooler::secondary_outside_limits, cold);
  messages.raise_if(second == vapour, message::subcooler::secondary_is_vapour);
  messages.raise_if(second == water_near_freezing, message::subcooler::wall_too_cold, in_tubes.coldest());
  messages.raise_if(second == changes_phase, message::subcooler::medium_changes_phase);

  const FlowRegime regime = rating.films.regime;
  SideVerdict& first = verdict[hot_side] = phase_verdict(hot);
  // A flow regime outranks `vapour` but not broken limits.
  if (first != outside_limits && regime_verdict(regime) != fine) first = regime_verdict(regime);
  warn_of_limits(messages, first == outside_limits, message::subcooler::primary_outside_limits, hot);
  messages.raise_if(first == vapour, message::subcooler::primary_is_vapour);
  messages.raise_if(first == slow_in_finned_tubes, message::subcooler::low_reynolds_in_tubes);
  messages.raise_if(first == slow_around_tubes, message::subcooler::low_reynolds_in_shell, rating.films.regime_limit);
  messages.raise_if(first == viscous_in_tubes, message::subcooler::high_prandtl_in_tubes);
  messages.raise_if(first == water_between_regimes, message::subcooler::between_regimes);
  messages.raise_if(regime == FlowRegime::convection_outside_range, message::subcooler::outside_correlation, 4);
  messages.clear(message::subcooler::heat_outside_limits);
  messages.clear(message::subcooler::loss_outside_limits);
}

}  // namespace

// With 0, `rate_single_phase_exchanger` stops before it touches any record. The oil cooler trains
// file their nozzle findings in the same slots.
Int rating_slot(Position position) {
  switch (position) {
    case Position::subcooler:
    case Position::high_superheater:
    case Position::low_superheater:
      return find_position(position)->message_slot;
    case Position::desuperheater:
      return records::message_slot::desuperheater_gas_zone;
    case Position::high_oil_cooler:
      return records::message_slot::high_stage_oil_cooler_by_water;
    case Position::low_oil_cooler:
      return records::message_slot::low_stage_oil_cooler_by_water;
    default:
      return 0;
  }
}

void rate_single_phase_exchanger(Position position, records::SinglePhaseDuty& duty, SideVerdict (&verdict)[2],
                                 Status& status) {
  // Both outputs are set before the first return, so a position without a slot answers `fine`
  // twice and status `input`.
  verdict[hot_side] = verdict[cold_side] = SideVerdict::fine;
  status = single_phase_status::input;
  const Messages messages{rating_slot(position)};
  if (messages.slot == 0) return;
  forget_last_rating(messages);
  const int place = result_index(position);
  auto& position_result = records::oil_equipment_results.position[place];
  clear_pressure_drops(position_result);
  // A failed rating thus leaves no capacity from an earlier one.
  duty.capacity = 0;
  duty.pass_count = 0;

  SinglePhaseRating rating(position, duty);
  status = rating.run();
  const bool tubes_hold_side_1 = duty.tube_side == 1;
  // Written before the status is tested, so they are replaced after a failed rating too.
  duty.film_coefficient[hot_side] = tubes_hold_side_1 ? rating.films.tube : rating.films.shell;
  duty.film_coefficient[cold_side] = tubes_hold_side_1 ? rating.films.shell : rating.films.tube;
  duty.pass_count = rating.passes;
  // The first failure ends the loop; if it is the second side's, the first side is already stored.
  for (int i = 0; i < 2 && status == 0; ++i)
    if (!store_side(rating, i, duty, position_result)) status = single_phase_status::outside_limits(i);
  if (status != 0) return report_failure(messages, rating, status);

  duty.capacity = Real(rating.duty);
  duty.overall_k = Real(rating.overall_k);
  duty.mean_temperature_difference = Real(rating.mean_difference);
  check_vibration(messages, rating, position, duty.tube_side);
  find_nozzles(messages, rating, position, duty);
  judge_sides(messages, rating, duty.tube_side, verdict);
  // The sides go to entries 1 and 3; the others stay 0 from the reset.
  for (int i = 0; i < 2; ++i) records::unit_results.exchanger_status[2 * i + 1] = rating.side[i].phase;
  records::exchanger_results.geometry[place] = rating.apparatus.geometry;
}

// The answer is an effectiveness only with status 0. It refers to the stream with the smaller flow
// heat capacity, which comes back in `smaller_rate` in kW/K.
Real exchanger_effectiveness(Int tube_side, Int passes, Real overall_k, Real area, const HeatStream (&stream)[2],
                             Real& smaller_rate, Status& status) {
  const auto rate = [&stream](int i) {  // W/K
    return double(stream[i].volume_flow) * stream[i].density * stream[i].heat_capacity * 1000;
  };
  double rates[] = {rate(0), rate(1)};
  smaller_rate = 0;
  status = rates[0] > 0 && rates[1] > 0 && passes > 0 ? 0 : 1;
  if (status != 0) return Real(rates[0]);
  // This makes the second stream the smaller one, at a ratio of 1 / 1.01 = 0.990.
  if (rates[0] == rates[1]) rates[0] = 1.01 * rates[1];  // the formulas divide by the difference
  const int smaller = rates[0] < rates[1] ? 0 : 1;
  const bool smaller_in_tubes = tube_side == smaller + 1;
  smaller_rate = Real(rates[smaller] / 1000);

  // The cap keeps exp(-units) a normal number, as exp(-700) is about 1e-304.
  const double units = std::min(700.0, double(overall_k) * area / rates[smaller]);  // of heat transfer
  const double ratio = rates[smaller] / rates[1 - smaller];
  const auto coth = [](double x) { return 1 / std::tanh(x); };
  if (passes % 2 == 1) {
    // Odd numbers of passes count as pure counterflow: 2 units at a ratio of 0.5 give e = 0.368
    // and 0.632 / 0.816 = 0.775.
    const double e = std::exp(-units * (1 - ratio));
    return Real((1 - e) / (1 - ratio * e));
  }
  if (passes == 2) {
    // The same 2 units at 0.5 give 2 / (1.5 + 1.386) = 0.693 with two passes.
    const double root = std::hypot(1, ratio);
    return Real(2 / (1 + ratio + root * coth(units * root / 2)));
  }
  // From here on the passes are even and at least 4. A double, because 2 / n in integers would be
  // 0.
  const double n = passes;
  double passes_term, shell_term;
  // With more than two passes it matters which stream is in the tubes. Both cases split the
  // inverse of the effectiveness into two terms.
  if (smaller_in_tubes) {
    const double root = std::hypot(ratio, 2 / n);
    // -expm1(-x) is 1 - exp(-x) without the loss of digits at small x. For n = 4, 2 units and a
    // ratio of 0.5 the terms are 0.616 and 0.831, so the answer is 1 / 1.446 = 0.691, just below
    // that of two passes.
    passes_term = 1 / -std::expm1(-units) + 1 / n - 2 / (n * -std::expm1(-2 * units / n));
    shell_term = (ratio + root * coth(root * units / 2)) / 2;
  } else {
    const double root = std::hypot(2 * ratio / n, 1);
    passes_term = (1 + root * coth(units * root / 2)) / 2;
    shell_term =
        ratio / -std::expm1(-ratio * units) + ratio / n - 2 * ratio / (n * -std::expm1(-2 * ratio * units / n));
  }
  return Real(1 / (passes_term + shell_term));
}

}  // namespace exchanger
