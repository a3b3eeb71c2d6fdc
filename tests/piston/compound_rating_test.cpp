/*
 * Rates two-stage piston compressors and checks that their two halves agree in heat, mass flow,
 * pressure ratio and intermediate level. The fixture puts the operating point into the global
 * records, and rate() starts the rating with those of the high stage. The low half is not passed
 * on; its inputs and results are in the global records of the low stage, where the tests set and
 * read them.
 */
#include "piston/rating/compound_rating.h"

#include <gtest/gtest.h>

#include "records/instances.h"
#include "tests/slot_messages.h"

using namespace piston;

namespace {

constexpr Int slot = records::message_slot::high_stage;

/// A two-stage compressor with ammonia, -40/35 °C, 1460 rpm and an open interstage cooler.
class CompoundRating : public testing::Test {
 protected:
  // Neither the refrigerant nor the condensing temperature is set here: the ammonia of the later
  // tests and the 35 °C expected in the first come from reset_records().
  void SetUp() override {
    records::reset_records();
    records::message_register.current_message_slot = slot;
    for (records::StageRecord* each : {&stage, &low}) {
      each->evaporating_temperature = -40;
      each->suction_superheat = 5;
      each->suction_line_loss = 0;
      // Revolutions per second: 1460 / 60 = 24.3333.
      each->shaft_speed = 24.3333f;
    }
    low.liquid_subcooling = 0;
  }
  // Splits the model after three characters: 108S becomes number 108 and letter S, and 28 stays a
  // number without a letter.
  Status rate(std::string_view family, std::string_view model) {
    records::CompressorDefinition compressor;
    compressor.family_code = family;
    compressor.model_number = model.substr(0, 3);
    compressor.length_letter = model.size() > 3 ? model.substr(3) : std::string_view();
    return rate_compound_compressor(0, false, compressor, stage, cycle, records::stage_aux_records.high);
  }

  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageRecord& low = records::stage_data.stage.low;
  records::StageCycleRecord& cycle = records::stage_data.cycle.high;
  records::StageCycleRecord& low_cycle = records::stage_data.cycle.low;
};

}  // namespace

TEST_F(CompoundRating, balances_both_halves) {
  struct Case {
    const char *family, *model;
    Int medium;
    Real cooler_difference;
  };
  const Case cases[] = {{"TKRD", "108S", 21, 0}, {"TKRD", "116L", 21, 5}, {"TVLN", "28", 6, 5}, {"TVLN", "18", 11, 0}};
  for (const auto& c : cases) {
    SetUp();
    records::refrigerant_selection.code = c.medium;
    low.liquid_subcooling = c.cooler_difference;
    ASSERT_EQ(rate(c.family, c.model), 0) << c.model;
    // The intermediate level is a result, not an input: it is the temperature at which the low
    // half condenses.
    const Real intermediate = low.condensing_temperature;
    EXPECT_GT(intermediate, -20) << c.model;
    EXPECT_LT(intermediate, 10) << c.model;
    EXPECT_EQ(low.liquid_subcooling, c.cooler_difference) << c.model;
    // What the low half gives off evaporates refrigerant for the high half.
    EXPECT_NEAR(low.condenser_duty, cycle.mass_flow * cycle.refrigerating_effect, 0.002 * low.condenser_duty)
        << c.model;
    // The capacity of the whole machine is produced by the low half, though it is stored with the
    // high stage.
    EXPECT_NEAR(stage.cooling_capacity, low_cycle.mass_flow * low_cycle.refrigerating_effect, 0.01) << c.model;
    EXPECT_NEAR(cycle.overall_ratio, cycle.discharge_pressure / low_cycle.suction_pressure, 0.001) << c.model;
    EXPECT_NEAR(cycle.interstage_flow, cycle.mass_flow - low_cycle.mass_flow, 1e-5) << c.model;
    // The high half evaporates at the intermediate level, yet its record must still show the
    // temperatures of the whole machine afterwards.
    EXPECT_EQ(stage.evaporating_temperature, -40) << c.model;
    EXPECT_EQ(stage.condensing_temperature, 35) << c.model;
    EXPECT_FALSE(high_stage_messages.has(message::stage::interstage_bypass)) << c.model;
  }
}

TEST_F(CompoundRating, keeps_the_intermediate_level_warm_at_part_load) {
  stage.load = 33.3f;
  ASSERT_EQ(rate("TKRD", "108S"), 0);
  EXPECT_NEAR(low.condensing_temperature, -15, 0.01);
  EXPECT_TRUE(high_stage_messages.has(message::stage::interstage_bypass));
  EXPECT_LT(cycle.total_flow, cycle.mass_flow) << "bypass gas does not reach the condenser";
  // Heat that the gas loses in both halves, as mass flow times the gap between adiabatic and
  // actual discharge enthalpy. Without this share, capacity plus shaft power would not match the
  // condenser duty.
  const double given_off = low_cycle.mass_flow * (low_cycle.adiabatic_enthalpy - low_cycle.discharge_enthalpy) +
                           cycle.mass_flow * (cycle.adiabatic_enthalpy - cycle.discharge_enthalpy);
  EXPECT_NEAR(stage.cooling_capacity + stage.shaft_power, stage.condenser_duty + given_off,
              0.005 * stage.condenser_duty);

  // There is no reset in between, so the bypass message of the first rating must be gone after the
  // second.
  stage.load = 100;
  ASSERT_EQ(rate("TKRD", "108S"), 0);
  EXPECT_FALSE(high_stage_messages.has(message::stage::interstage_bypass));
}

TEST_F(CompoundRating, says_which_half_fails) {
  EXPECT_EQ(rate("TVLN", "108S"), 1);
  EXPECT_TRUE(high_stage_messages.has(message::stage::compressor_unknown));
  // The status names the half: an unknown model gives 1, and an evaporating temperature that the
  // low half cannot work at gives 2.
  stage.evaporating_temperature = -78;
  EXPECT_EQ(rate("TKRD", "108S"), 2);
  EXPECT_TRUE(high_stage_messages.has(message::stage::low_half_failed));
  EXPECT_TRUE(high_stage_messages.has(message::stage::outside_validity)) << "ammonia has no data there";
}
