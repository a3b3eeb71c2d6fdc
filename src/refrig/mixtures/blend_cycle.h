#pragma once
#include "refrig/common/cycle_input.h"

namespace refrig {

/// Cycle properties of the blends with fits, medium codes 15 to 20. Suction and evaporation take the dew line,
/// condensation the bubble line. Status 1: `limit` was overstepped or no slope, 2: no fits for this code, 10: a
/// property failed.
Status compute_blend_cycle(Int medium, const CycleInput& cycle, Real& limit);
constexpr auto QH1552 = compute_blend_cycle;

}  // namespace refrig
