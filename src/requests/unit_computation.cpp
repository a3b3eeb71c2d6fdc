/*
 * Computes one unit by setting it up, stepping through its cycle and then its equipment, and
 * adding up the plant totals. The steps share their state through the global records: `cycle_done`
 * decides which kind of step comes next, and `resume_point` where the cycle goes on. Between two
 * steps the waiting messages are handled, so the user can stop the run. A cycle that ends with
 * newly chosen plates is run again with them before the equipment has its turn. Failed and stopped
 * runs still pass through the totals and the report.
 */
#include "requests/unit_computation.h"

#include <algorithm>

#include "exchanger/catalogue/plate_models.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/positions.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/progress.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_loop_state.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "requests/cycle_step.h"
#include "requests/request_messages.h"
#include "unit/compressors/definition_check.h"
#include "unit/equipment/remarks.h"
#include "unit/equipment/stage_equipment.h"
#include "unit/setup/setup_parts.h"
#include "unit/setup/unit_setup.h"
#include "unit/table/tabulation.h"

namespace requests {

namespace {

using records::EquipmentRound;
using records::Stage;
using unit::fresh_cycle;

/// Input that the cycle changes and a second cycle has to find as it was.
struct GivenLines {
  Real high_suction, high_discharge, low_suction;

  static GivenLines take() {
    const auto& stage = records::stage_data.stage;
    return {stage.high.suction_line_loss, stage.high.discharge_line_loss, stage.low.suction_line_loss};
  }
  void put_back() const {
    auto& stage = records::stage_data.stage;
    stage.high.suction_line_loss = high_suction;
    stage.high.discharge_line_loss = high_discharge;
    stage.low.suction_line_loss = low_suction;
  }
};

// Resets the run flags except `resumable_run` and `load_display`, which keep their values from
// before the run.
void clear_run_flags() {
  auto& flags = records::unit_run_flags;
  const auto before = flags;
  flags = {};
  flags.resumable_run = before.resumable_run;
  flags.load_display = before.load_display;
  flags.resume_point = fresh_cycle;
}

/// Adds the texts of the messages to those that selections and routes have written themselves.
void report() {
  records::report_messages(records::message_slot::all, records::ReportOption::all_messages);
  unit::collect_remarks();
}

void show_messages(RunMode mode) {
  if (mode != RunMode::interactive || !unit::unit_panels.messages) return;
  records::report_messages(records::message_slot::all, records::ReportOption::errors_only);
  unit::unit_panels.messages();
}

/// One computation of a unit.
class Computation {
 public:
  explicit Computation(RunMode mode) : mode_(mode) {}

  void run() {
    RequestMessages messages;
    bool stopped = false;
    while (!finished_ && !stopped) {
      take_step();
      // A run that has just finished doesn't look at the messages any more, so it can't be
      // reported as stopped.
      stopped = !finished_ && messages.stop_requested();
    }
    if (stopped) {
      records::unit_messages.raise(records::message::unit::stopped);
    }
  }

 private:
  void take_step() {
    auto& flags = records::unit_run_flags;
    // A candidate reports only resume points from 0 up; the other modes report negative ones too.
    if (mode_ != RunMode::candidate || flags.resume_point >= 0) records::report_progress(flags.resume_point);
    if (!flags.cycle_done) {
      take_step_of_cycle();
    } else {
      take_step_of_equipment();
    }
  }

  void take_step_of_cycle() {
    auto& flags = records::unit_run_flags;
    // A negative resume point makes the cycle begin with the line losses as they were given, not
    // as an earlier cycle left them.
    if (flags.resume_point < 0) given_lines_.put_back();
    Status status = 0;
    take_cycle_step(records::unit_loop_state.cycle_elapsed, status);
    if (status != 0) return fail();
    if (!flags.cycle_done) return;
    // Set before a possible second cycle, which would otherwise go on from where the first one
    // ended.
    flags.resume_point = fresh_cycle;
    // The plates that the cycle has chosen become a given exchanger, which needs a cycle of its own.
    if (!unit::has_tabulation() && choose_plates()) start_again();
  }

  void take_step_of_equipment() {
    if (passes_.take_step() != 0) return fail();
    // When the pass of a stage is done, `begin_next` tells whether another follows; without one
    // the run is finished.
    if (records::unit_run_flags.stage_pass_done) finished_ = !passes_.begin_next();
  }

  // Sets both done flags as a completed run would, and ends the loop in `run` without raising the
  // stop message.
  void fail() {
    show_messages(mode_);
    records::unit_run_flags.cycle_done = true;
    records::unit_run_flags.stage_pass_done = true;
    finished_ = true;
  }

  /// True when the evaporator or the condenser got a model.
  static bool choose_plates() {
    bool chosen = false;
    for (int kind : {1, 2}) {
      auto& entry = exchanger::entry_of(exchanger::Position(kind));
      // Only a plate-and-shell exchanger whose model still names a family is chosen here. The
      // choice has to leave a single model in the entry, or the same test would start the cycle
      // again after each round.
      if (entry.type_code.blank() || entry.construction != records::Construction::plate_and_shell ||
          !exchanger::is_plate_family(entry.model))
        continue;
      Status status = 0;
      exchanger::choose_plate_model(exchanger::PlateDesign::take, kind, entry.model, status);
      // A failed choice leaves the other exchanger its chance; the cycle is repeated if at least
      // one succeeded.
      if (status != 0) continue;
      exchanger::result_of(exchanger::Position(kind)).model_text = entry.model.view();
      chosen = true;
    }
    return chosen;
  }

