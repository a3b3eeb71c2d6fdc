/*
 * Checks the duty solver, which balances heat, flow, temperature and quality between a hot and a
 * cold side, against figures that can be worked out by hand. Bench holds one complete calculation,
 * and its helpers fill the two sides with a solvable case that a test then alters before it runs
 * the solver. Automatic calculation is off at the start, so a test may pass through half-finished
 * inputs and solve once the set is complete. Results are read back from the same sides and their
 * profiles, while messages gather in the sink.
 */
#include "hxplate/duty/duty.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "hxplate/duty/profile_points.h"
#include "hxplate/types/quiet_sink.h"

namespace hxplate {
namespace {

// Marks a quantity in a helper's arguments that the solver has to find.
constexpr float N = not_given;

// Fluids whose heat can be worked out by hand: constant specific heats, and a latent heat that fits them.
constexpr double liquid_cp = 4000, refrigerant_cp = 4600, vapour_cp = 2500, air_cp = 1000;

// Each property holds three values that belong to the three temperatures, so a caller that
// replaces the temperatures must replace every table that is not constant. The limits are wider
// than the table, and they are what a temperature of 95 °C exceeds in the out-of-range test.
FluidData plain_data(const char* name, double specific_heat) {
  FluidData data;
  data.name = name;
  data.temperatures = {0, 40, 80};
  data.limits = {-30, 90};
  data.density = {1000, 990, 970};
  data.specificHeat.fill(float(specific_heat));
  data.conductivity = {0.56f, 0.63f, 0.67f};
  data.viscosity = {1.8f, 0.65f, 0.35f};
  return data;
}

Fluid liquid() {
  return Fluid(plain_data("LIQUID", liquid_cp), phase_code::all_liquid);
}

Fluid air() {
  FluidData data = plain_data("AIR", air_cp);
  data.gasFlag = true;
  data.density = no_values;
  data.viscosity = {0.017f, 0.019f, 0.021f};
  data.molecularWeight = 28.96f;
  data.criticalTemperature = -140.6f;
  data.criticalPressure = 3.77e6f;
  return Fluid(data, phase_code::all_vapour);
}

/// Ammonia, or with `volatility` below 1 a fluid that boils higher.
Fluid refrigerant(float volatility = 1) {
  // The latent heat falls by 84 kJ/kg over each 40 K, or 2100 J/kg K, which is exactly
  // refrigerant_cp minus vapour_cp. The heat between two states is therefore the same whether the
  // vapour cools first or condenses first, and expected values below rely on that. A volatility of
  // 0.3 cuts the pressure at 40 °C from 1554900 to 466470 Pa and raises the molecular weight to
  // 56.8.
  FluidData data = plain_data("AMMONIA", refrigerant_cp);
  data.temperatures = data.vapour.temperatures = {-40, 0, 40};
  data.density = {690, 639, 580};
  data.molecularWeight = 17.03f / volatility;
  data.criticalTemperature = 132.3f;
  data.criticalPressure = 1.1333e7f;
  data.vapour.limits = {-60, 150};
  data.vapour.specificHeat.fill(float(vapour_cp));
  data.vapour.conductivity = {0.018f, 0.023f, 0.031f};
  data.vapour.viscosity = {0.0089f, 0.0103f, 0.012f};
  data.vapour.saturationPressure = {71711 * volatility, 429410 * volatility, 1554900 * volatility};
  data.vapour.latentHeat = {1345e3f, 1261e3f, 1177e3f};
  return Fluid(data, phase_code::free);
}

// Joins the texts without a separator, so comparing the whole string with one message also proves
// that it came once and that nothing else was reported.
struct RecordingSink : QuietSink {
  void Error(std::int16_t, const char* text, const char*) override { errors += text; }
  std::string errors;
};

struct Bench {
  Bench() {
    context.calcTypeInput = calc_type::design;
    duty.SetAutoCalculate(false);
  }

