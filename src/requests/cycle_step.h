#pragma once
#include "base/types.h"

namespace requests {

/// One step of the unit's cycle; the first one also sets up its media and starts the clock. While `status` is 0 and
/// `unit_run_flags.cycle_done` is not set, call again. `elapsed` is the time in s that the cycle took, once it is done.
/// On failure the components are marked as not available.
void take_cycle_step(Real& elapsed, Status& status);
constexpr auto QH0480 = take_cycle_step;

}  // namespace requests
