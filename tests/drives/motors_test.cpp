/*
 * Checks the motor lists, line power, frame sizes, torque curves and sound levels, which work
 * mostly on shared global records. The fixture resets those records and the remembered run state
 * before each test, then describes one screw compressor with a 110 kW, two-pole motor at 50 Hz and
 * 400 V. A test changes the fields it is about, calls a function, and reads the answer from the
 * return status, the output arguments or the records. Refusals are tested beside the results,
 * because callers tell the two apart by the status.
 */
#include "drives/motors.h"

#include <gtest/gtest.h>

#include <cmath>

#include "drives/motor_frames.h"
#include "drives/motor_torque.h"
#include "drives/run_state.h"
#include "drives/sound.h"
#include "records/instances.h"
#include "tests/slot_messages.h"

using namespace drives;

namespace {

using records::CompressorKind;
using records::Stage;

struct Motors : testing::Test {
  // A reference into the global records, so that a change made here also reaches functions that
  // are given only the stage.
  records::StageMotorRecord& motor = records::exchanger_data.motor.high;
  Real inertia = 0;

  void SetUp() override {
    records::reset_records();
    forget_run_state();
    auto& compressor = records::component_definitions.compressor.high;
    compressor.family_code = "NRV";
    compressor.model_number = "163";
    compressor.compressor_kind = CompressorKind::screw;
    records::unit_results.electrical.high.voltage = 400;
    motor.protection_class = 23;
    motor.line_frequency = 50;
    motor.pole_number = 2;
    motor.rated_power = 110;
    // The number picks the maker whose curves are used. In these tests 1 leads to Schorch, 2 to
    // Leroy Somer, 3 to ABB and 4 to Siemens.
    motor.motor_number = 1;
    motor.start_mode = 2;
  }
};

}  // namespace

TEST_F(Motors, StandardPowersEndWithZeros) {
  // Larger than the list on purpose: 23 powers fill entries 0 to 22, and the zero at entry 23
  // marks the end.
  Real powers[50];
  EXPECT_EQ(list_motor_powers(MotorTable::screw, 23, std::span(powers)), 0);
  EXPECT_EQ(powers[0], 30);
  EXPECT_EQ(powers[6], 110);
  EXPECT_EQ(powers[22], 1000);
  EXPECT_EQ(powers[23], 0);
  EXPECT_EQ(list_motor_powers(MotorTable(5), 23, std::span(powers)), 1);
  EXPECT_EQ(list_motor_powers(MotorTable::screw, 44, std::span(powers)), 1);
  // The earlier call left 30 here, so a zero shows that a refused call also clears the list.
  EXPECT_EQ(powers[0], 0);
}

TEST_F(Motors, PlaceInTheListFollowsCompressorAndVoltage) {
  struct Case {
    const char* about;
    CompressorKind kind;
    const char* model;
    Int voltage;
    Real power;
    Int position;
  };
  // Position 0 means that no standard motor matches, and it goes together with status 1. Positions
  // count from 1, and the same 37 kW is entry 2 for a screw but entry 8 for a reciprocating
  // compressor.
  const Case cases[] = {
      {"screw", CompressorKind::screw, "163", 400, 37, 2},
      {"small screw", CompressorKind::screw, "133", 400, 75, 3},
      {"reciprocating", CompressorKind::piston, "116", 400, 37, 8},
      {"high voltage", CompressorKind::screw, "163", 6000, 500, 4},
      {"0.6 kW off is the same motor", CompressorKind::screw, "163", 400, 37.6f, 2},
      {"no standard motor", CompressorKind::screw, "163", 400, 300, 0},
  };
  for (const auto& c : cases) {
    records::component_definitions.compressor.high.compressor_kind = c.kind;
    records::component_definitions.compressor.high.model_number = c.model;
    records::unit_results.electrical.high.voltage = c.voltage;
    motor.rated_power = c.power;
    // Starts at a value that is no valid answer, so the expected 0 must have been written by the
    // call.
    Int position = -1;
    EXPECT_EQ(locate_motor(Stage::high, motor, position), c.position == 0 ? 1 : 0) << c.about;
    EXPECT_EQ(position, c.position) << c.about;
  }
}