  // Gives the side a new SideFluid, so anything set on the fluid itself, such as a glide, has to
  // be set after this call.
  void bind(DutySide& side, int phase, std::vector<ComponentEntry> components) {
    side.SetPhaseCode(phase);
    side.SetFluid(std::make_shared<SideFluid>(std::move(components)));
  }
  void liquid_side(DutySide& side, float flow, float in, float out) {
    bind(side, phase_code::all_liquid, {{liquid()}});
    side.SetMassFlow(flow);
    side.SetInletTemperature(in);
    side.SetOutletTemperature(out);
  }
  // The flows left open come out as 160e3 / (4000 * 20) = 2 kg/s hot and 160e3 / (4000 * 10) = 4
  // kg/s cold.
  void two_liquids() {
    liquid_side(hot_side, N, 60, 40);
    liquid_side(cold_side, N, 10, 20);
    duty.SetHeatLoad(160e3f);
  }
  // The heat equals the latent heat of 1 kg at 40 °C, so full condensation from quality 1 to 0
  // needs a flow of 1 kg/s.
  void condenser() {
    bind(hot_side, phase_code::free, {{refrigerant()}});
    hot_side.SetInletTemperature(40);
    hot_side.SetInletQuality(1);
    hot_side.SetOutletQuality(0);
    liquid_side(cold_side, N, 25, 30);
    duty.SetHeatLoad(1177e3f);
  }
  // The heat equals the latent heat of 1 kg at 0 °C, the boiling temperature set here, so the flow
  // is 1 divided by the share that evaporates, apart from any superheat or subcooling.
  void evaporator(EvaporatorMode mode, float x_in, float x_out) {
    duty.SetEvaporatorMode(mode, false);
    liquid_side(hot_side, N, 12, 6);
    bind(cold_side, phase_code::free, {{refrigerant()}});
    cold_side.SetInletQuality(x_in);
    cold_side.SetOutletQuality(x_out);
    cold_side.SetOutletTemperature(0);
    duty.SetHeatLoad(1261e3f);
  }
  // The inlet counts as subcooled but its temperature equals the boiling point, so no heat goes
  // into warming liquid and the flow is 1 / 0.5 = 2 kg/s.
  void flooded() {
    evaporator(EvaporatorMode::thermosiphon, subcooled_quality, 0.5f);
    cold_side.SetInletStateTemperature(0);
  }
  void dry() {
    evaporator(EvaporatorMode::expansion, 0.2f, superheated_quality);
    cold_side.SetOutletSuperheat(5);
  }
  /// 1 kg/s of ammonia and 0.1 kg/s of air at 20 bar, from the dew point on.
  void vapour_with_air(float x_out) {
    bind(hot_side, phase_code::free, {{refrigerant(), 1.0f}, {air(), 0.1f}});
    hot_side.SetSaturationPressure(20e5f);
    hot_side.SetInletQuality(1);
    hot_side.SetOutletQuality(x_out);
    liquid_side(cold_side, N, 5, 10);
  }

