/*
 * Checks bubble and dew points at three levels: the pressure and temperature functions that use
 * the current slot, the solver that takes bare mole fractions, and find_saturation, which returns
 * points together with phase compositions. A test begins by filling slot 1 through use_mixture or
 * load, and both clear the slot records first, so no mixture carries over. Much of the checking is
 * by consistency: a result is converted back, two routes must meet, or the phases found must
 * satisfy the balance equations. The last tests cover the loading on which the rest depends.
 */
#include "lpg/saturation.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>

#include "lpg/cubic_equation.h"
#include "lpg/saturation_line.h"
#include "platform/channels.h"
#include "tests/lpg/mixture.h"

using namespace lpg;

TEST(Saturation, PressuresAgreeWithPublishedValues) {
  // Propane: Lemmon et al. 2009; butanes: Bücker and Wagner 2006; propylene: Overhoff 2006; ammonia: Tillner-Roth 1993;
  // R407C: Lemmon 2003. The cubic equation follows them within 2.2 %.
  struct Case {
    const char* about;
    // The list only refers to its elements. Braced initialisation of the array below keeps them
    // alive as long as cases itself; a Case returned from a function would be left with a dangling
    // list.
    std::initializer_list<Part> mixture;
    Real celsius;
    double bubble, dew;  // kPa
  };
  // A pure substance has one boiling pressure, so its two columns agree. R407C boils over a range,
  // hence 565.6 against 459.8 kPa.
  const Case cases[] = {
      {"propane", {{propane, 1}}, -40, 111.1, 111.1},
      {"propane", {{propane, 1}}, 0, 474.5, 474.5},
      {"propane", {{propane, 1}}, 40, 1369.4, 1369.4},
      {"butane", {{butane, 1}}, 0, 103.3, 103.3},
      {"butane", {{butane, 1}}, 40, 379.3, 379.3},
      {"isobutane", {{isobutane, 1}}, 0, 156.9, 156.9},
      {"isobutane", {{isobutane, 1}}, 40, 531.2, 531.2},
      {"propylene", {{propylene, 1}}, 0, 585.2, 585.2},
      {"ammonia", {{5, 1}}, 0, 429.4, 429.4},
      {"R407C by mass", {{32, 0.23}, {33, 0.25}, {34, 0.52}}, 0, 565.6, 459.8},
  };
  for (const auto& c : cases) {
    // Kind 2 reads the fractions as mass, which the R407C row needs; a pure substance is 1 either
    // way.
    use_mixture(c.mixture, 2);
    // Starts at a value other than 0, so the checks below also prove that the call wrote it.
    Status status = 9;
    // The function answers in Pa, the table is in kPa. The tolerance is relative: 2.4 kPa at 111.1
    // kPa, but 30 kPa at 1369.4 kPa.
    EXPECT_NEAR(bubble_pressure(c.celsius, status) / 1000, c.bubble, 0.022 * c.bubble) << c.about << c.celsius;
    EXPECT_EQ(status, 0);
    EXPECT_NEAR(dew_pressure(c.celsius, status) / 1000, c.dew, 0.022 * c.dew) << c.about << c.celsius;
    EXPECT_EQ(status, 0);
  }
}

TEST(Saturation, TemperatureAndPressureConvertBothWays) {
  const std::initializer_list<Part> pure = {{propane, 1}}, equal = {{propane, 0.5}, {butane, 0.5}},
                                    wide = {{ethane, 0.05}, {propane, 0.6}, {isobutane, 0.2}, {decane, 0.15}};
  // The braces copy the three lists but not their elements, which belong to the named lists above.
  for (const auto& mixture : {pure, equal, wide})
    for (Real celsius = -60; celsius <= 60; celsius += 20) {
      use_mixture(mixture);
      Status status;
      // The inner call finishes before the outer one starts, so status ends with the outcome of
      // the way back from pressure to temperature.
      EXPECT_NEAR(bubble_temperature(bubble_pressure(celsius, status), status), celsius, 0.005);
      EXPECT_EQ(status, 0);
      EXPECT_NEAR(dew_temperature(dew_pressure(celsius, status), status), celsius, 0.005);
      EXPECT_EQ(status, 0);
    }
}

