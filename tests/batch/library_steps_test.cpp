#include <gtest/gtest.h>

#include "batch/motor_check.h"
#include "batch/oil_solubility.h"
#include "records/instances.h"
#include "records/medium_codes.h"
#include "records/messages.h"

namespace {

namespace message = records::message::stage;

TEST(MotorCheck, JudgesTheMotorByThePowerWithItsMargin) {
  const struct {
    const char* about;
    Real shaft_power, rated;
    bool keep, converter;
    Status status;
    Real rated_after;
    std::optional<records::Message> message;
  } cases[] = {
      {"just enough", 100, 110, false, false, 0, 110, {}},
      {"too small", 101, 110, false, false, 0, 132, message::motor_enlarged},
      {"too small, but fixed", 101, 110, true, false, 0, 110, message::kept_motor_too_small},
      {"too big", 60, 110, false, false, 0, 110, message::motor_larger_than_needed},
      {"torque at the highest speed", 90, 110, false, true, 0, 132, message::motor_enlarged},
      {"beyond the list", 9000, 110, false, false, batch::motor_status::no_motor, 110, message::no_motor_found},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    records::reset_records();
    auto& compressor = records::component_definitions.compressor.high;
    compressor.family_code = "NRV";
    compressor.compressor_kind = records::CompressorKind::screw;
    compressor.drive_letter = c.converter ? records::drive::converter : records::drive::male;
    auto& stage = records::stage_data.stage.high;
    stage.motor_defined = true;
    stage.shaft_power = c.shaft_power;
    stage.shaft_speed = 50;
    stage.maximum_speed = 60;
    auto& motor = records::exchanger_data.motor.high;
    motor.designation = "Schorch";
    motor.rated_power = c.rated;
    records::unit_results.electrical.high.keep_motor = c.keep;
    EXPECT_EQ(batch::check_motors(), c.status);
    EXPECT_EQ(motor.rated_power, c.rated_after);
    Logical errors, warnings, notes;
    records::find_messages(records::message_slot::all, 0, errors, warnings, notes);
    EXPECT_EQ(warnings || notes, c.message.has_value());
    EXPECT_TRUE(!c.message || records::Messages{records::message_slot::high_stage}.has(*c.message));
  }
}

TEST(OilSolubility, ShareAndPressureLeadToEachOther) {
  records::reset_records();
  batch::Solubility there{.medium = records::medium::r134a, .oil = 359, .temperature = 40, .oil_share = 80};
  ASSERT_EQ(batch::solve_oil_solubility(batch::SolubilityTask::find_pressure, there), 0);
  auto back = there;
  back.oil_share = 0;
  ASSERT_EQ(batch::solve_oil_solubility(batch::SolubilityTask::find_share, back), 0);
  EXPECT_NEAR(back.oil_share, 80, 0.05);
  EXPECT_NEAR(back.refrigerant_share, 20, 0.05);

  there.temperature = 20;
  there.oil_share = 20;
  batch::solve_oil_solubility(batch::SolubilityTask::find_pressure, there);
  EXPECT_NEAR(there.pressure, 6.150e5, 100);
}

TEST(OilSolubility, RefusesWhatWasNotMeasured) {
  using namespace batch::solubility_status;
  const auto status_of = [](batch::Solubility s) {
    return batch::solve_oil_solubility(batch::SolubilityTask::find_share, s);
  };
  EXPECT_EQ(status_of({records::medium::r290d, 359, 40}), unknown_medium);
  EXPECT_EQ(status_of({records::medium::r22, 364, 40}), unknown_medium);
  EXPECT_EQ(status_of({records::medium::r22, 351, 40}), not_measured);
  EXPECT_EQ(status_of({records::medium::r22, 353, 40, 41}), too_cold);
}

}  // namespace
