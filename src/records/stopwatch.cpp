#include "records/stopwatch.h"

#include "base/date_time.h"
#include "records/poller_state.h"

namespace records {

void run_stopwatch(Int mode, Real& start, Real& now, Real& elapsed) {
  constexpr Real seconds_of_a_day = 86400.0f;
  auto& state = poller_state;
  const Real time = base::seconds_of_day();
  if (mode != 2) {
    start = time;
    elapsed = 0;
    state.day_wrap_armed = true;
    state.midnight_count = 0;
    return;
  }
  now = time;
  const Real difference = time - start;
  // A midnight counts once, at the first reading before the start's time of day.
  if (difference >= 0) {
    state.day_wrap_armed = true;
  } else if (state.day_wrap_armed) {
    ++state.midnight_count;
    state.day_wrap_armed = false;
  }
  elapsed = difference + Real(state.midnight_count) * seconds_of_a_day;
}

}  // namespace records
