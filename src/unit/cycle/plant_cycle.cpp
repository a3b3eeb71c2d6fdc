/*
 * Finds the operating point of a refrigeration unit by walking a chain of steps, in which each
 * step does one rating and answers with the step to do next. balance_plant starts or resumes the
 * chain and calls take until a step answers end. The way leads from the high stage over the low
 * stage and their balance to the exchangers, then through a second pass for deferred exchangers
 * and on to completion. A step may also send the run back, up to a new unit pass. Steps share the
 * global records, which hold the present values, and PlantCells, which holds the job's inputs,
 * pass counters and partial results.
 */
#include "unit/cycle/plant_cycle.h"

#include <algorithm>

#include "exchanger/two_phase/cascade_exchanger.h"
#include "records/component_definitions.h"
#include "records/cycle_state.h"
#include "records/exchanger_engine_settings.h"
#include "records/line_definitions.h"
#include "records/messages.h"
#include "records/stored_compressors.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "unit/compressors/compressor_rating.h"
#include "unit/compressors/compressor_store.h"
#include "unit/cycle/line_losses.h"
#include "unit/cycle/plant_cycle_steps.h"

namespace unit {

namespace {

using records::Interstage;
namespace message = records::message;
using exchanger::has_compressor;
namespace line = records::line;
using records::MessageKind;
using records::Stage;

constexpr int most_unit_passes = 100, most_stage_passes = 50, most_line_passes = 10;
constexpr int most_steps = 5000;  // two exchangers that never agree would else ask for each other for ever

bool is_cascade() {
  return records::unit_definition.head.is_cascade();
}
// Both limits are included. A value outside them, or one that is not a number, counts as missing
// and is replaced at the start.
bool is_temperature(Real value) {
  return value >= -200 && value <= 200;
}

// --- Fresh start ---

/// Temperatures that the job leaves to the exchangers begin at their design values.
void replace_missing_temperatures(const PlantCells& cells) {
  const auto& entries = records::component_definitions.exchanger;
  for (const Stage which : records::both_stages) {
    auto& stage = records::stage_data.stage[which];
    auto& evaporating = stage.evaporating_temperature;
    if (!is_temperature(evaporating) && !entries.evaporator.type_code.blank()) {
      evaporating = records::unit_equipment.evaporator.saturation_temperature;
    }
    // The ice machine is asked second: where the evaporator has already given a usable value, that
    // one stays. The cap below applies in either case, so -5 becomes -10 while -25 stays as it is.
    if (!is_temperature(evaporating) && !entries.ice_machine.model.blank()) {
      evaporating = records::unit_order_link.ice_machine.evaporating_temperature;
    }
    // An ice machine needs a cold drum to begin with.
    if (!entries.ice_machine.model.blank()) evaporating = std::min(evaporating, -10.0f);
  }
  // Without a rated condenser nothing is replaced here, and the condensing temperature of the job
  // stands.
  if (cells.condenser_takes_part && !is_temperature(high().condensing_temperature)) {
    high().condensing_temperature = records::unit_equipment.condenser.saturation_temperature;
  }
}

/// Results of exchangers that this unit does not have, or has not rated yet, would else count as heat.
void clear_missing_exchangers(const PlantCells& cells) {
  const auto& entries = records::component_definitions.exchanger;
  if (entries.evaporator.type_code.blank()) records::unit_equipment.evaporator.capacity = 0;
  if (!cells.condenser_takes_part) records::unit_equipment.condenser.capacity = 0;
  if (entries.subcooler.type_code.blank()) records::stage_data.duty.subcooler.capacity = 0;
  if (entries.desuperheater.type_code.blank()) records::stage_data.duty.desuperheater.capacity = 0;
  // Cleared even for a superheater that the unit has. The first compressor rating comes before the
  // superheater is rated, and take_off_superheater_heat would else subtract the capacity of an
  // earlier run.
  for (const Stage stage : records::both_stages) records::stage_data.duty.superheater[stage].capacity = 0;
}

// Splits the job's values into the parts that stay fixed. fill_suction_side later rebuilds the
// record from these parts and the computed ones, so repeated passes do not add a loss twice.
void remember_stage(Stage which, StageCells& cells) {
  auto& stage = records::stage_data.stage[which];
  const auto& compressor = records::component_definitions.compressor[which];
  const bool suction_computed = line::is_computed(which == Stage::high ? line::high_suction : line::low_suction);
  // Where the line is computed, the stated loss is dropped and find_line_loss supplies it instead;
  // counting both would double the drop.
  cells.suction_loss = suction_computed ? 0.0f : stage.suction_line_loss;
  cells.discharge_loss =
      which == Stage::high && line::is_computed(line::high_discharge) ? 0.0f : stage.discharge_line_loss;
  cells.line_superheat = stage.suction_line_superheat;
  cells.liquid_offset = stage.liquid_subcooling;
  // The record holds the whole suction superheat. With 8 K in all and 3 K of it in the line, 5 K
  // belong to the evaporator.
  cells.evaporator_superheat = stage.suction_superheat - stage.suction_line_superheat;
  // Only a screw with an economizer port keeps its economizer and side load. This is settled
  // before the stage is copied into the cells below.
  if (!compressor.is_screw() || !compressor.has_economizer_port()) {
    stage.economizer_mode = records::economizer::none;
    stage.side_load_capacity = 0;
  }
  cells.rating.take_from(stage);
  for (int i = 0; i < 9; ++i) cells.stored_ratings[i].take_from(records::stored_compressors[which][i].stage);
  // A superheater that is only stated makes all of the superheat that the job gives outside the evaporator.
  if (records::component_definitions.exchanger.superheater[which].type_code == "SIMU") {
    // The heat only changes its place: 3 K in the line become 3 K of gas rise and 0 K in the line,
    // so the sum in fill_suction_side stays 3 K. The part of the evaporator was worked out above
    // and is not touched.
    cells.superheater.gas_rise = cells.line_superheat;
    cells.line_superheat = 0;
  }
}

/// The evaporator makes the superheat of the stage that it feeds, so its part of the superheat is counted there.
void assign_evaporator_superheat(PlantCells& cells) {
  // The evaporator's call gets the stated superheat even where the unit has no evaporator. In that
  // case the function stops after this, and the superheat goes on counting as part of the stage.
  cells.evaporator.superheat = cells.stage[records::lowest_stage()].evaporator_superheat;
  if (records::component_definitions.exchanger.evaporator.type_code.blank()) return;
  const Stage fed = records::lowest_stage();
  // From here the superheat is carried by last_superheat. Both stage parts are set to 0 because
  // fill_suction_side adds the two, and 5 K would else count as 10 K.
  cells.evaporator.last_superheat[fed] = cells.stage[fed].evaporator_superheat;
  cells.stage.high.evaporator_superheat = 0;
  cells.stage[fed].evaporator_superheat = 0;
}

// Builds fresh cells from the records. The order matters: whether the condenser takes part decides
// how temperatures and capacities are filled in, line losses are converted before they are
// remembered, and the evaporator takes over its superheat only after remember_stage has worked it
// out.
PlantStep start(PlantRun& run) {
  run.cells = {};
  auto& cells = run.cells;
  // Balancing changes the load of the low stage, so the load that the job asks for is kept here
  // for later passes to begin from.
  cells.low_load_at_start = stage_load(Stage::low);
  records::cycle_state = {};
  records::exchanger_engine_settings = {};
  for (const Stage stage : records::both_stages)
    records::unit_results.limit_outcome[stage][0] = records::unit_results.limit_outcome[stage][1] = 0;
  const auto& condenser = records::component_definitions.exchanger.condenser;
  cells.condenser_takes_part = !condenser.type_code.blank() && condenser.condenses();
  replace_missing_temperatures(cells);
  clear_missing_exchangers(cells);
  // When two stages are balanced by load, the temperature between them is given. It goes to the
  // condensing side of the low stage or to the evaporating side of the high stage, whichever the
  // job fixes.
  if (has_compressor(Stage::high) && has_compressor(Stage::low) && high().balance_by_load) {
    auto& fixed = high().fixed_temperature_side ? low().condensing_temperature : high().evaporating_temperature;
    fixed = high().fixed_intermediate_temperature;
  }
  Status status = 0;
  // A failure here ends the run with a status but without a message in the unit's slot, since
  // run.fail is not used.
  convert_line_losses(status);
  if (status != 0) {
    run.status = cycle_status::iteration;
    return PlantStep::end;
  }
  for (const Stage stage : records::both_stages) remember_stage(stage, cells.stage[stage]);
  // Without a rated condenser, the subcooling given for the high stage takes the condenser's place
  // in the liquid sum of rate_high_stage. It must be set before remember_exchanger_inputs copies
  // it.
  if (!cells.condenser_takes_part) records::unit_equipment.condenser.subcooling = high().liquid_subcooling;
  cells.start = present_point();
  remember_exchanger_inputs(cells);
  assign_evaporator_superheat(cells);
  return PlantStep::unit_pass;
}

// --- Compressors ---

PlantStep begin_unit_pass(PlantRun& run) {
  // Counts before it compares, so pass 100 still runs and the next one fails.
  if (++run.cells.unit_passes > most_unit_passes)
    return run.fail(cycle_status::iteration, message::unit::too_many_unit_passes);
  auto& saturation = records::cycle_state.value;
  // Bubble and dew point begin at the same temperature, as if there were no glide.
  saturation.condensing_bubble = saturation.condensing_dew = high().condensing_temperature;
  // The limits for a stage hold within one unit pass, not for the whole run; most_steps bounds the
  // run as a whole.
  for (const Stage stage : records::both_stages) run.cells.stage[stage].passes = 0;
  if (records::unit_results.part_load.low.fixed_load) stage_load(Stage::low) = run.cells.low_load_at_start;
  // Comes after the low load has been put back, because it may set the loads of both stages itself
  // when it searches for the intermediate temperature.
  begin_balance(run.cells);
  // A booster has no high stage to rate and goes straight to the low one. A machine with both
  // stages in one is rated as a whole in the compound step.
  if (!has_compressor(Stage::high)) return PlantStep::low_stage;
  return exchanger::is_compound_machine() ? PlantStep::compound : PlantStep::high_stage;
}

/// Whether a resumable run leaves here before it rates compressors.
bool leaves(PlantRun& run, PlantStep step, char letter) {
  // The answer is kept in the run as well, so that balance_plant can tell an interruption from a
  // result and does not call show_result for it.
  run.left = exchanger::leave_before(step, letter);
  if (!run.left) records::unit_run_flags.pending = false;
  return run.left;
}

// Entry to the high stage and to the compound machine, which share one pass counter. The line
// passes begin anew here, while the step handed in as lines repeats itself without coming through
// here again.
PlantStep begin_stage(PlantRun& run, PlantStep step, char letter, PlantStep lines) {
  if (leaves(run, step, letter)) return PlantStep::end;
  if (++run.cells.stage.high.passes > most_stage_passes)
    return run.fail(cycle_status::iteration, message::unit::too_many_high_stage_passes);
  run.cells.line_passes = 0;
  return lines;
}

/// Line losses and superheat of a stage: what the job gave and what lines and exchangers add to it.
void fill_suction_side(const PlantCells& cells, Stage which) {
  const auto& given = cells.stage[which];
  auto& stage = records::stage_data.stage[which];
  // The record is overwritten, not added to, so this can run before each rating. A given loss of
  // 1.0 with 0.4 from the computed line, 0.2 from the superheater and 0.1 from the evaporator
  // makes 1.7.
  stage.suction_line_loss = given.suction_loss + given.computed_suction_loss + given.superheater.gas_drop +
                            cells.evaporator.suction_loss[which];
  stage.suction_line_superheat = given.line_superheat + given.superheater.gas_rise;
  // With an evaporator its part stands in last_superheat and the stage's own part is 0; without
  // one it is the other way round.
  stage.suction_superheat =
      given.evaporator_superheat + stage.suction_line_superheat + cells.evaporator.last_superheat[which];
  given.rating.put_into(stage);
  // Stored compressors count only where the stage is made up of several; otherwise their records
  // are left alone.
  if (!records::component_definitions.repeat_switch[which]) return;
  for (int i = 0; i < 9; ++i) given.stored_ratings[i].put_into(records::stored_compressors[which][i].stage);
}

void clear_stage_messages(Int slot) {
  // The slot also becomes the current one for what follows. Errors are not cleared, only warnings
  // and notes of the last pass, which would else pile up.
  records::message_register.current_message_slot = slot;
  for (auto kind : {MessageKind::warning, MessageKind::note}) records::Messages{slot}.clear_all(kind);
}

/// The compressor that sucks from the evaporator also overcomes what the evaporator needs as an adjustment.
Real line_drop_of(const PlantCells& cells, Stage stage) {
  // In a unit with two stages only one of them gets the adjustment; the other one gets 0.
  const Stage sucking = records::lowest_stage();
  return stage == sucking ? cells.evaporator.adjustment : 0.0f;
}

/// Computes the lines of the high stage that have a geometry. Answers whether one has moved.
LineChange compute_high_stage_lines(PlantCells& cells, Line suction) {
  // A failed discharge line ends this at once. Otherwise the suction line decides unless it has
  // settled: discharge moved and suction settled still answers moved, so that the stage is rated
  // once more.
  auto& stage = cells.stage.high;
  auto change = LineChange::settled;
  if (line::is_computed(line::high_discharge))
    change = find_line_loss(Line::discharge, Stage::high, stage.computed_discharge_loss);
  if (change == LineChange::failed || !line::is_computed(line::high_suction)) return change;
  const auto suction_change = find_line_loss(suction, Stage::high, stage.computed_suction_loss);
  return suction_change == LineChange::settled ? change : suction_change;
}

/// What the suction superheater takes from the liquid stays in the cycle: the condenser never sees it.
void take_off_superheater_heat(Stage which) {
  auto& stage = records::stage_data.stage[which];
  // The capacity comes from the last time the superheater was rated, and is 0 before the first.
  // The coefficient of performance is computed after the duty has changed.
  add_to_rejected_heat(which, -records::stage_data.duty.superheater[which].capacity);
  stage.cop = coefficient_of_performance(stage);
}

/// Whether a machine with both stages stands among compressors that differ.
bool has_stored_compound() {
  const auto is_compound = [](const auto& stored) { return stored.compressor.is_compound(); };
  return records::component_definitions.repeat_switch.high && !has_compressor(Stage::low) &&
         std::ranges::any_of(compressors_stored_for(Stage::high), is_compound);
}

/// A machine with both stages finds its suction side and its interstage cooling in the record of the low stage.
void fill_low_half() {
  // Copies from the high stage, so fill_suction_side must have filled that one first.
  const auto& head = records::unit_definition.head;
  low().suction_superheat = high().suction_superheat;
  low().suction_line_superheat = high().suction_line_superheat;
  low().suction_line_loss = high().suction_line_loss;
  low().discharge_line_loss = 0;
  // An open vessel leaves the liquid at the intermediate temperature, so the difference is 0. A
  // closed one leaves it warmer by its approach. Without interstage cooling of the liquid the
  // whole distance counts: condensing at 35 and evaporating at -10 gives 45 K.
  low().liquid_subcooling = head.interstage_kind == Interstage::open ? 0.0f
                            : head.interstage_kind == Interstage::closed
                                ? head.interstage_approach
                                : high().condensing_temperature - high().evaporating_temperature;
}

/// Rates the compressors of a stage. After a failure their records are as before, so that another point can be tried.
Status rate_compressors(StageRole role, Real line_drop, Real& subcooling) {
  // Both the only stage and the upper one of two have their records in the high stage.
  const Stage which = role == StageRole::low_of_two ? Stage::low : Stage::high;
  auto& stage = records::stage_data.stage[which];
  auto& compressor = records::component_definitions.compressor[which];
  // Taken before the rating, which works directly on these records through the references above.
  const auto stage_before = stage;
  const auto compressor_before = compressor;
  Status status = 0;
  rate_parallel_compressors(role, line_drop, subcooling, status);
  if (status == 0) return 0;
  stage = stage_before;
  compressor = compressor_before;
  return status;
}

/// Rates the high stage, or the machine with both stages, until its lines have settled.
PlantStep rate_high_stage(PlantRun& run, PlantStep self, bool compound) {
  auto& cells = run.cells;
  // The step is being done now, so a request to come back for it is settled.
  records::unit_run_flags.pending = false;
  if (++cells.line_passes > most_line_passes)
    return run.fail(cycle_status::iteration, message::unit::too_many_line_passes);
  auto& stage = high();
  fill_suction_side(cells, Stage::high);
  // Gas passes the desuperheater on its way to the condenser, so the compressor has to overcome
  // that pressure drop too.
  stage.discharge_line_loss =
      cells.stage.high.discharge_loss + cells.stage.high.computed_discharge_loss + cells.desuperheater.pressure_drop;
  if (compound || has_stored_compound()) fill_low_half();
  clear_stage_messages(records::message_slot::high_stage);

  // The liquid on its way: condenser, subcooler, suction superheater.
  Real subcooling = cells.subcooler.subcooling + records::unit_equipment.condenser.subcooling +
                    cells.stage.high.superheater.liquid_drop;
  // The compound machine is rated as a single machine, even though it fills both stage records.
  const auto role = has_compressor(Stage::low) && !compound ? StageRole::high_of_two : StageRole::only_stage;
  // A failed rating need not end the run: leave_trial_point decides which step follows.
  if (rate_compressors(role, line_drop_of(cells, Stage::high), subcooling) != 0) return leave_trial_point(run);
  // The rating takes the subcooling by reference and may change it; the record shows the value
  // that comes back.
  stage.liquid_subcooling = subcooling;
  take_off_superheater_heat(Stage::high);
  const auto& saturation = records::cycle_state.value;
  // Later steps share the saturation record. The values of the high stage are kept here, and
  // show_result puts them back at the end.
  const Real at_end[] = {saturation.condensing_bubble, saturation.condensing_dew, saturation.evaporating_bubble,
                         saturation.evaporating_dew};
  std::ranges::copy(at_end, cells.high_saturation);
  // The low stage of a two-stage unit condenses at this temperature, or in a cascade close to it;
  // see set_low_stage_condensing.
  if (role == StageRole::high_of_two) cells.intermediate_temperature = saturation.evaporating_bubble;
  if (compound) {
    // fill_low_half put the interstage value into the low record, and the rating may have changed
    // it. It goes back to the unit's head, where the approach is kept.
    records::unit_definition.head.interstage_approach = low().liquid_subcooling;
    stage.side_load_capacity = 0;
  }

  switch (compute_high_stage_lines(cells, compound ? Line::compound_suction : Line::suction)) {
    case LineChange::failed:
      return run.fail(cycle_status::compressor, message::unit::compressor_failed);
    case LineChange::moved:
      // A line that moved needs the stage rated again with its new loss. A resumable run may leave
      // in between; it then comes back to this same step, so the line passes go on counting.
      if (leaves(run, self, compound ? '2' : 'H')) return PlantStep::end;
      return self;
    default:
      return PlantStep::high_superheater;
  }
}

/// How much warmer than the intermediate temperature the liquid for the low stage is, K.
Real low_stage_liquid_offset(const PlantCells& cells) {
  const auto& head = records::unit_definition.head;
  // A booster gets its liquid from a plant that is not computed: the job says how warm it is.
  if (!has_compressor(Stage::high)) {
    // An approach of 0 counts as not given, and the offset remembered from the job is used
    // instead.
    const bool has_approach = head.interstage_kind == Interstage::closed && head.interstage_approach > 0;
    return has_approach ? head.interstage_approach : cells.stage.low.liquid_offset;
  }
  // Here the liquid reaches the low stage at the temperature at which that stage condenses, so
  // there is nothing to add.
  if (head.interstage_kind == Interstage::open || head.is_cascade()) return 0;
  // Without a closed cooler the liquid comes as it leaves the high side: condensing at 35 with 5 K
  // of subcooling and evaporating at -10 gives 40 K.
  const Real offset = head.interstage_kind == Interstage::closed
                          ? head.interstage_approach
                          : high().condensing_temperature - high().liquid_subcooling - high().evaporating_temperature;
  // Liquid colder than the intermediate temperature counts as being at it.
  return std::max(offset, 0.0f);
}

/// Where the low stage condenses. In a cascade the exchanger between the circuits stands between both temperatures.
void set_low_stage_condensing(const PlantCells& cells, bool cascade_rated) {
  // The condensing temperature of a booster is an input and must not be overwritten.
  if (!has_compressor(Stage::high)) return;
  const auto& head = records::unit_definition.head;
  const auto& exchanger = records::unit_definition.cascade.interstage;
  const bool low_side_fixed = high().balance_by_load && high().fixed_temperature_side;
  const Real fixed = high().fixed_intermediate_temperature;
  if (!is_cascade()) {
    low().condensing_temperature = cells.intermediate_temperature;
  } else if (low_side_fixed) {
    // The low side is fixed, so the difference is taken off for the high side: fixed at -10 with a
    // difference of 5 K, the high stage evaporates at -15. A rated exchanger gives its own
    // temperature instead.
    low().condensing_temperature = fixed;
    high().evaporating_temperature =
        cascade_rated ? exchanger.evaporating_temperature : fixed - head.cascade_difference;
  } else {
    // The other way round: the high side evaporates at -15 and the low stage condenses 5 K above
    // it, at -10.
    const Real base = high().balance_by_load ? fixed : cells.intermediate_temperature;
    low().condensing_temperature = cascade_rated ? exchanger.condensing_temperature : base + head.cascade_difference;
  }
}

PlantStep rate_low_stage(PlantRun& run) {
  // Even without a low stage the chain goes on through its superheater step, which then passes the
  // run on to the stage balance.
  if (!has_compressor(Stage::low)) return PlantStep::low_superheater;
  if (leaves(run, PlantStep::low_stage, 'L')) return PlantStep::end;
  auto& cells = run.cells;
  if (++cells.stage.low.passes > most_stage_passes)
    return run.fail(cycle_status::iteration, message::unit::too_many_low_stage_passes);
  bool cascade_rated = false;
  // The exchanger between the circuits needs both stages rated as neighbours, and is computed only
  // in this mode.
  if (is_cascade() && records::unit_definition.head.cascade_mode == 1 && has_compressor(Stage::high)) {
    Status status = 0;
    exchanger::rate_cascade_exchanger(exchanger::CascadePlace::interstage, status);
    // A failure does not end the run: the difference stated in the unit's head is then used in
    // place of the rated temperatures.
    cascade_rated = status == 0;
  }
  clear_stage_messages(records::message_slot::low_stage);
  auto& stage = low();
  fill_suction_side(cells, Stage::low);
  // Between two stages no discharge line loss is counted; only a booster keeps what the job gives.
  if (has_compressor(Stage::high)) stage.discharge_line_loss = 0;
  const Real offset = low_stage_liquid_offset(cells);
  if (!is_cascade()) records::unit_definition.head.interstage_approach = offset;
  set_low_stage_condensing(cells, cascade_rated);

  // The rating expects subcooling, while the offset says how much too warm the liquid is, hence
  // the sign: 40 K of offset and 2 K from the superheater give -38.
  Real subcooling = cells.stage.low.superheater.liquid_drop - offset;
  Status status = 0;
  {
    // The block ends the low circuit's medium before anything after it runs, including the
    // handling of a failed rating.
    const LowStageMedium medium;
    status = rate_compressors(StageRole::low_of_two, line_drop_of(cells, Stage::low), subcooling);
  }
  if (status != 0) return leave_trial_point(run);
  // Turns the sign back, so the low record shows how far the liquid lies above the intermediate
  // temperature. Subtracting from 0 gives a plain 0 where a leading minus would give -0.
  stage.liquid_subcooling = 0 - subcooling;
  for (auto& stored : compressors_stored_for(Stage::low))
    stored.stage.liquid_subcooling = 0 - stored.stage.liquid_subcooling;
  take_off_superheater_heat(Stage::low);

  if (!line::is_computed(line::low_suction)) return PlantStep::low_superheater;
  // The suction line carries the refrigerant of the low circuit, so its loss is computed with that
  // medium as well.
  const LowStageMedium medium;
  switch (find_line_loss(Line::suction, Stage::low, cells.stage.low.computed_suction_loss)) {
    case LineChange::failed:
      return run.fail(cycle_status::compressor, message::unit::compressor_failed);
    case LineChange::moved:
      // A new loss changes what the low stage rejects. With two stages the round therefore begins
      // again at the high one; a booster only repeats itself.
      return has_compressor(Stage::high) ? PlantStep::high_stage : PlantStep::low_stage;
    default:
      return PlantStep::low_superheater;
  }
}

// --- The way through the steps ---

/// The vessel between two stages is not rated: its record shows what passes it.
void show_interstage_vessel() {
  auto& vessel = records::unit_definition.cascade.interstage;
  // A compound machine with no separate low stage gets only the number of coolers; the condition
  // below ends its part.
  if (exchanger::is_compound_machine()) vessel.number = records::unit_definition.head.interstage_cooler_count;
  if (is_cascade() || !has_compressor(Stage::high) || !has_compressor(Stage::low)) return;
  // Emptied first, so that fields not filled below do not keep values from an earlier unit.
  vessel = {};
  vessel.number = records::unit_definition.head.interstage_cooler_count;
  vessel.cold_medium = vessel.hot_medium = records::refrigerant_selection.code;
  vessel.capacity = high().cooling_capacity;
  // The vessel is shown without a temperature difference: what boils in it and what condenses in
  // it stand at the same temperature.
  vessel.evaporating_temperature = vessel.condensing_temperature = low().condensing_temperature;
  vessel.liquid_temperature = high().condensing_temperature - high().liquid_subcooling;
  vessel.hot_gas_temperature = records::stage_data.cycle.low.discharge_temperature;
  vessel.cold_flow = records::stage_data.cycle.high.mass_flow;
  vessel.hot_flow = records::stage_data.cycle.low.total_flow;
}

/// A receiver is not rated either: it holds what the unit condenses.
void show_receiver(const PlantCells& cells) {
  // Reached when something stands in the condenser's place that does not condense by a rating of
  // its own.
  if (cells.condenser_takes_part || !exchanger::has_exchanger(exchanger::Position::condenser) ||
      !has_compressor(Stage::high))
    return;
  auto& receiver = records::unit_equipment.condenser;
  receiver.saturation_temperature = high().condensing_temperature;
  // Saturation at 35 and 5 K of subcooling show liquid at 30.
  receiver.liquid_temperature = receiver.saturation_temperature - receiver.subcooling;
}

PlantStep complete(PlantRun& run) {
  show_interstage_vessel();
  show_receiver(run.cells);
  // Tells the caller of a resumable run to stop calling.
  records::unit_run_flags.cycle_done = true;
  records::unit_run_flags.pending = false;
  run.cells.unit_passes = 0;
  return PlantStep::end;
}

PlantStep take(PlantRun& run, PlantStep step) {
  // Counts steps over the whole run, across all unit passes, and so ends loops that the separate
  // counters do not catch.
  if (++run.cells.steps > most_steps) return run.fail(cycle_status::iteration, message::unit::too_many_unit_passes);
  switch (step) {
    case PlantStep::unit_pass:
      return begin_unit_pass(run);
    case PlantStep::high_stage:
      return begin_stage(run, step, 'H', PlantStep::high_stage_lines);
    case PlantStep::high_stage_lines:
      return rate_high_stage(run, step, false);
    case PlantStep::compound:
      return begin_stage(run, step, '2', PlantStep::compound_lines);
    case PlantStep::compound_lines:
      return rate_high_stage(run, step, true);
    case PlantStep::high_superheater:
      return rate_superheater_step(run, Stage::high);
    case PlantStep::low_stage:
      return rate_low_stage(run);
    case PlantStep::low_superheater:
      return rate_superheater_step(run, Stage::low);
    case PlantStep::stage_balance:
      return balance_stages(run);
    case PlantStep::evaporator:
      // At this step the stages agree, so the point is worth keeping for a later trial that fails.
      remember_good_point(run.cells);
      // While the evaporator waits, the run goes on to the condenser first.
      return run.cells.evaporator_waits ? PlantStep::desuperheater : rate_evaporator_step(run, false);
    case PlantStep::deferred_evaporator:
      return rate_evaporator_step(run, true);
    case PlantStep::ice_machine:
      return rate_ice_machine_step(run);
    case PlantStep::desuperheater:
      return rate_desuperheater_step(run);
    case PlantStep::condenser:
    case PlantStep::deferred_condenser: {
      const PlantStep next = rate_condenser_step(run, step == PlantStep::deferred_condenser);
      // Only the first pass leads to the subcooler step, so the second pass cannot take this way
      // back. The flag is cleared at once; otherwise evaporator and condenser would send the run
      // round without the evaporator being rated.
      const bool was_waited_for = next == PlantStep::subcooler && run.cells.evaporator_waits;
      if (was_waited_for) run.cells.evaporator_waits = false;
      return was_waited_for ? PlantStep::evaporator : next;
    }
    case PlantStep::subcooler:
    case PlantStep::deferred_subcooler:
      return rate_subcooler_step(run, step == PlantStep::deferred_subcooler);
    case PlantStep::operating_limits:
      // The first pass of the exchangers is through. The limits are checked before the second pass
      // rates those that were deferred.
      check_stage_limits();
      return PlantStep::deferred_evaporator;
    default:
      // Completion is the step that falls through to here. An exchanger with an error in its slot
      // still ends the run without a result.
      return exchangers_can_stand(run) ? complete(run) : PlantStep::end;
  }
}

/// The records show the temperatures at the compressors, and the cycle of the high stage.
void show_result(const PlantCells& cells) {
  for (const Stage stage : records::both_stages) {
    // The stage that sucks from the evaporator is shown at the compressor: -10 with an adjustment
    // of 0.5 becomes -10.5. This changes the records in place, so it may run only once for each
    // result.
    records::stage_data.stage[stage].evaporating_temperature -= line_drop_of(cells, stage);
    for (auto& stored : compressors_stored_for(stage))
      stored.stage.evaporating_temperature -= line_drop_of(cells, stage);
  }
  // A booster never filled high_saturation, so its own saturation values stay in the record.
  if (!has_compressor(Stage::high)) return;
  auto& saturation = records::cycle_state.value;
  saturation.condensing_bubble = cells.high_saturation[0];
  saturation.condensing_dew = cells.high_saturation[1];
  saturation.evaporating_bubble = cells.high_saturation[2];
  saturation.evaporating_dew = cells.high_saturation[3];
}

/// A resumable run leaves in the midst of the calculation and comes back.
PlantCells kept_cells;

}  // namespace

// Answers end, so that a step can report and leave in a single return. A later failure replaces
// the status of an earlier one.
PlantStep PlantRun::fail(Status why, records::Message unit_error, Real value) {
  records::unit_messages.raise(unit_error, value);
  status = why;
  return PlantStep::end;
}

void balance_plant(bool full_load, Status& status) {
  PlantCells& cells = kept_cells;
  auto& flags = records::unit_run_flags;
  // Steps may switch to another medium. Both values are put back after each step, so the next step
  // and the caller find those of the unit.
  const Int refrigerant = records::refrigerant_selection.code;
  const Int slot = records::medium_slots.current_slot;
  PlantRun run{cells, full_load};

  // A resume point of -1, or another one outside this range of steps, begins a new computation.
  // The range relies on the order in which the steps are declared.
  const bool resumed = flags.resumable_run && flags.resume_point >= Int(PlantStep::unit_pass) &&
                       flags.resume_point <= Int(PlantStep::deferred_subcooler);
  PlantStep step = resumed ? PlantStep(flags.resume_point) : start(run);
  if (resumed) {
    // A stage that is resumed at its own step keeps its counter, so one that keeps asking for
    // itself still reaches the limit. Otherwise counting starts again.
    if (step != PlantStep::high_stage) cells.stage.high.passes = 0;
    if (step != PlantStep::low_stage) cells.stage.low.passes = 0;
  }
  while (step != PlantStep::end) {
    step = take(run, step);
    records::refrigerant_selection.code = refrigerant;
    records::medium_slots.current_slot = slot;
  }

  // Else the caller would take the failed run for one that waits to be continued.
  if (run.status != 0) flags.pending = false;
  if (run.status == 0 && !run.left) show_result(cells);
  status = run.status;
}

void forget_plant_cycle() {
  kept_cells = {};
}

}  // namespace unit