  void start_again() {
    auto& flags = records::unit_run_flags;
    // With `cycle_done` false again, `take_step` goes back to the cycle.
    flags.cycle_done = flags.pending = flags.selection_pending = false;
    put_back_brine_strengths();  // else nobody hears that the brine was too weak
    for (const Stage stage : records::both_stages) records::stage_data.stage[stage].port_number = given_ports_[stage];
  }

  const RunMode mode_;
  // Taken when the object is built, so it must be built after the set-up and before the first
  // step.
  const GivenLines given_lines_ = GivenLines::take();
  const records::PerStage<Int> given_ports_ = {records::stage_data.stage.high.port_number,
                                               records::stage_data.stage.low.port_number};
  unit::EquipmentPasses passes_;
  bool finished_ = false;
};

/// Whether a plate condenser also cools the oil. Oil that gives its heat to refrigerant is in its duty already. At part
/// load the choice of the equipment makes a given cooler of it, so that this must be asked before.
bool condenser_cools_oil() {
  const auto& stage = records::stage_data.stage.high;
  return stage.oil_cooler_selection == records::selection::from_condenser &&
         stage.oil_cooling_mode == records::oil_cooling::water;
}

/// What the unit does as a whole.
void total_up(bool with_oil_heat) {
  // Starts with the high stage's cooling capacity; a low-stage compressor replaces it with its
  // own. For example, 300 of cooling with shaft powers of 40 low and 110 high gives a total of 150
  // and a ratio of 2.
  auto& plant = records::unit_results.plant;
  auto& [high, low] = plant.stage;
  auto& high_stage = records::stage_data.stage.high;
  const auto& low_stage = records::stage_data.stage.low;
  plant.cooling_capacity = high.cooling_capacity;
  plant.shaft_power = 0;
  if (records::has_compressor(Stage::low)) {
    plant.cooling_capacity = low.cooling_capacity;
    plant.heating_capacity = low.heating_capacity;
    plant.shaft_power = std::max(low.shaft_power, 1.0f);
    if (records::unit_definition.head.is_cascade()) {
      // Comes after the plant's heating capacity was copied, so the load counts for the low stage
      // but not in that copy.
      low.heating_capacity += low_stage.external_interstage_load;
    }
  } else {
    // Clears an old value, which the sum for the high stage below would otherwise include.
    low.shaft_power = 0;
  }
  if (records::has_compressor(Stage::high)) {
    if (with_oil_heat) {
      // Adds to the stored duty itself, so this may run only once for each computation.
      high_stage.condenser_duty += high_stage.oil_cooler_capacity;
      high.heating_capacity += high_stage.oil_cooler_capacity;
    }
    plant.shaft_power = low.shaft_power + high.shaft_power;
    plant.heating_capacity = high.heating_capacity;
  }
  // The lower bound of 1 keeps the division defined when no compressor contributes any power.
  plant.shaft_power_ratio = plant.cooling_capacity / std::max(plant.shaft_power, 1.0f);
  plant.line_power_ratio = plant.line_power > 1 ? plant.cooling_capacity / plant.line_power : 0.0f;
}

void finish(bool with_oil_heat) {
  total_up(with_oil_heat);
  unit::set_up_unit(unit::SetupStep::finish);
  Logical errors, warnings, notes;
  // Asked after the finishing set-up, so that errors raised there also mark the components as
  // failed.
  records::find_messages(records::message_slot::all, 0, errors, warnings, notes);
  if (errors) unit::mark_components_failed();
  report();
}

}  // namespace

Status compute_unit(RunMode mode) {
  clear_run_flags();
  records::unit_loop_state.equipment_round = EquipmentRound::high;
  auto& flags = records::unit_run_flags;
  const Status setup = unit::set_up_unit(unit::SetupStep::begin);
  auto& positions = records::exchanger_data.position;
  // Kept after the set-up and put back after the run, so changes to the letters during the steps
  // don't last.
  const records::PlateTask letters[2] = {positions.evaporator.selection_letter, positions.condenser.selection_letter};
  records::unit_results.plant.line_power = 0;
  if (setup != 0) {
    report();
    // Any other set-up failure also returns 1, but without this text.
    if (setup == 1) {
      records::slot_record(records::message_slot::unit).free_text[0] =
          "ERROR - Compressor/refrigerant combination invalid !";
    }
    show_messages(mode);
    flags.cycle_done = flags.stage_pass_done = true;
    unit::mark_components_failed();
    return 1;
  }

  const bool with_oil_heat = condenser_cools_oil();
  if (mode != RunMode::candidate) records::report_progress(-1);
  Computation(mode).run();
  // A stopped run can leave the cycle unfinished; the flag is set all the same before the totals.
  flags.cycle_done = true;
  if (mode != RunMode::candidate) records::report_progress(-2);
  positions.evaporator.selection_letter = letters[0];
  positions.condenser.selection_letter = letters[1];
  finish(with_oil_heat);
  // Also returned after a failed or stopped run, so callers have to look at the message register.
  return 0;
}

}  // namespace requests
