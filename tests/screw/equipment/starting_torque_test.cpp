/*
 * Tests whether a motor can bring a screw compressor up to speed. The torque function is tested
 * first, giving the compressor's torque over speed for a refrigerant and an equalisation
 * temperature. The full step then sets it against the motor in the global records and leaves a
 * run-up time, a status and messages, or searches for the highest equalisation temperature at
 * which the start succeeds. The fixture describes a combination that starts, and the tests change
 * single values of it.
 */
#include "screw/equipment/starting_torque.h"

#include <gtest/gtest.h>

#include <array>

#include "records/instances.h"
#include "records/message_register.h"
#include "refrig/common/fluid_slots.h"
#include "screw/run_state.h"
#include "tests/slot_messages.h"

using namespace screw;
using records::MessageKind;

namespace {

using records::CompressorKind;
using records::Stage;

struct StartingTorque : testing::Test {
  records::CompressorDefinition& compressor = records::component_definitions.compressor.high;
  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageMotorRecord& motor = records::exchanger_data.motor.high;
  Status status = -1;

  void SetUp() override {
    records::reset_records();
    forget_run_state();
    Status set_up = 0;
    // Ammonia is set up as a fluid before any torque is asked for.
    refrig::set_up_fluid(21, set_up);
    use("202", "S", "M");
    stage.motor_defined = true;
    // Just under the 50 revolutions per second at which the field of a 2-pole motor turns at 50
    // Hz.
    stage.shaft_speed = 49.2f;
    stage.moment_of_inertia = 0.381f;
    stage.equalization_temperature = 20;
    motor.protection_class = 23;
    motor.line_frequency = 50;
    motor.pole_number = 2;
    motor.rated_power = 250;
    motor.motor_number = 1;
    motor.start_mode = 2;
  }
  // Also sets the kind to screw, since the step passes over reciprocating compressors.
  void use(const char* number, const char* letter, const char* drive) {
    compressor.family_code = "NRV";
    compressor.model_number = number;
    compressor.length_letter = letter;
    compressor.drive_letter = drive;
    compressor.compressor_kind = CompressorKind::screw;
  }
  bool done() const { return records::unit_run_flags.motor_step_done; }
};

}  // namespace

TEST_F(StartingTorque, GrowsWithSpeedPressureAndSize) {
  struct Case {
    const char *number, *letter, *drive;
    Int medium;
  };
  const Case cases[] = {{"110", "S", "M", 21}, {"202", "L", "F", 6},  {"89", "", "M", 21},  {"330", "E", "R", 21},
                        {"120", "E", "M", 14}, {"355", "X", "M", 21}, {"283", "L", "M", 63}};
  // One place for each per cent of speed from 0 to 100, so index 50 holds 50.
  std::array<Real, 101> speeds, cold, warm;
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.number) + c.letter);
    use(c.number, c.letter, c.drive);
    Status set_up = 0;
    refrig::set_up_fluid(c.medium, set_up);
    ASSERT_EQ(find_compressor_torque(TorqueSpeeds::whole_run_up, compressor, c.medium, 0, speeds, cold), 0);
    ASSERT_EQ(find_compressor_torque(TorqueSpeeds::whole_run_up, compressor, c.medium, 30, speeds, warm), 0);
    EXPECT_EQ(speeds[50], 50);
    EXPECT_GT(cold[0], 1);
    // The curves differ in the equalisation temperature alone, 0 against 30 °C. Warmer means a
    // higher pressure at standstill and so a heavier start.
    EXPECT_GT(warm[100], 1.5 * cold[100]);
    for (int i = 1; i <= 100; ++i) EXPECT_GE(warm[i], warm[i - 1]);
  }
  use("202", "X", "M");
  EXPECT_EQ(find_compressor_torque(TorqueSpeeds::whole_run_up, compressor, 21, 0, speeds, cold), 3);
  use("81", "", "F");
  EXPECT_EQ(find_compressor_torque(TorqueSpeeds::whole_run_up, compressor, 21, 0, speeds, cold), 3);
  use("202", "S", "M");
  // Refrigerant 14 was accepted with the 120 in the loop above; with the 202 it gives status 2.
  // Status 3 stands for a compressor that is not known in this combination of size, length and
  // drive.
  EXPECT_EQ(find_compressor_torque(TorqueSpeeds::whole_run_up, compressor, 14, 0, speeds, cold), 2);
  // In this mode the speeds are input instead of being filled in, and a speed of 0 is refused.
  speeds[0] = 0;
  EXPECT_EQ(find_compressor_torque(TorqueSpeeds::given, compressor, 21, 0, speeds, cold), 1);
}

