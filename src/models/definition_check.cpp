/*
 * Checks the compressor named for a stage against a refrigerant and stores the outcome in the
 * stage. The definition and the stage's port data go through the decoder, and what it settles is
 * written back. If the decoder leaves the refrigerant undecided, a replacement is looked for. The
 * stage ends up with its own curves, a replacement's curves, or a raised message and status -1.
 */
#include "models/definition_check.h"

#include <string>

#include "models/availability.h"
#include "models/decoder.h"
#include "records/component_definitions.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"

namespace models {
namespace {

namespace message = records::message;
using records::Messages;
using records::Stage;

/// "R 717" and "r717" are "717".
Text<4> short_code(std::string_view refrigerant) {
  // Capitals and blanks are dealt with first, so that the test for a leading "R" also catches " r
  // 717".
  std::string name = base::upper_case(refrigerant.substr(0, 16));
  std::erase(name, ' ');
  if (name.starts_with('R')) name.erase(0, 1);
  return name;
}

}  // namespace

Status check_compressor_definition(std::string_view refrigerant, Stage which, base::TextSpan message) {
  message.assign("");
  const Int slot = records::stage_slot(which);
  // Both messages are cleared before the check, or one from an earlier definition would outlive
  // its correction.
  Messages{slot}.clear(message::stage::compressor_unknown);
  Messages{slot}.clear(message::stage::wrong_refrigerant);

  const records::CompressorDefinition& definition = records::component_definitions.compressor[which];
  records::StageRecord& stage = records::stage_data.stage[which];
  CompressorQuery query;
  query.family_code = definition.family_code;
  query.model_number = definition.model_number;
  query.size_letter = definition.length_letter;
  query.port_number = stage.port_number;
  query.fixed_volume_ratio = stage.fixed_volume_ratio;
  query.refrigerant = short_code(refrigerant);
  query.stage = which;
  const Status status = decode_compressor(query);
  // Stored before the status is looked at, so a compressor that is not found also replaces the
  // stage's former type code, with -1.
  stage.compressor_type_code = query.type_code;
  stage.port_number = query.port_number;
  stage.fixed_volume_ratio = query.fixed_volume_ratio;
  // A two-stage compressor stands in the high stage alone; its low stage has no reference compressor of its own.
  if (definition.is_compound()) records::stage_data.stage.low.efficiency_reference_level = 0;

  if (status == decoded::refused || status == decoded::not_found) {
    Messages{slot}.raise(message::stage::compressor_unknown);
    message.assign("compressor definition error");
    return -1;
  }
  // `no_port` passes here like `valid`: the port number stays 0 and the given ratio is kept.
  if (status != decoded::undecided) {
    use_own_curves(stage);
    return 0;
  }
  ReplacementModel replacement;
  if (!find_replacement_model(query.refrigerant, definition.family_code, definition.model_number,
                              definition.length_letter, replacement)) {
    Messages{slot}.raise(message::stage::wrong_refrigerant,
                         Real(records::medium_code(refrigerant, records::MediumClass::refrigerants)));
    message.assign("Compressor/refrigerant combination invalid !");
    return -1;
  }
  use_replacement(replacement, stage, records::stage_aux_records[which]);
  return 0;
}

}  // namespace models