TEST_F(Motors, LinePowerFollowsLoad) {
  records::MotorResult result;
  EXPECT_EQ(find_line_power(100, motor, result), 0);
  EXPECT_NEAR(result.efficiency, 95.5, 0.05);
  // Line power is shaft power divided by efficiency: 100 / 0.955 = 104.7 kW.
  EXPECT_NEAR(result.line_power, 104.7, 0.05);
  // Cleared so that the efficiency of the first load can't stand in for the one at half load.
  result.efficiency = 0;
  EXPECT_EQ(find_line_power(55, motor, result), 0);
  EXPECT_NEAR(result.line_power, 57.7, 0.05);
  EXPECT_EQ(find_line_power(20, motor, result), 1);  // far below its load: approximate
  EXPECT_GT(result.line_power, 20);
  // Without a load the line power is plainly 0, and the status still says that this is no exact
  // result.
  EXPECT_EQ(find_line_power(0, motor, result), 1);
  EXPECT_EQ(result.line_power, 0);
}

TEST_F(Motors, FrameSizes) {
  struct Case {
    const char* about;
    char drive;
    const char* maker;
    Int frequency, poles, enclosure;
    Real power;
    const char* frame;
  };
  // An empty frame means that there is none to name. The step cases use the 22 kW motor: 22.9 kW
  // is less than 1 kW above it and keeps 180M, while 23 kW is a full 1 kW above and moves on to
  // 200L.
  const Case cases[] = {
      {"further words", 'D', "Siemens AG Berlin", 50, 4, 23, 100, "280S"},
      {"no converter motors", 'R', "SIEMENS", 50, 4, 23, 100, ""},
      {"converter motor", 'R', "SCHORCH", 50, 2, 23, 90, "200L"},
      {"converter motor, size not built", 'R', "SCHORCH", 50, 2, 23, 75, ""},
      {"up to 1 kW above the step", 'D', "SIEMENS", 50, 2, 55, 22.9f, "180M"},
      {"1 kW above is the next step", 'D', "SIEMENS", 50, 2, 55, 23, "200L"},
      {"own frame at 50 Hz", 'D', "Leroy Somer", 50, 2, 23, 55, "200LP"},
      {"common frame at 60 Hz", 'D', "Leroy Somer", 60, 2, 23, 63, "200L"},
      {"entry 1 is not entry 11", 'D', "ABB", 50, 2, 55, 22, "180M"},
      {"longer name", 'D', "ABBOTT", 50, 6, 55, 450, "400LB"},
      {"too big", 'D', "SIEMENS", 50, 2, 55, 1001, ""},
      {"no such frequency", 'D', "SIEMENS", 55, 2, 55, 100, ""},
      {"no such poles", 'D', "SIEMENS", 50, 3, 55, 100, ""},
      {"other maker", 'D', "WEG", 50, 2, 55, 100, ""},
  };
  for (const auto& c : cases)
    EXPECT_EQ(motor_frame_size(c.drive, c.maker, c.frequency, c.poles, c.enclosure, c.power), c.frame) << c.about;
}

TEST_F(Motors, TorqueCurveRunsFromStandstillToNothing) {
  std::array<Real, 200> speeds{}, torques{};
  ASSERT_EQ(find_motor_torque(TorqueMode::whole_curve, Stage::high, speeds, torques, inertia), 0);
  EXPECT_EQ(motor.designation, "Schorch");
  // Power in kW times 9549.3 over the speed in rpm gives Nm. With the synchronous 3000 rpm of two
  // poles at 50 Hz, 110 kW makes about 350 Nm.
  const double rated = 110 * 9549.3 / 3000;  // Nm
  EXPECT_NEAR(torques[0], 2.0015 * rated, 0.1);
  EXPECT_EQ(speeds[199], 100);
  EXPECT_EQ(torques[199], 0);
  // Speeds are percentages spread evenly from 0 to 100. 200 points leave 199 steps, so the second
  // point lies at about 0.503.
  EXPECT_NEAR(speeds[1], 100.0 / 199, 1e-4);
  // Neighbouring points may differ by less than a fifth of the rated torque, about 70 Nm, which
  // catches a jump where parts of the curve meet.
  for (int i = 1; i < 200; ++i) EXPECT_LT(std::abs(torques[i] - torques[i - 1]), 0.2 * rated) << speeds[i];
  EXPECT_NEAR(inertia, 0.73, 0.01);

  // The breakdown point is a single pair of speed and torque, so one element each is enough.
  std::array<Real, 1> breakdown, torque, weaker;
  ASSERT_EQ(find_motor_torque(TorqueMode::breakdown, Stage::high, breakdown, torque, inertia), 0);
  EXPECT_EQ(breakdown[0], 92);
  EXPECT_NEAR(torque[0], 2.4 * rated, 0.01 * rated);
  motor.line_frequency = 60;
  find_motor_torque(TorqueMode::breakdown, Stage::high, breakdown, weaker, inertia);
  // At 60 Hz the same motor keeps nine tenths of its breakdown torque at 50 Hz.
  EXPECT_NEAR(weaker[0], 0.9 * torque[0], 0.01);
}

