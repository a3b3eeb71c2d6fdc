#pragma once
#include "base/types.h"

namespace unit {

enum class StageRole : Int { only_stage = 1, high_of_two = 2, low_of_two = 3 };

/// Rates a stage that may hold up to nine compressors. Below full load the stage's capacity is shared among them: the
/// last ones of the start order are switched off, the others regulate. The stage records take the sums and means, the
/// compressor store the results of each compressor, `unit_results.plant.stage` the totals.
/// `line_drop` (K) lowers the evaporating temperature; `subcooling` (K) of the liquid comes back as the rating left it.
/// Status 1: a rating failed or the start order names a compressor that does not exist.
void QH0930(StageRole role, Real line_drop, Real& subcooling, Status& status);
constexpr auto rate_parallel_compressors = QH0930;

}  // namespace unit
