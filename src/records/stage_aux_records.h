#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// Reference compressors that correct a stage's efficiencies.

namespace records {

/// stage_aux_records
struct StageAuxRecord {
  Int refrigerant_code = 0;  // mixture stages: a·10000 + b·100 + c
  Int reserved_4 = 0;
  Real reference_speed = 0;        // 1/s
  Real reserved_12[2] = {};        // written as 0
  Int oil_cooling_mode = 0;        // copy of the reference compressor's stage record
  Real oil_flow = 0;               // copy
  Real oil_inlet_temperature = 0;  // copy
  Int oil_number = 0;              // copy
  Int economizer_mode = 0;         // copy
  Real economizer_approach = 0;    // copy
  Int reserved_44[2] = {};
  Text<4> refrigerant_designation;  // reference or substitute refrigerant
  Text<29> reference_compressor;    // the first 29 characters of a compressor definition
  Text<3> pad;
};
static_assert(std::is_trivially_copyable_v<StageAuxRecord>);
static_assert(sizeof(StageAuxRecord) == 88);
static_assert(offsetof(StageAuxRecord, oil_inlet_temperature) == 28);
static_assert(offsetof(StageAuxRecord, reference_compressor) == 56);

extern PerStage<StageAuxRecord> stage_aux_records;

}  // namespace records