TEST(Saturation, NearAzeotropesHaveTheirLineUpToTheCriticalPoint) {
  struct Case {
    const char* about;
    std::initializer_list<Part> by_mass;
    Real last;  // °C, a little below the critical point of the equation
  };
  const Case cases[] = {
      {"R404A", {{33, 0.44}, {35, 0.52}, {34, 0.04}}, 72},
      {"R507", {{33, 0.5}, {35, 0.5}}, 70.5},
      {"R410A", {{32, 0.5}, {33, 0.5}}, 71.5},
      {"R407C", {{32, 0.23}, {33, 0.25}, {34, 0.52}}, 86},
  };
  for (const auto& c : cases) {
    use_mixture(c.by_mass, 2);
    Real last_dew = 0;
    // Halves are exact in a Real, so the loop does reach c.last: R404A runs through 62, 62.5 and
    // so on to 72, 21 temperatures.
    for (Real celsius = c.last - 10; celsius <= c.last; celsius += 0.5f) {
      // One status per call, so that a later success can't cover an earlier failure.
      Status status[4];
      const Real bubble = bubble_pressure(celsius, status[0]), dew = dew_pressure(celsius, status[1]);
      EXPECT_NEAR(bubble_temperature(bubble, status[2]), celsius, 0.005) << c.about;
      EXPECT_NEAR(dew_temperature(dew, status[3]), celsius, 0.005) << c.about;
      for (const Status one : status) EXPECT_EQ(one, 0) << c.about << ' ' << celsius;
      // At an azeotrope both pressures coincide, so equality is allowed.
      EXPECT_GE(bubble, dew) << c.about << ' ' << celsius;
      // The conversion back could also succeed on a wrong branch of the line; a dew pressure that
      // fails to rise with temperature would give that away.
      EXPECT_GT(dew, last_dew) << c.about << ' ' << celsius;
      last_dew = dew;
    }
  }
}

TEST(Saturation, PhasesInBalanceHaveEqualFugacities) {
  const Fractions x = load({{ethane, 0.1}, {propane, 0.4}, {butane, 0.3}, {decane, 0.2}});
  // 0 is the bubble point, 1 the dew point, and 0.4 a point between them.
  for (const double fraction : {0.0, 0.4, 1.0}) {
    TwoPhases point;
    point.kelvin = 290;
    point.vapour_fraction = fraction;
    ASSERT_EQ(find_saturation_point(Sought::pressure, x, point), 0);
    CubicPhase liquid, vapour;
    // Both phases are solved afresh at the point found, each with its own composition and root, so
    // the check doesn't rest on values left by the search.
    solve_phase_by_mode(PhaseMode::fugacity, liquid_root, point.kelvin, point.atmospheres, point.liquid, liquid);
    solve_phase_by_mode(PhaseMode::fugacity, vapour_root, point.kelvin, point.atmospheres, point.vapour, vapour);
    for (int i = 0; i < 4; ++i) {
      // A component's fugacity is its fraction times its coefficient times the pressure. The
      // pressure is common to both phases and drops out of the logarithms.
      EXPECT_NEAR(std::log(point.liquid[i]) + liquid.log_fugacity[i],
                  std::log(point.vapour[i]) + vapour.log_fugacity[i], 1e-5);
      // Material balance: with 0.4 vapour, 0.4 of the vapour composition and 0.6 of the liquid
      // composition must add up to the feed.
      EXPECT_NEAR(fraction * point.vapour[i] + (1 - fraction) * point.liquid[i], x[i], 1e-9);
    }
  }
}