  // Members are initialised in this order: the context takes the sink, the duty takes the context,
  // and the two references point into the duty. Moving one up would use an object before it
  // exists.
  RecordingSink sink;
  CalcContext context{sink};
  Duty duty{context};
  DutySide &hot_side = duty.Side(hot), &cold_side = duty.Side(cold);
};

struct DutyTest : testing::Test, Bench {
  // Both profiles start at their side's inlet. The hot one counts heat given up so far and reaches
  // the total at its last point, while the cold one counts heat still to be taken up and holds the
  // total at its first. The ASSERT leaves only this helper, so a test goes on after a failure
  // here.
  void expect_solved() {
    ASSERT_EQ(duty.RunWithMessages(), 0) << sink.errors;
    EXPECT_EQ(sink.errors, "");
    EXPECT_FALSE(duty.calcError);
    EXPECT_NEAR(hot_side.profile.heatLoad.back() / duty.heatLoad.value, 1, 1e-3);
    EXPECT_NEAR(cold_side.profile.heatLoad.front() / duty.heatLoad.value, 1, 1e-3);
  }
};

// Removes each of the 21 pairs from a consistent set of seven. Two unknowns on one side share a
// single heat equation, so those 6 pairs must fail, and the other 15 must give back the original
// numbers.
TEST(Duty, AnyFiveQuantitiesThatDetermineTwoLiquidsGiveTheOtherTwo) {
  // hot flow, in, out; cold flow, in, out; heat
  const std::array<float, 7> whole{2, 60, 40, 4, 10, 20, 160e3f};
  for (int first = 0; first < 7; ++first) {
    for (int second = first + 1; second < 7; ++second) {
      SCOPED_TRACE(testing::Message() << "without " << first << " and " << second);
      auto v = whole;
      v[first] = v[second] = N;
      Bench b;
      b.liquid_side(b.hot_side, v[0], v[1], v[2]);
      b.liquid_side(b.cold_side, v[3], v[4], v[5]);
      b.duty.SetHeatLoad(v[6]);
      // Integer division sorts indices 0 to 2 into the hot side, 3 to 5 into the cold side and 6,
      // the heat, into a group of its own.
      const bool of_one_side = first / 3 == second / 3;
      ASSERT_EQ(b.duty.RunWithMessages() != 0, of_one_side) << b.sink.errors;
      if (of_one_side) continue;
      const std::array found{b.hot_side.massFlow,  b.hot_side.inletTemperature,  b.hot_side.outletTemperature,
                             b.cold_side.massFlow, b.cold_side.inletTemperature, b.cold_side.outletTemperature,
                             b.duty.heatLoad};
      for (int i = 0; i < 7; ++i) {
        EXPECT_NEAR(found[i].value, whole[i], 1e-4 * whole[i]);
        // A value that was solved for must not turn into a given one, or it would count as an
        // input in the next run.
        EXPECT_EQ(found[i].given, given(v[i]));
      }
    }
  }
}

// The specific heat is 1000 + 25 T, which integrates to 1000 T + 12.5 T². From 60 °C the 80 kJ/kg
// lead to an outlet of 20 °C. Half of the heat is gone at about 42.5 °C, not at the mean of 40, so
// points spaced evenly in temperature would fail.
TEST_F(DutyTest, PointsLieEqualHeatApartWhereTheSpecificHeatVaries) {
  two_liquids();
  FluidData oil = plain_data("OIL", 0);
  oil.specificHeat = {1000, 2000, 3000};
  bind(hot_side, phase_code::all_liquid, {{Fluid(oil, phase_code::all_liquid)}});
  hot_side.SetMassFlow(2);
  hot_side.SetOutletTemperature(N);
  expect_solved();
  const auto enthalpy = [](double T) { return 1000 * T + 12.5 * T * T; };
  for (int k = 0; k < point_count; ++k)
    EXPECT_NEAR(2 * (enthalpy(60) - enthalpy(hot_side.profile.temperature[k])), 16e3 * k, 100) << k;
}

// With automatic calculation on, each setter solves at once, and a conflicting older input gives
// up its given flag. A hot flow of 3 makes the heat 3 * 4000 * 20 = 240 kW. A cold flow of 12 then
// means 480 kW and a hot flow of 6, and 80 kW finally brings the cold flow down to 2.
TEST_F(DutyTest, TheInputThatChangedLastWinsOverTheOthers) {
  two_liquids();
  ASSERT_EQ(duty.SetAutoCalculate(true), 0);
  hot_side.SetMassFlow(3);
  EXPECT_FALSE(duty.heatLoad.given);
  EXPECT_NEAR(duty.heatLoad.value, 240e3, 20);
  cold_side.SetMassFlow(12);
  EXPECT_FALSE(hot_side.massFlow.given);
  EXPECT_NEAR(hot_side.massFlow.value, 6, 1e-3);
  duty.SetHeatLoad(80e3f);
  EXPECT_NEAR(cold_side.massFlow.value, 2, 1e-3);
  EXPECT_TRUE(duty.resultValid);
  EXPECT_EQ(sink.errors, "");
}

TEST_F(DutyTest, ACondenserSolvedAgainForgetsItsLastTemperature) {
  condenser();
  expect_solved();
  EXPECT_NEAR(hot_side.massFlow.value, 1, 2e-3);
  EXPECT_NEAR(hot_side.saturationPressure.value, 1554900, 500);
  // Without an input the allowed drop is a fifth of the condensing pressure: 0.2 * 1554900 =
  // 310980 Pa.
  EXPECT_NEAR(hot_side.allowedPressureDrop.value, 310980, 100);
  // Defaults yield to given values, so the inlet stays at 40. The outlet must also follow the next
  // inlet of 45, since 40 or 39.9 kept from before would lie below the new condensing temperature.
  hot_side.SetOutletTemperatureDefault(39.9f);
  hot_side.SetInletTemperatureDefault(0);
  EXPECT_EQ(hot_side.inletTemperature.value, 40);

  hot_side.SetInletTemperature(45);
  expect_solved();
  EXPECT_EQ(hot_side.fluid->dewTemperature, 45);
  EXPECT_EQ(hot_side.outletTemperature.value, 45);
}

// Cooling by 100 K takes 250 kJ/kg before the 1177 kJ/kg of condensation, so the flow is 1177 /
// 1427 = 0.825 kg/s. Points 0, 1 and 2 lie at 140, 90 and 40 °C. The eight steps after the dew
// point share the condensation, which puts quality 0.5 at point 6.
TEST_F(DutyTest, SuperheatedVapourGetsPointsOfItsOwnUpToTheDewPoint) {
  condenser();
  hot_side.SetInletQuality(superheated_quality);
  hot_side.SetInletStateTemperature(140);
  expect_solved();
  EXPECT_NEAR(hot_side.massFlow.value, 1177e3 / (1177e3 + 100 * vapour_cp), 2e-3);
  ASSERT_EQ(hot_side.profileSplit, 3);
  const SideProfile& profile = hot_side.profile;
  EXPECT_NEAR(profile.temperature[1], 90, 0.05);
  EXPECT_NEAR(profile.temperature[2], 40, 0.01);
  EXPECT_EQ(profile.weightQuality[1], superheated_quality);
  EXPECT_EQ(profile.weightQuality[2], 1);
  EXPECT_NEAR(profile.weightQuality[6], 0.5, 1e-3);
  // While the vapour is still dry, liquid properties are those at the dew point: 580 is the
  // table's density at 40 °C, not a value for 140 °C.
  EXPECT_NEAR(profile.liquidDensity[0], 580, 0.5);
}

// At 1 kg/s the superheat takes 250 kW, and the remaining 0.3 * 1177 kW condenses 30 %, leaving
// quality 0.7. With 100 kW the vapour does not reach its dew point and cools by 100e3 / 2500 = 40
// K to 100 °C.
TEST_F(DutyTest, AGivenVapourFlowCondensesAsFarAsTheHeatGoes) {
  condenser();
  hot_side.SetInletQuality(superheated_quality);
  hot_side.SetInletStateTemperature(140);
  hot_side.SetOutletQuality(N);
  hot_side.SetMassFlow(1);
  duty.SetHeatLoad(250e3f + 0.3f * 1177e3f);
  expect_solved();
  EXPECT_NEAR(hot_side.outletQuality.value, 0.7, 1e-3);

  duty.SetHeatLoad(100e3f);
  expect_solved();
  EXPECT_EQ(hot_side.outletQuality.value, superheated_quality);
  EXPECT_NEAR(hot_side.StreamOutletTemperature(), 100, 0.01);
}

TEST_F(DutyTest, AFloodedEvaporatorTakesSaturatedLiquidAndFollowsItsTemperature) {
  flooded();
  expect_solved();
  EXPECT_NEAR(cold_side.massFlow.value, 2, 4e-3);
  EXPECT_FALSE(cold_side.allowedPressureDrop.known());

  // Both temperatures have to move together, because an inlet left at 0 °C would be warmer than
  // liquid boiling at -10 °C and would be refused.
  cold_side.SetOutletTemperature(-10);
  cold_side.SetInletStateTemperature(-10);
  expect_solved();
  EXPECT_NEAR(cold_side.EffectiveInletPressure(), 290.8e3, 1e3);
  EXPECT_EQ(cold_side.profileSplitOther, 1);
}

// The added pressure falls evenly from 16 kPa at point 0 to nothing at the last, so point 5 gets 8
// kPa and boils 0.5 K higher. SolveDuty has to leave these pressures alone, as SolveOutlets reads
// them afterwards to place the temperatures.
TEST_F(DutyTest, ADesignsPressuresStayInTheProfileAndRaiseItsTemperatures) {
  flooded();
  expect_solved();
  for (int k = 0; k < point_count; ++k) cold_side.profile.pressure[k] += 1600.0f * float(last_point - k);
  ASSERT_EQ(duty.SolveDuty(), 0);
  duty.SolveOutlets();
  EXPECT_FALSE(duty.calcError);
  EXPECT_NEAR(cold_side.profile.temperature[5], 0.5, 0.02);  // 16 kPa a kelvin
  EXPECT_NEAR(cold_side.massFlow.value, 2, 4e-3);

  cold_side.profile.pressure.fill(700e3f);
  duty.SolveOutlets();
  EXPECT_TRUE(duty.calcError) << "boiling at 14 °C crosses the liquid";
  // With the second argument true, the same crossing is accepted.
  duty.SolveOutlets(false, true);
  EXPECT_FALSE(duty.calcError);
}

// Superheating takes only about 15 kW of 1261 kW, far less than a tenth, yet it gets the whole
// step from point 9 to point 10. That keeps point 9 exactly at the dew point.
TEST_F(DutyTest, ADryEvaporatorSuperheatsInItsLastStep) {
  dry();
  expect_solved();
  const double flow = 1261e3 / (0.8 * 1261e3 + 5 * vapour_cp);
  EXPECT_NEAR(cold_side.massFlow.value, flow, 2e-3);
  EXPECT_NEAR(cold_side.profile.heatLoad[9], flow * 5 * vapour_cp, 50);
  EXPECT_EQ(cold_side.profile.weightQuality[9], 1);
  EXPECT_EQ(cold_side.profile.temperature[10], 5);

  // With the quality open it follows from the expansion: liquid at 35 - 5 = 30 °C drops to 0 °C
  // and frees 30 * 4600 = 138 kJ/kg, which evaporates 138 / 1261 = 0.109 of it.
  cold_side.SetInletQuality(N);
  duty.SetLiquidLineTemperature(35);
  duty.SetLiquidSubcooling(5);
  expect_solved();
  EXPECT_NEAR(cold_side.inletQuality.value, 30 * refrigerant_cp / 1261e3, 1e-3);
}

// The temperature of 40 °C belongs to the inlet quality of 0.6, and the 5 K glide is spread evenly
// over quality. The dew point lies 0.4 * 5 = 2 K above it and the bubble point 0.6 * 5 = 3 K
// below.
TEST_F(DutyTest, ABlendsDewPointLiesAboveItsBubblePoint) {
  condenser();
  hot_side.fluid->glide = ConstantProperty(5);
  hot_side.SetInletQuality(0.6f);
  ASSERT_EQ(duty.RunWithMessages(), 0) << sink.errors;
  EXPECT_NEAR(hot_side.fluid->dewTemperature, 42, 1e-4);
  EXPECT_NEAR(hot_side.fluid->bubbleTemperature, 37, 1e-4);
  EXPECT_NEAR(hot_side.outletTemperature.value, 37, 1e-4);
}

// Quality counts the air as vapour: 0.3 * 1.1 = 0.33 kg/s stay gaseous, of which 0.1 is air, so
// 0.77 kg/s condense. The expected heat cools everything as vapour to the outlet temperature and
// condenses there.
TEST_F(DutyTest, VapourAmongAirCoolsAsItCondensesAndItsOutletIsFoundAgain) {
  vapour_with_air(0.3f);
  expect_solved();
  const float in = hot_side.inletTemperature.value, out = hot_side.outletTemperature.value;
  const float heat = duty.heatLoad.value;
  // 0.23 kg/s of ammonia are left with the air: 79.6 % of the moles, 15.9 bar.
  EXPECT_NEAR(out, 40.8, 0.2);
  EXPECT_NEAR(heat, 0.77 * hot_side.fluid->components[1].latentHeat(out) + (in - out) * (vapour_cp + 0.1 * air_cp),
              0.01 * heat);

  // The reverse problem starts from the heat just found and must come back to the same outlet. The
  // earlier results were copied because this run overwrites them.
  hot_side.SetOutletQuality(N);
  duty.SetHeatLoad(heat);
  expect_solved();
  EXPECT_NEAR(hot_side.outletQuality.value, 0.3, 1e-3);
  EXPECT_NEAR(hot_side.outletTemperature.value, out, 0.05);
}

TEST_F(DutyTest, TwoVapoursCondenseOverARangeAndHaveAGasFilm) {
  bind(hot_side, phase_code::free, {{refrigerant(), 1.0f}, {refrigerant(0.3f), 1.0f}});
  hot_side.SetSaturationPressure(10e5f);
  hot_side.SetInletQuality(1);
  hot_side.SetOutletQuality(0);
  liquid_side(cold_side, N, 5, 10);
  expect_solved();
  const SideProfile& profile = hot_side.profile;
  EXPECT_GT(hot_side.fluid->dewTemperature, hot_side.fluid->bubbleTemperature + 5);
  EXPECT_NEAR(profile.temperature.back(), hot_side.fluid->bubbleTemperature, 0.05);
  // A central difference about point 5 gives the share that condenses per kelvin. Times the latent
  // heat and divided by the vapour's sensible heat per kelvin, it is the ratio that the diffusion
  // field must hold.
  const double per_kelvin =
      (profile.weightQuality[4] - profile.weightQuality[6]) / (profile.temperature[4] - profile.temperature[6]);
  const double latent_over_sensible = per_kelvin * profile.latentHeat[5] / (profile.weightQuality[5] * vapour_cp);
  EXPECT_NEAR(profile.diffusion[5], latent_over_sensible, 0.1 * latent_over_sensible);
}

TEST_F(DutyTest, AFlashingEvaporatorTakesNoOutletPressure) {
  duty.SetEvaporatorMode(EvaporatorMode::flashing, false);
  cold_side.SetOutletPressure(4e5f);
  EXPECT_EQ(sink.errors, "Not possible to give outlet pressure for Flashing!");
  EXPECT_FALSE(cold_side.outletPressure.known());
}

// Each start is first moved to -5 °C, then a pressure from the table's 0 °C entry must displace
// that temperature. For the dry case outletTemperature stays the boiling temperature, although the
// vapour leaves 5 K warmer.
TEST(Duty, AnEvaporatorsOutletPressureStandsForItsTemperature) {
  constexpr float at_zero = 429410;  // Pa
  for (const auto& [start, set_pressure] : {std::pair{&Bench::flooded, &DutySide::SetOutletSaturationPressure},
                                            {&Bench::dry, &DutySide::SetOutletPressure}}) {
    Bench b;
    (b.*start)();
    b.cold_side.SetOutletTemperature(-5);
    (b.cold_side.*set_pressure)(at_zero);
    ASSERT_EQ(b.duty.RunWithMessages(), 0) << b.sink.errors;
    EXPECT_NEAR(b.cold_side.outletTemperature.value, 0, 0.001);
    EXPECT_EQ(b.duty.MaxTemperature(), 12);
  }
}

// Nothing changes phase, so both streams cool by the same 20 K: 20 * (3000 + 4000) = 140 kW. The
// quality is just the gas share, 3 / 4.
TEST_F(DutyTest, AGasAndTheLiquidThatItCarriesCoolTogether) {
  bind(hot_side, phase_code::free, {{air(), 3.0f}, {liquid(), 1.0f}});
  hot_side.SetSaturationPressure(5e5f);
  hot_side.SetInletTemperature(60);
  hot_side.SetOutletTemperature(40);
  liquid_side(cold_side, N, 10, 20);
  expect_solved();
  EXPECT_NEAR(duty.heatLoad.value, 20 * (3 * air_cp + liquid_cp), 1);
  EXPECT_EQ(hot_side.outletQuality.value, 0.75f);
}

TEST(Duty, WhatCannotBeIsRefusedWithItsReason) {
  struct Case {
    void (Bench::*start)();
    std::function<void(Bench&)> spoil;
    const char* message;
  };
  // Several cases sit close to a bound. A cold flow of 0.5 kg/s would have to warm by 80 K to 90
  // °C, above the hot inlet. At 0.9 kg/s complete condensation yields 1059 kW, short of 1177. An
  // outlet quality of 0.05 leaves 0.055 kg/s of gas where the air alone is 0.1. A null start means
  // that the spoil function sets up the case itself.
  const Case cases[] = {
      {&Bench::two_liquids, [](Bench& b) { b.duty.SetHeatLoad(N); }, "Too few parameters given!"},
      {&Bench::two_liquids, [](Bench& b) { b.cold_side.fluid.reset(); }, "Fluids not given!"},
      {&Bench::two_liquids, [](Bench& b) { b.hot_side.SetOutletTemperature(59.99f); },
       "Error in temperatures on Hot Side"},
      {&Bench::two_liquids, [](Bench& b) { b.cold_side.SetOutletTemperature(59.95f); }, "Crossing temperatures!"},
      {&Bench::two_liquids, [](Bench& b) { b.cold_side.SetOutletTemperature(45), b.duty.SetCoCurrent(true); },
       "Crossing temperatures!"},
      {&Bench::two_liquids, [](Bench& b) { b.cold_side.SetOutletTemperature(N), b.cold_side.SetMassFlow(0.5f); },
       "Crossing temperatures!"},
      {&Bench::two_liquids, [](Bench& b) { b.duty.SetHeatLoad(INFINITY); },
       "Numeric error has occured! Results not reliable!"},
      {&Bench::two_liquids, [](Bench& b) { b.bind(b.hot_side, phase_code::all_vapour, {{air()}}); },
       "Inlet pressure required for inert gases!"},
      {&Bench::condenser, [](Bench& b) { b.hot_side.SetInletQuality(N); },
       "Inlet quality must be given for Vapour/Liquid! Hot Side"},
      {&Bench::condenser, [](Bench& b) { b.hot_side.SetOutletTemperature(38); },
       "Subcooled Outlet on Hot Side not allowed!"},
      {&Bench::condenser, [](Bench& b) { b.hot_side.SetOutletQuality(1); }, "Error in qualities on Hot Side"},
      {&Bench::condenser, [](Bench& b) { b.hot_side.SetAllowedPressureDrop(15e5f); },
       "Allowed pressure drop too big on Hot Side"},
      {&Bench::condenser, [](Bench& b) { b.hot_side.SetOutletQuality(N), b.hot_side.SetMassFlow(0.9f); },
       "Missing outlet quality! or Too big heat load!"},
      {&Bench::condenser, [](Bench& b) { b.hot_side.SetInletQuality(2), b.hot_side.SetInletStateTemperature(39); },
       "Inlet flow not superheated on Hot side"},
      {&Bench::flooded, [](Bench& b) { b.cold_side.SetOutletTemperature(N); },
       "Too few outlet quantities on Cold side!"},
      {&Bench::flooded, [](Bench& b) { b.cold_side.SetInletStateTemperature(0.1f); },
       "Inlet flow not subcooled on Cold side"},
      {&Bench::dry, [](Bench& b) { b.cold_side.SetOutletSuperheat(N); }, "Outlet flow not superheated on Cold side"},
      {&Bench::dry, [](Bench& b) { b.cold_side.SetOutletSuperheat(12); }, "Crossing temperatures!"},
      {nullptr, [](Bench& b) { b.vapour_with_air(0.5f), b.hot_side.SetSaturationPressure(1e12f); },
       "Inlet equlibrium calculation not successful on Hot side"},
      {nullptr, [](Bench& b) { b.vapour_with_air(0.05f); }, "Too low quality on Hot side"},
  };
  for (const Case& c : cases) {
    Bench b;
    if (c.start) (b.*c.start)();
    c.spoil(b);
    // Solving by automatic calculation must fail without a message, since a user may still be
    // typing. The final run meets the same fault and reports it.
    EXPECT_NE(b.duty.SetAutoCalculate(true), 0) << c.message;
    EXPECT_EQ(b.sink.errors, "") << "silent until the final run";
    EXPECT_NE(b.duty.RunWithMessages(), 0) << c.message;
    EXPECT_EQ(b.sink.errors, c.message);
    EXPECT_FALSE(b.duty.resultValid);
  }
}

// The message is a warning here, so the run still returns 0; expect_solved would not do, because
// it wants no messages.
TEST_F(DutyTest, TemperaturesBeyondTheFluidsDataAreReportedButSolved) {
  two_liquids();
  hot_side.SetInletTemperature(95);
  EXPECT_EQ(duty.RunWithMessages(), 0);
  EXPECT_EQ(sink.errors, "Temperatures out of range (liquid) on Hot Side");
}

TEST_F(DutyTest, AThermosiphonTakesNoInletPressure) {
  flooded();
  cold_side.SetInletPressure(5e5f);
  EXPECT_EQ(sink.errors, "Not possible to give inlet pressure for Thermosiphone!");
  EXPECT_FALSE(cold_side.inletPressure.known());
}

// The first case follows x². In the second, 7 is dropped and the line from (1, 1) to (3, 9) gives
// 5; in the third, 9 is dropped and the line through (0, 0) and (1, 1) gives 2. A parabola through
// coinciding abscissae would divide by zero.
TEST(QuadraticInterpolate, FallsBackToALineWhereAbscissaeCoincide) {
  EXPECT_DOUBLE_EQ(QuadraticInterpolate({0, 1, 3}, {0, 1, 9}, 2), 4);
  EXPECT_DOUBLE_EQ(QuadraticInterpolate({1, 1, 3}, {7, 1, 9}, 2), 5);
  EXPECT_DOUBLE_EQ(QuadraticInterpolate({0, 1, 1}, {0, 1, 9}, 2), 2);
}

}  // namespace
}  // namespace hxplate
