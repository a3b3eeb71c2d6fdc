/*
 * Tests the routines that turn plant temperatures, pressures and refrigerant codes into one
 * another, and the inverse functions of the liquid. The routines take switches, equipment data and
 * fluid slots from the global records, so the fixture resets these before each test. Results come
 * back through reference arguments, mostly members of the fixture, and the tests compare them with
 * fixed figures or with the value they started from.
 */
#include "refrig/properties/plant_pressures.h"

#include <gtest/gtest.h>

#include "base/quantity_units.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/liquid_temperature.h"

namespace refrig {
namespace {

struct PlantPressures : testing::Test {
  void SetUp() override { records::reset_records(); }

  // Evaporating at -10 °C and condensing at 35 °C, without losses in the lines; only the mode and
  // the composite code vary.
  void find(Int mode, Int composite) {
    find_compressor_pressures(mode, 21, composite, -10, 35, 0, 0, codes, low, high, evaporating, condensing, ratio,
                              status);
  }
  Int codes[3] = {};
  Real low[3] = {}, high[3] = {}, evaporating = 0, condensing = 0, ratio = 0;
  Status status = -1;
};

TEST_F(PlantPressures, SplitACompositeCode) {
  struct Case {
    Int composite, codes[3];
  };
  // Two decimal digits stand for one refrigerant, the last pair first: 142113 gives 13, 21, 14.
  // Where pairs are lacking the first one is repeated, so 2113 gives 13, 21, 13 and 21 gives it
  // three times.
  for (const Case& one : {Case{21, {21, 21, 21}}, Case{2113, {13, 21, 13}}, Case{142113, {13, 21, 14}}}) {
    SCOPED_TRACE(one.composite);
    find(1, one.composite);
    EXPECT_TRUE(std::equal(codes, codes + 3, one.codes));
    EXPECT_EQ(evaporating, 0) << "mode 1 computes nothing";
  }
}

TEST_F(PlantPressures, AnswerForSeveralRefrigerantsAndLeaveTheSlotAlone) {
  // A slot chosen beforehand shows whether the routine leaves its own choice behind, both when it
  // succeeds and when it refuses code 100.
  records::medium_slots.current_slot = 3;
  // The code splits into 21, 68 and 64. The pressures are those of medium 21 at -10 and 35 °C,
  // with the ratio 1350384 / 290752 = 4.644; the other two get the temperatures at which they
  // saturate under these same pressures.
  find(0, 646821);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(evaporating, 290752, 300);
  EXPECT_NEAR(ratio, 4.644, 0.005);
  EXPECT_NEAR(low[0], -10, 0.01);
  EXPECT_NEAR(high[0], 35, 0.01);
  EXPECT_NEAR(low[1], -15.3, 0.5) << "propane";
  EXPECT_NEAR(low[2], -14.6, 0.5) << "R407A, dew line";
  EXPECT_NEAR(high[2], 27.8, 0.5) << "R407A, bubble line";
  EXPECT_EQ(records::medium_slots.current_slot, 3);
  find(0, 100);
  EXPECT_EQ(status, 4) << "no such refrigerant";
  EXPECT_EQ(records::medium_slots.current_slot, 3);
}

TEST_F(PlantPressures, TakePressuresInATransferComputation) {
  // With this switch the two inputs are pressures, and the line losses widen the span: 3e5 - 1e4 =
  // 2.9e5 on the low side, 14e5 + 2e4 = 14.2e5 on the high side. The low one is close to the
  // 290752 of -10 °C, hence the wider tolerance of 0.1.
  records::unit_results.switches.cycle_transfer = true;
  find_compressor_pressures(0, 21, 21, 3e5f, 14e5f, 1e4f, 2e4f, codes, low, high, evaporating, condensing, ratio,
                            status);
  EXPECT_EQ(evaporating, 2.9e5f);
  EXPECT_EQ(condensing, 14.2e5f);
  EXPECT_NEAR(low[0], -10, 0.1);
}

TEST_F(PlantPressures, TurnPressureDropsIntoKelvin) {
  Real low_saturation, high_saturation, low_drop, high_drop;
  // A drop in kelvin is the shift of the saturation temperature that the pressure drop causes. The
  // curve is steeper when warm, so 1 K takes 11800 Pa at -10 °C but 38000 Pa at 35 °C.
  convert_line_pressure_drops(21, 290752, 1350384, 11800, 38000, low_saturation, high_saturation, low_drop, high_drop,
                              status);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(low_saturation, -10, 0.01);
  EXPECT_NEAR(high_saturation, 35, 0.01);
  EXPECT_NEAR(low_drop, 1, 0.02);
  EXPECT_NEAR(high_drop, 1, 0.02);
  convert_line_pressure_drops(100, 290752, 1350384, 0, 0, low_saturation, high_saturation, low_drop, high_drop, status);
  EXPECT_EQ(status, 1);
}

TEST_F(PlantPressures, SetUpThePlantsMedia) {
  records::component_definitions.exchanger.condenser.type_code = "SCHE";
  // 164 is R407A's code 64 plus 100; its three components then appear in the slot with index 3.
  records::unit_equipment.condenser.medium = 164;  // R407A from another circuit
  set_up_plant_media(status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(records::medium_slots.slot[0].formula[0], "R717");
  EXPECT_EQ(records::medium_slots.slot[3].component_count, 3);
  EXPECT_EQ(records::medium_slots.current_slot, 1) << "what follows is about the plant's own refrigerant";
  records::unit_equipment.condenser.medium = 64;  // only a cascade takes a refrigerant under its own code
  // Empties the slots, so that the three components from the first call cannot pass for a result
  // of the second.
  records::medium_slots = {};
  set_up_plant_media(status);
  EXPECT_EQ(records::medium_slots.slot[3].component_count, 0);
  records::refrigerant_selection.code = 12;
  set_up_plant_media(status);
  EXPECT_EQ(status, 1);
}

TEST_F(PlantPressures, WriteAPressureChangeInTheUnitsOfTheUser) {
  Text<20> text = "unchanged";
  base::active_unit_system = 2;
  // One kelvin at -10 °C, expressed as pressure: about 11800 Pa for ammonia, and 11800 / 6895 =
  // 1.71 PSI.
  write_pressure_change(-10, 1, text);
  EXPECT_EQ(text.str().substr(0, 7), "1.71PSI");
  base::active_unit_system = 0;
  text = "unchanged";
  // There is no saturation pressure at 200 °C to derive a change from, and the text must then stay
  // as it was.
  write_pressure_change(200, 1, text);
  EXPECT_EQ(text, "unchanged");
}

TEST_F(PlantPressures, FindTheTemperatureOfALiquid) {
  for (const Int medium : {2, 14, 16, 21, 68}) {
    SCOPED_TRACE(medium);
    set_up_fluid(medium, status);
    Status reason = 0;
    for (const Real celsius : {-35.0f, 5.0f, 50.0f}) {
      const Real enthalpy = liquid_enthalpy(medium, celsius, status, reason);
      EXPECT_NEAR(liquid_temperature_from_enthalpy(medium, enthalpy, status), celsius, 0.01);
      EXPECT_EQ(status, 0);
    }
  }
  // Two neighbouring 32-bit temperatures lie around this one, and neither has just this enthalpy.
  EXPECT_NEAR(liquid_temperature_from_enthalpy(6, 161.89229f, status), -33.94, 0.01);
  EXPECT_EQ(status, 0);
  liquid_temperature_from_enthalpy(100, 200, status);
  EXPECT_EQ(status, 1);
  // Medium 68 has an inverse for enthalpy, as the loop above shows, but is refused for entropy.
  liquid_temperature_from_entropy(68, 1, status);
  EXPECT_EQ(status, 1);
  // The argument is an enthalpy over its absolute temperature: 33 + 273.15 = 306.15 K, so the
  // answer is 33 °C.
  EXPECT_NEAR(liquid_temperature_from_entropy(21, 653.1f / 306.15f, status), 33, 0.05);
}

TEST_F(PlantPressures, FindEveryLiquidOfItsRange) {
  for (const Int medium : {1, 6, 9, 15, 18, 21}) {
    Status reason = 0;
    // The odd step visits about 14000 temperatures per medium, most of them not round. Where
    // liquid_enthalpy refuses, the temperature is skipped, so each medium is tested over its own
    // range only.
    for (Real celsius = -75; celsius < 80; celsius += 0.011f) {
      const Real enthalpy = liquid_enthalpy(medium, celsius, status, reason);
      if (status != 0) continue;
      // Assertions instead of expectations: the first miss ends the test rather than being
      // reported thousands of times.
      ASSERT_NEAR(liquid_temperature_from_enthalpy(medium, enthalpy, status), celsius, 0.01) << medium;
      ASSERT_EQ(status, 0) << medium << " at " << celsius;
      ASSERT_NEAR(liquid_temperature_from_entropy(medium, enthalpy / (celsius + 273.15f), status), celsius, 0.1);
      ASSERT_EQ(status, 0) << medium << " at " << celsius;
    }
  }
}

}  // namespace
}  // namespace refrig
