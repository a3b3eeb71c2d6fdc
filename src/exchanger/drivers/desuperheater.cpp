/*
 * Rates the exchanger that cools the hot gas ahead of the condenser, one plant pass at a time. A
 * pass fills both sides of the duty from the stage, the condenser and the call, rates a single
 * unit, scales the result back to all units and caps the heat at what the high stage rejects. The
 * gas-side pressure drop decides whether the result stands: with a compressor a changed drop sends
 * the plant back to an earlier step, without one the rating is repeated here. The duty lives in
 * the shared stage data, so a pass starts from what the previous one left there.
 */
#include "exchanger/drivers/desuperheater.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/media.h"
#include "records/cycle_state.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "refrig/properties/cycle_properties.h"

namespace exchanger {

namespace {

// Both index the two-element arrays of the duty; the loop over sides in rate() relies on the same
// 0 and 1.
constexpr int gas_side = 0, coolant_side = 1;

namespace water_link = records::water_link;
namespace unknown = records::unknown;
namespace message = records::message;
using records::Messages;
using records::Stage;

constexpr int most_passes = 50;  // of a unit without compressor, which settles here

/// Before the condenser has been rated for the first time nobody knows the condensing temperature: the desuperheater
/// then only marks its place. A receiver is never rated.
bool has_to_wait(const DesuperheaterCall& call) {
  // One good condenser rating ends the waiting for good, and without a condenser there is nothing
  // to wait for.
  if (call.condenser_ratings != 0 || !has_exchanger(Position::condenser)) return false;
  if (!entry_of(Position::condenser).condenses()) return false;
  if (entry_of(Position::condenser).construction == records::Construction::shell_and_tube) return true;
  // A plate condenser is waited for only when its task is rating; with another selection letter
  // the desuperheater is rated at once.
  return entry_of(Position::condenser).is_plate_kind() &&
         records::exchanger_data.position.condenser.selection_letter == records::PlateTask::rating;
}

/// Side 1, the hot gas. False when its state could not be found.
bool fill_refrigerant_side(const DesuperheaterCall& call, records::SinglePhaseDuty& duty) {
  // With neither compressor nor condenser nothing here can supply the gas state, so the values
  // already in the duty stand.
  if (!has_compressor(Stage::high) && !has_exchanger(Position::condenser)) return true;
  const Int medium = records::refrigerant_selection.code;
  duty.medium[gas_side] = medium + records::medium::secondary_offset;
  duty.rating_unknown[gas_side] = unknown::outlet;
  duty.flow_kind[gas_side] = records::flow_kind::mass;
  duty.fouling[gas_side] = 0;
  if (has_compressor(Stage::high)) {
    duty.flow[gas_side] = call.refrigerant_flow;
    duty.inlet_temperature[gas_side] = records::stage_data.cycle.high.discharge_temperature;
    duty.reference_temperature[gas_side] = records::stage_data.stage.high.condensing_temperature;
    return true;
  }
  // Without a compressor the condenser's own record supplies the gas flow. This is a reference, so
  // the subcooling set below stays in that record.
  auto& condenser = records::unit_equipment.condenser;
  condenser.subcooling = 0.05f;
  // The latent heat is taken where the gas leaves.
  const Real leaving =
      duty.outlet_temperature[gas_side] != 0 ? duty.outlet_temperature[gas_side] : condenser.saturation_temperature;
  Real limit = 0;
  Status status = 0;
  refrig::compute_cycle_properties(medium, refrig::CycleInput::saturated(refrig::CycleMode::everything, leaving), limit,
                                   status);
  // The latent heat is the divisor of the next line, so zero or less must stop the rating here.
  if (status != 0 || records::cycle_state.value.latent_heat <= 0) return false;
  // A condenser capacity of 200 with a latent heat of 160 gives a flow of 1.25.
  duty.flow[gas_side] = condenser.capacity / records::cycle_state.value.latent_heat;
  duty.reference_temperature[gas_side] = condenser.saturation_temperature;
  return true;
}

/// Side 2. Linked ways 1 and 3 take the water that leaves the condenser.
void fill_secondary_side(const DesuperheaterCall& call, records::SinglePhaseDuty& duty) {
  duty.reference_temperature[coolant_side] = call.reference_temperature;
  duty.companion_value[coolant_side] = call.companion_value;
  // In other link modes, or without a condenser, the side keeps its own medium, flow and inlet;
  // only the two values from the call are renewed.
  if (!has_exchanger(Position::condenser) ||
      (duty.link_mode != water_link::series && duty.link_mode != water_link::same_temperatures))
    return;
  const auto& condenser = records::unit_equipment.condenser;
  duty.medium[coolant_side] = condenser.medium;
  duty.fouling[coolant_side] = condenser.fouling;
  duty.flow_kind[coolant_side] = condenser.flow_kind;
  // Just one of the two values describes the medium; the other is zeroed so that the value taken
  // from the call above does not linger beside it.
  const bool by_reference = condenser.definition_selector == records::defined_by::temperature;
  duty.reference_temperature[coolant_side] = by_reference ? condenser.reference_temperature : 0.0f;
  duty.companion_value[coolant_side] = by_reference ? 0.0f : condenser.companion_value;
  duty.inlet_temperature[coolant_side] = condenser.outlet_temperature;
  // In series the flow is a share of the condenser's: 10 at 30 percent gives 3, and the outlet is
  // what is looked for. With no condenser flow, or with equal temperatures only, the flow itself
  // becomes the unknown.
  if (duty.link_mode == water_link::series && condenser.flow > 0) {
    duty.flow[coolant_side] = condenser.flow * duty.link_percentage / 100;
    duty.rating_unknown[coolant_side] = unknown::outlet;
  } else {
    duty.rating_unknown[coolant_side] = unknown::flow;
  }
}

/// More heat than the stage rejects can't come out of its gas: the secondary side shrinks in proportion.
void limit_to_rejected_heat(records::SinglePhaseDuty& duty) {
  const Real rejected = records::stage_data.stage.high.condenser_duty;
  if (!has_compressor(Stage::high) || duty.capacity <= rejected || duty.capacity <= 0) return;
  // A rating of 100 against 80 rejected gives a share of 0.8. Water rated from 30 to 40 °C then
  // leaves at 38 if the outlet is unknown, or enters at 32 if the inlet is; an unknown flow of 2
  // becomes 1.6.
  const Real share = rejected / duty.capacity;
  const Real difference = duty.outlet_temperature[coolant_side] - duty.inlet_temperature[coolant_side];
  if (duty.rating_unknown[coolant_side] == unknown::flow) duty.flow[coolant_side] *= share;
  if (duty.rating_unknown[coolant_side] == unknown::inlet)
    duty.inlet_temperature[coolant_side] = duty.outlet_temperature[coolant_side] - difference * share;
  if (duty.rating_unknown[coolant_side] == unknown::outlet)
    duty.outlet_temperature[coolant_side] = duty.inlet_temperature[coolant_side] + difference * share;
  duty.capacity = rejected;
}

/// One rating. False when it failed.
bool rate(DesuperheaterCall& call, records::SinglePhaseDuty& duty) {
  // This has to come before clear_unknown: without a compressor it reads the gas outlet that the
  // previous pass found.
  if (!fill_refrigerant_side(call, duty)) return false;
  fill_secondary_side(call, duty);
  const Real units = units_of(duty.number);
  for (int side : {0, 1}) {
    clear_unknown(side, duty);
    // The engine rates one unit. Capacity and flows are multiplied back before the status is
    // looked at, so a failed rating also leaves whole-plant figures in the duty.
    duty.flow[side] /= units;
  }
  SideVerdict verdict[2];
  Status status = 0;
  rate_with_part_condensation(duty, call.split, call.trace, verdict, status);
  duty.capacity *= units;
  for (Real& flow : duty.flow) flow *= units;
  if (status != 0) return false;
  // With a reference of 40 °C an outlet of 40.05 counts as saturated, one of 40.2 does not.
  const bool leaves_saturated = duty.outlet_temperature[gas_side] < duty.reference_temperature[gas_side] + 0.1f;
  if (call.split.gas_share >= 0.989f && leaves_saturated) {
    Messages{records::message_slot::desuperheater}.raise(message::desuperheater::part_condensation);
  } else {
    Messages{records::message_slot::desuperheater}.clear(message::desuperheater::part_condensation);
  }
  // Kept to see whether the limit took effect: it leaves the capacity untouched when it does not
  // cut, so the exact comparison below is sound.
  const Real rated = duty.capacity;
  limit_to_rejected_heat(duty);
  // With its heat taken off the plant may condense cooler, and the medium enter warmer. Where the plant stands, this
  // error fails it.
  const bool too_cold = call.split.inlet_at_limit && duty.capacity == rated;
  Messages{records::message_slot::desuperheater}.raise_if(too_cold, message::subcooler::iteration);
  return true;
}

}  // namespace

// Accepts when the gas-side pressure drop has settled, otherwise names the step from which the
// plant repeats. The call must survive between passes, since it carries the last drop and the
// surface split.
DriverAnswer rate_desuperheater(DesuperheaterCall& call) {
  records::message_register.current_message_slot = records::message_slot::desuperheater;
  if (leave_before(PlantStep::desuperheater, 'D')) return DriverAnswer::come_back;
  // The desuperheater's own slot has no such text.
  constexpr Messages zone_messages{records::message_slot::desuperheater_gas_zone};
  zone_messages.clear(message::evaporator::medium_freezes);
  take_as_second_fluid(medium_slot_of::desuperheater);
  auto& duty = records::stage_data.duty.desuperheater;
  // Stand-by figures let the plant go on to the condenser: condensing at 40 °C gives an outlet of
  // 60 °C and a capacity of 1. The stored pressure drop stays as it is.
  if (has_to_wait(call)) {
    duty.outlet_temperature[gas_side] = records::stage_data.stage.high.condensing_temperature + 20;
    duty.capacity = 1;
    return DriverAnswer::accepted;
  }
  for (int pass = 0; pass < most_passes; ++pass) {
    if (!rate(call, duty)) return DriverAnswer::failed;
    const Real drop = duty.pressure_drop[gas_side];
    // The change is relative to the new drop: from 1.00 to 1.04 is 3.8 percent and accepted, from
    // 1.00 to 1.06 is 5.7 percent and is not. The small floor keeps a drop of zero from dividing
    // by zero.
    const Real change = std::fabs(drop - call.pressure_drop) / std::max(drop, 0.00001f);
    if (call.trace) records::trace_iteration(trace_code::change, change, 0);
    if (change <= 0.05f) {
      // On the way to the balance an inlet that is looked for may well be too cold.
      if (media::is_ice(duty.medium[coolant_side], duty.inlet_temperature[coolant_side], call.reference_temperature,
                        call.companion_value))
        zone_messages.raise(message::evaporator::medium_freezes);
      return DriverAnswer::accepted;
    }
    call.pressure_drop = drop;
    // Only a unit without compressor goes round this loop; with one, the first pass always
    // returns, because the new drop has to go through the compressor's stage first.
    if (!has_compressor(Stage::high)) continue;
    return is_compound_machine() ? repeat_from(PlantStep::compound) : repeat_from(PlantStep::high_stage);
  }
  // Reached only without a compressor, when the drop still moves after the last pass.
  return DriverAnswer::failed;
}

}  // namespace exchanger
