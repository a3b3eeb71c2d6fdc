#pragma once
#include <string_view>

#include "screw/rating/stage_rating.h"

// The library rates the second brand's compressors itself, where the server starts a program.

namespace enginelib {

/// Rates one compressor of the families KLR and KLM, or an NRV 283 or 355 with the drops of its valves. Status 1: no
/// such model, 2: any other failure; the error is then in the current slot, and no result is written.
void rate_stage_as_package(records::Stage which, const records::CompressorDefinition& compressor,
                           records::StageRecord& stage, records::StageCycleRecord& cycle, Status& status);
constexpr auto QH0039 = rate_stage_as_package;

/// The same with all that the screw driver reads afterwards: the library's `screw::second_brand_rating`.
Status rate_second_brand_as_package(records::Stage which, const records::CompressorDefinition& compressor,
                                    records::StageRecord& stage, records::StageCycleRecord& cycle,
                                    const records::StageAuxRecord& reference);

}  // namespace enginelib
