/*
 * Links the exchanger drivers to the step chain of the plant cycle. Each step checks whether its
 * exchanger exists and belongs to the present pass, fills the call kept in PlantCells, runs the
 * driver, and turns the answer into the next step. Exchangers that are still to be chosen are
 * mostly held back to a second pass, once the cycle stands. The inputs must have been copied by
 * remember_exchanger_inputs before the first step runs, and exchangers_can_stand looks for errors
 * at the end.
 */
#include <algorithm>
#include <optional>

#include "exchanger/catalogue/type_tables.h"
#include "exchanger/drivers/ice_machine.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/medium_slots.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_run_flags.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/cycle/plant_cycle_steps.h"

namespace unit {

namespace {

using records::Construction;
using records::Route;

// Counted from 0, so this is the second side of a single-phase duty.
constexpr int coolant_side = 1;

namespace message = records::message;
using exchanger::DriverAnswer;
using exchanger::has_compressor;
using exchanger::has_exchanger;
using exchanger::Position;
using records::Message;
using records::Stage;

constexpr int most_superheater_passes = 50;

/// How the unit ends when the exchanger at a position fails.
struct Failure {
  Position position;
  Status status;
  Message unit_error;
};
// fail_by looks a position up here without checking that it was found, so a position handed to it
// must have a row. The rows also set which message slots exchangers_can_stand examines. The ice
// machine has none, because its step reports its own failure.
constexpr Failure failures[] = {
    {Position::evaporator, cycle_status::evaporator, message::unit::evaporator_failed},
    {Position::condenser, cycle_status::condenser, message::unit::condenser_failed},
    {Position::subcooler, cycle_status::subcooler, message::unit::subcooler_failed},
    {Position::desuperheater, cycle_status::desuperheater, message::unit::desuperheater_failed},
    {Position::high_superheater, cycle_status::high_superheater, message::unit::high_superheater_failed},
    {Position::low_superheater, cycle_status::low_superheater, message::unit::low_superheater_failed},
    {Position::interstage_cooler, cycle_status::iteration, message::unit::interstage_cooler_failed},
};

PlantStep fail_by(PlantRun& run, Position position) {
  const auto& failure = *std::ranges::find(failures, position, &Failure::position);
  return run.fail(failure.status, failure.unit_error);
}

/// The step that follows a driver's answer.
PlantStep follow(PlantRun& run, DriverAnswer answer, PlantStep next, Position position) {
  switch (answer) {
    case DriverAnswer::accepted:
      records::unit_run_flags.pending = false;
      return next;
    case DriverAnswer::repeat:
      // The driver has left the number of the step to go to in resume_point. This may be an
      // earlier step than the one that called.
      return PlantStep(records::unit_run_flags.resume_point);
    case DriverAnswer::come_back:
      // Ends this call but not the cycle: with left set, the caller gets no final result and
      // status stays 0.
      run.left = true;
      return PlantStep::end;
    default:
      return fail_by(run, position);
  }
}

/// The same in the second pass, in which an exchanger repeats itself until it stands.
PlantStep follow_deferred(PlantRun& run, DriverAnswer answer, PlantStep self, PlantStep next, Position position) {
  // Replaces the step that the driver asked for, so that a repeat or a later call returns to the
  // second pass and not to the first.
  if (answer == DriverAnswer::repeat || answer == DriverAnswer::come_back) {
    records::unit_run_flags.resume_point = Int(self);
  }
  return follow(run, answer, next, position);
}

/// What names the state of a secondary medium: its companion value alone where that defines it.
struct MediumState {
  Real reference, companion;
};
MediumState state_of(Int selector, Real reference, Real companion) {
  // The reference is set to 0 where the companion value defines the state, so that a stale
  // reference is not passed along with it.
  return {selector == records::defined_by::companion ? 0.0f : reference, companion};
}

}  // namespace

// Tells in which of the two passes an exchanger is rated. The steps compare this answer with their
// own pass, so an exchanger is taken up in one of them and skipped in the other.
bool is_deferred(Position position) {
  const auto& e = exchanger::entry_of(position);
  const bool to_be_chosen = exchanger::find_position(position)->record->selection_letter == records::PlateTask::design;
  const bool without_model = exchanger::is_plate_family(e.model);
  // On the plate route, a model entry that names only a family is as open as a design task: the
  // exact pack is found later.
  if (e.route == Route::plate) return to_be_chosen || without_model;
  return e.route == Route::plate_and_shell && e.construction == Construction::plate_and_shell && to_be_chosen;
}

// Switches the media to the refrigerant of the low circuit for as long as the object lives. It
// acts only in a cascade with a low stage; otherwise both circuits hold the same refrigerant and
// nothing is changed.
LowStageMedium::LowStageMedium()
    : own_refrigerant_(records::unit_definition.head.is_cascade() && has_compressor(Stage::low)) {
  if (!own_refrigerant_) return;
  records::refrigerant_selection.code = records::unit_definition.head.low_stage_refrigerant_code;
  auto& media = records::medium_slots;
  media.slot[0] = media.slot[7];
  // Slot 0 now holds another medium, so no slot may count as loaded.
  media.loaded_slot = -1;
  media.current_slot = 8;
}

LowStageMedium::~LowStageMedium() {
  if (!own_refrigerant_) return;
  auto& media = records::medium_slots;
  records::refrigerant_selection.code = code_;
  // balance_plant puts back the code and the current slot after each step, but not the contents of
  // slot 0. That is done only here, so the object must end before code that needs the plant's
  // medium.
  media.slot[0] = plant_slot_;
  media.loaded_slot = -1;
  media.current_slot = current_slot_;
}

void remember_exchanger_inputs(PlantCells& cells) {
  const auto& evaporator = records::unit_equipment.evaporator;
  auto& condenser = records::unit_equipment.condenser;
  // A pack that is designed is rated once the cycle stands, and the cycle has to know before how far it cools.
  if (cells.condenser_takes_part && is_deferred(Position::condenser) && !has_exchanger(Position::high_superheater)) {
    // The stated subcooling is only ever lowered: 8 K with a natural 5 K becomes 5 K, while 3 K
    // stays.
    const Real natural = exchanger::natural_subcooling(high().condensing_temperature, condenser.inlet_temperature);
    condenser.subcooling = std::min(condenser.subcooling, natural);
  }
  const auto take = [](auto& call, const MediumState& state) {
    call.reference_temperature = state.reference;
    call.companion_value = state.companion;
  };
  const auto side_2 = [](const records::SinglePhaseDuty& duty) {
    return state_of(duty.definition_selector[coolant_side], duty.reference_temperature[coolant_side],
                    duty.companion_value[coolant_side]);
  };
  // The records change during the cycle, while these copies keep the state of each secondary
  // medium as the job gave it. Evaporator and condenser have fields of their own for it; the other
  // two are read from their second side.
  take(cells.evaporator,
       state_of(evaporator.definition_selector, evaporator.reference_temperature, evaporator.companion_value));
  take(cells.condenser,
       state_of(condenser.definition_selector, condenser.reference_temperature, condenser.companion_value));
  take(cells.subcooler, side_2(records::stage_data.duty.subcooler));
  take(cells.desuperheater, side_2(records::stage_data.duty.desuperheater));
  // Copied after the limit above, so the condenser's call begins with the lowered value.
  cells.condenser.subcooling = condenser.subcooling;
  cells.subcooler.condenser_inlet = condenser.inlet_temperature;
}

PlantStep rate_superheater_step(PlantRun& run, Stage stage) {
  const PlantStep next = stage == Stage::high ? PlantStep::low_stage : PlantStep::stage_balance;
  const auto position = exchanger::superheater_position(stage);
  if (!has_exchanger(position) || !has_compressor(stage)) return next;
  auto& cells = run.cells.stage[stage];
  // Counts ratings until one is accepted, which sets it back to 0. When the limit is passed, the
  // superheater's own slot gets the reason and fail_by names the component.
  if (++cells.superheater_passes > most_superheater_passes) {
    records::Messages{exchanger::find_position(position)->message_slot}.raise(message::superheater::definition_invalid);
    return fail_by(run, position);
  }
  auto& call = cells.superheater;
  const Stage fed_stage = records::lowest_stage();
  // The stage that the evaporator feeds takes the superheat from the evaporator's last rating, the
  // other one what the job gave.
  const bool fed = has_exchanger(Position::evaporator) && stage == fed_stage;
  call.stage = stage;
  // A closed economizer cools the liquid before it gets here and counts as 5 K: with 3 K from the
  // subcooler this makes 8 K.
  call.liquid_cooling = run.cells.subcooler.subcooling +
                        (records::stage_data.stage[stage].economizer_mode == records::economizer::closed ? 5 : 0);
  call.gas_superheat = fed ? run.cells.evaporator.last_superheat[stage] : cells.evaporator_superheat;
  call.gas_saturation_drop = run.cells.evaporator.suction_loss[stage];
  // Optional, because only the low stage may need another medium. It is declared out here to stay
  // alive until the driver has run.
  std::optional<LowStageMedium> medium;
  if (stage == Stage::low) medium.emplace();
  const auto answer = exchanger::rate_superheater(call);
  if (answer == DriverAnswer::accepted) cells.superheater_passes = 0;
  return follow(run, answer, next, position);
}

PlantStep rate_evaporator_step(PlantRun& run, bool deferred) {
  const PlantStep next = deferred ? PlantStep::deferred_condenser : PlantStep::ice_machine;
  if (!has_exchanger(Position::evaporator) || is_deferred(Position::evaporator) != deferred) {
    return next;
  }
  const LowStageMedium medium;
  auto& call = run.cells.evaporator;
  call.final_rating = deferred;
  call.full_load = run.full_load;
  // In the second pass the driver is told pass 2 or later, even if the cycle stood after the
  // first.
  call.unit_pass = deferred ? std::max(run.cells.unit_passes, 2) : run.cells.unit_passes;
  const auto answer = exchanger::rate_evaporator(call);
  if (!deferred) return follow(run, answer, next, Position::evaporator);
  return follow_deferred(run, answer, PlantStep::deferred_evaporator, next, Position::evaporator);
}

PlantStep rate_ice_machine_step(PlantRun& run) {
  if (exchanger::entry_of(Position::ice_machine).model.blank()) return PlantStep::desuperheater;
  const LowStageMedium medium;
  // The names are bound by position, so they depend on the high stage being declared first in the
  // record.
  auto& [high, low] = records::stage_data.stage;
  switch (
      exchanger::rate_ice_machine(high.evaporating_temperature, low.evaporating_temperature, run.cells.ice_machine)) {
    case exchanger::CycleAnswer::done:
      records::unit_run_flags.pending = false;
      return PlantStep::desuperheater;
    case exchanger::CycleAnswer::new_pass:
      // The ice machine has moved the evaporating temperature that it was handed, so compressors
      // and lines have to be rated again from the top.
      return PlantStep::unit_pass;
    case exchanger::CycleAnswer::suspended:
      run.left = true;
      return PlantStep::end;
    default:
      return run.fail(cycle_status::ice_machine, message::unit::ice_machine_failed);
  }
}

PlantStep rate_desuperheater_step(PlantRun& run) {
  if (!has_exchanger(Position::desuperheater)) return PlantStep::condenser;
  auto& call = run.cells.desuperheater;
  // The desuperheater comes before the condenser in the chain, so this count is from ratings in
  // earlier rounds.
  call.condenser_ratings = run.cells.condenser.ratings;
  call.refrigerant_flow = records::stage_data.cycle.high.total_flow;
  return follow(run, exchanger::rate_desuperheater(call), PlantStep::condenser, Position::desuperheater);
}

PlantStep rate_condenser_step(PlantRun& run, bool deferred) {
  const PlantStep next = deferred ? PlantStep::deferred_subcooler : PlantStep::subcooler;
  // Also skips what stands in the condenser's place without condensing, such as a receiver.
  if (!run.cells.condenser_takes_part || is_deferred(Position::condenser) != deferred) {
    return next;
  }
  auto& call = run.cells.condenser;
  call.final_rating = deferred;
  const auto answer = exchanger::rate_condenser(call);
  if (!deferred) return follow(run, answer, next, Position::condenser);
  return follow_deferred(run, answer, PlantStep::deferred_condenser, next, Position::condenser);
}

PlantStep rate_subcooler_step(PlantRun& run, bool deferred) {
  const PlantStep next = deferred ? PlantStep::completion : PlantStep::operating_limits;
  // The subcooler is sorted into a pass by its own test and not by is_deferred. After the first
  // pass the limits are checked; after the second the cycle is complete.
  if (!has_exchanger(Position::subcooler) || exchanger::is_rated_by_selection() != deferred) return next;
  auto& call = run.cells.subcooler;
  call.unit_pass = deferred ? std::max(run.cells.unit_passes, 2) : run.cells.unit_passes;
  call.refrigerant_flow = records::stage_data.cycle.high.total_flow;
  const auto answer = exchanger::rate_subcooler(call);
  if (!deferred) return follow(run, answer, next, Position::subcooler);
  return follow_deferred(run, answer, PlantStep::deferred_subcooler, next, Position::subcooler);
}

bool exchangers_can_stand(PlantRun& run) {
  // Goes on after an error, so that each failed exchanger gets its message in the unit's slot. The
  // status is that of the last one in the table: with errors in evaporator and condenser it names
  // the condenser.
  for (const Failure& failure : failures) {
    Logical errors, warnings, notes;
    records::find_messages(exchanger::find_position(failure.position)->message_slot, 0, errors, warnings, notes);
    if (errors) fail_by(run, failure.position);
  }
  return run.status == 0;
}

}  // namespace unit
