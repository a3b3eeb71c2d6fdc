#pragma once
#include "piston/rating/stage_rating.h"

namespace piston {

/// Rates a semi-hermetic compressor of the maker BITZ at full load. Arguments and status as `rate_piston_stage`.
Status QH0125(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
              records::StageRecord& stage, records::StageCycleRecord& cycle);
constexpr auto rate_bitz = QH0125;

/// Volumetric and isentropic efficiency over the pressure ratio, 0.1 to 1.
/// Status 1: not on this refrigerant, 2: no pressure ratio; the efficiency is then 1.
Real QH0123(Int medium, Real pressure_ratio, Status& status);
constexpr auto bitz_volumetric_efficiency = QH0123;
Real QH0124(Int medium, Real pressure_ratio, Status& status);
constexpr auto bitz_isentropic_efficiency = QH0124;

}  // namespace piston