TEST_F(Motors, TorqueRefusals) {
  std::array<Real, 2> speeds = {50, 60}, torques = {7, 7};
  struct Case {
    const char* about;
    Int maker, poles, voltage;
    Real power;
    Status status;
    const char* name;
    Int maker_after;
  };
  // The designation can be filled in although the call is refused, so only the status tells
  // whether the torques count. At 6000 V the maker number is changed from 3 to 5 in the record as
  // well.
  const Case cases[] = {
      {"publishes no curves", 4, 2, 400, 110, 3, "Siemens", 4},
      {"unknown maker", 9, 2, 400, 110, 2, "", 9},
      {"4 poles", 2, 4, 400, 110, 1, "Leroy Somer", 2},
      {"no standard motor", 3, 2, 400, 300, 1, "ABB", 3},
      {"1000 V is still low voltage", 3, 2, 1000, 110, 0, "ABB", 3},
      {"high voltage comes from one maker", 3, 2, 6000, 500, 0, "Schorch", 5},
  };
  for (const auto& c : cases) {
    // The calls write the designation and the maker number back into the record, so each case must
    // set both again.
    motor.designation = "";
    motor.motor_number = c.maker;
    motor.pole_number = c.poles;
    motor.rated_power = c.power;
    records::unit_results.electrical.high.voltage = c.voltage;
    EXPECT_EQ(find_motor_torque(TorqueMode::given_speeds, Stage::high, speeds, torques, inertia), c.status) << c.about;
    EXPECT_EQ(motor.designation, c.name) << c.about;
    EXPECT_EQ(motor.motor_number, c.maker_after) << c.about;
  }
  // One speed against two torques is refused. The motor is still that of the last case, which was
  // accepted, so the refusal comes from the sizes.
  EXPECT_EQ(find_motor_torque(TorqueMode::whole_curve, Stage::high, std::span(speeds).first(1), torques, inertia), 1);
}

TEST_F(Motors, SoundOfCompressorAndMotor) {
  auto& stage = records::stage_data.stage.high;
  auto& sound = records::exchanger_data.sound.high;
  stage.shaft_power = 200;
  ASSERT_EQ(compute_sound_levels(Stage::high), 0);
  EXPECT_NEAR(sound.compressor_level[0], 102.0, 0.05);
  EXPECT_NEAR(sound.compressor_level[6], 108.0, 0.05);
  EXPECT_NEAR(sound.total_power_level, 111.9, 0.05);

  // Two such compressors are 3 dB louder; with their motors, a little more.
  stage.number_of_compressors = 2;
  // The shaft power is that of both compressors together, 200 kW each. Doubling the source adds 10
  // log10(2) = 3.0 dB, from 111.9 to 114.9.
  stage.shaft_power = 400;
  compute_sound_levels(Stage::high);
  EXPECT_NEAR(sound.total_power_level, 114.9, 0.05);
  stage.motor_defined = true;
  compute_sound_levels(Stage::high);
  EXPECT_GT(sound.total_power_level, 115.0);
  EXPECT_LT(sound.total_power_level, 117.0);

  sound.computation_mode = 2;
  sound.box_length = 4, sound.box_width = 2, sound.box_height = 2;
  compute_sound_levels(Stage::high);
  // The level at 1 m is the power level spread over a surface 1 m outside the box. With half
  // length 2 + 1 = 3, half width 1 + 1 = 2 and height 2 + 1 = 3, the surface is 4 (3·2 + 2·3 +
  // 3·3) = 84 m², which takes off 19.2 dB.
  EXPECT_NEAR(sound.total_power_level - sound.level_at_1m, 10 * std::log10(4 * (6 + 6 + 9)), 0.01);
  EXPECT_FALSE(high_stage_messages.has(message::stage::sound_without_motor));
  // Part load is refused with a status and a message of its own.
  stage.load = 50;
  EXPECT_EQ(compute_sound_levels(Stage::high), 1);
  EXPECT_TRUE(high_stage_messages.has(message::stage::no_sound_at_part_load));
}
