/*
 * Prepares the plant records for a calculation and answers whether they hold an error. check_unit
 * is called in two steps: the first runs begin, which empties messages and results, repairs the
 * input stage by stage and lets the set-up routines of unit and olderdata fill in what depends on
 * it; the second posts the messages held back until then. Data passes through the global records,
 * so the order of steps in begin matters.
 */
#include "batch/unit_check.h"

#include "batch/ranges.h"
#include "olderdata/exchanger_check.h"
#include "platform/files.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/project_data.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "unit/setup/setup_parts.h"
#include "unit/setup/start_temperatures.h"

namespace batch {

namespace {

using records::Stage;

void check_stage(Stage which) {
  auto& stage = records::stage_data.stage[which];
  // The cycle takes the load from the part-load data.
  records::unit_results.part_load[which].load = stage.load;
  unit::set_up_stage(which);
  if (!records::has_compressor(which)) records::exchanger_data.motor[which].designation = "";
  keep_within(stage.oil_separator_number, {0.1f, 99.9f, 1});
}

void check_oil_system(Stage which) {
  auto& cooler = records::component_definitions.oil_cooler[which];
  // The refrigerant's name goes into the first medium when water cools the oil, and into the
  // second in every other mode.
  const bool by_water = records::stage_data.stage[which].oil_cooling_mode == records::oil_cooling::water;
  (by_water ? cooler.medium_name_1 : cooler.medium_name_2) = records::refrigerant_selection.designation.view();
  unit::set_up_oil_cooler_water(which);
  unit::set_up_oil_data(which);
}

void check_motor_data(Stage which) {
  constexpr Int open_enclosure = 23;
  auto& motor = records::exchanger_data.motor[which];
  const auto& stage = records::stage_data.stage[which];
  motor.protection_class = std::max(motor.protection_class, open_enclosure);
  keep_within(motor.rated_power, {0, 10000, 1});
  keep_within(motor.margin, {0.1f, 100, 10});
  // The limits above hold for a defined motor too; what follows is filled in only for one that the
  // input leaves open.
  if (stage.motor_defined) return;
  const Real fastest_at_50_hz = unit::is_screw(which) ? 50 : 25;  // 1/s, with two poles and with four
  motor.protection_class = open_enclosure;
  // A screw at 48 1/s is taken to run on 50 Hz, one at 58 1/s on 60 Hz.
  motor.line_frequency = stage.shaft_speed <= fastest_at_50_hz ? 50 : 60;
}

/// Of every exchanger, oil coolers and economizers included. 0 allows any loss.
void check_allowed_pressure_losses() {
  for (auto* record : records::exchanger_data.position.all())
    for (Real& head : record->max_pressure_loss) keep_within(head, {0.001f, 999, 0});
}

/// A stage that is defined compressor by compressor has a file, named after the project.
void check_definition_file(Stage which) {
  if (!records::component_definitions.repeat_switch[which]) return;
  // The parts are joined as they stand, so data_path has to end with its separator.
  const auto name = records::poller_state.data_path.str() + records::project_data.project_title.str() + ".MU" +
                    records::letter_of(which);
  if (!platform::file_exists(name))
    records::Messages{records::stage_slot(which)}.raise(records::message::stage::compressors_missing);
}

Status begin() {
  // Old messages have to go first, or the report at the end would count them against this input.
  // Results are cleared before check_stage, which already copies the loads into unit_results.
  unit::clear_all_messages();
  unit::clear_results();
  unit::clean_definitions();
  for (const Stage stage : records::both_stages) check_stage(stage);
  unit::split_part_load();
  unit::set_up_lines();
  unit::check_saturations();
  unit::check_transfer_refrigerant();
  for (const Stage stage : records::both_stages) {
    check_oil_system(stage);
    check_motor_data(stage);
    check_definition_file(stage);
  }
  check_allowed_pressure_losses();
  olderdata::set_up_exchangers();
  unit::set_up_interstage_cooling(olderdata::keep_usable_exchanger);
  unit::estimate_start_temperatures();

  if (records::report_messages(records::message_slot::all, records::ReportOption::errors_only) != 1) return 0;
  unit::mark_components_failed();
  return 1;
}

}  // namespace

Status check_unit(unit::SetupStep step) {
  // Any step other than begin is taken as finish, and its 1 says nothing about errors.
  if (step == unit::SetupStep::begin) return begin();
  unit::post_deferred_messages();
  return 1;
}

}  // namespace batch