TEST_F(StartingTorque, AStrongMotorStartsTheCompressor) {
  check_starting_torque(Stage::high, status);
  EXPECT_EQ(status, 0);
  EXPECT_GT(motor.run_up_time, 0.1);
  EXPECT_LT(motor.run_up_time, 10);
  EXPECT_TRUE(done());

  // With a reduced starting torque it may not.
  motor.start_mode = 1;
  motor.torque_reduction = 80;
  check_starting_torque(Stage::high, status);
  EXPECT_EQ(status, 4);
  EXPECT_TRUE(high_stage_messages.has(message::stage::cannot_start));
}

TEST_F(StartingTorque, FindsTheHighestEqualisationTemperature) {
  // Type 2 turns the equalisation temperature from an input into the result of a search.
  stage.equalization_type = 2;
  motor.rated_power = 200;
  motor.start_mode = 1;
  check_starting_torque(Stage::high, status);
  ASSERT_EQ(status, 0);
  // Copied out, because the loop below overwrites the field.
  const Real highest = stage.equalization_temperature;
  EXPECT_GT(highest, -40);
  EXPECT_LT(highest, 60);
  // A little warmer it no longer starts.
  stage.equalization_type = 1;
  for (const Real warmer : {-1.0f, 1.0f}) {
    stage.equalization_temperature = highest + warmer;
    check_starting_torque(Stage::high, status);
    EXPECT_EQ(status, warmer > 0 ? 4 : 0) << warmer;
  }
}

TEST_F(StartingTorque, AMotorThatAlwaysStartsIsNotRefused) {
  // Its margin lasts beyond the critical temperature of the refrigerant.
  use("120", "M", "M");
  records::refrigerant_selection.code = 14;
  stage.equalization_type = 2;
  motor.rated_power = 560;
  // The search runs into its upper end without meeting a failed start. That is no refusal: the
  // status stays 0, a message says that no limit was found, and 99.9 °C is left as the
  // temperature.
  check_starting_torque(Stage::high, status);
  EXPECT_EQ(status, 0);
  EXPECT_FALSE(high_stage_messages.has(message::stage::cannot_start));
  EXPECT_TRUE(high_stage_messages.has(message::stage::equalisation_failed));
  EXPECT_NEAR(stage.equalization_temperature, 99.9, 0.01);
}

TEST_F(StartingTorque, EveryWayOutEndsTheStep) {
  struct Case {
    const char* about;
    void (*change)(StartingTorque&);
    Status status;
    Real run_up_time;
    Int note;
  };
  // A run-up time of -1 means that the step does not apply, with status 0 and no note; -999 means
  // that it failed. The last two rows share status 1 and differ in the note alone.
  const Case cases[] = {
      {"no motor", [](StartingTorque& t) { t.stage.motor_defined = false; }, 0, -1, 0},
      {"several stored compressors", [](StartingTorque& t) { t.compressor.family_code = "MULT"; }, 0, -1, 0},
      {"reciprocating", [](StartingTorque& t) { t.compressor.compressor_kind = CompressorKind::piston; }, 0, -1, 0},
      {"no standard motor", [](StartingTorque& t) { t.motor.rated_power = 260; }, 2, -999, 29},
      {"maker without curves", [](StartingTorque& t) { t.motor.motor_number = 4; }, 3, -999, 53},
      {"unknown compressor", [](StartingTorque& t) { t.compressor.model_number = "203"; }, 1, -999, 28},
      {"refrigerant", [](StartingTorque&) { records::refrigerant_selection.code = 14; }, 1, -999, 60},
  };
  for (const auto& c : cases) {
    // Puts back what the former row changed, including the run-up time and the done flag.
    SetUp();
    c.change(*this);
    check_starting_torque(Stage::high, status);
    EXPECT_EQ(status, c.status) << c.about;
    // Compared exactly, since these are markers and not calculated times.
    EXPECT_EQ(motor.run_up_time, c.run_up_time) << c.about;
    EXPECT_TRUE(done()) << c.about;
    if (c.note != 0) {
      EXPECT_TRUE(records::message_is_set(records::message_slot::high_stage, MessageKind::note, c.note)) << c.about;
    }
  }
}
