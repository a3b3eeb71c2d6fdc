/*
 * Runs whole packs and compares the results with hand calculations, with balances, or with a
 * second run that should agree or differ by a known amount. A test takes a named set of cards,
 * changes some fields, calls run() and reads `result` and the node values in `profile`. A later
 * run replaces both, so values to be compared across runs are copied first. Small builders supply
 * altered cards, and needed_share() turns the margin into a measure of area that can be compared
 * between runs.
 */
#include <gtest/gtest.h>

#include <span>
#include <utility>

#include "hxcore/correlations/port_losses.h"
#include "hxcore/march/side_duty.h"
#include "tests/hxcore/rig.h"

namespace hxcore {
namespace {

struct Physics : testing::Test, Rig {
  /// The share of the pack's area that the duty needs.
  double needed_share(const Cards& cards) {
    // EXPECT and not ASSERT, because a function that returns a value cannot hold an ASSERT; after
    // a failed run the share is still computed.
    EXPECT_EQ(run(cards), status::ok) << host.text;
    // A margin of 25 % means that 1 / 1.25 = 0.8 of the area is needed.
    return 1 / (1 + result.heat_margin / 100);
  }
  double at_node(int side, int row, int node) const { return profile.side[side][row][node]; }
};

/// Water 60 to 40 °C against water 20 to 30 °C.
Cards two_liquids() {
  // The condenser has water on side 2, so copying that side's fluid and card to side 1 gives water
  // on both.
  Cards cards = cards_of(condenser);
  cards.fluid[side1] = cards.fluid[side2];
  cards.global.side[side1] = cards.global.side[side2];
  cards.global.side[side1].set_duty({{0, 6, 60, 40}});
  // The flow of 0 is left for the run to find: 6 kg/s cooled by 20 K balance about 12 kg/s warmed
  // by 10 K.
  cards.global.side[side2].set_duty({{0, 0, 20, 30}});
  return cards;
}

Cards with_zones(Cards cards, int zones) {
  // The count stands in the plate and in its geometry, and both must agree; this suits a plate of
  // one piece.
  cards.plate.zones = cards.plate.geometries[0].zones = zones;
  return cards;
}

/// kW that each side carries between the end states of a result. The march knows nothing of enthalpies: it adds up
/// its elements.
BySide<double> heats_between_the_ends(Cards cards, const ExternalData& result) {
  for (const int s : both_sides) {
    const ExternalData::Ends& e = result.ends(s);
    const int in = cards.global.inlet_place(s), out = cards.global.outlet_place(s);
    // The cards are a copy, so the caller's duty survives. Temperatures, saturation temperatures
    // and qualities go in as inlet and outlet pairs, picked by place because the two sides may
    // enter at opposite ends.
    cards.global.side[s].set_duty(
        {{0, result.mass_flow[s], e.temperature[in], e.temperature[out], e.saturation_temperature[in],
          e.saturation_temperature[out], limited_quality(e.quality[in]), limited_quality(e.quality[out])}});
  }
  const BySide<PropertyTable> tables = {BuildPropertyTable(cards.fluid[side1]), BuildPropertyTable(cards.fluid[side2])};
  const BySide<SideDuty> duties = BuildSideDuties(cards.global, tables, 1);
  return {duties[side1].heat() / kilo, duties[side2].heat() / kilo};
}

TEST_F(Physics, WhateverIsFreeAndWhereverTheMarchStartsAnAnswerIsBalancedAndMeetsItsGivenEnds) {
  for (const char* duty : {flooded_evaporator, condenser, dry_evaporator}) {
    Cards cards = cards_of(duty);
    ASSERT_EQ(run(cards), status::ok);
    // The rating comes first: its heat is the yardstick, and its flows are put on the cards for
    // the 18 performance runs that follow.
    const double rated_heat = result.heat_load;
    for (const double heat : heats_between_the_ends(cards, result)) EXPECT_NEAR(heat / rated_heat, 1, 0.005) << duty;
    cards.global.mode = Mode::performance;
    for (const int s : both_sides) cards.global.side[s].M = result.mass_flow[s];
    for (const double start : {1, -1})
      for (const Free first : {Free::outlet, Free::flow, Free::inlet})
        for (const Free second : {Free::outlet, Free::flow, Free::inlet}) {
          SCOPED_TRACE(formatted("%s, Z1 %g, FreeT %i and %i", duty, start, int(first), int(second)));
          cards.global.Z1 = start;
          cards.global.side[side1].FreeT = first;
          cards.global.side[side2].FreeT = second;
          if (run(cards) != status::ok) {
            // These packs have area to spare, so there may be no inlet that gives the outlet on the card.
            EXPECT_TRUE(first == Free::inlet || second == Free::inlet || start < 0) << host.text;
            // A failed run is accepted when an inlet is free or Z1 is negative. With Z1 at 1 and
            // outlets or flows free, it fails the test.
            continue;
          }
          EXPECT_GT(result.heat_load, rated_heat);
          EXPECT_LT(result.heat_load, 2.1 * rated_heat);
          // Both sides are recomputed from their own end states, so an error on one side cannot
          // hide behind a heat load taken from the other.
          for (const double heat : heats_between_the_ends(cards, result)) EXPECT_NEAR(heat / result.heat_load, 1, 0.01);
        }
  }
}

TEST_F(Physics, EveryDutyOfAGridConvergesBalancesAndGrowsWithItsArea) {
  const Cards duties[] = {cards_of(flooded_evaporator), cards_of(condenser), two_liquids(), cards_of(dry_evaporator)};
  for (std::size_t duty = 0; duty < std::size(duties); ++duty)
    for (const double arrangement : {-1, 1})
      for (const double load : {0.5, 0.75, 1.0}) {
        Cards cards = duties[duty];
        // Vapour cannot leave as warm as the water beside it.
        if (arrangement > 0 && cards.global.side[side2].Xut == 1) cards.global.side[side2].Tut = 4;
        cards.global.ZO = arrangement;
        cards.global.side[side1].M *= load;
        // Starts again for each load, since heat is compared between 30, 45 and 70 channels of the
        // same duty, arrangement and load.
        double smaller_packs_heat = 0;
        for (const int channels : {30, 45, 70}) {
          SCOPED_TRACE(formatted("duty %zu, ZO %g, load %g, %i channels", duty, arrangement, load, channels));
          cards.global.side[side1].Nch = cards.global.side[side2].Nch = channels;
          ASSERT_EQ(run(cards), status::ok) << host.text;
          // The balance is taken on a side without phase change, where flow x heat capacity x
          // temperature change is the whole heat. If side 2 is not liquid, side 1 is taken.
          const int liquid = cards.fluid[side2].kind == TableKind::liquid ? side2 : side1;
          const float* t = result.ends(liquid).temperature;
          const double carried =
              result.mass_flow[liquid] * at_node(liquid, row::liquid_heat_capacity, 51) * std::abs(t[0] - t[1]) / kilo;
          EXPECT_NEAR(carried / result.heat_load, 1, 0.005);

          Cards performance = cards;
          performance.global.mode = Mode::performance;
          performance.global.side[liquid].FreeT = Free::outlet;
          // The flow found by the rating becomes a given one, and has to be read before the next
          // run replaces it.
          performance.global.side[liquid].M = result.mass_flow[liquid];
          // The run with 50 zones goes first, so that `result` afterwards holds the heat of the
          // normal division, which is the one compared with the smaller pack.
          ASSERT_EQ(run(with_zones(performance, 50)), status::ok) << host.text;
          const double coarse_heat = result.heat_load;
          ASSERT_EQ(run(performance), status::ok) << host.text;
          EXPECT_NEAR(coarse_heat / result.heat_load, 1, 0.01);
          EXPECT_GT(result.heat_load, smaller_packs_heat);
          smaller_packs_heat = result.heat_load;
        }
      }
}

TEST_F(Physics, AirIsCooledOverTheLogarithmicMeanDifference) {
  Cards cards = two_liquids();
  cards.fluid[side1] = {TableKind::gas, {{0, 3, 37.7, -140.6, 28.96}}, {}, {}, {}};
  for (const double t : {40, 50, 60}) cards.fluid[side1].gas.push_back({{0, t, 8, 1010, 0.028, 2e-5}});
  cards.global.side[side1].set_duty({{0, 1, 60, 30, 8, 8, 1, 1}});
  ASSERT_EQ(run(cards), status::ok) << host.text;
  // 1 kg/s x 1010 J/kgK x 30 K = 30.3 kW.
  EXPECT_NEAR(result.heat_load, 30.3, 0.1);
  // The ends differ by 60 - 30 = 30 K and 30 - 20 = 10 K, so the mean is (30 - 10) / ln 3 = 18.2
  // K. Dividing by fkorr takes the correction out of the reported difference.
  EXPECT_NEAR(result.mean_temperature_difference / result.fkorr, 20 / std::log(3), 0.2);
  // The ideal gas law at 8 bar and the inlet's 60 °C, with 8314 / 28.96 = 287.1 J/kgK, gives 8.36
  // kg/m³.
  EXPECT_NEAR(at_node(side1, row::vapour_density, 1), 8e5 / (287.1 * 333.15), 0.05);
  const double reynolds = 1.0 / 26 / 0.00135 * 0.006 / 2e-5;
  // With a Reynolds number near 8550 this comes to about 589 W/m²K.
  const double alpha = 0.348 * std::pow(reynolds, 0.663) * std::cbrt(1010 * 2e-5 / 0.028) * 0.028 / 0.006;
  EXPECT_NEAR(at_node(side1, row::film_coefficient, 51) / alpha, 1, 0.005);
}

TEST_F(Physics, ABlendWarmsByItsGlideAndArrivesAtItsInletQuality) {
  Cards cards = cards_of(flooded_evaporator);
  // A glide of 6 K over the whole quality range: from -14.2 °C, quality 0.2 lies at -13 °C and
  // quality 0.7 at -10 °C, which are the ends of the duty below.
  for (CardRecord& point : cards.fluid[side2].saturation) point.values[9] = 6;
  cards.global.side[side2].set_duty({{0, 0, -13, -10, -13, -10, 0.2, 0.7}});
  ASSERT_EQ(run(cards), status::ok) << host.text;
  // Half a kg evaporates from the bubble point -14.2 °C, and both phases warm by 3 K.
  EXPECT_NEAR(200 / result.mass_flow[side2], 0.5 * 1308.5 + 3 * 3.6, 1);
  EXPECT_NEAR(result.side2.quality[1], 0.2, 0.003);
  EXPECT_NEAR(result.side2.temperature[1], -13, 0.5);
}

TEST_F(Physics, AMixtureCondensesAlongItsTable) {
  Cards cards = cards_of(condenser);
  FluidCard& fluid = cards.fluid[side1];
  // The right side is built before the assignment, so the old gas table can be carried over from
  // the object being replaced.
  fluid = {TableKind::mixture, {{0, 4}}, {}, {}, fluid.gas};
  for (int point = 0; point <= 10; ++point) {
    // Eleven points from 45 °C, all vapour, to 40 °C, all liquid, on a straight line: t = 40 + 5x.
    // The check at node 51 uses that line.
    const double t = 45 - 0.5 * point, x = 1 - 0.1 * point;
    fluid.saturation.push_back({{0, t, x, 17, 0, 1e6, 3000, 0.03, 1.2e-5, 1, 70, 2.5}});
    fluid.liquid.push_back({{0, t, 15, 580, 5000, 0.45, 1.2e-4, 0, 1, 132, 113}});
  }
  cards.global.side[side1].set_duty({{0, 0.4, 45, 40, 45, 40, 1, 0}});
  ASSERT_EQ(run(cards, ResultFiles::on), status::ok) << host.text;
  // Per kg, 1000 kJ are latent and 5 K x 4 kJ/kgK sensible, the mean of 3 for vapour and 5 for
  // liquid. That is 1020 kJ/kg, or 408 kW at 0.4 kg/s.
  EXPECT_NEAR(result.heat_load, 0.4 * (1000 + 5 * 4), 0.5);
  EXPECT_NEAR(at_node(side1, row::temperature, 51), 40 + 5 * at_node(side1, row::quality, 51), 0.01);
  EXPECT_NEAR(result.side1.quality[1], 0, 0.02);
  EXPECT_NE(text_of("PRESSUR1.DAT").find("   1    1.00000   15.00000\n"), std::string::npos);

  // The condensate as two liquids that do not mix: alike they change nothing, and a second that insulates costs area.
  constexpr int conductivity = 5, share = 8;
  const double one_liquid = needed_share(cards);
  for (CardRecord& point : fluid.liquid) point.values[share] = 0.7;
  // Rows 0 to 10 are the first liquid and the 11 added ones the second. The share is set before,
  // so the copies carry it too. `fluid` refers into `cards`, so the runs below see these changes.
  fluid.liquid.resize(22, fluid.liquid.front());
  EXPECT_NEAR(needed_share(cards), one_liquid, 0.002);
  for (CardRecord& point : std::span(fluid.liquid).subspan(11)) point.values[conductivity] = 0.1;
  EXPECT_GT(needed_share(cards), one_liquid + 0.01);
}

TEST_F(Physics, AGasThatNeverCondensesIsCooledWithItsLiquid) {
  constexpr int conductivity = 7, viscosity = 8;
  Cards cards = cards_of(condenser);
  for (CardRecord& point : cards.fluid[side1].saturation) point.values[conductivity] = point.values[viscosity] = 0;
  cards.global.side[side1].Sat = false;
  cards.global.side[side1].set_duty({{0, 2, 45, 35, 10, 10, 0.2, 0.2}});
  ASSERT_EQ(run(cards), status::ok) << host.text;
  // The quality stays at 0.2, so the heat is purely sensible and the two heat capacities are
  // weighted 0.8 to 0.2.
  const double heat_capacity =
      0.8 * at_node(side1, row::liquid_heat_capacity, 51) + 0.2 * at_node(side1, row::vapour_heat_capacity, 51);
  EXPECT_NEAR(result.heat_load * kilo / (2 * 10 * heat_capacity), 1, 0.01);
  EXPECT_NEAR(result.side1.temperature[1], 35, 0.1);
  EXPECT_FLOAT_EQ(result.side1.quality[1], 0.2f);
}

/// L. F. Moody, Trans. ASME 66 (1944) 671; his factor is four times Fanning's.
TEST(Ports, FrictionFollowsMoodysChart) {
  // Laminar flow, where the factor is 64 / Re = 0.064 and the roughness does not count.
  EXPECT_NEAR(4 * FanningFrictionFactor(1000, 0.01), 0.064, 0.005);
  EXPECT_NEAR(4 * FanningFrictionFactor(1e5, 0), 0.018, 0.0003);
  EXPECT_NEAR(4 * FanningFrictionFactor(1e6, 0.01), 0.038, 0.0005);
}

TEST_F(Physics, NineRowsAreReadAtTheQualityAndThePressureOfTheNode) {
  constexpr int second_variable = 2, gas_heat_capacity = 3, liquid_density = 3;
  // Every row three times, one column in proportion to 1 + `slope` x the second variable.
  const auto as_grid = [](std::vector<CardRecord>& rows, std::array<double, 3> seconds, int column, double slope) {
    // The old rows are moved out and `rows` is left empty, ready to be refilled. The second
    // variable changes in the outer loop, so rows that share its value stay together.
    const std::vector<CardRecord> three = std::exchange(rows, {});
    for (const double second : seconds)
      for (CardRecord row : three) {
        row.values[second_variable] = second;
        row.values[column] *= 1 + slope * second;
        rows.push_back(row);
      }
  };
  Cards boiling = cards_of(flooded_evaporator);
  ASSERT_EQ(run(boiling), status::ok);
  const double density = at_node(side2, row::liquid_density, 26);
  as_grid(boiling.fluid[side2].liquid, {0, 0.5, 1}, liquid_density, 0.2);
  ASSERT_EQ(run(boiling), status::ok);
  // At a quality of 0.5 the density would have to be 1.10 times the plain one. The plain density
  // was copied before the second run; the quality is that of the second.
  EXPECT_NEAR(at_node(side2, row::liquid_density, 26) / density, 1 + 0.2 * at_node(side2, row::quality, 26), 0.002);

  Cards air = two_liquids();
  air.fluid[side1] = {TableKind::gas, {{0, 3, 37.7, -140.6, 28.96}}, {}, {}, {}};
  for (const double t : {40, 50, 60}) air.fluid[side1].gas.push_back({{0, t, 0, 1000, 0.028, 2e-5}});
  air.global.side[side1].set_duty({{0, 1, 60, 30, 8, 8, 1, 1}});
  as_grid(air.fluid[side1].gas, {2, 6, 12}, gas_heat_capacity, 0.01);
  ASSERT_EQ(run(air), status::ok) << host.text;
  // 8 bar lies between the rows for 6 and 12: the heat capacity is 1060 + (8 - 6) / 6 x 60 = 1080
  // J/kgK, which gives 32.4 kW over 30 K.
  EXPECT_NEAR(result.heat_load, 30 * 1.08, 0.1);
}

TEST_F(Physics, EveryOtherCorrelationRatesTheDutiesNearTheUsualOne) {
  using P = CorrelationParams;
  struct Choice {
    const char* column;
    double P::*parameter;
    std::vector<double> models;
    const char* duty = flooded_evaporator;
  };
  const Choice choices[] = {{"E1", &P::boiling_exponent, {2}},
                            {"E2", &P::fixed_enhancement, {3}},
                            {"E3", &P::suppression_model, {1}, dry_evaporator},
                            {"E4", &P::slip_model, {0, 2, 3, 4, 5}, dry_evaporator},
                            {"E5", &P::multiplier_model, {0, 1, 2, 3, 4, 5, 7, 8, 10, 12}},
                            {"E8", &P::nucleate_model, {0, 1}},
                            {"E10", &P::dryout_constant, {-0.9}, dry_evaporator},
                            {"C2", &P::shear_model, {2, 3000}, condenser},
                            {"C3", &P::film_model, {0, 2}, condenser},
                            {"C11", &P::reynolds_model, {0, 1}}};
  constexpr int surface_tension = 4;
  for (const Choice& choice : choices) {
    Cards cards = cards_of(choice.duty);
    for (FluidCard& fluid : cards.fluid)
      for (CardRecord& point : fluid.saturation) point.values[surface_tension] = 0.02;
    const double usual = needed_share(cards);
    for (const double model : choice.models) {
      SCOPED_TRACE(formatted("%s = %g", choice.column, model));
      cards.global.params.*choice.parameter = model;
      const double change = std::abs(needed_share(cards) / usual - 1);
      EXPECT_LT(change, 0.2);
      // The lower limit catches a choice that is ignored: a model must move the needed area by
      // more than 0.1 %, yet by less than 20 %.
      EXPECT_GT(change, 0.001) << "the choice has no effect";
    }
  }
}

TEST_F(Physics, AShearThinningLiquidHasTheViscosityOfItsShearRate) {
  constexpr int viscosity = 6, flow_index = 7;
  Cards cards = two_liquids();
  for (CardRecord& point : cards.fluid[side1].liquid) {
    point.values[viscosity] = 0.05;
    point.values[flow_index] = 0.5;
  }
  const auto apparent = [&](double flow) {
    cards.global.side[side1].M = flow;
    EXPECT_EQ(run(cards), status::ok) << host.text;
    return at_node(side1, row::liquid_viscosity, 1);
  };
  const double slow = apparent(1.5);
  EXPECT_LT(slow, 0.05);
  // The viscosity follows the shear rate to the power 0.5 - 1, so four times the flow gives 4^-0.5
  // = 0.5 of it.
  EXPECT_NEAR(apparent(6) / slow, 0.5, 0.001);
}

TEST_F(Physics, ARuleOfThumbGivesTheMarginThatTheSameNumberGives) {
  Cards cards = cards_of(flooded_evaporator);
  cards.global.mode = Mode::performance;
  const auto heat_with = [&](double margin) {
    cards.global.Margin = margin;
    EXPECT_EQ(run(cards), status::ok) << host.text;
    return result.heat_load;
  };
  // Margins of +1 and -1 select a rule and are not percentages; here the rules must come to 22.1
  // and 8 %.
  EXPECT_NEAR(heat_with(+1), heat_with(22.1), 0.1) << "an approach of 4 K";
  EXPECT_NEAR(heat_with(-1), heat_with(8), 0.1) << "40 channels, fed with liquid";
}

TEST_F(Physics, FinsCountWithTheirEfficiency) {
  Cards cards = two_liquids();
  cards.plate.geometries[0].channel[side1].fins = {200, 0, 2, 0.003, 0.0002};
  ASSERT_EQ(run(cards), status::ok);
  // `m` is already multiplied by the fin length, so tanh(m) / m is the efficiency. A film of 2000
  // W/m²K would give m = 0.95, an efficiency of 0.78 and a factor of 1 + 2 x 0.78 = 2.56 on that
  // film.
  const double finned = at_node(side1, row::film_coefficient, 51), m = 0.003 * std::sqrt(2 * finned / (200 * 0.0002));
  const double resistance = 1 / (finned * (1 + 2 * std::tanh(m) / m)) + 1 / at_node(side2, row::film_coefficient, 51) +
                            1e-4 + 0.0005 / 1.17 / 13.5;
  EXPECT_NEAR(at_node(side1, row::overall_coefficient, 51) * resistance, 1, 0.003);
}

TEST_F(Physics, ModulesShareTheFlowAndAPlateMayBeGivenInPieces) {
  Cards cards = cards_of(flooded_evaporator);
  const double share = needed_share(cards);
  Cards halves = cards;
  Geometry& half = halves.plate.geometries[0];
  half.A /= 2, half.L /= 2, half.zones = 30;
  halves.plate.geometries.push_back(half);
  // Reached by index because push_back may move the geometries and leave `half` dangling. The
  // unequal 30 and 70 zones make the pieces differ in division but not in size.
  halves.plate.geometries[1].zones = 70;
  EXPECT_NEAR(needed_share(halves), share, 0.003);

  cards.global.Modules = 2;
  // Two modules with twice the flow leave each module its former duty, so the share should hardly
  // change.
  cards.global.side[side1].M *= 2;
  EXPECT_NEAR(needed_share(cards), share, 0.015);  // the common ports lose more
  EXPECT_NEAR(result.area, 160 * 0.3159, 0.01);
}

/// 1226 kW from water of 8.4 to 3.2 °C to R134a. Twice the area takes the refrigerant far beyond its inlet, and the
/// pass after that one inherits wrong port losses.
TEST_F(Physics, RatingRecoversFromAWildPass) {
  Cards cards = cards_of("cocurrent-flooded-r134a-evaporator");
  SideCard& refrigerant = cards.global.side[side2];
  for (int tenths = 12; tenths <= 19; ++tenths) {
    const double boiling = -0.1 * tenths;
    // Inlet and outlet are moved together, so the refrigerant boils at one temperature. Counting
    // in whole tenths keeps rounding errors from piling up.
    refrigerant.Tin = refrigerant.Tut = refrigerant.Pin = refrigerant.Put = boiling;
    ASSERT_EQ(run(cards), status::ok) << boiling;
    EXPECT_NEAR(result.heat_load, 1225.7, 2) << boiling;
    // Colder boiling needs less area: the margin must be positive at -1.8 and -1.9 °C and not at
    // -1.7 °C or above.
    EXPECT_EQ(result.heat_margin > 0, boiling < -1.75) << boiling;
  }
}

TEST_F(Physics, ResultFilesTellTheRun) {
  ASSERT_EQ(run(cards_of(flooded_evaporator), ResultFiles::on), status::ok);
  EXPECT_NE(text_of("BLACKBOX.DAT").find("   T1:        -2.00   =>     -6.00         M1 =  14.0610"),
            std::string::npos);
  EXPECT_NE(text_of("PLOT.DAT").find("   37         4         0         1"), std::string::npos);
  EXPECT_NE(text_of("PROFIL.DAT").find("\nTs2    "), std::string::npos);
  // The saturation temperature is listed for the boiling side 2 and must be absent for side 1.
  EXPECT_EQ(text_of("PROFIL.DAT").find("\nTs1    "), std::string::npos);
  EXPECT_EQ(std::ranges::count(text_of("OUTPUT.HX2"), '\n'), 1 + 50 * 43);
  EXPECT_EQ(text_of("FEL.DAT"), " No Errors");
}

}  // namespace
}  // namespace hxcore
