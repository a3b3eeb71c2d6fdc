/*
 * Checks the property lookup for water, brines and air against tabulated values and for
 * consistency with itself: conversions run both ways, curves have no jumps, and cold liquid gets
 * thicker. The state record carries question and answer: `reference` (freezing temperature) and
 * `companion` (concentration) go in with zero for not given, and come back filled. Shifting a
 * viscosity by a temperature difference is tested apart, without that record.
 */
#include "auxfluids/brines.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "auxfluids/brines_data.h"

using namespace auxfluids;

namespace {

// A wrong status is a non-fatal failure, so the state comes back even from a refused request and
// the caller can look at its phase and density.
MediumProperties ask(Int medium, Real temperature, Real reference, Real companion, Status expected = 0) {
  MediumProperties state;
  state.medium = medium;
  state.temperature = temperature;
  state.reference = reference;
  state.companion = companion;
  EXPECT_EQ(find_medium_properties(state), expected) << medium << " at " << temperature;
  return state;
}

/// Water and all brines.
std::vector<Int> all_media() {
  std::vector<Int> media;
  for (const auto& brine : brine_data) media.push_back(brine.medium);
  for (const auto& plain : plain_medium_data) media.push_back(plain.medium);
  return media;
}

// The tolerance is a share of the expected value: 1038 at 0.5 % allows 5.19 either way, and an
// expected 0 allows nothing.
#define EXPECT_WITHIN(value, expected, percent) EXPECT_NEAR(value, expected, std::abs(expected) * (percent) / 100)

}  // namespace

