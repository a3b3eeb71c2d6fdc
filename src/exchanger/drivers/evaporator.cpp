#include "exchanger/drivers/evaporator.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/media.h"
#include "exchanger/common/positions.h"
#include "exchanger/drivers/plant_balance.h"
#include "exchanger/outside/plate_and_shell_route.h"
#include "exchanger/outside/plate_route.h"
#include "exchanger/two_phase/cascade_exchanger.h"
#include "exchanger/two_phase/finned_evaporator.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "exchanger/vessels/separator_vessel.h"
#include "records/exchanger_data.h"
#include "records/exchanger_engine_settings.h"
#include "records/exchanger_results.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/progress.h"
#include "records/stage_data.h"

namespace exchanger {

namespace {

using records::Stage;

constexpr int refrigerant_side = 0, cold_side = 1;  // of the result, of the limits

namespace message = records::message;
namespace message_slot = records::message_slot;

constexpr Real most_head_adjustment = 10;  // K; a head that is still too small lacks for the column itself
constexpr Real settled = 0.1f;             // K

constexpr records::Messages messages{message_slot::evaporator};

const records::ExchangerEntry& entry() {
  return entry_of(Position::evaporator);
}
records::TwoPhaseDuty& unit_duty() {
  return records::unit_equipment.evaporator;
}
bool is_dry_expansion() {
  return entry().is_dry_expansion();
}
bool is_flooded() {
  return entry().is_flooded();
}

/// The liquid in front of the expansion valve.
Real liquid_temperature() {
  const auto& [high, low] = records::stage_data.stage;
  if (records::lowest_stage() == Stage::low) return low.condensing_temperature + low.liquid_subcooling;
  // An economizer cools the liquid further than condenser and subcooler.
  if (high.economizer_mode != records::economizer::none && high.economizer_liquid_temperature != 0)
    return high.economizer_liquid_temperature;
  return high.condensing_temperature - high.liquid_subcooling;
}

/// The duty of one unit for the present state of the plant; `reduction` lowers the capacity of a retry.
void fill_duty(const EvaporatorCall& call, Real reduction, records::TwoPhaseDuty& duty) {
  const auto& stage = records::stage_data.stage[records::lowest_stage()];
  const Real units = units_of(duty.number);
  if (without_compressor()) {
    duty.capacity /= units;
  } else {
    const Real load = stage.cooling_capacity - records::exchanger_data.rectifier.heat_load;
    duty.capacity = load / units / reduction;
    duty.liquid_temperature = liquid_temperature();
    duty.superheat = stage.suction_superheat - stage.suction_line_superheat;
  }
  if (call.final_rating) duty.saturation_temperature = stage.evaporating_temperature;
  duty.flow /= units;
  duty.reference_temperature = call.reference_temperature;
  duty.companion_value = call.companion_value;
  duty.separator_loss = 0;
}

Status rate_cascade(Real reduction, records::TwoPhaseDuty& duty) {
  auto& block = records::unit_definition.cascade.evaporator;
  const Real units = units_of(block.number);
  const auto& stage = records::stage_data.stage[records::lowest_stage()];
  if (without_compressor()) {
    block.capacity /= units;
  } else {
    block.capacity = (stage.cooling_capacity - records::exchanger_data.rectifier.heat_load) / units / reduction;
    block.evaporating_temperature = stage.evaporating_temperature;
  }
  Status status = 0;
  rate_cascade_exchanger(CascadePlace::evaporator, status);
  block.capacity *= units * reduction;  // the whole duty, which a failure shows
  block.hot_flow *= units;
  duty.saturation_temperature = block.evaporating_temperature;
  return status;
}

/// Rates the evaporator as it is built. Afterwards `duty` holds capacity and flow of all units. `adjustment` K is what
/// the compressor sucks below the evaporating temperature that is found.
Status rate_by_route(Real reduction, Real adjustment, records::TwoPhaseDuty& duty) {
  const auto route = evaporator_route(entry());
  if (route != TwoPhaseRoute::cascade) clear_unknown(Position::evaporator, duty);
  Status status = 0;
  switch (route) {
    case TwoPhaseRoute::special:
      rate_finned_evaporator(duty, status);  // answers for all units
      return status;
    case TwoPhaseRoute::separator:
      check_separator_vessel(entry().type_code, duty,
                             records::exchanger_results.definition[result_index(Position::evaporator)], status);
      break;
    case TwoPhaseRoute::cascade:
      return rate_cascade(reduction, duty);
    case TwoPhaseRoute::plate:
      rate_plate_evaporator(status);
      if (status == 0) return status;  // it has answered for all units
      break;
    case TwoPhaseRoute::plate_and_shell:
      rate_plate_and_shell(Position::evaporator, status);
      break;
    case TwoPhaseRoute::shell_and_tube: {
      // A stronger brine takes less heat, which makes the refrigerant colder: for that temperature it would run away.
      auto& brine_must_stand = records::exchanger_engine_settings.brine_must_stand;
      if (!without_compressor())
        brine_must_stand = records::stage_data.stage[records::lowest_stage()].evaporating_temperature;
      MediumLimits limits;
      rate_two_phase_exchanger(Position::evaporator, duty, adjustment, limits, status);
      brine_must_stand.reset();
      // The engine answers for the outlet of a built-in separator, whose loss a plant counts with its suction line.
      if (!without_compressor()) duty.saturation_temperature += duty.separator_loss;
      break;
    }
    default:
      return engine_status::failed;
  }
  duty.capacity *= units_of(duty.number);
  duty.flow *= units_of(duty.number);
  return status;
}

/// A dry evaporator can't warm the gas to more than nearly the inlet of what it cools. A limit that was met on the way
/// to the balance is forgotten, or the answer would depend on that way.
void limit_superheat(Real wanted, records::TwoPhaseDuty& duty) {
  const Real limit = is_dry_expansion() ? 0.9f * (duty.inlet_temperature - duty.saturation_temperature) : 999.0f;
  duty.superheat = std::min(wanted, limit);
}

/// Water that leaves below 0 °C is ice. The error fails the unit where it stands; on the way there it counts for
/// nothing. In a dry evaporator it may freeze to the wall as soon as the refrigerant is that cold; plates have a note
/// of their own for that.
void judge_freezing(TwoPhaseRoute route, const records::TwoPhaseDuty& duty) {
  const bool has_liquid = route != TwoPhaseRoute::cascade && route != TwoPhaseRoute::separator;
  if (has_liquid && media::can_freeze(duty.medium) && duty.outlet_temperature < duty.reference_temperature)
    messages.raise(message::evaporator::medium_freezes);
  const bool has_tubes = route == TwoPhaseRoute::shell_and_tube || route == TwoPhaseRoute::special;
  if (has_tubes && is_dry_expansion())
    messages.raise_if(duty.medium == records::medium::water && duty.saturation_temperature < 0,
                      message::evaporator::freezing_risk);
}

/// Moves the stage towards what the evaporator found. True when the unit has to be computed again.
bool move_stage(EvaporatorCall& call, records::TwoPhaseDuty& duty) {
  const Stage stage = records::lowest_stage();
  Real& evaporating = records::stage_data.stage[stage].evaporating_temperature;
  // The compressor works at what the loss in the liquid separator leaves: that is what both have to agree on.
  const Real loss_before = call.suction_loss[stage], loss = duty.separator_loss;
  const Real assumed = evaporating - loss_before, answered = duty.saturation_temperature - loss;
  call.suction_loss[stage] = loss;
  const bool agree = std::fabs(answered - assumed) < settled || call.evaporating.is_at_jump();
  const bool loss_stands = std::fabs(loss - loss_before) < settled || call.evaporating.is_at_jump();
  if (!agree) {
    evaporating = call.evaporating.next(assumed, answered) + loss;
  } else if (!loss_stands) {
    evaporating = assumed + loss;
  } else {
    call.evaporating.settle();
    duty.saturation_temperature = evaporating;
    records::unit_definition.cascade.evaporator.evaporating_temperature = evaporating;
  }
  const Real change = std::fabs(duty.superheat - call.last_superheat[stage]);
  if (call.trace) records::trace_iteration(trace_code::change, change, 0);
  call.last_superheat[stage] = duty.superheat;
  return !agree || !loss_stands || change > settled;
}

/// An evaporator that is too big for the plant makes the compressor suck at a lower temperature. True when the
/// adjustment has grown.
bool adjust(EvaporatorCall& call, bool head_too_small) {
  if (is_dry_expansion()) {
    const bool valve_problem = messages.has(message::evaporator::valve_difference_below_10) ||
                               messages.has(message::evaporator::valve_difference_below_6);
    if (valve_problem) call.adjustment += 0.5f;
    if (call.adjustment >= 4) {
      messages.raise(message::evaporator::far_too_big);
    } else if (call.adjustment > 0) {
      messages.raise(message::evaporator::too_big);
    }
    return valve_problem;
  }
  if (!is_flooded()) return false;
  if (head_too_small) call.adjustment += 1.0f;
  if (call.adjustment > 0.001f) {
    messages.raise(message::evaporator::reduced_by_liquid_head);
  }
  return head_too_small;
}

void clear_adjustment_messages(Real adjustment) {
  if (is_dry_expansion()) {
    if (adjustment < 4) messages.clear(message::evaporator::far_too_big);
    if (adjustment < 0.1f) messages.clear(message::evaporator::too_big);
  } else if (is_flooded() && adjustment < 0.01f) {
    messages.clear(message::evaporator::reduced_by_liquid_head);
  }
}

/// Whether the refrigerant loses more pressure in the plate evaporator than the liquid above it can give.
bool head_is_too_small(const EvaporatorCall& call) {
  if (call.final_rating || !is_flooded() || entry().construction != records::Construction::plate) return false;
  const Real liquid_head = records::exchanger_data.position.evaporator.max_pressure_loss[cold_side];  // m; 0 = any
  return liquid_head > 0 && result_of(Position::evaporator).pressure_head[refrigerant_side] > liquid_head + 0.001f;
}

}  // namespace

DriverAnswer rate_evaporator(EvaporatorCall& call) {
  records::message_register.current_message_slot = message_slot::evaporator;
  if (leave_before(PlantStep::evaporator, 'E')) return DriverAnswer::come_back;
  messages.clear(message::evaporator::medium_freezes);
  clear_adjustment_messages(call.adjustment);
  clear_pressure_drops(result_of(Position::evaporator));

  auto& [high, low] = records::stage_data.stage;
  const Real rectifier_gain = records::exchanger_data.rectifier.subcooling_gain;
  if (records::lowest_stage() == Stage::high) {
    high.liquid_subcooling += rectifier_gain;
  } else {
    low.liquid_subcooling -= rectifier_gain;
  }
  if (without_compressor()) call.adjustment = 0;

  auto& duty = unit_duty();
  const auto route = evaporator_route(entry());
  const bool given_plates = route == TwoPhaseRoute::plate && !call.final_rating;
  const bool may_reduce =
      !without_compressor() && (route == TwoPhaseRoute::shell_and_tube || route == TwoPhaseRoute::special ||
                                route == TwoPhaseRoute::cascade || given_plates);
  const DutyTaken taken = rate_as_much_as_possible(Position::evaporator, may_reduce, call.trace, [&](Real reduction) {
    fill_duty(call, reduction, duty);
    return rate_by_route(reduction, call.adjustment, duty);
  });
  if (taken == DutyTaken::none) return DriverAnswer::failed;
  judge_freezing(route, duty);

  if (call.trace) records::trace_iteration(trace_code::evaporating_temperature, duty.saturation_temperature, 0);
  if (without_compressor()) return DriverAnswer::accepted;
  limit_superheat(call.superheat, duty);
  if (taken == DutyTaken::part) {
    // The compressor gives more than the evaporator can take.
    Real& evaporating = records::stage_data.stage[records::lowest_stage()].evaporating_temperature;
    const Real loss = call.suction_loss[records::lowest_stage()];
    evaporating = call.evaporating.retreat(evaporating - loss, -retry_temperature_step) + loss;
    return repeat_from(PlantStep::unit_pass);
  }

  const Real assumed = records::stage_data.stage[records::lowest_stage()].evaporating_temperature;
  if (has_no_balance(call.evaporating, assumed, duty.saturation_temperature)) return DriverAnswer::failed;
  bool repeat = move_stage(call, duty);
  if (!call.full_load) {
    call.adjustment = 0;
  } else {
    if (call.unit_pass <= 1) repeat = true;
    if (!repeat && call.adjustment >= most_head_adjustment && head_is_too_small(call)) {
      messages.raise(message::evaporator::head_never_suffices);
      return DriverAnswer::failed;
    }
    // On the way to the balance the differences say nothing yet.
    if (!repeat && adjust(call, head_is_too_small(call)))
      return repeat_from(has_compressor(Stage::high) ? PlantStep::high_stage : PlantStep::low_stage);
  }
  return repeat ? repeat_from(PlantStep::unit_pass) : DriverAnswer::accepted;
}

}  // namespace exchanger
