/*
 * Exercises how a process side sorts its components, balances their mass flows and solves
 * vapour-liquid equilibrium. Expected values come from hand-computed sums, or from the vapour
 * pressure of the same catalogue fluid, so a solved state is held against partial-pressure laws.
 * Most equilibrium cases use Stream, whose constructor balances the flows first. Where a flow is
 * unknown a plain SideFluid is used, and FindUnknownFlows has to run before the balance or the
 * solve.
 */
#include <gtest/gtest.h>

#include "tests/hxplate/fluids/catalogue_fluids.h"

namespace hxplate::test {
namespace {

ComponentEntry part(int fluid_id, float flow, Group group = Group::first) {
  return {catalogue_fluid(fluid_id), flow, group};
}

/// A side whose flows are all stated, and balanced.
struct Stream : SideFluid {
  // Balancing here gives totalMolarFlow a value before a state is solved; expect_balance divides
  // by it.
  explicit Stream(std::vector<ComponentEntry> entries) : SideFluid(std::move(entries)) { BalanceFlows(side_total); }

  // The index follows the side's own order, in which gases stand first: ammonia listed before air
  // has index 1.
  float saturation_pressure(int i, float T) const { return components[i].vapourPressure(T); }

  /// Every component's two phases add up to its flow.
  void expect_balance(float molar_fraction) const {
    // Per mole of mixture, vapour share times y plus liquid share times x must return the overall
    // mole fraction, so the argument has to be molar, not a mass fraction.
    for (int i = 0; i < count(); ++i)
      EXPECT_NEAR(molar_fraction * y[point][i] + (1 - molar_fraction) * x[point][i], MolarFlow(i) / totalMolarFlow,
                  1e-4);
  }
};

TEST(SideFluid, ItsComponentsDecideTheFlowType) {
  struct Case {
    std::vector<int> ids;
    FlowType type;
  };
  // A gas goes with either kind of liquid, but a plain liquid goes neither with a second one nor
  // with a condensable. An empty side is impossible too.
  const Case cases[] = {{{id::water}, FlowType::liquid},
                        {{id::air}, FlowType::gas},
                        {{id::air, id::air}, FlowType::gases},
                        {{id::r717}, FlowType::condensable},
                        {{id::r22, id::r134a}, FlowType::condensables},
                        {{id::r717, id::air}, FlowType::condensable_with_gases},
                        {{id::r22, id::air, id::r134a}, FlowType::condensables_with_gases},
                        {{id::water, id::air}, FlowType::gases_with_liquids},
                        {{id::water, id::oil_vg68}, FlowType::impossible},
                        {{id::water, id::r717}, FlowType::impossible},
                        {{}, FlowType::impossible}};
  for (const Case& c : cases) {
    std::vector<ComponentEntry> entries;
    for (const int fluid_id : c.ids) entries.push_back(part(fluid_id, 1));
    EXPECT_EQ(SideFluid(entries).flowType, c.type) << int(c.type);
  }
}

TEST(SideFluid, OneComponentAnswersBeforeAnySolve) {
  // With a single component no mole shares are needed, so its properties are available although
  // the flow is missing.
  const SideFluid side({part(id::r717, not_given)});
  EXPECT_FLOAT_EQ(side.criticalTemperature(), 132.3);
  EXPECT_FLOAT_EQ(side.latentHeat(0), 1261000);
  EXPECT_NEAR(side.vapourDensity(0, 429410), 3.45, 0.1);
}

TEST(SideFluid, TheBalanceSuppliesTheMissingFlow) {
  QualifiedValue total{10, true};
  SideFluid side({part(id::r717, not_given), part(id::air, 2)});
  // The side keeps a pointer and writes through it, as the last expectations show, so total has to
  // outlive the side's use of it.
  side.sideFlow = &total;
  side.FindUnknownFlows();
  ASSERT_EQ(side.unknownCount, 1);
  // 10 in total less 2 of air leaves 8 for ammonia.
  ASSERT_EQ(side.BalanceFlows(side.unknown[0]), 0);
  EXPECT_EQ(side.flows[1].value, 8) << "the gas stands first";
  EXPECT_FLOAT_EQ(side.totalMolarFlow, 2 / 28.96 + 8 / 17.03);
  EXPECT_EQ(side.inertMassFlow, 2);

  // A total of 2 is used up by the air. The remainder of exactly 0 is already refused, and the
  // molar total goes back to not given.
  total.value = 2;
  EXPECT_EQ(side.BalanceFlows(1), fluid_status::no_flow_left);
  EXPECT_FALSE(given(side.totalMolarFlow));

  // Now both flows are stated, so the balance runs the other way: 2 + 3 = 5 replaces the 2 in
  // total, and its given flag falls.
  side.flows[1].Fix(3);
  side.FindUnknownFlows();
  side.BalanceFlows(side.unknown[0]);
  EXPECT_EQ(total.value, 5) << "stated components overrule a stated total";
  EXPECT_FALSE(total.given);
}

TEST(SideFluid, GasesMixByTheirShares) {
  // Each flow equals the molar mass, so there is one mole of each and the mean molar mass is 45.99
  // / 2 = 22.995. Density follows from that mean, while specific heat is weighted by mass, about
  // 1624.6.
  const ComponentEntry ammonia{catalogue_fluid(id::r717, not_given, phase_code::all_vapour), 17.03};
  Stream side({ammonia, part(id::air, 28.96)});
  side.SetFixedCompositions();
  EXPECT_NEAR(side.density(20, 1e5), 22.995e5 / (8314 * 293.15), 0.01);
  EXPECT_NEAR(side.specificHeat(0), (17.03 * 2680 + 28.96 * 1004) / 45.99, 0.1);
  EXPECT_NEAR(side.viscosity(0), 0.01422, 1e-5);
}

TEST(Equilibrium, AirLowersTheDewPointToThatOfThePartialPressure) {
  // Nine moles of ammonia to one of air: at the dew point ammonia has 0.9 of the 12 bar, or 10.8
  // bar.
  Stream side({part(id::r717, 9 * 17.03), part(id::air, 28.96)});
  StreamState dew{12e5, not_given, 1};
  ASSERT_EQ(side.SolveState(Sought::temperature, dew), 0);
  EXPECT_NEAR(side.saturation_pressure(1, dew.temperature), 0.9 * 12e5, 10);

  StreamState cooled{12e5, 10, not_given};
  ASSERT_EQ(side.EvaluatePoint(Sought::vapour_fraction, cooled), 0);
  // All the air stays in the vapour, where its share is 1 - saturation pressure / total pressure.
  // Its 0.1 mole divided by that share gives the moles of vapour. EvaluatePoint leaves this molar
  // fraction, whereas SolveState's has to pass through MolarFraction first.
  EXPECT_NEAR(cooled.vapourFraction, 0.1 / (1 - side.saturation_pressure(1, 10) / 12e5), 1e-5);
  side.expect_balance(cooled.vapourFraction);
  EXPECT_NEAR(side.diffusion(0, 1e5), 2e-5, 1e-5);

  // Air is 28.96 / 182.23 = 0.159 of the mass and cannot condense, so no temperature brings the
  // vapour down to 0.1.
  StreamState less_than_the_air{12e5, not_given, 0.1};
  EXPECT_NE(side.SolveState(Sought::temperature, less_than_the_air), 0);
}

TEST(Equilibrium, AnyTwoValuesOfAStateGiveTheThird) {
  const std::vector<ComponentEntry> mixtures[] = {
      {part(id::r290, 1), part(id::r134a, 2)},
      {part(id::r744, 1), part(id::r134a, 2), part(id::air, 0.1)},
      {part(id::r22, 1), part(id::r134a, 2), part(id::r717, 0.2, Group::second)},
      {part(id::r134a, 2), part(id::r717, 0.3, Group::second), part(id::air, 0.1)}};
  for (const auto& mixture : mixtures) {
    // The lowest fraction stays above the air's mass share, at most 0.1 / 2.4 = 0.042 here; below
    // that there would be no solution.
    for (const float fraction : {0.15f, 0.5f, 0.95f}) {
      Stream side(mixture);
      // The pointer difference gives the index only because mixture is a reference into the array;
      // a copy would break it.
      SCOPED_TRACE(testing::Message() << "mixture " << &mixture - mixtures << " at " << fraction);
      StreamState state{8e5, not_given, fraction};
      ASSERT_EQ(side.SolveState(Sought::temperature, state), 0);
      side.expect_balance(side.MolarFraction(fraction));

      StreamState without_fraction{8e5, state.temperature, not_given};
      ASSERT_EQ(side.SolveState(Sought::vapour_fraction, without_fraction), 0);
      EXPECT_NEAR(without_fraction.vapourFraction, fraction, 1e-3);
      StreamState without_pressure{not_given, state.temperature, fraction};
      ASSERT_EQ(side.SolveState(Sought::pressure, without_pressure), 0);
      EXPECT_NEAR(without_pressure.pressure, 8e5, 100);
    }
  }
}

TEST(Equilibrium, OneComponentFollowsItsVapourPressure) {
  Stream side({part(id::r717, 1)});
  StreamState state{not_given, 0, 0.5};
  ASSERT_EQ(side.SolveState(Sought::pressure, state), 0);
  EXPECT_NEAR(state.pressure, 429410, 1);
  // The pressure just found stays in the state, so this solve has to lead back to 0 °C.
  state.temperature = not_given;
  ASSERT_EQ(side.SolveState(Sought::temperature, state), 0);
  EXPECT_NEAR(state.temperature, 0, 1e-3);
  // One component boils at a single temperature, so 1 K above it no fraction fits and the
  // superheated mark is returned.
  state.temperature = 1;
  ASSERT_EQ(side.SolveState(Sought::vapour_fraction, state), 0);
  EXPECT_EQ(state.vapourFraction, superheated_quality);
}

TEST(Equilibrium, SinglePhaseStatesAreMarked) {
  Stream side({part(id::r290, 1), part(id::r134a, 2)});
  for (const auto& [T, mark] : {std::pair{60.0f, superheated_quality}, {-20.0f, subcooled_quality}}) {
    StreamState state{8e5, T, not_given};
    ASSERT_EQ(side.SolveState(Sought::vapour_fraction, state), 0);
    EXPECT_EQ(state.vapourFraction, mark);
    // The comparison becomes 1 for all vapour and 0 for all liquid, which relies on only the
    // superheated mark being positive.
    side.expect_balance(mark > 0);
  }
}

TEST(Equilibrium, LiquidsThatDoNotMixBoilAtTheSumOfTheirPressures) {
  // One mole of ammonia to three of R134a, in separate liquids: vapour shares are 0.25 and 0.75,
  // and R134a condenses first. From the transition on both liquids are present and their pressures
  // add up to p. Just there all the ammonia is still vapour, so the vapour fraction is 0.25 p over
  // its saturation pressure.
  Stream side({part(id::r717, 17.03), part(id::r134a, 3 * 102.03, Group::second)});
  float p = 10e5;
  ASSERT_EQ(side.FindPhaseLimits(p), 0);
  EXPECT_EQ(side.selectedGroup, Group::second);
  EXPECT_NEAR(side.saturation_pressure(1, side.dewTemperature), 0.75 * p, 20);
  const float T = side.transitionTemperature;
  EXPECT_NEAR(side.saturation_pressure(0, T) + side.saturation_pressure(1, T), p, 20);
  EXPECT_NEAR(side.bubbleTemperature, T, 1e-3);
  EXPECT_NEAR(side.transitionFraction, 0.25 * p / side.saturation_pressure(0, T), 1e-4);

  // p is passed by reference and filled in. The flows alone cannot fix a pressure, so this call
  // depends on what the first one left in side.
  p = not_given;
  ASSERT_EQ(side.FindPhaseLimits(p), 0);
  EXPECT_NEAR(p, 10e5, 20);
}

TEST(Equilibrium, AWholeStateTellsTwoUnknownFlows) {
  Stream known({part(id::r717, 0.9), part(id::air, 0.1)});
  StreamState state{12e5, 15, not_given};
  ASSERT_EQ(known.SolveState(Sought::vapour_fraction, state), 0);

  SideFluid side({part(id::r717, not_given), part(id::air, not_given)});
  side.FindUnknownFlows();
  ASSERT_EQ(side.SolveState(Sought::flows, state), 0);
  EXPECT_NEAR(side.flows[0].value, 0.1, 1e-4);

  state.temperature = 80;  // superheated at any share of air
  // A failed solve must also clear the flows that the successful one above had stored.
  EXPECT_EQ(side.SolveState(Sought::flows, state), fluid_status::no_bracket);
  EXPECT_FALSE(side.flows[0].known() || side.flows[1].known());
}

}  // namespace
}  // namespace hxplate::test
