#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/message_register.h"
#include "records/oil_equipment_results.h"
#include "records/stage.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"

// Compressors of a stage that differ from one another, stored one by one.

namespace records {

/// stored_compressors
struct StoredCompressor {
  CompressorDefinition compressor;  // `component_definitions.compressor[s]`
  Text<3> pad_45;
  ExchangerEntry oil_cooler;  // `component_definitions.oil_cooler[s]`
  Text<2> pad_142;
  ExchangerEntry economizer;  // `component_definitions.economizer[s]`
  Text<2> pad_238;
  StageRecord stage;                  // `stage_data.stage[s]`
  StageCycleRecord cycle;             // `stage_data.cycle[s]`
  TwoPhaseDuty economizer_duty;       // `unit_equipment.economizer[s]`
  TwoPhaseDuty oil_cooler_duty;       // `unit_equipment.oil_cooler[s]`
  SinglePhaseDuty oil_cooler_side;    // `stage_data.duty.oil_cooler[s]`
  StageAuxRecord aux;                 // `stage_aux_records[s]`
  StageSoundRecord sound;             // `exchanger_data.sound[s]`
  StageMotorRecord motor;             // `exchanger_data.motor[s]`
  ElectricalRecord electrical;        // `unit_results.electrical[s]`
  MotorResult motor_result;           // `unit_results.motor_result[s]`
  OilSeparatorResult separator;       // `oil_equipment_results.separator[s]`
  SeparatorCandidates candidates;     // `oil_equipment_results.candidates[s]`
  StageRatingResult rating_result;    // `unit_results.rating_result[s]`
  MessageSlot compressor_messages;    // `message_register.slot[1 + s]`
  MessageSlot oil_cooler_messages;    // `message_register.slot[10 + s]`
  MessageSlot economizer_messages;    // `message_register.slot[12 + s]`
  Text<12> oil_cooler_text;           // `oil_equipment_results.position[…].model_text`
  ExchangerRecord oil_cooler_plates;  // `exchanger_data.position.oil_cooler[s]`
  char reserved_18088[4288] = {};     // travels through the file
};
static_assert(std::is_trivially_copyable_v<StoredCompressor>);
static_assert(sizeof(StoredCompressor) == 22376);
static_assert(offsetof(StoredCompressor, aux) == 1384);
static_assert(offsetof(StoredCompressor, oil_cooler_text) == 17384);

extern PerStage<StoredCompressor[9]> stored_compressors;

}  // namespace records
