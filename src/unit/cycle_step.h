#pragma once
#include "base/types.h"

namespace unit {

/// One step of the unit's cycle; the first one also sets up its media and starts the clock. While `status` is 0 and
/// `unit_run_flags.cycle_done` is not set, call again. `elapsed` is the time in s that the cycle took, once it is done.
/// On failure the components are marked as not available.
void QH0480(Real& elapsed, Status& status);
constexpr auto take_cycle_step = QH0480;

/// Names the oils of the unit and loads its refrigerants. False, with an error of the unit, when that fails.
bool set_up_media();

/// Writes "none" in place of the names of compressors and exchangers, so that no answer shows them as rated.
void QH0356();
constexpr auto mark_components_failed = QH0356;

}  // namespace unit
