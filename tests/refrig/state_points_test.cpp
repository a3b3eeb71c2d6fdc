/*
 * Tests the routines that complete a saturated state or a single state point from the few values
 * given. The fixture's helper sets up the medium and finds the saturation, whose pressure and
 * enthalpies then place the points as liquid, boiling or superheated. Further tests check that the
 * phases add up to the whole, that a blend's glide appears in temperature or in pressure, and that
 * incomplete input is refused. Both routines work with the current slot and also leave results
 * there.
 */
#include "refrig/properties/state_points.h"

#include <gtest/gtest.h>

#include <cmath>

#include "records/instances.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/constants.h"

namespace refrig {
namespace {

struct StatePoints : testing::Test {
  void SetUp() override { records::reset_records(); }
  // The fluid must be in the slot before the search. Only the dew temperature is given; the other
  // fields keep their defaults and are filled by find_saturated_state.
  SaturatedState saturate(Int medium, Real dew_temperature, SaturationKind kind = SaturationKind::one_pressure) {
    set_up_fluid(medium, status);
    SaturatedState state;
    state.dew_temperature = dew_temperature;
    find_saturated_state(medium, kind, state, status);
    EXPECT_EQ(status, 0);
    return state;
  }
  Status status = -1;
};

/// A state found from one pair of values is found again from the others, by each kind of model.
TEST_F(StatePoints, AreTheSameFromEveryPairOfValues) {
  for (const Int medium : {6, 14, 16, 20, 21, 31, 54, 61, 66, 70}) {
    const SaturatedState saturation = saturate(medium, -15);
    struct Place {
      const char* about;
      Real enthalpy;
      Int phase;
    };
    // Serves to place the boiling point and as the measure for the tolerances, so that media with
    // small and large latent heats are judged alike.
    const Real latent = saturation.vapour_enthalpy - saturation.liquid_enthalpy;
    const Place places[] = {{"subcooled", saturation.liquid_enthalpy - 10, liquid_phase},
                            {"a fifth evaporated", saturation.liquid_enthalpy + 0.2f * latent, two_phases},
                            {"superheated", saturation.vapour_enthalpy + 20, vapour_phase}};
    for (const Place& place : places) {
      SCOPED_TRACE(testing::Message() << "code " << medium << ", " << place.about);
      StatePoint by_enthalpy, by_entropy, by_temperature;
      // The points share one pressure and each gets one further value, so each search is led by a
      // different property.
      by_enthalpy.pressure = by_entropy.pressure = by_temperature.pressure = saturation.dew_pressure;
      by_enthalpy.enthalpy = place.enthalpy;
      // This search has to come first: the entropy and temperature it finds are the input of the
      // other two.
      find_state_point(medium, by_enthalpy, status);
      ASSERT_EQ(status, 0);
      EXPECT_EQ(by_enthalpy.phase, place.phase);
      // The phase is also recorded in the slot, and the two places have to agree.
      EXPECT_EQ(current_slot().phase_selector, place.phase);

      by_entropy.entropy = by_enthalpy.entropy;
      find_state_point(medium, by_entropy, status);
      ASSERT_EQ(status, 0);
      EXPECT_EQ(by_entropy.phase, place.phase);
      EXPECT_NEAR(by_entropy.enthalpy, place.enthalpy, 0.005 * latent);
      EXPECT_NEAR(by_entropy.temperature, by_enthalpy.temperature, 0.3);

      if (place.phase == two_phases) {
        // A blend's phases change their composition while it evaporates, so a fifth of the
        // enthalpy span is only nearly a fifth of the mass.
        EXPECT_NEAR(by_enthalpy.mass_vapour_fraction, 0.2, 0.02);
        continue;  // a pure fluid has one temperature for all of them
      }
      by_temperature.temperature = by_enthalpy.temperature;
      find_state_point(medium, by_temperature, status);
      ASSERT_EQ(status, 0);
      EXPECT_EQ(by_temperature.phase, place.phase);
      EXPECT_NEAR(by_temperature.enthalpy, place.enthalpy, 0.01 * latent);
    }
  }
}

/// The liquid of a boiling blend is richer in the heavy components, the vapour in the light ones.
TEST_F(StatePoints, ThePhasesOfABoilingBlendAddUpToIt) {
  for (const Int medium : {54, 66, 75}) {
    const SaturatedState saturation = saturate(medium, -15);
    StatePoint point;
    point.pressure = saturation.dew_pressure;
    // Halfway between the saturated enthalpies, so the point lies well within the boiling range.
    point.enthalpy = (saturation.liquid_enthalpy + saturation.vapour_enthalpy) / 2;
    find_state_point(medium, point, status);
    ASSERT_EQ(point.phase, two_phases) << medium;
    const Real share = point.mass_vapour_fraction;
    // The mass share of vapour weighs the two phases: with a share of 0.5 the sum is their mean.
    // This holds only if the phase values belong to the shifted compositions and not to those of
    // the whole blend.
    EXPECT_NEAR(std::lerp(point.liquid_enthalpy, point.vapour_enthalpy, share), point.enthalpy, 0.05) << medium;
    EXPECT_NEAR(std::lerp(point.liquid_entropy, point.vapour_entropy, share), point.entropy, 0.0002) << medium;
    // The remaining liquid differs in composition and temperature from that at the start of
    // boiling, so its viscosity is near the saturated one but not equal.
    EXPECT_NEAR(point.liquid_viscosity / saturation.liquid_viscosity, 1, 0.06) << medium;
  }
}

TEST_F(StatePoints, SpanTheGlideOfABlend) {
  for (const Int medium : {16, 54, 66}) {
    SCOPED_TRACE(medium);
    // At one pressure the two lines differ in temperature: with dew at 0 °C the bubble point is
    // near -6.4 °C. At one temperature they differ in pressure instead, here by more than a fifth.
    const SaturatedState one_pressure = saturate(medium, 0);
    EXPECT_NEAR(one_pressure.dew_temperature - one_pressure.bubble_temperature, 6.4, 0.4);
    EXPECT_EQ(one_pressure.dew_pressure, one_pressure.bubble_pressure);
    const SaturatedState one_temperature = saturate(medium, 0, SaturationKind::one_temperature);
    EXPECT_EQ(one_temperature.dew_temperature, one_temperature.bubble_temperature);
    EXPECT_GT(one_temperature.bubble_pressure, 1.2f * one_temperature.dew_pressure);
  }
  const SaturatedState ammonia = saturate(21, 0);
  EXPECT_EQ(ammonia.dew_temperature, ammonia.bubble_temperature);
  // The saturation search leaves the surface tension in the slot. The reciprocal of the density is
  // the volume that surface_tension expects.
  EXPECT_FLOAT_EQ(current_slot().surface_tension, surface_tension(21, 0, 1 / ammonia.liquid_density));
}

TEST_F(StatePoints, StartFromAnyOfTheFourSaturationValues) {
  const SaturatedState whole = saturate(66, 5);
  // A pointer to member selects the one field that is given; the state is otherwise fresh. The
  // fourth start, the dew temperature, is the one that saturate has used. The fluid stays in the
  // slot from that call.
  for (Real SaturatedState::*given :
       {&SaturatedState::dew_pressure, &SaturatedState::bubble_temperature, &SaturatedState::bubble_pressure}) {
    SaturatedState state;
    state.*given = whole.*given;
    find_saturated_state(66, SaturationKind::one_pressure, state, status);
    ASSERT_EQ(status, 0);
    EXPECT_NEAR(state.dew_temperature, whole.dew_temperature, 0.01);
    EXPECT_NEAR(state.liquid_enthalpy, whole.liquid_enthalpy, 0.05);
  }
}

TEST_F(StatePoints, RefuseWhatHasNoState) {
  SaturatedState saturation;
  find_saturated_state(100, SaturationKind::one_pressure, saturation, status);
  EXPECT_EQ(status, 1);
  saturation.dew_temperature = 150;
  find_saturated_state(21, SaturationKind::one_pressure, saturation, status);
  EXPECT_EQ(status, 2) << "above the critical point";
  StatePoint point;
  find_state_point(21, point, status);
  EXPECT_EQ(status, 1) << "no pressure";
  // With a pressure given, the reason for the refusal before is gone and the lack of a slot can
  // show.
  point.pressure = 1e5f;
  records::medium_slots.current_slot = 0;
  find_state_point(21, point, status);
  EXPECT_EQ(status, 1) << "no slot";
}

}  // namespace
}  // namespace refrig
