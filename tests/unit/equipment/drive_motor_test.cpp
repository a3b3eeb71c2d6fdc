/*
 * Checks how a motor is chosen for a rated compressor stage and how its line power enters the
 * plant's total. define() clears the shared records and describes a high stage with a motor; a
 * test then changes single fields, calls choose_drive_motor and reads the motor, the messages and
 * the plant results back from the same records. Line powers accumulate over successive calls, so
 * the order of the calls and the reset before them matter.
 */
#include "unit/equipment/drive_motor.h"

#include <gtest/gtest.h>

#include "records/exchanger_data.h"
#include "records/instances.h"
#include "tests/slot_messages.h"
#include "unit/run_state.h"

using records::MessageKind;

namespace {

using records::CompressorKind;
using records::Stage;

constexpr Int high_stage = records::message_slot::high_stage;
// Packs kind and number into one value, because number 80 exists both as a warning (180) and as a
// note (280). This works while the numbers stay below 100.
enum Message : Int { none = 0, warning = 100, note = 200 };  // plus the number

void define(const char* family, const char* model, CompressorKind kind, const char* drive) {
  // Everything set before this call is lost, so tests change fields only after define().
  records::reset_records();
  unit::forget_run_state();
  auto& compressor = records::component_definitions.compressor.high;
  compressor.family_code = family;
  compressor.model_number = model;
  compressor.compressor_kind = kind;
  compressor.drive_letter = drive;
  auto& stage = records::stage_data.stage.high;
  stage.motor_defined = true;
  // With shaft speed and maximum speed equal, torque asks for no more than power does. The
  // converter test sets them apart.
  stage.shaft_speed = 24;
  stage.maximum_speed = 24;
  auto& motor = records::exchanger_data.motor.high;
  motor.designation = "Schorch";
  motor.line_frequency = 50;
  motor.pole_number = 4;
  motor.drive_letter = records::transmission::direct;
  records::unit_results.electrical.high.voltage = 400;
}

TEST(DriveMotor, HasItsMarginOverTheShaftPower) {
  struct Case {
    const char* about;
    Real power, rated, margin, load;
    bool keep;
    Status status;
    Real rated_after;
    Int message;
  };
  // The margin is a percentage on top of the shaft power. 50 with 10 % needs exactly 55, which is
  // enough; with 11 % it needs 55.5 and the next size is 75. 550 with 10 % needs 605, more than
  // the largest size of 560, so the call fails and leaves the 75 as it was. A motor that the user
  // keeps stays at 55 although 70 with 10 % needs 77, and only a warning tells of it.
  const Case cases[] = {
      {"just enough", 50, 55, 10, 100, false, 0, 55, none},
      {"a little too small", 50, 55, 11, 100, false, 0, 75, note + 25},
      {"a smaller one would do", 50, 75, 10, 100, false, 0, 75, note + 80},
      {"larger than any: the largest is far too large", 50, 900, 10, 100, false, 0, 560, note + 80},
      {"part load says nothing about the size", 20, 75, 10, 80, false, 0, 75, none},
      {"the user keeps a small one", 70, 55, 10, 100, true, 0, 55, warning + 80},
      {"no standard motor is large enough", 550, 75, 10, 100, false, 1, 75, warning + 17},
      {"no standard power", 50, 60, 10, 100, false, 1, 60, warning + 17},
      {"a stopped compressor", 0, 55, 10, 1, false, 0, 55, none},
  };
  for (const Case& c : cases) {
    define("KRD", "108", CompressorKind::piston, "");
    auto& motor = records::exchanger_data.motor.high;
    records::stage_data.stage.high.shaft_power = c.power;
    records::stage_data.stage.high.load = c.load;
    records::unit_results.electrical.high.keep_motor = c.keep;
    motor.rated_power = c.rated;
    motor.margin = c.margin;
    // A value that no row expects, so the call has to write the status itself.
    Status status = -1;
    unit::choose_drive_motor(Stage::high, 0, status);
    EXPECT_EQ(status, c.status) << c.about;
    EXPECT_EQ(motor.rated_power, c.rated_after) << c.about;
    // Each listed number is tested for presence and absence alike. A row with none therefore fails
    // on any of these warnings or notes, and the other rows fail on a second one.
    for (const Int number : {17, 80, 84})
      EXPECT_EQ(records::message_is_set(high_stage, MessageKind::warning, number), c.message == warning + number)
          << c.about << ", warning " << number;
    for (const Int number : {25, 64, 80, 82, 99})
      EXPECT_EQ(records::message_is_set(high_stage, MessageKind::note, number), c.message == note + number)
          << c.about << ", note " << number;
  }
}

TEST(DriveMotor, InputOutsideItsRangeIsReplaced) {
  define("KRD", "108", CompressorKind::piston, "");
  records::stage_data.stage.high.shaft_power = 50;
  auto& motor = records::exchanger_data.motor.high;
  motor.protection_class = 54;  // a closed motor
  motor.line_frequency = 45;
  motor.pole_number = 10;
  // A negative power is no choice of the user, so the size is found from the shaft power of 50.
  motor.rated_power = -3;
  Status status;
  unit::choose_drive_motor(Stage::high, 0, status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(motor.protection_class, 55);
  EXPECT_EQ(motor.line_frequency, 50);
  EXPECT_EQ(motor.pole_number, 4);
  EXPECT_EQ(motor.rated_power, 55);
}

TEST(DriveMotor, OfAConverterIsChosenByItsTorque) {
  define("NRV", "163", CompressorKind::screw, "R");
  auto& stage = records::stage_data.stage.high;
  stage.shaft_power = 60;
  stage.shaft_speed = 30;
  stage.maximum_speed = 60;
  // Enough for the shaft power of 60 itself, so only the torque can enlarge it: at speed 30 of 60
  // the torque equals that of 120 at full speed, and 132 is the size taken.
  records::exchanger_data.motor.high.rated_power = 75;
  Status status;
  unit::choose_drive_motor(Stage::high, 0, status);
  EXPECT_EQ(records::exchanger_data.motor.high.rated_power, 132);  // 60 kW at half the speed
  EXPECT_EQ(records::exchanger_data.motor.high.kind_letter, "B");
  EXPECT_TRUE(high_stage_messages.has(message::stage::motor_enlarged_for_torque));
}

TEST(DriveMotor, LinePowersAddUpUntilOneIsUnknown) {
  define("KRD", "108", CompressorKind::piston, "");
  auto& plant = records::unit_results.plant;
  plant.cooling_capacity = 400;
  // The low stage becomes a copy of the high one, so that only the number of compressors and the
  // shaft power differ.
  records::component_definitions.compressor.low = records::component_definitions.compressor.high;
  records::exchanger_data.motor.low = records::exchanger_data.motor.high;
  records::stage_data.stage.low = records::stage_data.stage.high;
  // The shaft power belongs to the whole stage: 100 over two compressors is 50 each, as much as
  // the single low one has. All motors then work alike, and the line powers must be exactly two to
  // one.
  records::stage_data.stage.high.number_of_compressors = 2;
  records::stage_data.stage.high.shaft_power = 100;
  records::stage_data.stage.low.shaft_power = 50;
  Status status;
  unit::choose_drive_motor(Stage::high, 0, status);
  // Copied before the second call adds the low stage to the same total.
  const Real one_stage = plant.line_power;
  unit::choose_drive_motor(Stage::low, 0, status);
  EXPECT_NEAR(one_stage, 2 * (plant.line_power - one_stage), 0.01);
  EXPECT_NEAR(plant.line_power_ratio, 400 / plant.line_power, 1e-4);

  records::stage_data.stage.low.motor_defined = false;
  unit::choose_drive_motor(Stage::low, 0, status);
  // -999 marks an unknown total. The ratio becomes 0 instead of being divided by the mark.
  EXPECT_EQ(plant.line_power, -999);
  EXPECT_EQ(plant.line_power_ratio, 0);
  // A stage with a known motor must not add to the mark, or the total would look like a real
  // power.
  unit::choose_drive_motor(Stage::high, 0, status);
  EXPECT_EQ(plant.line_power, -999);
}

TEST(DriveMotor, AStageWithoutCompressorHasNone) {
  records::reset_records();
  unit::forget_run_state();
  // A motor is asked for, but the reset has left no compressor. The total must then be 0 and not
  // the mark for unknown, since a missing stage is no gap in the sum.
  records::stage_data.stage.high.motor_defined = true;
  Status status;
  unit::choose_drive_motor(Stage::high, 0, status);
  EXPECT_EQ(records::unit_results.plant.line_power, 0);
  EXPECT_FALSE(high_stage_messages.has(message::stage::motor_needs_adapter));
}

}  // namespace
