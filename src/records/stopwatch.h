#pragma once
#include "base/types.h"

// Elapsed time by the wall clock, across midnight.

namespace records {

/// Mode 2 measures, any other mode starts. `start` and `now` are seconds of the day. The count of midnights lies in
/// `poller_state`: a caller with a second stopwatch saves `day_wrap_armed` and `midnight_count` and puts them back.
void run_stopwatch(Int mode, Real& start, Real& now, Real& elapsed);
constexpr auto PASTIM = run_stopwatch;

}  // namespace records
