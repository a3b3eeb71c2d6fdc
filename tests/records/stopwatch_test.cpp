#include "records/stopwatch.h"

#include <gtest/gtest.h>

#include "base/date_time.h"
#include "records/poller_state.h"

TEST(Stopwatch, counts_a_midnight_once) {
  Real start = 0, now = 0, elapsed = -1;
  records::run_stopwatch(1, start, now, elapsed);
  EXPECT_EQ(elapsed, 0);
  EXPECT_NEAR(start, base::seconds_of_day(), 1);

  // Started 100 s later in the day than it is now: that was yesterday.
  start = base::seconds_of_day() + 100;
  for (int reading = 0; reading < 2; ++reading) {
    records::run_stopwatch(2, start, now, elapsed);
    EXPECT_NEAR(elapsed, 86300, 1);
  }
  EXPECT_EQ(records::poller_state.midnight_count, 1);
  // A reading behind the start's time of day makes it ready for the next midnight.
  start = 0;
  records::run_stopwatch(2, start, now, elapsed);
  start = base::seconds_of_day() + 100;
  records::run_stopwatch(2, start, now, elapsed);
  EXPECT_NEAR(elapsed, 2 * 86400 - 100, 1);
}
