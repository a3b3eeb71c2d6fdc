/*
 * Checks the viscosity of pure oils, their constants, and oils with refrigerant dissolved in them.
 * A solution record is question and answer at once: refrigerant, oil and temperature go in with
 * either a saturation temperature or an oil share, and the one left at zero is worked out and
 * written back. Fluids live in shared slots of the records, so the solution tests reset the
 * records first.
 */
#include "auxfluids/oils.h"

#include <gtest/gtest.h>

#include "auxfluids/oil_solutions.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

using namespace auxfluids;

TEST(Oils, MeetTheirViscosityGrade) {
  struct Case {
    const char* about;
    Int oil;
    double celsius, kinematic, percent;  // mm²/s; a grade spans 10 %
  };
  const Case cases[] = {
      {"grade 68 at 40 °C", 351, 40, 68, 0.5},
      {"the same at 100 °C", 351, 100, 8.5, 0.5},
      {"polyalphaolefin 100 at 60 °C", 355, 60, 43.7, 0.5},
      {"ester 68 at 20 °C", 358, 20, 203, 0.5},
      {"glycol 220, by its viscosity line", 388, 40, 220, 10},
      {"low temperature oil 32, by its viscosity line", 389, 40, 32, 10},
  };
  for (const auto& c : cases) {
    const auto oil = pure_oil(c.oil, c.celsius);
    // Pa s over kg/m³ gives m²/s, and 1e6 turns that into mm²/s: for oil 351 at 40 °C, 0.0589 /
    // 865.8 × 1e6 is about 68.
    EXPECT_NEAR(oil.viscosity / oil.density * 1e6, c.kinematic, c.kinematic * c.percent / 100) << c.about;
  }
  EXPECT_NEAR(pure_oil(351, 40).density, 865.8, 0.1);
  EXPECT_NEAR(pure_oil(351, 40).heat_capacity, 1.975, 0.001);
}

TEST(Oils, EveryOfferedOilIsPlausibleWhereOilsWork) {
  int known = 0;
  for (Int oil = 300; oil <= 400; ++oil) {
    if (!oil_known(oil)) continue;
    ++known;
    double last = 1e9;
    for (double t = 0; t <= 120; t += 20) {
      const auto state = pure_oil(oil, t);
      EXPECT_GT(state.viscosity, 0.001) << oil << " at " << t;
      EXPECT_LT(state.viscosity, last) << oil << " at " << t;
      EXPECT_GT(state.density, 700) << oil << " at " << t;
      EXPECT_GE(state.conductivity, 0.05) << oil << " at " << t;
      last = state.viscosity;
    }
  }
  // The count also keeps the loop from passing by finding no oil at all, and has to be changed
  // along with the offered oils.
  EXPECT_EQ(known, 39 + 20 + 21);
  EXPECT_FALSE(oil_known(345));
}

TEST(Oils, ConstantsExistForTheOwnOilsOnly) {
  Real molar_mass, flash_point;
  EXPECT_EQ(find_oil_constants(354, molar_mass, flash_point), 0);
  EXPECT_EQ(molar_mass, 560);
  EXPECT_EQ(flash_point, 250);
  EXPECT_EQ(find_oil_constants(369, molar_mass, flash_point), 1);
  // The 250 of the call before is overwritten, so a refused oil leaves no stale flash point.
  EXPECT_EQ(flash_point, -1);
}

namespace {

struct OilSolutions : testing::Test {
  void SetUp() override { records::reset_records(); }
  OilSolution solution(Int refrigerant, Int oil, Real temperature, Real saturation, Real share) {
    OilSolution s;
    s.refrigerant = refrigerant;
    s.oil = oil;
    s.temperature = temperature;
    s.saturation_temperature = saturation;
    s.oil_share = share;
    return s;
  }
};

}  // namespace

TEST_F(OilSolutions, ShareAndSaturationTemperatureConvertBothWays) {
  auto s = solution(14, 359, 60, 40, 0);
  ASSERT_EQ(find_solution_properties(SolutionOperation::equilibrium, s), 0);
  EXPECT_NEAR(s.oil_share, 77.4, 0.5);
  // Clearing the saturation temperature while the share stays turns the question round: 77.4 % at
  // 60 °C has to lead back to 40 °C.
  s.saturation_temperature = 0;
  ASSERT_EQ(find_solution_properties(SolutionOperation::equilibrium, s), 0);
  EXPECT_NEAR(s.saturation_temperature, 40, 0.05);
}

