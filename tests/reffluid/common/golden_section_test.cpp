#include "reffluid/common/golden_section.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

TEST(GoldenSection, FindsMaximumAndMinimum) {
  const auto sine = [](double x) { return std::sin(x); };
  const auto top = reffluid::find_extremum(0, 4, 30, true, sine),
             bottom = reffluid::find_extremum(2, 6, 30, false, sine);
  EXPECT_NEAR(top.at, std::numbers::pi / 2, 1e-5);
  EXPECT_NEAR(top.value, 1, 1e-9);
  EXPECT_NEAR(bottom.at, 1.5 * std::numbers::pi, 1e-5);
  EXPECT_NEAR(bottom.value, -1, 1e-9);
}
