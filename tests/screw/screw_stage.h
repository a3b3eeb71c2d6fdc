/*
 * Gives screw compressor tests a plant with one stage and the helpers to rate it. SetUp() clears
 * the records and the run state, choose() writes the compressor and decodes its type code, and
 * rate() runs the rating on both, with errors() to explain a failure. The data are global records
 * shared by the tests, so choose() has to follow SetUp(), which clears the type code.
 */
#pragma once
#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "models/decoder.h"
#include "records/instances.h"
#include "records/message_texts.h"
#include "records/refrigerant_selection.h"
#include "refrig/common/fluid_slots.h"
#include "screw/rating/stage_rating.h"
#include "screw/run_state.h"

/// One screw compressor as the only stage of a plant: ammonia, -10/35 °C, 5 K superheat, 2 K subcooling, 2970 rpm, no
/// line losses, oil cooled by boiling refrigerant.
class ScrewStage : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    screw::forget_run_state();
    records::message_register.current_message_slot = records::message_slot::high_stage;
    stage = {};
    stage.suction_superheat = 5;
    stage.suction_line_loss = 0;
    stage.shaft_speed = 49.5f;
  }
  /// Names the compressor: "NRV", "163H", "M".
  void choose(std::string_view family, std::string_view model, std::string_view drive = "M") {
    compressor.family_code = family;
    // "163H" is split at the first character that is not a digit, into "163" and "H". Without a
    // letter, as in "85", find_first_not_of() gives npos: the number takes the whole text and the
    // letter stays empty.
    compressor.model_number = model.substr(0, model.find_first_not_of("0123456789"));
    compressor.length_letter = model.substr(compressor.model_number.view().size());
    compressor.drive_letter = drive;
    models::CompressorQuery query;
    query.family_code = compressor.family_code;
    query.model_number = compressor.model_number;
    query.size_letter = compressor.length_letter;
    query.refrigerant = records::refrigerant_selection.designation;
    models::decode_compressor(query);
    stage.compressor_type_code = query.type_code;
  }
  Status rate() {
    Status status = 0;
    screw::rate_screw_stage(records::Stage::high, 0, compressor, stage, cycle, records::stage_aux_records.high, status);
    return status;
  }
  static bool has(records::MessageKind kind, Int number) {
    return records::message_is_set(records::message_slot::high_stage, kind, number);
  }
  /// All errors of the stage, for the message of a failed check.
  static std::string errors() {
    std::string found;
    // Looks at the numbers 1 to 60; an error with a higher number would not be listed.
    for (Int number = 1; number <= 60; ++number) {
      Text<128> text;
      if (!has(records::MessageKind::error, number)) continue;
      records::find_message_text(records::message_slot::high_stage, Int(records::MessageKind::error), number, text);
      found += text.str() + "; ";
    }
    return found;
  }

  records::CompressorDefinition& compressor = records::component_definitions.compressor.high;
  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageCycleRecord& cycle = records::stage_data.cycle.high;
};
