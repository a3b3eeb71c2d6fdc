/*
 * Checks compressor efficiencies and the factors that correct them for speed, part load, volume
 * ratio and injected liquid. The helpers build a question about a standard machine, ask the model
 * and compare pairs of volumetric and adiabatic values. Boxes collects the messages raised
 * meanwhile, so tests can require a certain remark or none.
 */
#include <gtest/gtest.h>

#include "kesto/efficiency_corrections.h"
#include "kesto/efficiency_model.h"
#include "tests/kesto/sample_ratings.h"

namespace kesto::test {
namespace {

namespace refrigerant = kestofluids::refrigerant;

// The expected values carry four decimals, so the tolerance allows for their rounding and little
// more.
void expect_near(EfficiencyPair found, EfficiencyPair expected) {
  EXPECT_NEAR(found.volumetric, expected.volumetric, 2e-4);
  EXPECT_NEAR(found.adiabatic, expected.adiabatic, 2e-4);
}

EfficiencyQuestion question(Int refrigerant, double pressure = 220, double ratio = 6) {
  // Rotor diameter and model number are both 233 here; tests of other sizes set the two together.
  return {refrigerant, 233, 233, CompressorKind::continuous, 3550, pressure, ratio};
}

ScrewEfficiencies answer(const EfficiencyQuestion& question) {
  ScrewEfficiencies found;
  // A failed status is reported but does not stop the test, which then compares whatever the model
  // left in the pair.
  EXPECT_EQ(screw_efficiencies(question, found), 0);
  return found;
}

TEST(Efficiencies, OtherRefrigerantsFollowFromAmmoniaAndR22) {
  const Boxes boxes;
  expect_near(answer(question(refrigerant::r717, 165, 4)).at_speed, {0.9357, 0.7979});
  const struct {
    Int refrigerant;
    EfficiencyPair expected;
  } cases[] = {{refrigerant::r22, {0.8951, 0.7618}},   {refrigerant::r12, {0.8618, 0.7045}},
               {refrigerant::r23, {0.8593, 0.7237}},   {refrigerant::r114, {0.8743, 0.6756}},
               {refrigerant::r134a, {0.8818, 0.7618}}, {refrigerant::r507, {0.8913, 0.7180}},
               {refrigerant::r502, {0.9249, 0.7445}},  {refrigerant::r1270, {0.8951, 0.7169}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.refrigerant);
    expect_near(answer(question(c.refrigerant)).at_speed, c.expected);
  }
  // Checked before R170 is asked, because that question does raise a message. R170 then gets the
  // same pair as R1270 above.
  EXPECT_EQ(boxes.all(), "");
  expect_near(answer(question(refrigerant::r170)).at_speed, {0.8951, 0.7169});
  EXPECT_TRUE(boxes.say("using R290 data"));
}

TEST(Efficiencies, FallWithTheSpeedDownToALimit) {
  const Boxes boxes;
  for (const Int model_number : {100, 151, 283}) {
    EfficiencyQuestion slow = question(refrigerant::r717);
    slow.rotor_diameter = slow.model_number = model_number;
    slow.male_speed = 900;
    const EfficiencyPair factors = answer(slow).tip_speed;
    EXPECT_TRUE(factors.volumetric > 0.3 && factors.volumetric < 0.95) << factors.volumetric;
    EXPECT_TRUE(factors.adiabatic > 0.3 && factors.adiabatic < 0.95) << factors.adiabatic;
  }
  // A ratio of 200 lies so far out that the extrapolation falls below the floor; the result must
  // be exactly 0.05.
  EXPECT_EQ(answer(question(refrigerant::r717, 220, 200)).at_speed.adiabatic, 0.05);
  EXPECT_TRUE(boxes.say("Adiabatic efficiency extrapolation reset to minimum"));
}

TEST(Efficiencies, OfASlowMachineMeetThoseOfAFastOne) {
  for (const Int refrigerant : {refrigerant::r717, refrigerant::r22})
    for (const CompressorKind kind : {CompressorKind::continuous, CompressorKind::stepped}) {
      EfficiencyQuestion slow = question(refrigerant);
      slow.rotor_diameter = slow.model_number = 193;
      slow.kind = kind;
      EfficiencyQuestion fast = slow;
      // The two speeds lie just either side of 2500, where the calculation must pass over without
      // a jump. Everything else is copied, so a difference can come from the speed alone.
      slow.male_speed = 2499.9;
      fast.male_speed = 2500.1;
      expect_near(answer(slow).at_speed, answer(fast).at_speed);
    }
}

TEST(Efficiencies, PartLoadGoesToTheNextStep) {
  const struct {
    double load;
    EfficiencyPair expected;
  } cases[] = {
      {90, {1, 1}}, {70, {0.7911, 79.11 / 88.78}}, {40, {0.4841, 48.407 / 77.156}}, {39, {0.1801, 18.007 / 70.156}}};
  for (const auto& c : cases) {
    EfficiencyPair factors;
    EXPECT_EQ(part_load_factors(CompressorKind::stepped, 4, c.load, factors), 0);
    expect_near(factors, c.expected);
  }
}

TEST(Efficiencies, AVolumeRatioThatDoesNotFitCostsPower) {
  EfficiencyPair factors;
  EXPECT_EQ(volume_ratio_factors(200, 40, 3.5, 2.2, 1.3, factors), 0);
  expect_near(factors, {1.0016, 0.8846});
  EXPECT_EQ(volume_ratio_factors(200, 40, 3.5, 1, 1.3, factors), invalid_volume_ratio_input);
  // The pair still holds the factors of the call before, so this shows that a refused input resets
  // them to neutral values.
  expect_near(factors, {1, 1});
}

TEST(Efficiencies, LiquidDisplacesMoreGasAtALowerPort) {
  const struct {
    Arrangement arrangement;
    InjectionPort port;
    double injection_flow;
    // At equal flow port 2 costs more than port 4: 0.9302 against 0.9769. A flow of 1 is small
    // enough to cost nothing even at port 1.
    EfficiencyPair expected;
  } cases[] = {{Arrangement::second, InjectionPort::port_4, 20, {0.9769, 0.9672}},
               {Arrangement::second, InjectionPort::port_2, 20, {0.9302, 0.9116}},
               {Arrangement::second, InjectionPort::port_1, 1, {1, 1}},
               {Arrangement::first, InjectionPort::port_8, 20, {0.98, 0.9702}}};
  for (const auto& c : cases)
    expect_near(
        liquid_injection_factors({CompressorKind::continuous, c.arrangement, 100, c.injection_flow, 195, 80, c.port}),
        c.expected);
}

}  // namespace
}  // namespace kesto::test
