#pragma once
#include <algorithm>
#include <iterator>

#include "models/type_codes.h"
#include "screw/rating/port_rating.h"
#include "screw/rating/stage_rating.h"

// Compressors of the second brand, which a program of their own rates.

namespace screw {

constexpr bool is_second_brand(Int type_code) {
  using namespace models::type;
  constexpr Int codes[] = {klr_24, nr1_283, nrv_355, klm_100, nrv_120, nrv_151, nrv_193, nrv_233, nrv_283, nr1_355};
  return std::find(std::begin(codes), std::end(codes), type_code) != std::end(codes);
}

/// Rates the stage through `second_brand_rating` and fills the records up to what `complete_stage` adds.
/// Status 2: no program, 3: any other failure, with its error in the current slot.
Status rate_second_brand(const StagePoint& point, records::StageRecord& stage, records::StageCycleRecord& cycle);

}  // namespace screw
