#include "exchanger/drivers/condenser.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/media.h"
#include "exchanger/common/positions.h"
#include "exchanger/drivers/plant_balance.h"
#include "exchanger/outside/evaporative_condenser.h"
#include "exchanger/outside/plate_and_shell_route.h"
#include "exchanger/outside/plate_route.h"
#include "exchanger/two_phase/cascade_exchanger.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/progress.h"
#include "records/stage_data.h"

namespace exchanger {

namespace {

using records::Stage;

constexpr int refrigerant_side = 0, coolant_side = 1;

constexpr Real least_capacity = 1.0f;    // kW, that exchangers in front leave to it
constexpr Real most_subcooling = 10.0f;  // K

constexpr records::Messages messages{records::message_slot::condenser};

const records::ExchangerEntry& entry() {
  return entry_of(Position::condenser);
}
const records::SinglePhaseDuty& subcooler_duty() {
  return records::stage_data.duty.subcooler;
}
const records::SinglePhaseDuty& desuperheater_duty() {
  return records::stage_data.duty.desuperheater;
}

/// The duty of one unit for the present state of the plant; `reduction` lowers the capacity of a retry.
void fill_duty(const CondenserCall& call, Real reduction, records::TwoPhaseDuty& duty) {
  const Real units = units_of(duty.number);
  const auto& high = records::stage_data.stage.high;
  if (has_compressor(Stage::high)) {
    const Real rejected = high.condenser_duty - desuperheater_duty().capacity - subcooler_duty().capacity;
    duty.capacity = std::max(rejected / units / reduction, least_capacity);
  } else {
    duty.capacity /= units;
  }
  if (call.final_rating) duty.saturation_temperature = high.condensing_temperature;
  duty.flow /= units;
  duty.reference_temperature = call.reference_temperature;
  duty.companion_value = call.companion_value;
}

/// A cascade unit without compressor in this circuit rejects the heat of its low stage.
Status rate_cascade(Real reduction, records::TwoPhaseDuty& duty) {
  auto& block = records::unit_definition.cascade.condenser;
  const Real units = units_of(block.number);
  if (without_compressor()) {
    block.capacity /= units;
  } else {
    const auto& stage = records::stage_data.stage[records::highest_stage()];
    block.capacity = stage.condenser_duty / units / reduction;
    block.condensing_temperature = stage.condensing_temperature;
  }
  Status status = 0;
  rate_cascade_exchanger(CascadePlace::condenser, status);
  block.capacity *= units * reduction;  // the whole duty, which a failure shows
  block.cold_flow *= units;
  duty.saturation_temperature = block.condensing_temperature;
  duty.subcooling = block.subcooling;
  return status;
}

/// Rates the condenser as it is built. Afterwards `duty` holds capacity and flow of all units.
Status rate_by_route(Real reduction, records::TwoPhaseDuty& duty) {
  const auto route = condenser_route(entry());
  const Real units = units_of(duty.number);
  if (route != TwoPhaseRoute::cascade && route != TwoPhaseRoute::evaporative) clear_unknown(Position::condenser, duty);
  Status status = 0;
  switch (route) {
    case TwoPhaseRoute::plate:
      rate_plate_exchanger(Position::condenser, status);
      if (status == 0) return status;  // it has answered for all units
      break;
    case TwoPhaseRoute::cascade:
      return rate_cascade(reduction, duty);
    case TwoPhaseRoute::evaporative:
      duty.capacity *= units;
      rate_evaporative_condenser(EvaporativeMode::rate, status);
      return status;
    case TwoPhaseRoute::plate_and_shell:
      rate_plate_and_shell(Position::condenser, status);
      break;
    case TwoPhaseRoute::shell_and_tube: {
      MediumLimits limits;
      rate_two_phase_exchanger(Position::condenser, duty, 0, limits, status);
      break;
    }
    default:
      return engine_status::failed;
  }
  duty.capacity *= units;
  duty.flow *= units;
  return status;
}

/// Moves the stage towards what the condenser found. True when the unit has to be computed again.
bool move_stage(Real subcooling_before, Real tolerance, base::Agreement& condensing, records::StageRecord& stage,
                records::TwoPhaseDuty& duty) {
  const Real difference = std::fabs(duty.saturation_temperature - stage.condensing_temperature);
  const bool stands =
      std::fabs(duty.subcooling - subcooling_before) < 0.5f && (difference < tolerance || condensing.is_at_jump());
  if (stands) {
    condensing.settle();
    duty.saturation_temperature = stage.condensing_temperature;
    records::unit_definition.cascade.condenser.condensing_temperature = stage.condensing_temperature;
  } else {
    stage.condensing_temperature = condensing.next(stage.condensing_temperature, duty.saturation_temperature);
  }
  return !stands;
}

/// Whether the desuperheater in front has been rated for another condenser than this one.
bool desuperheater_is_stale(const CondenserCall& call, const records::TwoPhaseDuty& duty) {
  if (!has_exchanger(Position::desuperheater)) return false;
  const auto& in_front = desuperheater_duty();
  if (call.ratings < 3) return true;
  if (std::fabs(duty.saturation_temperature - in_front.reference_temperature[refrigerant_side]) > 0.2f) return true;
  if (in_front.link_mode != records::water_link::series || in_front.link_percentage <= 0) return false;
  const Real difference = std::fabs(duty.flow - in_front.flow[coolant_side] * 100 / in_front.link_percentage);
  constexpr Real allowed = 0.1f;  // kg/s
  if (duty.flow_kind != records::flow_kind::volume) return difference > allowed;
  // The flow of a large plant that is stated in m³/s does not settle as closely as that.
  return difference * duty.density > std::max(allowed, 0.005f * duty.flow * duty.density);
}

}  // namespace

Real natural_subcooling(Real condensing, Real coolant_inlet) {
  const Real difference = condensing - coolant_inlet;
  return difference >= 5 ? std::min(0.5f * difference - 2.5f, most_subcooling) : 0.0f;
}

DriverAnswer rate_condenser(CondenserCall& call) {
  records::message_register.current_message_slot = records::message_slot::condenser;
  if (entry().type_code.blank()) return DriverAnswer::failed;
  if (leave_before(PlantStep::condenser, 'C')) return DriverAnswer::come_back;
  messages.clear(records::message::evaporator::medium_freezes);
  clear_pressure_drops(result_of(Position::condenser));
  // The plate route and the desuperheater feed back on each other: they settle within a wider band only.
  const Real tolerance = has_exchanger(Position::desuperheater) && call.ratings >= 3 &&
                                 entry().construction == records::Construction::plate
                             ? 1.1f
                             : 0.2f;

  auto& duty = records::unit_equipment.condenser;
  const auto route = condenser_route(entry());
  const Real subcooling_before = duty.subcooling;
  // The condenser of a cascade also takes the heat of a low stage alone.
  const bool given_plates = route == TwoPhaseRoute::plate && !call.final_rating;
  const bool may_reduce = route == TwoPhaseRoute::cascade
                              ? !without_compressor()
                              : (route == TwoPhaseRoute::shell_and_tube || given_plates) && has_compressor(Stage::high);
  const DutyTaken taken = rate_as_much_as_possible(Position::condenser, may_reduce, call.trace, [&](Real reduction) {
    fill_duty(call, reduction, duty);
    return rate_by_route(reduction, duty);
  });
  if (taken == DutyTaken::none) return DriverAnswer::failed;
  if (call.trace) records::trace_iteration(trace_code::condensing_temperature, duty.saturation_temperature, 0);
  if (taken == DutyTaken::part) {
    // The compressor rejects more than the condenser can take.
    Real& condensing = records::stage_data.stage[records::highest_stage()].condensing_temperature;
    condensing = call.condensing.retreat(condensing, retry_temperature_step);
    return repeat_from(PlantStep::unit_pass);
  }
  ++call.ratings;

  if (route != TwoPhaseRoute::cascade && route != TwoPhaseRoute::evaporative) {
    duty.subcooling =
        std::min(call.subcooling, natural_subcooling(duty.saturation_temperature, duty.inlet_temperature));
    // The suction superheater cools the liquid in its own way; its balance would not settle on a moving subcooling.
    if (has_exchanger(Position::high_superheater)) duty.subcooling = subcooling_before;
  }

  auto& [high, low] = records::stage_data.stage;
  const bool cascade_of_low_stage = route == TwoPhaseRoute::cascade && has_compressor(Stage::low);
  if (has_compressor(Stage::high) || cascade_of_low_stage) {
    auto& stage = has_compressor(Stage::high) ? high : low;
    if (has_no_balance(call.condensing, stage.condensing_temperature, duty.saturation_temperature)) {
      return DriverAnswer::failed;
    }
    if (move_stage(subcooling_before, tolerance, call.condensing, stage, duty)) {
      return repeat_from(PlantStep::unit_pass);
    }
  }
  if (desuperheater_is_stale(call, duty)) return repeat_from(PlantStep::desuperheater);
  if (route != TwoPhaseRoute::cascade) duty.liquid_temperature = duty.saturation_temperature - duty.subcooling;
  // On the way to the balance an inlet that is looked for may well be too cold.
  const bool has_liquid = route != TwoPhaseRoute::cascade && route != TwoPhaseRoute::evaporative;
  if (has_liquid &&
      media::is_ice(duty.medium, duty.inlet_temperature, call.reference_temperature, call.companion_value))
    messages.raise(records::message::evaporator::medium_freezes);
  return DriverAnswer::accepted;
}

}  // namespace exchanger