TEST(Saturation, APointThatIsCloseIsRefinedInAFewSteps) {
  const Fractions x = load({{ethane, 0.3}, {propane, 0.4}, {butane, 0.3}});
  for (const Sought sought : {Sought::pressure, Sought::temperature}) {
    TwoPhases exact;
    exact.kelvin = 340;
    exact.vapour_fraction = 0.4;
    ASSERT_EQ(find_saturation_point(Sought::pressure, x, exact), 0);
    // A converged point 2 K too cold is the start. When the pressure is sought, its temperature is
    // moved to 340 K; when the temperature is sought, its pressure is set to the exact one and 338
    // K has to move.
    TwoPhases point;
    point.kelvin = 338;
    point.vapour_fraction = 0.4;
    ASSERT_EQ(find_saturation_point(Sought::pressure, x, point), 0);
    (sought == Sought::pressure ? point.kelvin : point.atmospheres) =
        sought == Sought::pressure ? exact.kelvin : exact.atmospheres;
    double residual = 0;
    ASSERT_EQ(refine_saturation_point(sought, x, 5, point, residual), 0);
    EXPECT_NEAR(point.kelvin, exact.kelvin, 0.001);
    EXPECT_NEAR(point.atmospheres, exact.atmospheres, 0.001);
    EXPECT_NEAR(point.vapour[0], exact.vapour[0], 1e-5);
  }
}

TEST(Saturation, LineThroughTheTwoPhaseRegionEndsAtTheSamePoint) {
  const Fractions x = load({{ethane, 0.3}, {propane, 0.4}, {isobutane, 0.3}});
  for (const double fraction : {0.0, 1.0}) {
    // The direct search at 320 K gives the reference. One line is then given its pressure and must
    // end at 320 K, the other is given 320 K and must end at its pressure.
    TwoPhases direct, by_pressure, by_temperature;
    direct.vapour_fraction = by_pressure.vapour_fraction = by_temperature.vapour_fraction = fraction;
    direct.kelvin = by_temperature.kelvin = 320;
    ASSERT_EQ(find_saturation_point(Sought::pressure, x, direct), 0);
    by_pressure.atmospheres = direct.atmospheres;
    EXPECT_EQ(follow_saturation_line(Sought::temperature, x, by_pressure, 31), 0);
    EXPECT_NEAR(by_pressure.kelvin, 320, 0.001);
    EXPECT_EQ(follow_saturation_line(Sought::pressure, x, by_temperature, 31), 0);
    EXPECT_NEAR(by_temperature.atmospheres, direct.atmospheres, 0.001);
  }
}

TEST(Saturation, AboveTheCriticalPointThereIsNone) {
  use_mixture({{ethane, 0.9}, {propane, 0.1}});
  // The failure message is written to channel 31, so the channel is opened before the call and
  // rewound before reading.
  platform::open_channel(31, "messages.txt", platform::Opening::any);
  Status status = 0;
  EXPECT_EQ(bubble_pressure(90.25f, status), 0);
  EXPECT_GT(status, 200);
  platform::rewind_channel(31);
  std::string line;
  EXPECT_EQ(platform::read_line(31, line), 0);
  // Compared character by character, with the leading blank. 90.25 °C + 273.15 gives the 363.4 K.
  EXPECT_EQ(line, " THE LOCATION AF THE SATURATION POINT HAS FAILED AT  363.4 K");
  platform::close_channel(31, platform::Closing::discard);

  // The same values serve as temperature and as pressure: -300 is below absolute zero in °C and
  // negative in Pa.
  for (const Real bad : {Real(NAN), Real(INFINITY), -300.0f}) {
    EXPECT_EQ(dew_pressure(bad, status), 0) << bad;
    EXPECT_NE(status, 0) << bad;
    EXPECT_EQ(dew_temperature(bad, status), 0) << bad;
    EXPECT_NE(status, 0) << bad;
  }
}

