#pragma once
#include "piston/rating/stage_rating.h"

namespace piston {

/// Rates a DWU compressor, which always runs with all cylinders. Arguments and status as `rate_piston_stage`.
Status QH0862(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
              records::StageRecord& stage, records::StageCycleRecord& cycle, const records::StageAuxRecord& reference);
constexpr auto rate_dwu = QH0862;

}  // namespace piston
