#pragma once
#include "piston/rating/stage_rating.h"

namespace piston {

/// Rates a DWU compressor, which always runs with all cylinders. Arguments and status as `rate_piston_stage`.
Status rate_dwu(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
                records::StageRecord& stage, records::StageCycleRecord& cycle,
                const records::StageAuxRecord& reference);
constexpr auto QH0862 = rate_dwu;

}  // namespace piston
