#pragma once
#include "records/cycle_input.h"

namespace lpg {

/// Fills `cycle_state` for the slot's mixture. Status 1 mixture cannot be loaded, 2 temperature out of range (the
/// broken limit comes back) or no slope, 4 code outside 30 to 59, 5 no saturation point at the suction, 10 a property
/// failed, see `member_status`.
Status compute_cycle(Int medium, const records::CycleInput& cycle, Real& limit_temperature);
constexpr auto QH0915 = compute_cycle;

}  // namespace lpg