TEST(Brines, PropertiesAgreeWithPublishedTables) {
  struct Case {
    const char* about;
    Int medium;
    Real companion, temperature;
    double density, heat_capacity, viscosity, freezing;  // published values; viscosity in mPa s
    double percent, viscosity_percent;
  };
  const Case cases[] = {
      {"water", 200, 0, 20, 998.2, 4.184, 1.002, 0, 0.5, 1},
      {"ethylene glycol 30 %", 202, 30, 20, 1038, 3.7, 2.1, -14.1, 0.5, 8},
      {"sodium chloride 20 %", 203, 20, 0, 1156.9, 3.405, 2.72, -16.5, 0.5, 5},
      {"calcium chloride 20 %", 201, 20, 0, 1186, 3.07, 3.48, -17.5, 0.7, 2},
      {"sea water", 255, 0, 10, 1027, 3.99, 1.39, -1.9, 0.5, 2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    const auto state = ask(c.medium, c.temperature, 0, c.companion);
    EXPECT_WITHIN(state.density, c.density, c.percent);
    EXPECT_WITHIN(state.heat_capacity, c.heat_capacity, c.percent);
    EXPECT_WITHIN(1000 * state.viscosity, c.viscosity, c.viscosity_percent);
    // Compared in kelvins, since a percentage of water's 0 °C would leave no tolerance.
    EXPECT_NEAR(state.reference, c.freezing, 0.15);
    EXPECT_GT(state.conductivity, 0.3);
  }
}

TEST(Brines, FreezingTemperatureAndConcentrationConvertBothWays) {
  for (const BrineData& brine : brine_data) {
    const Int medium = brine.medium;
    const auto from_freezing = ask(medium, 0, -15, 0);
    EXPECT_GT(from_freezing.companion, 5) << medium;
    EXPECT_LT(from_freezing.companion, 50) << medium;
    const auto from_concentration = ask(medium, 0, 0, from_freezing.companion);
    EXPECT_NEAR(from_concentration.reference, -15, 0.01) << medium;
  }
  EXPECT_NEAR(ask(204, 0, -20, 0).companion, 38.9, 0.1);
  // No brine freezes lower than at its eutectic point.
  const auto eutectic = ask(203, 0, -30, 0);
  // The -30 asked for is overwritten with status 0, so callers must read `reference` back instead
  // of relying on what they sent.
  EXPECT_NEAR(eutectic.reference, -21.0, 0.1);
  EXPECT_NEAR(eutectic.companion, 23.1, 0.1);
  // Nothing given: a brine for -10 °C, or for 10 K below the temperature.
  EXPECT_FLOAT_EQ(ask(202, 5, 0, 0).reference, -10);
  // The lower of the two applies: 5 - 10 = -5 lies above -10, so -10 stands, while -12 - 10 gives
  // -22.
  EXPECT_FLOAT_EQ(ask(202, -12, 0, 0).reference, -22);
}

TEST(Brines, SaysWhenTheMediumFreezesOrBoils) {
  const auto frozen = ask(202, -12, 0, 20, 1);
  EXPECT_EQ(frozen.phase, medium_frozen);
  EXPECT_GT(frozen.density, 1000);  // usable values all the same, for an iteration on its way
  // Phase alone does not reveal a refusal: water at -3 °C is still liquid with status 1, while
  // glycol at 95 °C is gas with status 0.
  EXPECT_EQ(ask(200, -3, 0, 0, 1).phase, medium_liquid);
  EXPECT_EQ(ask(202, 95, 0, 20).phase, medium_gas);
  EXPECT_EQ(ask(250, 10, 0, 0, 1).density, 0);
}

TEST(Brines, PropertiesHaveNoJumps) {
  for (const Int medium : all_media()) {
    auto last = ask(medium, 0, -15, 0);
    for (Real t = 0; t < 38; t += 0.5f) {
      const auto next = ask(medium, t, -15, 0);
      EXPECT_WITHIN(next.density, last.density, 0.2) << medium << " at " << t;
      EXPECT_WITHIN(next.viscosity, last.viscosity, 5) << medium << " at " << t;
      EXPECT_LE(next.viscosity, last.viscosity) << medium << " at " << t;
      last = next;
    }
  }
}

TEST(Brines, GetThickerDownToTheirFreezingTemperature) {
  for (const Int medium : all_media())
    for (const Real concentration : {10.0f, 100.0f}) {
      const auto warm = ask(medium, 20, 0, concentration);
      Real last = 0;
      // `warm.reference` is the freezing temperature found for this concentration; the loop ends
      // above it, as `ask` expects status 0.
      for (Real t = 20; t > warm.reference; t -= 2) {
        const Real viscosity = ask(medium, t, 0, concentration).viscosity;
        EXPECT_GT(viscosity, last) << medium << " at " << t;
        last = viscosity;
      }
    }
  // CRC Handbook of Chemistry and Physics: dichloromethane at -25 °C
  EXPECT_WITHIN(1000 * ask(253, -25, 0, 0).viscosity, 0.727, 1);
}

TEST(Air, FollowsPressure) {
  auto air = ask(400, 20, 0, 0);
  EXPECT_WITHIN(air.density, 1.204, 0.2);
  EXPECT_WITHIN(air.viscosity, 1.82e-5, 1);
  // Twice 101325 Pa, so the density doubles as in an ideal gas: 2 × 1.204 = 2.408.
  air.pressure = 202650;
  EXPECT_EQ(find_medium_properties(air), 0);
  EXPECT_WITHIN(air.density, 2.408, 0.2);
}

TEST(ShiftedViscosity, FollowsWaterAndOil) {
  Status status;
  EXPECT_WITHIN(shifted_viscosity(0.001f, 10, status), 8.15e-4, 0.5);
  EXPECT_WITHIN(shifted_viscosity(0.001f, -10, status), 1.23e-3, 0.5);
  EXPECT_WITHIN(shifted_viscosity(0.06f, 10, status), 0.0382, 0.5);
  EXPECT_EQ(status, 0);
  LiquidProperties shifted;
  EXPECT_EQ(shift_liquid_properties(5, {1000, 4, 0, 0.6f}, shifted), 1);
  // A refused shift still writes a viscosity, a huge one, so the status has to be checked before
  // the result is used.
  EXPECT_EQ(shifted.viscosity, 1e30f);
}
