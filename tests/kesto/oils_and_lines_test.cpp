/*
 * Checks the properties of the oils, the friction and pressure drop in pipes, the flow through
 * valves and an estimate of where two curves cross. The expected values are textbook relations,
 * inverse functions that must lead back to the start, or small cases solved by hand.
 */
#include <gtest/gtest.h>

#include "kesto/crossing_estimate.h"
#include "kesto/pipe_flow.h"
#include "kesto/valve_flow.h"
#include "tests/kesto/sample_ratings.h"

namespace kesto::test {
namespace {

TEST(PackageOils, EveryOilIsALubricant) {
  const Boxes boxes;
  std::vector<Int> available;
  // Starts and ends outside the list of oils, so numbers beyond it must be refused as well. The
  // list below fixes exactly which ones exist.
  for (Int number = -1; number <= 41; ++number) {
    SCOPED_TRACE(number);
    OilProperties oil;
    const Status status = look_up_oil(number, 104, oil);
    if (status == oil_not_available) continue;
    available.push_back(number);
    EXPECT_NEAR(oil.density, 7.7, 1.0);
    EXPECT_NEAR(oil.cp, 0.48, 0.07);
    EXPECT_TRUE(oil.kinematic_viscosity > 20 && oil.kinematic_viscosity < 240);  // ISO VG 22 to 220
    // The enthalpy difference over one degree, centred on 104, must equal the specific heat there.
    EXPECT_NEAR(oil_properties(number, 104.5).enthalpy - oil_properties(number, 103.5).enthalpy, oil.cp, 1e-9);
    EXPECT_NEAR(oil.conductivity, number == 27 ? 0 : 0.08, 0.02);
    EXPECT_EQ(status, number == 27 ? oil_without_conductivity : 0);
  }
  EXPECT_EQ(available,
            (std::vector<Int>{2, 3, 4, 5, 6, 7, 9, 11, 12, 13, 14, 20, 21, 23, 24, 25, 26, 27, 28, 29, 30, 31, 40}));
  EXPECT_NEAR(oil_properties(3, 104).kinematic_viscosity, 67.6, 0.01);  // ISO VG 68
}

TEST(PipeFlow, FollowsTheMoodyChart) {
  const Boxes boxes;
  const auto at_reynolds = [](double reynolds, PipeMaterial material = PipeMaterial::commercial_steel) {
    // At diameter 2 the Reynolds number is 2/12 * 3600 = 600 times the second argument, with
    // inches turned into feet and seconds into hours.
    return friction_factor(2, reynolds / 600, 1, 1, material);
  };
  // Laminar flow gives 64 / 3999 = 0.0160. Just above 4000 the turbulent law takes over and the
  // factor jumps.
  EXPECT_NEAR(at_reynolds(3999), 0.0160, 1e-4);
  EXPECT_NEAR(at_reynolds(4001), 0.0408, 3e-4);
  EXPECT_NEAR(at_reynolds(1e5), 0.0218, 2e-4);
  EXPECT_NEAR(at_reynolds(1e5, PipeMaterial::drawn_tube), 0.0182, 3e-4);
  EXPECT_NEAR(at_reynolds(1e5, PipeMaterial::smooth_steel), 0.0195, 3e-4);
  EXPECT_EQ(boxes.all(), "");
  // An unknown material is treated as commercial steel, with a message.
  EXPECT_EQ(at_reynolds(1e5, PipeMaterial(9)), at_reynolds(1e5));
  EXPECT_TRUE(boxes.say("Unknown pipe material."));
  // Without flow only the height counts: 62.4 * 10 / 144 = 4.333.
  EXPECT_NEAR(pipe_pressure_drop({.diameter = 2, .length = 100, .rise = 10}, 0, 62.4, 2.7), 4.333, 1e-3);
}

TEST(ValveFlow, GasLosesMoreThanLiquidUntilItChokes) {
  const Boxes boxes;
  const ValveLaw valve{.cv = 100, .expansion = 10, .fixed_drop = 0.5};
  // 100 gallons of water a minute through a Cv of 100 lose 1 psi, and the fixed drop adds 0.5.
  EXPECT_NEAR(LiquidValveDrop(valve, 100 / 7.481, 62.371, 100), 1.5, 1e-9);  // what Cv means
  EXPECT_NEAR(LiquidValveCv(834, 8.34, 1), 100, 0.05);
  // A drop below the fixed 0.5 moves nothing.
  EXPECT_EQ(LiquidValveFlow(valve, 62.371, 0.4), 0);
  for (double flow = 50; flow < 900; ++flow) {
    const double gas = GasValveDrop(valve, flow, 0.3, 60);
    EXPECT_GT(gas, LiquidValveDrop(valve, flow, 0.3, 60)) << flow;
    // Flow to drop and back must return the same flow within 0.1 %.
    EXPECT_NEAR(GasValveFlow(valve, 0.3, 60, gas), flow, 0.001 * flow) << flow;
  }
  double drop = 0;
  EXPECT_EQ(CalcValvePressureDrop(Phase::gas, valve, 5000, 0.3, 60, drop), rating_status::valve_drop_above_inlet);
  EXPECT_EQ(boxes.all(), "");
}

TEST(CrossingHistory, FallsBackOnTheMiddle) {
  CrossingHistory history;
  history.add({1, 9}, {1, 2});
  // One point on each curve gives no slope, so the middle of the range is returned.
  EXPECT_EQ(history.CrossingEstimate(0, 10), 5);
  history.add({2, 8}, {2, 4});
  // The curves are now y = 10 - x and y = 2x, which cross at x = 10/3, y = 20/3. The range up to 3
  // excludes that point and gets its middle, 1.5.
  EXPECT_NEAR(history.CrossingEstimate(0, 10), 10.0 / 3, 1e-12);
  EXPECT_NEAR(history.CrossingEstimateY(0, 10), 20.0 / 3, 1e-12);
  EXPECT_EQ(history.CrossingEstimate(0, 3), 1.5);
  // From (2, 4) to (3, 3) the second curve falls as steeply as the first, so the two latest points
  // no longer give a crossing.
  history.add({3, 7}, {3, 3});  // parallel
  EXPECT_EQ(history.CrossingEstimate(0, 10), 5);
}

}  // namespace
}  // namespace kesto::test
