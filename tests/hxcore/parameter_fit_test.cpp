/*
 * Makes up measured points in performance mode, runs the correlation test on them and compares the
 * number it finds with the one that made the point. The data travel through files: measure()
 * writes TEST1.DAT and TEST2.DAT from the latest result, a run in correlation mode leaves
 * TEST.RES, and reported() takes one number from its computed line. So the point files must be
 * written before that run, and reported() called after it. The last test writes its point by hand
 * and checks the pressures in the host's text.
 */
#include <gtest/gtest.h>

#include <utility>

#include "tests/hxcore/rig.h"

// A point is "measured" by computing it with a known parameter. The correlation test has to find that parameter again.

namespace hxcore {
namespace {

using P = CorrelationParams;

struct CorrelationTest : testing::Test, Rig {
  /// Writes what the pack does at the temperatures of its cards as the only point of the test files.
  void measure(Cards cards, bool drop_with_ports) {
    // `cards` is a copy, so the caller's mode is untouched and the caller has to choose
    // correlation_test itself.
    cards.global.mode = Mode::performance;
    ASSERT_EQ(run(cards), status::ok) << host.text;
    for (const int s : both_sides) {
      const SideCard& c = cards.global.side[s];
      // A fit of the pressure correlation gets the drop of the channels alone; the other callers
      // get the drop with the ports.
      const double drop = drop_with_ports ? result.total_drop[s] : result.channel_drop[s].total;
      const double outlet = c.Sat ? result.ends(s).saturation_temperature[cards.global.outlet_place(s)] : 0;
      write_file(s == side1 ? "TEST1.DAT" : "TEST2.DAT",
                 formatted("title\npoints\n1\nheader\n1 %g %g %g %g %g %g %g %g\n", result.mass_flow[s], c.Tin, c.Tut,
                           drop, outlet, c.Xin, c.Xut, c.g));
    }
  }

  /// Number `column` of the computed line in the result file, counted from 0.
  static double reported(int column) {
    const std::string text = text_of("TEST.RES");
    // The 6 skips "\ncalc " and the 7 also cuts the last character of the file, so the computed
    // line must come last and end in a newline. Without such a line the answer is NaN, which a
    // test can ask for.
    const std::size_t start = text.find("\ncalc ");
    if (start == text.npos) return std::nan("");
    return ParseCardLine(std::string_view(text).substr(start + 6, text.size() - start - 7)).value()[column];
  }
};

/// The side under test is side 2.
Cards condenser_under_test() {
  Cards cards = cards_of(condenser);
  // Fluid, duty and channel have to change sides together, or the condensing fluid would meet the
  // other side's duty or plate pattern.
  std::swap(cards.fluid[side1], cards.fluid[side2]);
  std::swap(cards.global.side[side1], cards.global.side[side2]);
  std::swap(cards.plate.geometries[0].channel[side1], cards.plate.geometries[0].channel[side2]);
  cards.global.side[side2].Xut = 0.2;
  return cards;
}

TEST_F(CorrelationTest, FindsTheParameterWithWhichThePointWasMade) {
  constexpr int fitted_for_heat = 4, fitted_for_drop = 9;
  constexpr double none = 0, correlation = 2;
  const Cards dry = cards_of(dry_evaporator), flooded = cards_of(flooded_evaporator);
  struct Case {
    const char* about;
    Cards cards;
    double P::*parameter;
    double truth, start, pressure_task, heat_task;
    int column;
    double tolerance;
  };
  const Case cases[] = {
      {"factor behind the dryout", dry, &P::post_dryout_factor, 0.3, -1, none, correlation, fitted_for_heat, 0.05},
      {"dryout quality", dry, &P::dryout_constant, -0.8, -1, none, correlation, fitted_for_heat, 0.03},
      {"shear exponent", condenser_under_test(), &P::shear_exponent, 0.5, -0.4, none, correlation, fitted_for_heat,
       0.02},
      {"Chisholm's constant", flooded, &P::multiplier_model, 14, -9, correlation, none, fitted_for_drop, 1},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    Cards cards = c.cards;
    cards.global.params.*c.parameter = c.truth;
    measure(cards, c.pressure_task != correlation);
    cards.global.mode = Mode::correlation_test;
    cards.global.params.*c.parameter = c.start;
    cards.global.params.pressure_test = c.pressure_task;
    cards.global.params.heat_test = c.heat_task;
    cards.global.side[side1].FreeT = cards.global.side[side2].FreeT = Free::outlet;
    ASSERT_EQ(run(cards), status::ok) << host.text;
    // The result is compared with the size of the truth, without its sign: a dryout constant of
    // -0.8 must be reported as 0.77 to 0.83, and a multiplier of 14, started from -9, as 13 to 15.
    EXPECT_NEAR(reported(c.column), std::abs(c.truth), c.tolerance) << host.text;
  }
}

TEST_F(CorrelationTest, ScalesTheFrictionToTheMeasuredDropAndGivesUpANegativeOne) {
  Cards cards = cards_of(flooded_evaporator);
  cards.global.params.boiling_friction = 2;
  measure(cards, true);
  // Kept here because the next run overwrites `result`.
  const double measured = result.total_drop[side2];
  cards.global.mode = Mode::correlation_test;
  cards.global.params.boiling_friction = cards.global.params.pressure_test = 1;
  cards.global.side[side1].FreeT = Free::outlet;
  cards.global.side[side2].FreeT = Free::inlet;
  ASSERT_EQ(run(cards), status::ok) << host.text;
  EXPECT_NEAR(result.total_drop[side2] / measured, 1, 0.05) << host.text;
  EXPECT_FALSE(std::isnan(reported(0)));

  // Same field order as in measure(): flow 0.5, -10.1 to -10 °C, then the drop of -1. TEST1.DAT is
  // still the one that measure() wrote.
  write_file("TEST2.DAT", "title\npoints\n1\nheader\n1 0.5 -10.1 -10 -1 -10 0 0.5 9.807\n");
  ASSERT_EQ(run(cards), status::ok) << host.text;
  EXPECT_TRUE(host.has_shown(" No chance: iter = (    1)"));
  EXPECT_TRUE(std::isnan(reported(0)));
}

TEST_F(CorrelationTest, APressureTestShowsSide2sOwnInletAndOutletPressure) {
  Cards cards = cards_of(flooded_evaporator);
  cards.global.mode = Mode::correlation_test;
  cards.global.side[side1].FreeT = Free::outlet;
  cards.global.side[side2].FreeT = Free::inlet;
  write_file("TEST1.DAT", "title\npoints\n1\nheader\n1 14 -9.9 -9.95 30 0 0 0 0\n");
  write_file("TEST2.DAT", "title\npoints\n1\nheader\n1 0.3 -10 -10 3 -10 0.5 0.5 9.807\n");
  ASSERT_EQ(run(cards), status::ok) << host.text;
  ASSERT_TRUE(host.has_shown(" Pin ")) << host.text;
  const int in = cards.global.inlet_place(side2), out = cards.global.outlet_place(side2);
  EXPECT_GT(result.side2.pressure[in], result.side2.pressure[out]);
  // The inlet pressure must be the last number before the computed line, so a swapped pair of
  // pressures fails here.
  EXPECT_TRUE(host.has_shown(formatted(" %5.2f\ncalc", result.side2.pressure[in]))) << host.text;
}

}  // namespace
}  // namespace hxcore
