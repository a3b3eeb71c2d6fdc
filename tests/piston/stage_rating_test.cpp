#include "piston/stage_rating.h"

#include <gtest/gtest.h>

#include "records/instances.h"

using namespace piston;

namespace {

/// One high stage with ammonia, -10/35 °C, 5 K superheat, 2 K subcooling, no line losses.
class StageRating : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    records::message_register.current_message_slot = records::message_slot::high_stage;
    stage.suction_superheat = 5;
    stage.suction_line_loss = 0;
    stage.shaft_speed = 24.3333f;
  }
  Status rate(std::string_view family, std::string_view model, std::string_view size) {
    compressor.family_code = family;
    compressor.model_number = model;
    compressor.length_letter = size;
    return rate_piston_stage(StagePart::high_stage, 0, compressor, stage, cycle, records::stage_aux_records[0]);
  }
  bool has(records::MessageKind kind, Int number) {
    return records::message_is_set(records::message_slot::high_stage, kind, number);
  }

  records::CompressorDefinition compressor;
  records::StageRecord& stage = records::stage_data.stage[0];
  records::StageCycleRecord& cycle = records::stage_data.cycle[0];
};

}  // namespace

TEST_F(StageRating, gives_the_known_figures_of_an_ammonia_compressor) {
  ASSERT_EQ(rate("KRD", "108", "S"), 0);
  EXPECT_NEAR(cycle.swept_volume_flow, 0.12231, 0.0001);
  EXPECT_NEAR(cycle.volumetric_efficiency, 0.7985, 0.004);
  EXPECT_NEAR(cycle.isentropic_efficiency, 0.7784, 0.004);
  EXPECT_NEAR(cycle.mass_flow, 0.22837, 0.001);
  EXPECT_NEAR(stage.cooling_capacity, 253.2, 1.3);
  EXPECT_NEAR(stage.shaft_power, 66.97, 0.3);
  EXPECT_NEAR(cycle.discharge_temperature, 113.7, 0.5);
  EXPECT_NEAR(stage.condenser_duty, 309.3, 1.5);
  EXPECT_NEAR(cycle.discharge_temperature_min_load, 141.5, 0.5);
  EXPECT_NEAR(stage.shaft_power_min_load, 20.6, 0.1);
  EXPECT_EQ(stage.minimum_load, 25);
}
