/*
 * Rates the exchanger that cools the refrigerant liquid behind the condenser. `rate_subcooler`
 * fills the shared duty record from the stage, the condenser and the call, has one unit of the
 * exchanger rated, scales the result to the number of units and decides whether the plant must be
 * computed again. The condenser's record is shared both ways: its subcooling may be lowered so
 * that the liquid arrives warm enough, and its water inlet may be raised by what the subcooler
 * gives off. The call's `calls` and `subcooling` live from pass to pass and decide when the
 * balance has settled.
 */
#include "exchanger/drivers/subcooler.h"

#include <cmath>

#include "exchanger/common/media.h"
#include "exchanger/common/positions.h"
#include "exchanger/outside/plate_and_shell_route.h"
#include "exchanger/outside/plate_route.h"
#include "exchanger/single_phase/single_phase_engine.h"
#include "records/cycle_state.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "refrig/properties/cycle_properties.h"

namespace exchanger {

namespace {

// Indices into the two-element arrays of the duty. The comments count sides from 1, so side 1 is
// index 0.
constexpr int liquid_side = 0, coolant_side = 1;

namespace medium = records::medium;
namespace water_link = records::water_link;
namespace unknown = records::unknown;
using records::Route;
using records::Stage;

// Used both to test the liquid's inlet and to correct it in `fill_duty`, so that the corrected
// value just meets the test.
constexpr Real least_difference = 0.2f;  // K between the refrigerant and the water that cools it

const records::ExchangerEntry& entry() {
  return entry_of(Position::subcooler);
}

/// Side 1, the refrigerant liquid behind the condenser. False when its state could not be found.
bool fill_refrigerant_side(const SubcoolerCall& call, records::SinglePhaseDuty& duty) {
  // With neither a condenser nor a high-stage compressor there is nothing to derive the liquid
  // from, and side 1 of the duty stays as it is.
  if (!has_exchanger(Position::condenser) && !has_compressor(Stage::high)) return true;
  const Int medium = records::refrigerant_selection.code;
  const auto& high = records::stage_data.stage.high;
  auto& condenser = records::unit_equipment.condenser;
  duty.medium[liquid_side] = medium + records::medium::secondary_offset;
  duty.rating_unknown[liquid_side] = unknown::outlet;
  duty.flow_kind[liquid_side] = records::flow_kind::mass;
  duty.fouling[liquid_side] = 0;

  // Values of a plant with a compressor. For a condenser on its own both are replaced below.
  Real condensing = high.condensing_temperature;
  Real pressure = records::stage_data.cycle.high.discharge_pressure;
  if (has_compressor(Stage::high)) {
    duty.flow[liquid_side] = call.refrigerant_flow;
  } else {
    // This also writes to the shared condenser record: the liquid leaves just below saturation, at
    // 39.95 °C for 40 °C if there is no rectifier drop.
    condenser.subcooling = 0.05f;
    condensing = condenser.saturation_temperature;
    Real limit = 0;
    Status status = 0;
    // The result arrives in the shared `cycle_state`, which is read right behind the call.
    refrig::compute_cycle_properties(medium, refrig::CycleInput::saturated(refrig::CycleMode::everything, condensing),
                                     limit, status);
    const auto& state = records::cycle_state.value;
    // The latent heat is the divisor of the next step; zero or less would give an endless or
    // negative flow.
    if (status != 0 || state.latent_heat <= 0) return false;
    // The flow that the condenser can liquefy: a capacity of 1000 and a latent heat of 200 give 5.
    duty.flow[liquid_side] = condenser.capacity / state.latent_heat;
    pressure = state.condensing_pressure;
  }
  const Real rectifier_drop = records::exchanger_data.rectifier.liquid_temperature_drop;
  // Condensing at 40 °C with 3 K subcooling and 1 K rectifier drop gives 36 °C. `fill_duty` relies
  // on this formula when it solves it for the subcooling.
  duty.inlet_temperature[liquid_side] = condensing - condenser.subcooling - rectifier_drop;
  duty.reference_temperature[liquid_side] =
      medium::is_known_by_pressure(duty.medium[liquid_side]) ? -999.0f : condensing;
  duty.companion_value[liquid_side] = medium::is_known_by_pressure(duty.medium[liquid_side]) ? pressure : 0.0f;
  return true;
}

/// Side 2 when the condenser's water flows through the subcooler too. False for an unknown way of linking.
bool link_to_condenser(const SubcoolerCall& call, records::SinglePhaseDuty& duty) {
  // Without a condenser, or with water of its own, side 2 keeps the values already in the duty.
  if (duty.link_mode <= water_link::own || !has_exchanger(Position::condenser)) return true;
  const auto& condenser = records::unit_equipment.condenser;
  duty.medium[coolant_side] = condenser.medium;
  duty.flow_kind[coolant_side] = condenser.flow_kind;
  duty.fouling[coolant_side] = condenser.fouling;
  duty.reference_temperature[coolant_side] = condenser.reference_temperature;
  duty.companion_value[coolant_side] = condenser.companion_value;
  duty.flow[coolant_side] = condenser.flow * duty.link_percentage / 100;
  const bool inlet_unknown = condenser.rating_unknown == unknown::inlet;
  switch (duty.link_mode) {
    case water_link::series:  // in series, ahead of the condenser
      // If the condenser's inlet is being looked for, it is the temperature at which the water
      // must leave here, and the inlet of the subcooler becomes the unknown.
      if (inlet_unknown) {
        duty.outlet_temperature[coolant_side] = condenser.inlet_temperature;
      } else {
        // Taken from the call and not from the condenser's record, because `warm_condenser_water`
        // overwrites the latter with the mixed temperature. Reading that back would warm the water
        // again in each pass.
        duty.inlet_temperature[coolant_side] = call.condenser_inlet;
      }
      duty.rating_unknown[coolant_side] = inlet_unknown ? unknown::inlet : unknown::outlet;
      return true;
    case water_link::parallel:
    case water_link::same_temperatures:
      duty.inlet_temperature[coolant_side] = condenser.inlet_temperature;
      duty.outlet_temperature[coolant_side] = condenser.outlet_temperature;
      // With the same temperatures both ends are fixed, so the flow has to give way; in parallel
      // the unknown end is that of the condenser.
      duty.rating_unknown[coolant_side] = duty.link_mode == water_link::same_temperatures ? unknown::flow
                                          : inlet_unknown                                 ? unknown::inlet
                                                                                          : unknown::outlet;
      return true;
    default:
      return false;
  }
}

/// Fills both sides. The refrigerant has to arrive warmer than the water: else the condenser subcools less.
bool fill_duty(const SubcoolerCall& call, records::SinglePhaseDuty& duty) {
  // The first attempt may find the liquid too cold and lower the condenser's subcooling; the
  // second fills the duty again with it. Condensing at 35 °C, water at 30 °C and 6 K subcooling
  // give liquid at 29 °C; the subcooling becomes 4.8 K and the liquid enters at 30.2 °C.
  for (int attempt = 0; attempt < 2; ++attempt) {
    if (!fill_refrigerant_side(call, duty) || !link_to_condenser(call, duty)) return false;
    // The known end of the water counts: its outlet while the inlet is the unknown.
    const Real water = duty.rating_unknown[coolant_side] == unknown::inlet ? duty.outlet_temperature[coolant_side]
                                                                           : duty.inlet_temperature[coolant_side];
    // Without a high-stage compressor the difference is not checked.
    if (!has_compressor(Stage::high) || duty.inlet_temperature[liquid_side] >= water + least_difference) return true;
    auto& condenser = records::unit_equipment.condenser;
    const Real subcooling = records::stage_data.stage.high.condensing_temperature - water - least_difference -
                            records::exchanger_data.rectifier.liquid_temperature_drop;
    // Water that is warmer than the condensing refrigerant cools nothing.
    records::Messages{records::message_slot::subcooler}.raise_if(subcooling < 0, records::message::subcooler::input);
    if (subcooling < 0) return false;
    condenser.subcooling = subcooling;
  }
  // Reached when the second attempt still misses the limit, as rounding can cause; the duty then
  // stands as filled.
  return true;
}

// Any status but 0 means failure. The plate routes are given only the position, the single-phase
// engine also the duty.
Status rate_by_route(records::SinglePhaseDuty& duty) {
  Status status = 0;
  if (entry().is_plate_kind()) {
    if (entry().route == Route::plate) {
      rate_plate_exchanger(Position::subcooler, status);
    } else if (entry().route == Route::plate_and_shell) {
      rate_liquid_plate_and_shell(Position::subcooler, status);
    } else {
      // A plate kind with another route has no rating here and counts as failed.
      status = 1;
    }
    return status;
  }
  // The engine needs room for its verdicts, but only the status is used here.
  SideVerdict verdict[2];
  rate_single_phase_exchanger(Position::subcooler, duty, verdict, status);
  return status;
}

/// Water that has been warmed here enters the condenser with the rest of the flow. True when its temperature has moved.
bool warm_condenser_water(const SubcoolerCall& call, const records::SinglePhaseDuty& duty) {
  auto& condenser = records::unit_equipment.condenser;
  // A condenser inlet that is itself the unknown must not be overwritten.
  if (!has_exchanger(Position::condenser) || duty.link_mode != water_link::series ||
      condenser.rating_unknown == unknown::inlet)
    return false;
  const Real share = duty.link_percentage / 100;
  // Mixing by share: 30 % of the flow warmed from 20 to 25 °C gives 0.7 * 20 + 0.3 * 25 = 21.5 °C.
  const Real mixed = (1 - share) * call.condenser_inlet + share * duty.outlet_temperature[coolant_side];
  // Up to 0.1 K the old inlet stays, so that the passes can come to rest. In the first pass the
  // mixture is taken over in any case.
  if (std::fabs(mixed - condenser.inlet_temperature) <= 0.1f && call.unit_pass > 1) return false;
  condenser.inlet_temperature = mixed;
  return true;
}

/// Takes over what the subcooler does. True when the unit has to be computed again.
bool moves_plant(SubcoolerCall& call, const records::SinglePhaseDuty& duty) {
  const Real subcooling = duty.inlet_temperature[liquid_side] - duty.outlet_temperature[liquid_side];
  const Real change = std::fabs(subcooling - call.subcooling);
  call.subcooling = subcooling;
  // Called ahead of the return below, since a condenser without a compressor needs its mixed water
  // as well.
  const bool water_moved = warm_condenser_water(call, duty);
  if (!has_compressor(Stage::high)) return water_moved;
  if (call.trace) records::trace_iteration(trace_code::change, change, 0);
  // Repeats at least through the first unit pass and the first two calls, then until the
  // subcooling moves by no more than 0.2 K and the water stands still: 5.0 K followed by 5.1 K is
  // settled.
  return water_moved || call.unit_pass <= 1 || call.calls <= 2 || change > 0.2f;
}

}  // namespace

bool is_rated_by_selection() {
  return records::exchanger_data.position.subcooler.selection_letter == records::PlateTask::design &&
         entry().construction == records::Construction::plate;
}

DriverAnswer rate_subcooler(SubcoolerCall& call) {
  records::message_register.current_message_slot = records::message_slot::subcooler;
  const bool by_selection = is_rated_by_selection();
  // Leaves before the call is counted and the duty is touched, so coming back starts the step
  // afresh.
  if (leave_before(by_selection ? PlantStep::deferred_subcooler : PlantStep::subcooler, 'S')) {
    return DriverAnswer::come_back;
  }
  constexpr records::Messages messages{records::message_slot::subcooler};
  // Removes what an earlier pass raised; the check at the end raises it again if it still holds.
  messages.clear(records::message::evaporator::medium_freezes);
  take_as_second_fluid(medium_slot_of::subcooler);
  clear_pressure_drops(result_of(Position::subcooler));
  ++call.calls;

  auto& duty = records::stage_data.duty.subcooler;
  // Set ahead of `fill_duty`, where a linked condenser replaces both with its own values.
  duty.reference_temperature[coolant_side] = call.reference_temperature;
  duty.companion_value[coolant_side] = call.companion_value;
  if (!fill_duty(call, duty)) return DriverAnswer::failed;
  for (int side : {0, 1}) {
    // Has to follow `fill_duty`, which may have written other values for this side.
    if (duty.medium[side] == medium::stated) {
      duty.reference_temperature[side] = -99;
      duty.companion_value[side] = 99.9f;
    }
    clear_unknown(side, duty);
    // The rating works on one unit: a flow of 12 over 3 units is rated as 4, and with an unchanged
    // number it is multiplied back to 12.
    duty.flow[side] /= units_of(duty.number);
  }
  const Status status = rate_by_route(duty);
  const Real units = units_of(duty.number);
  // For a refrigerant the loss is kept as `rated_pressure_drop`; the superheaters subtract it from
  // a saturation temperature, as K.
  if (medium::is_refrigerant(duty.medium[liquid_side]))
    duty.pressure_drop[liquid_side] = duty.rated_pressure_drop(liquid_side);
  duty.capacity *= units;
  // Done before the status is looked at, so that a failed rating does not leave the flows of a
  // single unit in the record.
  for (Real& flow : duty.flow) flow *= units;
  if (status != 0) return DriverAnswer::failed;
  // A selection after the cycle must not send the plant back, so it skips the balance.
  if (!by_selection) {
    if (moves_plant(call, duty)) return repeat_from(PlantStep::unit_pass);
    messages.clear(records::message::subcooler::too_slow_in_shell);
  }
  // On the way to the balance an inlet that is looked for may well be too cold. Plates raise this error themselves.
  if (media::is_ice(duty.medium[coolant_side], duty.inlet_temperature[coolant_side], call.reference_temperature,
                    call.companion_value))
    messages.raise(records::message::evaporator::medium_freezes);
  return DriverAnswer::accepted;
}

}  // namespace exchanger
