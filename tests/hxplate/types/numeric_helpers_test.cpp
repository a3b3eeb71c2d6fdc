/*
 * Pins down the small numeric rules that the calculation and its reports lean on: damping of
 * iterations, the marker for missing values, rounding to a step, fixed-width number text and unit
 * conversion. The cases sit at the edges, where plain arithmetic on floats or on the missing
 * marker would give a wrong answer.
 */
#include "hxplate/types/numeric_helpers.h"

#include <gtest/gtest.h>

#include "hxplate/types/display_units.h"
#include "hxplate/types/number_text.h"

namespace hxplate {
namespace {

TEST(AdaptiveStep, TamesIterationsThatSwingOrCreep) {
  struct Case {
    const char* about;
    float slope;  // of the proposal against the last value; the fixed point is 3
  };
  // Unaided, the first case runs from 10 to -18 and then 66, and the second is still about 1.5 off
  // after 30 passes.
  for (const auto [about, slope] : {Case{"swings ever wider", -3}, Case{"creeps", 0.95f}}) {
    float factor = 0, older = not_given, last = 10;
    for (int pass = 0; pass < 30; ++pass) {
      float next = 3 + slope * (last - 3);
      // last is updated by reference, so the loop itself never assigns it.
      AdaptiveStep(factor, 10, older, last, next);
    }
    EXPECT_NEAR(last, 3, 0.01) << about;
  }
}

TEST(AdaptiveStep, KeepsItsHistoryWhenTwoStepsAreEqual) {
  float factor = 1, older = 1, last = 2, next = 3;
  // Both steps are 1, so a line through them never meets a fixed point and there is nothing to
  // extrapolate.
  EXPECT_FALSE(AdaptiveStep(factor, 10, older, last, next));
  EXPECT_EQ(older, 1);
  EXPECT_EQ(last, 2);
}

TEST(NumericHelpers, MissingValuesAreNeverComparedAsNumbers) {
  EXPECT_TRUE(given(-9.9e34f));
  EXPECT_FALSE(given(-1e35));
  // Two missing values agree even at zero tolerance; one missing value agrees with nothing,
  // however wide the tolerance.
  EXPECT_TRUE(WithinTolerance(not_given, not_given, 0, 0, 0));
  EXPECT_FALSE(WithinTolerance(1, not_given, 10, 0, 0));
  EXPECT_TRUE(WithinTolerance(0.0005f, 0, 0.08f, 0.01f, 0.001f));
  EXPECT_FALSE(WithinTolerance(109, 100, 0.08f, 0.01f, 0.001f));
  // The last argument is the answer when the value or a bound is missing.
  EXPECT_TRUE(InRange(not_given, 0, 1, true));
  EXPECT_TRUE(InRange(5, 0, not_given, true));
  EXPECT_FALSE(InRange(5, not_given, 9, false));
}

TEST(NumericHelpers, RoundingLeavesAMultipleWhereItIs) {
  // Taken exactly, 0.3f / 0.1f lies just above 3 and 0.7f / 0.1f just below 7, so bare rounding
  // would give 0.4 and 0.6.
  EXPECT_FLOAT_EQ(RoundToStep(0.3f, 0.1f, Rounding::up), 0.3f);
  EXPECT_FLOAT_EQ(RoundToStep(0.7f, 0.1f, Rounding::down), 0.7f);
  EXPECT_FLOAT_EQ(RoundToStep(0.25f, 0.1f, Rounding::nearest), 0.2f);
  EXPECT_FLOAT_EQ(RoundToStep(61.2f, 5, Rounding::up), 65);
}

TEST(NumberText, FitsItsWidth) {
  struct Case {
    float value;
    int width, figures;
    const char *significant, *decimals;
  };
  // clang-format off
  constexpr Case cases[] = {
      {1234.56f,  8, 3, "1230",   "1234.560"},
      {1234.56f,  6, 6, "1234.6", "1234.6"},
      {-9.996f,   6, 3, "-10.0",  "-9.996"},
      {0.5f,      2, 1, "0",      ".5"},
      {0.01234f,  6, 4, "0.0123", "0.0123"},
      {0.007f,    4, 3, "0.01",   ".007"},
      {0.0003f,   4, 3, "0.00",   ".000"},
      {123456,    4, 2, "****",   "****"},
      {not_given, 3, 2, "***",    "***"},
  };
  // clang-format on
  for (const Case& c : cases) {
    // The last argument means significant digits here and decimals in the next call: 3 turns
    // 1234.56 into 1230 or 1234.560. Decimals are given up to fit the width, and a number that
    // still does not fit becomes stars.
    EXPECT_EQ(FormatSignificant(c.value, c.width, c.figures), c.significant) << c.value;
    EXPECT_EQ(FormatDecimals(c.value, c.width, c.figures), c.decimals) << c.value;
  }
  EXPECT_EQ(FormatTextSignificant(" 12.345 kPa", 6, 3), "12.3");
}

TEST(DisplayUnits, TemperaturesHaveAnOffsetAndDifferencesNone) {
  EXPECT_NEAR(ToDisplayUnit(100, Quantity::temperature, UnitSystem::us_customary), 212, 0.01);
  // 100 * 1.8 = 180; only a temperature also gets the 32.
  EXPECT_NEAR(ToDisplayUnit(100, Quantity::temperature_difference, UnitSystem::us_customary), 180, 0.01);
  EXPECT_NEAR(ToDisplayUnit(1, Quantity::mass_flow, UnitSystem::si_hourly_flow), 3600, 1);
  EXPECT_STREQ(UnitName(Quantity::heat_load, UnitSystem::si_hourly_flow), "kW");
  // A missing value must stay missing, not be scaled into a plausible number.
  EXPECT_FALSE(given(ToDisplayUnit(not_given, Quantity::pressure, UnitSystem::si)));
}

}  // namespace
}  // namespace hxplate
