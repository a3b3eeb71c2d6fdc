/*
 * Readies the project records for a computation and completes them afterwards. The first step
 * empties old messages and results, cleans the definitions, then runs a chain of checks and
 * completions that pass their findings on through the global records, not through arguments.
 * Problems are gathered as messages and judged together at the end of that chain. The last step
 * posts the deferred messages and fills in missing model texts. Loading oils and refrigerants is a
 * separate call, which the tabulation makes after the first step has succeeded.
 */
#include "unit/setup/unit_setup.h"

#include <algorithm>
#include <string>

#include "exchanger/catalogue/packages.h"
#include "exchanger/common/positions.h"
#include "piston/equipment/oil_separators.h"
#include "platform/files.h"
#include "records/exchanger_data.h"
#include "records/exchanger_results.h"
#include "records/line_definitions.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "refrig/properties/plant_pressures.h"
#include "unit/compressors/definition_check.h"
#include "unit/compressors/parallel_compressors.h"
#include "unit/setup/setup_parts.h"
#include "unit/setup/start_temperatures.h"

namespace unit {

namespace {

namespace selection = records::selection;
namespace message = records::message;
using exchanger::Position;
using records::MessageKind;
using records::Messages;
using records::Stage;
using records::unit_messages;

constexpr Int transfer_refrigerant = 56;

// Accepts any number of text fields and turns their NUL bytes into spaces, so that later tests for
// blank fields and comparisons see ordinary padding.
template <class... Fields>
void clear_nul(Fields&... fields) {
  const auto clean = [](auto& field) { std::ranges::replace(field.bytes, '\0', ' '); };
  (clean(fields), ...);
}

/// The first of the unit's text lines names the date of the program: what follows the number of its version.
void write_program_date() {
  auto& lines = records::component_definitions.unit_text_lines;
  std::ranges::fill(lines, Text<64>());
  const auto version = records::poller_state.program_version.str();
  const auto dash = version.find('-');
  // The dash stays in the text: a version "7.1-abc" gives "-abc". A version without a dash gives
  // "-none".
  lines[0] = dash == std::string::npos ? std::string("-none") : version.substr(dash);
}

/// Files of an earlier run of the second brand's program would pass for an answer to this one.
void delete_transfer_files() {
  for (const char* name : {"KESTO_IN.XML", "KESTO_OUT.XML"}) {
    // Two names with three endings make six files; the ending follows the whole name, extension
    // included.
    for (const char* ending : {"", "_H", "_L"}) platform::delete_file(std::string(name) + ending);
  }
}

/// Kind and name of the unit: a factory-built package, a cascade, or what its parts make it.
void identify_unit() {
  auto& plant = records::unit_results.plant;
  auto& results = records::exchanger_results;
  std::ranges::fill(results.envelope_te, -999.9f);
  std::ranges::fill(results.envelope_tc, -999.9f);
  results.package_handled = false;
  // The envelope is already reset at this point, so a unit without a high-stage compressor keeps
  // no old limits. Its kind and name stay as clear_results() left them.
  if (!has_compressor(Stage::high)) return;
  const auto& compressor = records::component_definitions.compressor.high;
  namespace kind = records::unit_kind;
  // The first match wins: a screw compressor with a condenser is a condensing unit, and an ice
  // machine model outranks both.
  plant.unit_kind = !exchanger::entry_of(Position::ice_machine).model.blank() ? kind::ice_machine
                    : exchanger::has_exchanger(Position::condenser)           ? kind::condensing
                    : is_screw(Stage::high)                                   ? kind::screw
                                                                              : kind::reciprocating;
  if (exchanger::has_exchanger(Position::evaporator) && !compressor.is_multiple() &&
      !records::unit_results.switches.cycle_transfer) {
    Status status = 0;
    exchanger::identify_package(status);
    // Each further attempt runs only while package_handled is unset; this flag, not the status,
    // says whether a package was recognised.
    if (!results.package_handled) exchanger::find_package_data(status);
    if (!results.package_handled && piston::is_heat_pump(compressor)) {
      piston::select_heat_pump_separator(piston::SeparatorMode::name_unit, Stage::high);
    }
  }
  const auto& head = records::unit_definition.head;
  // The name is given only while it is blank, so a name found by the package search above is kept.
  if (records::refrigerant_selection.code == records::medium::r717 &&
      head.low_stage_refrigerant_code == records::medium::r744 && head.is_cascade() && plant.unit_name.blank() &&
      has_compressor(Stage::low)) {
    plant.unit_kind = kind::duvr;
    plant.unit_name = "DUVR cascade unit";
  }
  // Measures are those of the package as it is built, which is known at the end.
  plant.length = plant.width = plant.height = plant.weight = 0;
  plant.vibration_dampers = 0;
  std::ranges::fill(plant.charge, 0.0f);
}

void check_saturation(Real& value, bool pressure_mode, Real usual_temperature, Real usual_pressure) {
  // Both limits of the temperature range are valid, while a pressure must be above 0. A NaN fails
  // every comparison and is therefore replaced too.
  const bool valid = pressure_mode ? value > 0 && value <= 1.0e7f : value >= -273 && value <= 500;
  if (!valid) value = pressure_mode ? usual_pressure : usual_temperature;
}

void uncross_temperatures() {
  // The 10 added below is a temperature difference and would mean nothing for pressures.
  if (records::unit_results.switches.pressure_mode) return;
  auto& [high, low] = records::stage_data.stage;
  for (auto* stage : {&high, &low}) {
    // Equal temperatures count as crossed. Evaporating is kept and condensing moves: 5 and 5
    // become 5 and 15.
    if (stage->condensing_temperature <= stage->evaporating_temperature) {
      stage->condensing_temperature = stage->evaporating_temperature + 10;
    }
  }
}

Status begin() {
  // Clearing comes before everything else, since the later steps raise messages and write results
  // that must survive until the end.
  clear_all_messages();
  clear_results();

  write_program_date();
  // Has to precede the definition check and the stage set-up: it cleans the type and family codes
  // and settles which stage is current.
  clean_definitions();
  delete_transfer_files();
  // A refusal leaves at once with status 1, before any stage is set up and without the marking
  // done for status 2.
  if (check_unit_definitions(DefinitionCheck::both_stages) != 0) return 1;
  for (const Stage stage : records::both_stages) set_up_stage(stage);
  split_part_load();
  identify_unit();
  set_up_lines();
  // Invalid values are replaced first, so that uncrossing compares figures within range.
  check_saturations();
  uncross_temperatures();
  check_transfer_refrigerant();
  for (const Stage stage : records::both_stages) {
    set_up_oil_cooler_water(stage);
    set_up_oil_data(stage);
    set_up_stored_compressors(stage);
  }
  set_up_exchangers();
  if (exchanger::has_exchanger(Position::desuperheater) && exchanger::has_exchanger(Position::condenser) &&
      records::exchanger_data.position.condenser.selection_letter == records::PlateTask::design) {
    unit_messages.raise(message::unit::desuperheater_in_design);
  }
  set_up_interstage_cooling();
  // Comes after the range checks, because it overwrites accepted stage temperatures wherever a
  // given exchanger or a cascade decides them.
  estimate_start_temperatures();

  // The messages are judged only now, so one run can show the errors of all the steps above
  // together.
  if (records::report_messages(records::message_slot::all, records::ReportOption::errors_only) != 1) return 0;
  mark_components_failed();
  return 2;
}

/// Shows the model of each exchanger where no plate program has written a text.
void complete_model_texts() {
  using exchanger::Position;
  for (const Position position :
       {Position::evaporator, Position::condenser, Position::subcooler, Position::high_economizer,
        Position::low_economizer, Position::high_oil_cooler, Position::low_oil_cooler}) {
    auto& text = exchanger::result_of(position).model_text;
    // Cleaned before the test, so that a text of NUL bytes is judged as spaces. A text that a
    // plate program has written is kept.
    clear_nul(text);
    if (text.blank()) text = exchanger::entry_of(position).model.view();
  }
}

void finish() {
  post_deferred_messages();
  for (const Stage stage : records::both_stages) finish_stored_compressors(stage);
  complete_model_texts();
}

}  // namespace

void clear_results() {
  for (const Stage stage : records::both_stages) clear_stage_results(stage);
  auto& results = records::unit_results;
  // The plant results are emptied by themselves, not with the whole record: its switches and part
  // loads are read by the later steps of begin().
  results.plant = {};
  results.outside_text_switch = false;
  std::ranges::fill(results.outside_texts, Text<128>());
  for (auto& position : records::oil_equipment_results.position) position.model_text = "";
  for (auto* position : records::exchanger_data.position.all()) std::ranges::fill(position->remark_lines, Text<60>());
}

void clean_definitions() {
  auto& definitions = records::component_definitions;
  for (const Stage stage : records::both_stages) clear_nul(definitions.compressor[stage].family_code);
  for (auto* entry : definitions.exchanger.all()) clear_nul(entry->type_code);
  clear_nul(definitions.interstage_cooler.type_code, definitions.exchanger.ice_machine.model);
  // An ice machine without a model counts as absent, so its type code must go as well.
  if (definitions.exchanger.ice_machine.model.blank()) definitions.exchanger.ice_machine.type_code = "";
  for (const Stage which : records::both_stages) {
    const auto& stage = records::stage_data.stage[which];
    // Economizer and oil cooler definitions survive only when the stage asks to keep them;
    // otherwise they are emptied.
    if (stage.economizer_selection != selection::keep) definitions.economizer[which] = {};
    if (stage.oil_cooler_selection != selection::keep) definitions.oil_cooler[which] = {};
  }
  definitions.low_stage_only = has_compressor(Stage::low) && !has_compressor(Stage::high);
  // The low stage is current only when it stands alone; with both stages, or with none, it is the
  // high stage.
  definitions.current_stage = definitions.low_stage_only ? Stage::low : Stage::high;
  for (auto* cascade : records::unit_definition.cascade.all()) cascade->rectifier_designation = "";
}

// Decides for each stage whether several equal compressors at part load are to be computed one by
// one. Three compressors at a real part load, without a fixed load or stored compressors, give a
// split with a repeat count of 3.
void split_part_load() {
  records::unit_order_link.compressor_number = 1;
  auto& definitions = records::component_definitions;
  for (const Stage stage : records::both_stages) {
    const auto& block = records::unit_results.part_load[stage];
    const Real number = records::stage_data.stage[stage].number_of_compressors;
    const bool several = number > 1 && can_run_one_by_one(number);
    const bool split =
        !definitions.repeat_switch[stage] && !block.fixed_load && records::is_part_load(block.load) && several;
    // Written in both cases, so that a split from an earlier run does not remain.
    records::unit_results.part_load_split[stage] = split;
    if (split) definitions.repeat_count[stage] = number;
    // Stored compressors need a count of at least 1. A stage split just above does not come here,
    // because its repeat switch is unset.
    if (definitions.repeat_switch[stage] && definitions.repeat_count[stage] < 1) {
      Messages{stage_slot(stage)}.raise(message::stage::compressors_missing);
    }
  }
}

void set_up_lines() {
  auto& lines = records::line_definitions.definition;
  auto& [high, low] = records::stage_data.stage;
  using namespace records::line;
  // Lines that the unit does not have are taken out of the computation; none is switched on here.
  // With both stages, low suction and high discharge can remain; with the high stage alone, high
  // suction and high discharge; with the low stage alone, low suction.
  lines[unused].set_computed(false);
  (has_compressor(Stage::low) ? lines[high_suction] : lines[low_suction]).set_computed(false);
  if (!has_compressor(Stage::high)) {
    lines[high_suction].set_computed(false);
    lines[high_discharge].set_computed(false);
  }
  // A computed line gets a first loss in place of the stored one. Lines that are not computed keep
  // the loss that was entered.
  if (lines[low_suction].is_computed()) low.suction_line_loss = 1;
  if (lines[high_suction].is_computed()) high.suction_line_loss = 1;
  if (lines[high_discharge].is_computed()) high.discharge_line_loss = 0.5f;
}

void check_saturations() {
  auto& switches = records::unit_results.switches;
  // Must be settled before the copy below is taken, since the copy chooses both the valid range
  // and the replacement values.
  if (!has_compressor(Stage::high) && !has_compressor(Stage::low)) switches.pressure_mode = false;
  const bool pressures = switches.pressure_mode;
  auto& [high, low] = records::stage_data.stage;
  // The replacements fit each other: low stage from -40 to -10, high stage from -10 to 30.
  check_saturation(high.evaporating_temperature, pressures, -10, 1);
  check_saturation(low.evaporating_temperature, pressures, -40, 0.5f);
  check_saturation(high.condensing_temperature, pressures, 30, 10);
  check_saturation(low.condensing_temperature, pressures, -10, 2);
}

void check_transfer_refrigerant() {
  // This refrigerant is accepted only while the cycle is transferred; otherwise both stages get
  // the message.
  if (records::refrigerant_selection.code == transfer_refrigerant && !records::unit_results.switches.cycle_transfer) {
    for (const Stage stage : records::both_stages)
      Messages{stage_slot(stage)}.raise(message::stage::refrigerant_for_transfer_only);
  }
}

void clear_all_messages() {
  records::clear_messages(records::ClearOperation::whole_register, 0, 0, 0);
  auto& messages = records::message_register;
  // Without this, finish() would post corrections that belong to an earlier run.
  for (auto& deferred : messages.deferred) deferred.set = false;
  messages.deferred_count = 0;
}

void post_deferred_messages() {
  const auto& messages = records::message_register;
  for (const auto& deferred : messages.deferred) {
    // Entries are only read here and stay set; clear_all_messages() unsets them at the next begin.
    if (deferred.set) records::set_message(deferred.slot, MessageKind(deferred.kind), deferred.number, deferred.value);
  }
}

Status set_up_unit(SetupStep step) {
  if (step == SetupStep::begin) return begin();
  // Any step other than begin ends up here, and finishing reports no failure of its own.
  finish();
  return 0;
}

bool set_up_media() {
  for (const Stage stage : records::both_stages) {
    // A stage without a compressor keeps the oil name it has.
    if (!has_compressor(stage)) continue;
    records::component_definitions.compressor[stage].oil_name =
        records::medium_name(records::stage_data.stage[stage].oil_number);
  }
  Status status = 0;
  refrig::set_up_plant_media(status);
  if (status != 0) unit_messages.raise(message::unit::refrigerant_undefined);
  return status == 0;
}

void mark_compressors_unusable() {
  for (const Stage stage : records::both_stages) {
    auto& compressor = records::component_definitions.compressor[stage];
    // An absent compressor must stay blank. Writing "none" there would make it look present,
    // because other code takes a blank family code to mean that there is no compressor.
    if (compressor.family_code.blank()) continue;
    compressor.family_code = "none";
    compressor.model_number = "***";
    compressor.length_letter = "";
  }
}

// Economizers and oil coolers are not touched either. The marks replace the real codes and models,
// so the definitions can't serve another computation until they are loaded again.
void mark_components_failed() {
  mark_compressors_unusable();
  // The suction superheaters keep their names.
  auto& entries = records::component_definitions.exchanger;
  for (auto* entry :
       {&entries.evaporator, &entries.ice_machine, &entries.condenser, &entries.subcooler, &entries.desuperheater}) {
    if (entry->type_code.blank()) continue;
    entry->type_code = "none";
    entry->model = "*none*";
  }
}

}  // namespace unit
