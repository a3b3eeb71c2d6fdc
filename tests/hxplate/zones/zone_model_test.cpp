/*
 * Rates plate heat exchangers and compares the results with hand calculations, physical limits and
 * ratios between two ratings. Most tests turn an input into an open rating, may change its item or
 * fluid, and then read the finished result. The tests that need a value inside a candidate design
 * take the plate, build a runner from it, run the design and read the runner's sides. In both ways
 * changes must come before the calculation, because the results are read straight afterwards.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "hxplate/design/candidate_design.h"
#include "hxplate/zones/correlations.h"
#include "hxplate/zones/zone_heat_transfer.h"
#include "tests/hxplate/open_rating.h"

namespace hxplate::test {
namespace {

constexpr double port_area = std::numbers::pi / 4 * 0.1 * 0.1;  // of PG315 and SW315

// Flow over area is density times velocity, so its square over twice the density equals half the
// density times the velocity squared. For 11.96 kg/s at 994 kg/m³ this gives about 1166 Pa.
double dynamic_pressure(double flow, double density) {
  return std::pow(flow / port_area, 2) / (2 * density);
}

// The change reaches the item after the input is read and before the result is computed. As a
// plain function pointer it takes lambdas without captures only.
ItemResult rated(const Input& input, void (*change)(Item&) = nullptr) {
  OpenRating rating(input);
  if (change) change(rating.item);
  return rating.result();
}

/// The area that the duty needs, m².
double needed_area(const ItemResult& result) {
  // The margin is the surplus as a fraction of the need: 12 m² with a margin of 0.2 means that 10
  // m² would do. Dividing it out makes ratings with different margins comparable.
  return result.effectivePlateArea / (1 + result.margin);
}

/// Water takes the heat of this hot stream, from 20 to 26 °C.
Input cooled(const std::string& fluid, const std::string& states) {
  return {.hot_fluid = fluid,
          .hot_states = states,
          .cold_states = "60 F F  20 F F  26 F F  F F",
          .duty = "F 10 0 F",
          .hot_passes = pack("H", 20),
          .cold_passes = pack("H", 20)};
}

TEST(ZoneModel, OneChannelOfWaterMeetsTheHandCalculation) {
  const Plate plate = OpenRating({}).plate();
  const Film film = HeatTransferCorrelation(plate.geometry, plate.channelTypes[0], {998.2, 1.002, 4182, 0.598}, 0.15);
  // With the gap of 0.0028 m and the width of 0.36 m used further down, the hydraulic diameter is
  // 0.0056 m, and 0.15 * 0.0056 / (0.0028 * 0.36 * 0.001002) is about 832.
  EXPECT_NEAR(film.reynolds, 832, 1);
  EXPECT_NEAR(film.alpha, 6140, 20);
  EXPECT_NEAR(channel_friction(plate.channelTypes[0], 0.15, 998.2, 1.002), 5190, 10);
}

TEST(ZoneModel, TwoLiquidsMeetTheLogarithmicMeanInBothDirections) {
  for (const bool co_current : {false, true}) {
    const ItemResult result =
        rated({.header = co_current ? "6 4 N 1" : "6 4 N 0", .hot_states = "50 F F  60 F F  45 F F"});
    // The differences at the two ends. Co-current they are 35 and 10 K, with a logarithmic mean of
    // 19.96 K; in counterflow 25 and 20 K give 22.41 K.
    const double first = co_current ? 60 - 25 : 60 - 35, second = co_current ? 45 - 35 : 45 - 25;
    EXPECT_NEAR(result.meanTemperatureDifference, (first - second) / std::log(first / second), 0.2) << co_current;
    for (int position = 0; position < point_count; ++position) {
      const ResultProfile &warm = result.sides[hot].profile, &cool = result.sides[cold].profile;
      // A profile runs along its own stream, so in counterflow the point opposite lies mirrored on
      // the other side.
      const int facing = co_current ? position : last_point - position;
      const double resistance = 1 / warm.alpha[position] + result.wallResistance + 1 / cool.alpha[facing];
      // The flux times the series resistance of both films and the wall must return the local
      // temperature difference at every point, not just on average.
      EXPECT_NEAR(warm.heatFlux[position] * resistance, warm.temperature[position] - cool.temperature[facing], 0.05);
    }
  }
}

TEST(ZoneModel, TwoPassesOfHalfThePackCostWhatOnePassOfItDoesTwice) {
  const ItemResult one = rated({.hot_passes = pack("H", 22), .cold_passes = pack("H", 22)});
  // Two passes of 22 channels on both sides make 88 channels, hence 89 plates. The flow per
  // channel stays that of the single pass, so the films stay alike; twice the area shows up as
  // margin, which needed_area removes, while the pressure is lost twice.
  const ItemResult two = rated({.hot_passes = pack("H", 22, 2), .cold_passes = pack("H", 22, 2)});
  EXPECT_EQ(two.plates, 89);
  EXPECT_NEAR(needed_area(two) / needed_area(one), 1, 0.001);
  EXPECT_NEAR(two.sides[cold].totalPressureDrop / one.sides[cold].totalPressureDrop, 2, 0.05);
}

TEST(ZoneModel, APowerLawLiquidLosesPressureWithThatPowerOfItsFlow) {
  const auto drop = [](double flow_index, int channels) {
    OpenRating rating({.hot_passes = pack("H", channels), .cold_passes = pack("H", channels)});
    SideFluid& syrup = *rating.calculation.duty.sides[hot].fluid;
    // This is set for a flow index of 1 too, so the power law must also reproduce an ordinary
    // viscous liquid.
    syrup.components[0].newtonian = false;
    syrup.components[0].flowIndex = ConstantProperty(flow_index);
    syrup.viscosity = ConstantProperty(5);  // Pa s^n: creeping flow
    V7Runner runner = rating.runner(rating.plate());
    EXPECT_EQ(DesignCandidate(runner), 0);
    return runner.side[hot].channelPressureDrop;
  };
  // Half the channels double the flow in each, so the drop grows by 2 to the power of the flow
  // index: 2 for 1.0 and about 1.52 for 0.6.
  for (const double flow_index : {1.0, 0.6})
    EXPECT_NEAR(drop(flow_index, 50) / drop(flow_index, 100), std::pow(2, flow_index), 0.01);
  const double velocity = 11.96 / 100 / 994 / (0.0028 * 0.36);
  // Creeping flow with a friction factor of 50/Re: in 2 f ρ v² L/d the density cancels and 2 * 50
  // * viscosity * v * L/d² remains. The velocity is about 0.119 m/s, which makes the drop about
  // 1.43 MPa.
  EXPECT_NEAR(drop(1, 100) / (2 * 50 * 5 * velocity * 0.75 / (0.0056 * 0.0056)), 1, 0.03);
}

TEST(ZoneModel, ExtraVelocityHeadsAddTheirDynamicPressure) {
  const ItemResult plain = rated({}), fitted = rated({}, [](Item&item) { item.sides[hot].extraHeads = {2, 1}; });
  // The heads 2 and 1 add up to three dynamic pressures, about 3500 Pa. The other side must not
  // change at all, hence the exact comparison below.
  EXPECT_NEAR(fitted.sides[hot].totalPressureDrop - plain.sides[hot].totalPressureDrop,
              3 * dynamic_pressure(11.96, 994), 20);
  EXPECT_EQ(fitted.sides[cold].totalPressureDrop, plain.sides[cold].totalPressureDrop);
}

TEST(ZoneModel, AGasLosesPressureInverselyToItsDensity) {
  const auto drop = [](const std::string& bar) {
    return rated(cooled("1 1 0.5 400 F", "F F F  90 " + bar + " F  35 F F")).sides[hot].totalPressureDrop;
  };
  // Half the pressure means about half the density and so twice the loss at the same mass flow. At
  // 0.5 bar that law would ask for sixteen times the loss at 8 bar, and the rating must then
  // report that it has no solution.
  EXPECT_NEAR(drop("8") / drop("16"), 2, 0.03);
  EXPECT_EQ(rate(cooled("1 1 0.5 400 F", "F F F  90 0.5 F  35 F F")).text, "ERROR : No solution found!");
}

TEST(ZoneModel, AFloodedSideCarriesAColumnThatIsMostlyVapour) {
  const ItemResultSide ammonia = rated(by_zone_model(flooded_evaporator())).sides[cold];
  // The pressure under 0.75 m of pure liquid, about 4790 Pa. The bounds of 2 % and 50 % leave room
  // for the mixture but exclude a channel full of liquid.
  const double full_column = 651 * gravity * 0.75;
  EXPECT_GT(ammonia.gravityDrop, 0.02 * full_column);
  EXPECT_LT(ammonia.gravityDrop, 0.5 * full_column);
  EXPECT_NEAR(ammonia.frictionDrop + ammonia.gravityDrop + ammonia.accelerationDrop, ammonia.channelPressureDrop, 1);
  // The temperature is fixed at the outlet; points before it lie under more pressure and boil
  // warmer.
  EXPECT_FLOAT_EQ(ammonia.end[outlet].temperature, -9);
  EXPECT_GT(ammonia.profile.temperature[3], -8.9) << "the column raises the boiling point below";
}

TEST(ZoneModel, WhatHindersBoilingCostsArea) {
  const Input input = by_zone_model(flooded_evaporator());
  const double plain = needed_area(rated(input));
  EXPECT_GT(needed_area(rated(input, [](Item& item) { item.nucleateMultiplier = 0; })), 1.01 * plain);
  EXPECT_GT(needed_area(rated(input, [](Item& item) { item.convectiveCorrection = 1; })), 1.3 * plain);
}

TEST(ZoneModel, ADryEvaporatorEndsWithAVapourZone) {
  const ResultProfile ammonia = rated(by_zone_model(dry_evaporator())).sides[cold].profile;
  EXPECT_NEAR(ammonia.temperature[last_point], 7, 0.01);
  // Once the liquid is gone the film is that of a gas, less than a tenth of the boiling film at
  // point 5.
  EXPECT_LT(ammonia.alpha[last_point], 0.1 * ammonia.alpha[5]);
}

TEST(ZoneModel, BothFormsOfCondensationAgreeAndTheCondensateLeavesBetweenWallAndVapour) {
  const Input input = by_zone_model(condenser());
  // Both forms rate the same condenser, and only optionE differs, so a gap of more than 10 % in
  // area comes from the condensation formulas alone.
  const ItemResult layers = rated(input), fitted = rated(input, [](Item&item) { item.optionE = 1; });
  EXPECT_NEAR(needed_area(fitted) / needed_area(layers), 1, 0.1);
  EXPECT_GT(layers.condensateTemperature, layers.sides[hot].minWallTemperature);
  EXPECT_LT(layers.condensateTemperature, 34);
}

TEST(ZoneModel, EachOfTwoCondensatesMeetsAllTheVapour) {
  const auto resistance = [](float quality, std::optional<float> first_groups_share) {
    OpenRating rating(by_zone_model(condenser()));
    V7Runner pure = rating.runner(rating.plate());
    DutySide& stream = pure.side[hot].stream;
    if (first_groups_share) {
      const Fluid ammonia = stream.fluid->components[0];
      // The same ammonia is entered twice, the second time in another group, so that its
      // condensate counts as a separate liquid although all properties are equal. Any difference
      // from the pure stream then comes from the grouping.
      stream.fluid =
          std::make_shared<SideFluid>(std::vector<ComponentEntry>{{ammonia, 1}, {ammonia, 1, Group::second}});
      stream.fluid->x.fill({*first_groups_share, 1 - *first_groups_share});
    }
    // The second runner is built from the parts of the first after the fluid was exchanged, so it
    // starts with the grouped fluid.
    V7Runner runner(pure.duty, pure.item, 0, pure.result, pure.plate, pure.corrections);
    V7SideData& side = runner.side[hot];
    side.channel = runner.plate.channelTypes[0];
    side.flowPerChannel = 0.01f;
    stream.profile.weightQuality[5] = quality;
    CondensationZones(runner, side);
    return side.resistance[5];
  };
  // With a share of 1 the second group is empty and the result must be that of the pure stream.
  EXPECT_NEAR(resistance(0.5f, 1) / resistance(0.5f, {}), 1, 1e-4);
  // At quality 0.5 each liquid is 0.25 of the flow and meets the whole vapour of 0.5. Its own
  // quality is therefore 0.5 / (0.5 + 0.25) = 2/3.
  EXPECT_NEAR(resistance(0.5f, 0.5f) / resistance(2.0f / 3, {}), 1, 1e-3);
}

TEST(ZoneModel, VapoursWhoseLiquidsDoNotMixLeaveAsTwoLiquids) {
  OpenRating rating(cooled("0 2 0.1 21 F 1 14 F", "F F F  F 22 1  F F 0"));
  DutySide& stream = rating.calculation.duty.Side(hot);
  const Fluid ammonia = stream.fluid->components[0], r134a = stream.fluid->components[1];
  stream.SetFluid(std::make_shared<SideFluid>(std::vector<ComponentEntry>{{ammonia, 0.1f}, {r134a, 1, Group::second}}));

  const ItemResultSide& result = rating.result().sides[hot];
  const float last_drop = result.end[outlet].temperature;
  // Liquids that do not mix each exert their full vapour pressure, so where both are present the
  // two pressures add up to the total of 22 bar.
  EXPECT_NEAR(ammonia.vapourPressure(last_drop) + r134a.vapourPressure(last_drop), 22e5, 1e3);
  EXPECT_NEAR(result.transitionTemperature, last_drop, 0.01);
  EXPECT_GT(result.dewPoint, last_drop + 5) << "there is more R134a than that state's vapour holds";
  // Each liquid leaves pure, so its density is that of its single component and not of a blend.
  EXPECT_FLOAT_EQ(result.liquid[outlet].density, ammonia.density(last_drop));
  EXPECT_FLOAT_EQ(result.secondLiquid[outlet].density, r134a.density(last_drop));
}

TEST(ZoneModel, MoreInertGasLeavesLessOfTheTemperatureDifferenceToTheFilm) {
  for (const char* states : {"F F F  F 16 1  F F 0.5", "F 80 F  F 16 2  F F 0.5"})
    for (const bool prorated : {false, true}) {
      // Starts anew for each pair of states and proration. The max below makes the first share
      // positive, and each later one must exceed the share before it.
      double before = -1;
      for (const std::string air : {"0.002", "0.01", "0.04"}) {
        OpenRating rating(cooled("0 2 0.2 21 F " + air + " 400 F", states));
        rating.item.resistanceProration = prorated;
        const ItemResult& result = rating.result();
        const ResultProfile &gas = result.sides[hot].profile, &water = result.sides[cold].profile;
        // Point 8 of the gas faces point 2 of the water in counterflow. What films and wall do not
        // use up of the difference is left to the gas.
        const double across_film = gas.heatFlux[8] * (1 / gas.alpha[8] + result.wallResistance + 1 / water.alpha[2]);
        const double in_gas = gas.temperatureDifference[8] - across_film;
        EXPECT_GT(in_gas, std::max(before, 0.0)) << states << prorated << air;
        EXPECT_LT(in_gas, across_film) << states << prorated << air;
        before = in_gas;
      }
    }
}

TEST(ZoneModel, ADistributorHelpsOnlyWhenItThrottles) {
  const auto margin_and_drop = [](float opening) {
    OpenRating rating(by_zone_model(dry_evaporator()));
    Plate plate = rating.plate();
    for (ChannelData& type : plate.channelTypes) type.restrictionFactor = 1.5f, type.restrictionArea = opening;
    V7Runner runner = rating.runner(plate);
    EXPECT_EQ(DesignCandidate(runner), 0);
    return std::pair(runner.areaMargin, runner.side[cold].restrictionPressureDrop);
  };
  const auto open = margin_and_drop(1000), wide = margin_and_drop(8), narrow = margin_and_drop(4);
  // The comparison with the open case needs an opening of 8 to stay below this drop.
  ASSERT_LT(wide.second, 40000);
  // Half the opening doubles the velocity and quadruples the drop. The margin stays that of the
  // open plate at 8 and rises at 4.
  EXPECT_NEAR(narrow.second / wide.second, 4, 0.01);
  EXPECT_FLOAT_EQ(wide.first, open.first);
  EXPECT_GT(narrow.first, open.first + 0.2);
}

TEST(ZoneModel, FinsCountWithTheirEfficiency) {
  const auto gain = [](float length) {
    OpenRating rating(cooled("1 1 0.5 400 F", "F F F  90 8 F  35 F F"));
    Plate plate = rating.plate();
    plate.geometry = Geometry::finned;
    // Rated with finned geometry but before the fins get their sizes; its resistance is kept in
    // this runner while the plate is changed for the next one.
    V7Runner bare = rating.runner(plate);
    DesignCandidate(bare);
    ChannelData& type = plate.channelTypes[0];
    type.finThickness = 0.2f, type.finLength = length, type.finAreaRatio = 2;
    V7Runner finned = rating.runner(plate);
    DesignCandidate(finned);
    return bare.side[hot].resistance[5] / finned.side[hot].resistance[5];
  };
  // A very short fin works at full efficiency, so the area counts 1 + 2 = 3 times. A very long one
  // is almost useless, and only the bare wall remains.
  EXPECT_NEAR(gain(0.01f), 3, 0.01);
  EXPECT_NEAR(gain(1000), 1, 0.01);
}

}  // namespace
}  // namespace hxplate::test
