/*
 * Keeps a set of compressors for each stage and moves them between memory, the live records of the
 * stage and a record file. use_compressor_store checks the request and passes it on: capture and
 * restore exchange one entry with the live records, save and load exchange the set with the file,
 * and share_conditions spreads the stage's operating conditions over the entries. Capture and
 * restore go through the same list of parts, so they cover the same data. The entry for capture,
 * restore and save is chosen by the shared compressor number in unit_order_link, which must be set
 * before the call.
 */
#include "unit/compressors/compressor_store.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "base/text.h"
#include "exchanger/common/positions.h"
#include "models/definition_check.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "records/instances.h"
#include "records/medium_names.h"

namespace unit {
namespace {

using records::Stage;
using records::StoredCompressor;

constexpr Int store_channel = 51;
// Used for writing and for reading, so it is part of the file's format.
constexpr Int record_length = 25104;
// Stands in record 1 of the file. It has to change with the layout of StoredCompressor: load then
// refuses older files and save puts them aside, where otherwise their bytes would be read into the
// wrong fields.
constexpr std::string_view revision = "0003";

/// Hands `copy` every part of a stored compressor with the record of stage `s` that it belongs to. Operating limits and
/// their outcome, and whether a separator fits, are no parts: each check forms them anew, and only a stage of equal
/// compressors shows them.
template <class Copy>
void for_each_part(StoredCompressor& stored, Stage stage, Copy copy) {
  // The stored part is always the first argument and the live record the second; the caller's
  // lambda decides which way the data goes. A part added here is both captured and restored.
  copy(stored.compressor, records::component_definitions.compressor[stage]);
  copy(stored.oil_cooler, records::component_definitions.oil_cooler[stage]);
  copy(stored.economizer, records::component_definitions.economizer[stage]);
  copy(stored.stage, records::stage_data.stage[stage]);
  copy(stored.cycle, records::stage_data.cycle[stage]);
  copy(stored.economizer_duty, records::unit_equipment.economizer[stage]);
  copy(stored.oil_cooler_duty, records::unit_equipment.oil_cooler[stage]);
  copy(stored.oil_cooler_side, records::stage_data.duty.oil_cooler[stage]);
  copy(stored.aux, records::stage_aux_records[stage]);
  copy(stored.sound, records::exchanger_data.sound[stage]);
  copy(stored.motor, records::exchanger_data.motor[stage]);
  copy(stored.electrical, records::unit_results.electrical[stage]);
  copy(stored.motor_result, records::unit_results.motor_result[stage]);
  copy(stored.separator, records::oil_equipment_results.separator[stage]);
  copy(stored.candidates, records::oil_equipment_results.candidates[stage]);
  copy(stored.rating_result, records::unit_results.rating_result[stage]);
  copy(stored.compressor_messages, records::slot_record(records::stage_slot(stage)));
  copy(stored.oil_cooler_messages, records::slot_record(records::message_slot::oil_cooler[stage]));
  copy(stored.economizer_messages, records::slot_record(records::message_slot::economizer[stage]));
  copy(stored.oil_cooler_text, exchanger::result_of(exchanger::oil_cooler_position(stage)).model_text);
  copy(stored.oil_cooler_plates, records::exchanger_data.position.oil_cooler[stage]);
}

/// The logs of the stage's vessel, economizer and oil cooler selections; the copies of a compressor end in its number.
void restore_logs(Stage stage, Int number) {
  for (const char* const log : {"_vessels.log", "-ECO.log", "-OIL-C.log"}) {
    const std::string name = records::letter_of(stage) + std::string(log);
    // Two digits with a leading zero: the copy of compressor 3 ends in ".03". Where no copy
    // exists, the stage's present log stays.
    const std::string copy = name + "." + base::format_value(number, "I2.2");
    if (platform::file_exists(copy)) platform::copy_file(copy, name);
  }
}

// Makes a stored entry the live compressor of the stage. An entry without a family code gives
// status 3 before anything live is changed.
Status restore(StoredCompressor& stored, Stage which, Int number) {
  Text<4> family_code;
  base::copy_printable(stored.compressor.family_code.padded(), family_code);
  if (family_code.blank()) return 3;
  records::StageRecord& stage = records::stage_data.stage[which];
  // The copy below replaces the whole stage record, and entries after the first hold 0 for this
  // load. It is therefore saved here and put back through the same reference.
  const Real interstage_load = stage.external_interstage_load;
  for_each_part(stored, which, [](const auto& from, auto& to) { to = from; });
  stage.external_interstage_load = interstage_load;
  restore_logs(which, number);
  return 0;
}

// Takes the live compressor into its entry. It also changes the live records, since corrections
// and oil name are settled there before the copy. Only entry 1 keeps the interstage load, so a sum
// over the entries counts it once.
void capture(StoredCompressor& stored, Stage which, Int number) {
  records::StageRecord& stage = records::stage_data.stage[which];
  // At reference level 0 no correction applies, so both factors become the neutral 1.
  if (stage.efficiency_reference_level == 0) stage.volumetric_correction = stage.isentropic_correction = 1;
  records::component_definitions.compressor[which].oil_name = records::medium_name(stage.oil_number);
  for_each_part(stored, which, [](auto& to, const auto& from) { to = from; });
  // The load of the intermediate level belongs to the stage, not to each compressor.
  if (number > 1) stored.stage.external_interstage_load = 0;
}

// Brings the temperatures and line losses of the live stage into all entries and leaves their
// other data alone, so that compressors of different kinds work at the same conditions.
void share_conditions(StoredCompressor* stored, Int count, Stage which) {
  const records::StageRecord& stage = records::stage_data.stage[which];
  for (Int i = 0; i < count; ++i) {
    records::StageRecord& to = stored[i].stage;
    to.evaporating_temperature = stage.evaporating_temperature;
    to.evaporating_bubble = stage.evaporating_bubble;
    to.evaporating_dew = stage.evaporating_dew;
    to.suction_superheat = stage.suction_superheat;
    to.suction_line_superheat = stage.suction_line_superheat;
    to.condensing_temperature = stage.condensing_temperature;
    to.condensing_bubble = stage.condensing_bubble;
    to.condensing_dew = stage.condensing_dew;
    to.liquid_subcooling = stage.liquid_subcooling;
    to.suction_line_loss = stage.suction_line_loss;
    to.discharge_line_loss = stage.discharge_line_loss;
    // The first entry carries the load for the whole stage, as in capture.
    to.external_interstage_load = i == 0 ? stage.external_interstage_load : 0;
    // The two fields below are passed on for the high stage only.
    if (which == Stage::low) continue;
    to.balance_by_load = stage.balance_by_load;
    to.fixed_intermediate_temperature = stage.fixed_intermediate_temperature;
  }
}

/// The project's name comes from a job: it must not lead out of the data folder.
bool names_a_file(std::string_view project) {
  // Refuses blank names, path separators, drive colons, wildcards and two dots in a row. "JOB.1"
  // passes, "A..B" and "A\B" don't.
  return !without_padding(project).empty() && project.find_first_of("\\/:*?\"<>|") == std::string_view::npos &&
         project.find("..") == std::string_view::npos;
}

/// Opens the file for reading; false unless it is one of ours and of this revision.
bool open_store(const std::string& file) {
  // On true the channel stays open and the caller has to close it; on false it is not left open.
  if (platform::open_record_channel(store_channel, file, platform::Opening::read_only, record_length) != 0)
    return false;
  Text<4> found;
  if (platform::read_record(store_channel, 1, found) == 0 && found == revision) return true;
  platform::close_channel(store_channel);
  return false;
}

// Reads into the entries in place and stops at the first failure, so entries before that one have
// already been replaced when status 3 comes back.
Status load(const std::string& file, StoredCompressor* stored, Int count) {
  if (!open_store(file)) return 3;
  Status status = 0;
  for (Int i = 0; i < count && status == 0; ++i) {
    // Reading overwrites the whole entry. The shaft power in memory is kept across it, even if the
    // read fails.
    const Real shaft_power = stored[i].stage.shaft_power;
    // Record 1 holds the revision, so entry 0 is in record 2.
    status = platform::read_record(store_channel, i + 2, stored[i]);
    stored[i].stage.shaft_power = shaft_power;
  }
  platform::close_channel(store_channel);
  return status == 0 ? 0 : 3;
}

/// A file that this program can't read may be another one's: it is put aside, not overwritten.
bool make_way(const std::string& file) {
  // A missing file is not opened at all. One of ours is left open by open_store and must be closed
  // before save replaces it.
  if (!platform::file_exists(file) || open_store(file)) {
    platform::close_channel(store_channel);
    return true;
  }
  return platform::rename_file(file, file + ".OLD") == 0;
}

Status save(const std::string& file, const StoredCompressor* stored, Int count) {
  // Asked before make_way, which may rename the file. A file that was put aside thus still counts
  // as existing and doesn't set the flag at the end.
  const bool existed = platform::file_exists(file);
  if (!make_way(file)) return 2;
  // The set is first written to a file beside the old one, so a write that fails halfway leaves
  // the old file as it was.
  const std::string beside = file + ".NEW";
  platform::delete_file(beside);
  if (platform::open_record_channel(store_channel, beside, platform::Opening::fresh, record_length) != 0) return 2;
  Status status = platform::write_record(store_channel, 1, revision.data(), revision.size());
  for (Int i = 0; i < count && status == 0; ++i) status = platform::write_record(store_channel, i + 2, stored[i]);
  // A failed close counts as a failed write, as data may reach the disk only then.
  if (platform::close_channel(store_channel) != 0) status = 1;
  if (status == 0) status = platform::copy_file(beside, file);
  platform::delete_file(beside);
  if (status != 0) return 4;
  if (!existed) records::project_data.multiple_file_created = true;
  return 0;
}

/// A definition that was changed since is decoded anew before it is kept.
void check_definition(StoredCompressor& stored, Stage stage) {
  // The check works on the live records of the stage, so the entry is laid into them first and the
  // results are fetched back afterwards. Those three live records hold the entry's data from then
  // on.
  auto& definition = records::component_definitions.compressor[stage];
  definition = stored.compressor;
  records::stage_data.stage[stage] = stored.stage;
  records::stage_aux_records[stage] = stored.aux;
  Text<128> message;
  models::check_compressor_definition(records::refrigerant_selection.designation, stage, message);
  stored.compressor = definition;
  stored.stage = records::stage_data.stage[stage];
  stored.aux = records::stage_aux_records[stage];
}

}  // namespace

std::span<StoredCompressor> compressors_stored_for(Stage stage) {
  // The count is a Real and is cut off, not rounded: 2.7 gives 2 entries. Negative counts give an
  // empty span and anything above 9 gives 9.
  const Real count = std::clamp(records::component_definitions.repeat_count[stage], 0.0f, 9.0f);
  return std::span(records::stored_compressors[stage]).first(std::size_t(count));
}

// Status 1: unknown operation, unusable project name or compressor number out of range; 2: save
// can't put a foreign file aside or open its new one; 3: load fails or the entry to restore is
// empty; 4: writing or copying fails.
Status use_compressor_store(StoreOperation operation, std::string_view project, Stage stage) {
  if (operation < StoreOperation::save || operation > StoreOperation::share_conditions) return 1;
  const bool uses_file = operation == StoreOperation::save || operation == StoreOperation::load;
  if (uses_file && !names_a_file(project)) return 1;

  StoredCompressor* const stored = records::stored_compressors[stage];
  const Int count = Int(compressors_stored_for(stage).size());
  // Only the file name is put in upper case, the data path stays as given. Project "job1" becomes
  // "JOB1.MU" and the letter of the stage, so each stage has its own file.
  const std::string file = records::poller_state.data_path.str() +
                           base::upper_case(std::string(without_padding(project)) + ".MU" + records::letter_of(stage));
  if (operation == StoreOperation::load) return load(file, stored, count);
  if (operation == StoreOperation::share_conditions) {
    share_conditions(stored, count, stage);
    return 0;
  }

  // Load and share_conditions work on the whole set and have returned by now; the rest need one
  // valid entry, counted from 1.
  const Int number = records::unit_order_link.compressor_number;
  if (number < 1 || number > count) return 1;
  StoredCompressor& chosen = stored[number - 1];
  if (operation == StoreOperation::restore) return restore(chosen, stage, number);
  if (operation == StoreOperation::capture) {
    capture(chosen, stage, number);
    return 0;
  }
  // What remains is save: the chosen entry is checked, then all entries are written.
  check_definition(chosen, stage);
  return save(file, stored, count);
}

}  // namespace unit
