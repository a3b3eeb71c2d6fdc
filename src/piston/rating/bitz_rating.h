#pragma once
#include "piston/rating/stage_rating.h"

namespace piston {

/// Rates a semi-hermetic compressor of the maker BITZ at full load. Arguments and status as `rate_piston_stage`.
Status rate_bitz(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
                 records::StageRecord& stage, records::StageCycleRecord& cycle);
constexpr auto QH0125 = rate_bitz;

/// Volumetric and isentropic efficiency over the pressure ratio, 0.1 to 1.
/// Status 1: not on this refrigerant, 2: no pressure ratio; the efficiency is then 1.
Real bitz_volumetric_efficiency(Int medium, Real pressure_ratio, Status& status);
constexpr auto QH0123 = bitz_volumetric_efficiency;
Real bitz_isentropic_efficiency(Int medium, Real pressure_ratio, Status& status);
constexpr auto QH0124 = bitz_isentropic_efficiency;

}  // namespace piston