TEST_F(OilSolutions, DissolvedRefrigerantThinsTheOil) {
  auto s = solution(14, 359, 60, 40, 0);
  ASSERT_EQ(find_solution_properties(SolutionOperation::properties, s), 0);
  const auto pure = pure_oil(359, 60);
  EXPECT_LT(s.viscosity, pure.viscosity / 3);
  EXPECT_GT(s.viscosity, 1e-3);
  EXPECT_GT(s.density, pure.density);
}

/// Whatever slot an exchanger works on, the oil holds the refrigerant of its own compressor.
TEST_F(OilSolutions, FindTheirRefrigerantInItsSlot) {
  constexpr Int r404a = 61, ammonia = 21;
  const auto viscosity_with = [this](Int plant_refrigerant, Int slot_of_r404a, Int current_slot) {
    records::reset_records();
    Status status = 0;
    refrig::set_up_fluid(plant_refrigerant, status);
    // `set_up_fluid` takes no slot and works on the current one, so the slot has to be switched
    // before the second refrigerant is set up.
    records::medium_slots.current_slot = slot_of_r404a;
    refrig::set_up_fluid(r404a, status);
    records::medium_slots.current_slot = current_slot;
    auto s = solution(r404a, 359, 60, 35, 0);
    EXPECT_EQ(find_solution_properties(SolutionOperation::properties, s), 0);
    // Pure oil would give the same viscosity in all three set-ups and prove nothing; a share below
    // 90 shows that refrigerant was found and dissolved.
    EXPECT_LT(s.oil_share, 90);
    EXPECT_EQ(records::medium_slots.current_slot, current_slot);
    return s.viscosity;
  };
  const Real expected = viscosity_with(r404a, 1, 1);
  EXPECT_EQ(viscosity_with(r404a, 1, 2), expected) << "second side of an exchanger";
  EXPECT_EQ(viscosity_with(ammonia, 8, 8), expected) << "low stage of a cascade";
}

TEST_F(OilSolutions, RefusalsAndPureOil) {
  struct Case {
    const char* about;
    Int refrigerant, oil;
    Real temperature, saturation;
    Status status;
    Real share;
  };
  // Ammonia is no refusal: it ends with status 0 and a share of 100, pure oil. The refusals leave
  // the share at the 0 it came in with.
  const Case cases[] = {
      {"ammonia does not dissolve", 21, 351, 60, 40, 0, 100},
      {"saturated above the oil's temperature", 14, 359, 30, 40, 1, 0},
      {"no such oil", 14, 345, 60, 40, 2, 0},
      {"code without refrigerant", 150, 359, 60, 40, 2, 0},
      {"pair never measured", 14, 351, 60, 40, 5, 0},
  };
  for (const auto& c : cases) {
    auto s = solution(c.refrigerant, c.oil, c.temperature, c.saturation, 0);
    EXPECT_EQ(find_solution_properties(SolutionOperation::equilibrium, s), c.status) << c.about;
    EXPECT_EQ(s.oil_share, c.share) << c.about;
    // The first call may have written into the record, so the second function gets a fresh one;
    // `detail` starts at -1 to show whether it was set.
    s = solution(c.refrigerant, c.oil, c.temperature, c.saturation, 0);
    Status detail = -1;
    EXPECT_EQ(find_detailed_solution_properties(SolutionOperation::equilibrium, s, detail), c.status) << c.about;
    EXPECT_EQ(detail, c.status) << c.about;
    EXPECT_EQ(s.oil_share, c.share) << c.about;
  }
  auto s = solution(14, 351, 60, 40, 0);  // properties then count it as pure oil
  // The pair that ends in status 5 above passes with status 0 here, so ask for the equilibrium to
  // learn that it was never measured.
  EXPECT_EQ(find_solution_properties(SolutionOperation::properties, s), 0);
  EXPECT_EQ(s.oil_share, 100);
}
