/*
 * Puts the unit of a batch call into the plant records: first a set of defaults, then the keyword
 * file over them. While the file is read, the values of a stage gather in a work copy, which is
 * stored when a designation opens the other stage or the file ends. Then the superheats and ports
 * are completed, the compressors are checked, and a compound machine's suction data go to the low
 * stage. The defaults must be set first, because the work copy starts from the high stage's
 * record.
 */
#include "batch/input_file.h"

#include "base/quantity_units.h"
#include "batch/keywords.h"
#include "batch/units.h"
#include "models/definition_check.h"
#include "platform/channels.h"
#include "records/component_definitions.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"

namespace batch {

namespace {

namespace message = records::message;
using records::has_compressor;
using records::Stage;

constexpr Int input_channel = 120;

bool is_accepted(Stage stage) {
  Text<60> reason;
  return models::check_compressor_definition(records::refrigerant_selection.designation, stage, reason) == 0;
}

/// False when a line or a value can't be read.
bool read_lines(Reading& reading) {
  Text<255> line;
  Status status = 0;
  // Any status but 0 ends the loop, and only the end of the file counts as success.
  while ((status = platform::read_line(input_channel, line)) == 0) {
    if (!read_keyword_line(line, reading)) return false;
  }
  return status == platform::end_of_file;
}

/// The rating asks for the whole superheat, and for a port or a volume ratio: the port goes first.
void complete(records::StageRecord& stage) {
  constexpr Int volume_ratio_is_given = 999;  // in place of a port number
  // An evaporator superheat of 5 and a line superheat of 3 become 8. This must run once per stage,
  // as a second call would add the 3 again.
  stage.suction_superheat += stage.suction_line_superheat;
  if (stage.port_number > 0) {
    stage.fixed_volume_ratio = 0;
  } else if (stage.fixed_volume_ratio > 0) {
    stage.port_number = volume_ratio_is_given;
    stage.port_fixed = true;
  }
}

/// A compound compressor is named as the high stage, and its suction side is that of the low one.
void hand_suction_side_down() {
  auto& [high, low] = records::stage_data.stage;
  low.evaporating_temperature = low.evaporating_dew = high.evaporating_temperature;
  low.suction_superheat = high.suction_superheat;
  low.suction_line_superheat = high.suction_line_superheat;
  low.suction_line_loss = high.suction_line_loss;
  low.shaft_speed = high.shaft_speed;
  low.efficiency_reference_level = high.efficiency_reference_level;
}

}  // namespace

Status set_batch_defaults() {
  auto& definitions = records::component_definitions;
  records::refrigerant_selection = {};
  definitions.compressor = {};
  definitions.compressor.high.family_code = "KRD";
  definitions.compressor.high.model_number = "108";
  definitions.compressor.high.length_letter = "S";
  definitions.exchanger = {};
  if (!is_accepted(Stage::high)) {
    // The sign of the reference level picks the message: below zero the compressor is unknown,
    // otherwise the combination is invalid.
    const bool unknown = records::stage_data.stage.high.efficiency_reference_level < 0;
    records::unit_messages.raise(message::unit::compressor_failed);
    records::Messages{stage_slot(Stage::high)}.raise(unknown ? message::stage::compressor_unknown
                                                             : records::message::stage::combination_invalid);
    return 1;
  }
  for (const Stage stage : records::both_stages) {
    // The reset follows the check, so the stage records start fresh whatever the check has left in
    // them.
    records::stage_data.stage[stage] = {};
    definitions.compressor[stage].oil_name = records::medium_name(records::stage_data.stage[stage].oil_number);
  }
  auto& head = records::unit_definition.head;
  head.interstage_kind = records::Interstage::open;
  head.interstage_cooler_count = 1;
  head.interstage_approach = 0;
  definitions.interstage_cooler = {};
  return 0;
}

Status read_batch_input(std::string_view folder, InputError& error) {
  // Values are converted as they are read, so the unit system must be active before the first
  // line.
  base::active_unit_system = unit_systems.input;
  const Text<255> path = std::string(folder) + "DRAV1_BATCH.IN";
  if (platform::open_channel(input_channel, path.view(), platform::Opening::read_only) != 0) {
    error.text = "input file open error !";
    return input_status::no_file;
  }
  auto& stages = records::stage_data.stage;
  Reading reading;
  reading.work = stages.high;
  const bool read = read_lines(reading);
  // Closed before the outcome is judged, so an unreadable file doesn't leave the channel open.
  platform::close_channel(input_channel);
  if (!read) {
    error = {"input file read error !", "line: " + reading.value.str()};
    return input_status::unreadable;
  }

  // The last section has no designation after it that would store it. Without any designation it
  // is the high stage's.
  stages[reading.stage] = reading.work;
  for (const Stage stage : records::both_stages) complete(stages[stage]);
  for (const Stage stage : records::both_stages) {
    // Checked after the whole file, because the check needs the refrigerant, whose line may stand
    // behind the designations.
    if (!has_compressor(stage) || is_accepted(stage)) continue;
    error.text = "compressor definition error !";
    return input_status::compressor_refused;
  }
  if (has_compressor(Stage::high) && records::component_definitions.compressor.high.is_compound())
    hand_suction_side_down();
  return 0;
}

}  // namespace batch