TEST(Saturation, BothPointsAtOnceOrOneWithItsPhases) {
  use_mixture({{propane, 0.5}, {butane, 0.5}});
  SaturationPoints points;
  LpgPhases phases;
  // Kelvin here, whereas bubble_pressure and dew_pressure take °C.
  points.temperature = 273.15;
  ASSERT_EQ(find_saturation(slot_feed(), SaturationMode::both_pressures, points, phases), 0);
  EXPECT_NEAR(points.bubble_pressure, 283.9e3, 0.5e3);
  EXPECT_NEAR(points.dew_pressure, 172.4e3, 0.5e3);
  // The vapour belongs to the bubble point and the liquid to the dew point. Propane is the more
  // volatile half, so the first vapour is rich in it and the last liquid poor.
  EXPECT_GT(phases.vapour_mole[0], 0.7);
  EXPECT_LT(phases.liquid_mole[0], 0.3);
  // Propane is lighter than butane, so its share by mass is below its share by mole.
  EXPECT_LT(phases.vapour_mass[0], phases.vapour_mole[0]);

  points.pressure = points.dew_pressure;
  points.temperature = 0;
  ASSERT_EQ(find_saturation(slot_feed(), SaturationMode::dew_temperature, points, phases), 0);
  EXPECT_NEAR(points.temperature, 273.15, 0.001);
  EXPECT_EQ(find_saturation(slot_feed(), SaturationMode(7), points, phases), 1);
}

TEST(MixtureSetUp, RefusesWhatItCannotLoad) {
  struct Case {
    const char* about;
    Int count, entry, kind;
    double fraction;
    // The two functions number the same fault differently: an unknown entry is 2 from
    // check_mixture and 3 from load_mixture.
    Status check, load;
  };
  const Case cases[] = {
      {"good", 1, propane, 1, 0.5, 0, 0},         {"no component", 0, propane, 1, 1, 1, 2},
      {"too many", 16, propane, 1, 1, 1, 2},      {"unknown entry", 1, 36, 1, 1, 2, 3},
      {"unknown kind", 1, propane, 3, 1, 3, 3},   {"nothing in it", 1, propane, 2, 0, 4, 3},
      {"not a number", 1, propane, 1, NAN, 4, 3},
  };
  auto& slots = records::medium_slots;
  for (const auto& c : cases) {
    use_mixture({{c.entry, c.fraction}}, c.kind);
    // Set after use_mixture, which has counted one part. That way 0 and 16 can be tried without
    // storing that many components.
    slots.slot[0].component_count = c.count;
    EXPECT_EQ(load_mixture(SetupOption::load), c.load) << c.about;
    EXPECT_EQ(bool(slots.slot[0].model_loaded), c.load == 0) << c.about;
    EXPECT_EQ(check_mixture(), c.check) << c.about;
  }
  // Slots are numbered from 1, so 0 selects none; slot[0] is slot 1.
  slots.current_slot = 0;
  EXPECT_EQ(load_mixture(SetupOption::load), 1);

  // Amounts needn't add up to 1: 3 to 1 by mass is scaled to 0.75 and 0.25. Divided by molar
  // masses of 44.1 and 58.1 that makes 79.82 % propane by mole and a mean of 46.93.
  use_mixture({{propane, 3}, {butane, 1}}, 2);
  EXPECT_EQ(check_mixture(), 0);
  EXPECT_NEAR(slots.slot[0].composition[0], 0.75, 1e-12);
  EXPECT_NEAR(slots.slot[0].mole_percent[0], 79.82, 0.01);
  EXPECT_NEAR(slots.slot[0].molar_mass, 46.93, 0.01);
}

TEST(MixtureSetUp, EachSlotGetsItsOwnMixture) {
  use_mixture({{propane, 1}});
  auto& slots = records::medium_slots;
  slots.slot[1] = slots.slot[0];
  slots.slot[1].component[0] = butane;
  Status status;
  const Real first = bubble_pressure(0, status);
  slots.current_slot = 2;
  // At 0 °C butane boils at about 103 kPa and propane at about 475, a quarter of which is 119.
  EXPECT_LT(bubble_pressure(0, status), first / 4);
  slots.current_slot = 1;
  // Back in slot 1 the result must be identical; a model kept from slot 2 would give the pressure
  // of butane.
  EXPECT_EQ(bubble_pressure(0, status), first);
}
