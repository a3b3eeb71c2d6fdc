#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"

namespace screw {

/// Rates one screw compressor of the stage at its best port, or at the port or volume ratio that the stage
/// fixes: capacity, power, flows, states, economizer port and oil. `line_drop` (K) lowers the evaporating temperature.
/// Everything is for one compressor. Messages go to the current slot.
/// Status 1: unknown compressor, 2: the second brand's program is missing, 3: any other failure.
void rate_screw_stage(records::Stage which, Real line_drop, const records::CompressorDefinition& compressor,
                      records::StageRecord& stage, records::StageCycleRecord& cycle,
                      const records::StageAuxRecord& reference, Status& status);
constexpr auto QH0846 = rate_screw_stage;

namespace second_brand {
constexpr Status input_not_written = 1;
constexpr Status no_answer = 2;        // or one that refuses the rating
constexpr Status program_missing = 3;  // or it did not get through
constexpr Status out_of_range = 4;     // a temperature
constexpr Status speed_not_found = 5;
constexpr Status error_raised = 6;  // the stage has its message already
}  // namespace second_brand

/// Has the program rate the compressor and fills both records with its answer.
using SecondBrandRating = Status (*)(records::Stage which, const records::CompressorDefinition& compressor,
                                     records::StageRecord& stage, records::StageCycleRecord& cycle,
                                     const records::StageAuxRecord& reference);
/// Who does it: the program of kesto_link.h, unless the library puts its own rating in.
extern SecondBrandRating second_brand_rating;

}  // namespace screw
