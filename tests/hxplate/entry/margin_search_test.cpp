/*
 * Tries the search for the temperature at which a pack's margin error is zero, using small
 * formulas in place of a real rating. The search gets a range and a callback that returns the
 * error in percent, positive for an oversized pack, or nothing where a temperature cannot be
 * rated. Exchanger supplies a smooth curve from the logarithmic mean temperature difference, and
 * other tests use steep, broken or constant curves to reach the edges of the range.
 */
#include "hxplate/entry/margin_search.h"

#include <gtest/gtest.h>

namespace hxplate {
namespace {

/// Water from 25 to 30 °C in a condenser, or from -1 to -5 °C in an evaporator, with a constant coefficient.
struct Exchanger {
  bool condenser;
  double needed_difference;  // K
  // Equal bounds make the open interval empty, so by default every temperature can be rated.
  float bad_from = 0, bad_to = 0;
  int trials = 0;

  // The limits stay 0.11 K away from the water outlet, which keeps both differences in error_at
  // positive and its logarithm finite.
  SearchRange range() const {
    if (condenser) return {.condenser = true, .start = 34, .reference = 25, .lowest = 30.11f};
    return {.condenser = false, .start = -9, .reference = -5, .highest = -5.11f};
  }
  // For a condenser at 34 °C the differences are 9 and 4 K with a logarithmic mean of 6.17 K; if 3
  // K are needed, the error is about +106 %.
  double error_at(double t) const {
    const double far = condenser ? t - 25 : -1 - t, near = condenser ? t - 30 : -5 - t;
    return 100 * ((far - near) / std::log(far / near) / needed_difference - 1);
  }
  std::optional<float> search() {
    return find_zero_margin_error(range(), [&](float t) -> std::optional<float> {
      ++trials;
      if (t > bad_from && t < bad_to) return {};
      return float(error_at(t));
    });
  }
};

TEST(MarginSearch, FindsTheTemperatureInAFewTrials) {
  for (const bool condenser : {false, true}) {
    for (const double difference : {1.6, 3.0, 4.4, 9.0, 25.0}) {
      Exchanger exchanger{condenser, difference};
      const std::optional<float> found = exchanger.search();
      ASSERT_TRUE(found);
      EXPECT_NEAR(exchanger.error_at(*found), 0, 0.2) << condenser << " " << difference;
      EXPECT_LE(exchanger.trials, 15) << condenser << " " << difference;
    }
  }
}

// Even at the limit the mean difference is 1.30 K, or 1.10 K in the evaporator, against the 0.3 K
// needed. An error still positive there is not a failure: the limit itself is the answer.
TEST(MarginSearch, AnOversizedPackEndsAtTheClosestApproach) {
  EXPECT_NEAR(Exchanger(true, 0.3).search().value(), 30.11, 0.002);
  EXPECT_NEAR(Exchanger(false, 0.3).search().value(), -5.11, 0.002);
}

TEST(MarginSearch, GoesRoundTemperaturesThatCannotBeRated) {
  Exchanger bad_start{true, 12, 33.5f, 34.5f}, nothing_deep{false, 2.5, -200, -8.9f};
  EXPECT_NEAR(bad_start.error_at(bad_start.search().value()), 0, 1);
  EXPECT_NEAR(nothing_deep.error_at(nothing_deep.search().value()), 0, 4);
}

TEST(MarginSearch, FindsATemperatureCloseToThoseThatCannotBeRated) {
  for (const bool condenser : {false, true}) {
    // The start is 4 K from the water, where the error is 70 * 2.5 = 175 %. The zero at 1.5 K has
    // only 0.1 K between it and the first temperature that cannot be rated.
    const auto approach = [&](float t) { return condenser ? t - 30 : -5 - t; };
    // So steep that the first step lands among them.
    const auto found = find_zero_margin_error(Exchanger(condenser, 0).range(), [&](float t) -> std::optional<float> {
      if (approach(t) < 1.4f) return {};
      return 70 * (approach(t) - 1.5f);
    });
    ASSERT_TRUE(found) << condenser;
    EXPECT_NEAR(approach(*found), 1.5, 0.1) << condenser;
  }
}

// The zero at 7.4 lies 0.1 below the upper gap, and far below it the error stays flat at 340,
// which gives no slope to follow.
TEST(MarginSearch, AnAmplePackIsFoundBesideManyTemperaturesThatCannotBeRated) {
  const auto margin_error = [](float t) -> std::optional<float> {
    if (t > 7.5f || (t > -19.2f && t < -16) || t < -85) return {};
    return t > 0 ? 55 * (7.4f - t) : 340;
  };
  // The second starts where it cannot be rated.
  for (const float start : {6.0f, 7.6f}) {
    const auto found = find_zero_margin_error({.start = start, .reference = 10, .highest = 7.6053f}, margin_error);
    EXPECT_NEAR(found.value_or(0), 7.4, 0.01) << start;
  }
}

// The error is -90 % wherever there is one, so the search must return nothing instead of the best
// temperature it met. In the first case the start lies above the highest temperature allowed.
TEST(MarginSearch, FailsWhenThePackIsTooSmallWhereverItCanBeRated) {
  struct Case {
    const char* about;
    SearchRange range;
    float from, to;  // can be rated
  };
  const Case cases[] = {
      {"superheat above the shortest span", {.start = -9, .reference = -5, .highest = -10.11f}, -10.5f, 0},
      {"evaporator", {.start = -9, .reference = -5, .highest = -5.11f}, -27.49f, 0},
      {"condenser", {.condenser = true, .start = 34, .reference = 25, .lowest = 30.11f}, 0, 39},
  };
  for (const Case& c : cases) {
    const auto found = find_zero_margin_error(c.range, [&](float t) -> std::optional<float> {
      if (t < c.from || t > c.to) return {};
      return -90;
    });
    // The streamed values are evaluated only when the expectation fails, that is, when found holds
    // a value.
    EXPECT_FALSE(found) << c.about << " " << *found;
  }
}

TEST(MarginSearch, FailsWhenNothingCanBeRated) {
  for (const bool condenser : {false, true}) EXPECT_FALSE(Exchanger(condenser, 4, -1000, 1000).search());
}

}  // namespace
}  // namespace hxplate
