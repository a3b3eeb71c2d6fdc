/*
 * Tests find_drive_speeds, which either lists the speeds a compressor can run at or checks whether
 * its belt drive carries the motor power. Question and answer share one SpeedQuery: drive fills in
 * the machine, the test adds mains, motor or speed, and the results are read back from the same
 * object.
 */
#include "models/drive_speeds.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

using records::CompressorKind;

models::SpeedQuery drive(std::string_view family, std::string_view model, std::string_view size, CompressorKind kind,
                         std::string_view letter) {
  models::SpeedQuery query;
  query.family_code = family;
  query.model_number = model;
  query.size_letter = size;
  query.kind = kind;
  query.drive_letter = letter;
  return query;
}

}  // namespace

TEST(DriveSpeeds, follow_mains_drive_and_motor) {
  struct Case {
    const char* about;
    const char *family, *model, *size;
    CompressorKind kind;
    const char* letter;
    Int frequency;
    Real motor_power;
    const char* code;
    Status status;
    std::vector<Real> speeds;
  };
  using enum records::CompressorKind;
  // At 50 Hz, motors with eight, six and four poles would turn at 750, 1000 and 1500 rpm without
  // slip. The first row expects 730, 970 and 1460; naming a motor of 77 kW raises them to 734.96,
  // 976.6 and 1469.93. Status 2 and status 1 come with an empty list.
  const Case cases[] = {
      {"four-pole motors and slower", "KRD", "108", "S", piston, "D", 50, 0, "", 0, {730, 970, 1460}},
      {"a larger motor slips less", "KRD", "108", "S", piston, "D", 50, 77, "", 0, {734.96f, 976.6f, 1469.93f}},
      {"no drive named", "VLN", "24", "", piston, "", 60, 100, "", 0, {870, 1170, 1750}},
      {"VLN 34 turns as 24",
       "vln",
       "34",
       "",
       piston,
       "B",
       50,
       0,
       "",
       0,
       {900, 1000, 1100, 1200, 1300, 1450, 1600, 1750}},
      {"long machine", "KRD", "116", "L", piston, "B", 50, 0, "", 0, {800, 900, 1000, 1100, 1200, 1350, 1500}},
      {"geared screw", "LK", "13", "", screw, "D", 50, 201, "", 0, {2954.7f}},
      {"slow screw", "NRV", "120", "S", screw, "D", 50, 250, "237", 0, {1480}},
      {"screw with converter", "NRV", "163", "H", screw, "D", 60, 0, "2383102", 0, {3600}},
      {"reciprocating with converter", "KRD", "108", "S", piston, "D", 50, 0, "2160002", 2, {}},
      {"no such mains", "NRV", "163", "H", screw, "D", 0, 0, "2383102", 2, {}},
      {"unknown model", "KRD", "109", "S", piston, "D", 50, 0, "", 1, {}},
  };
  for (const auto& c : cases) {
    auto query = drive(c.family, c.model, c.size, c.kind, c.letter);
    query.mains_frequency = c.frequency;
    query.motor_power = c.motor_power;
    query.model_code = c.code;
    EXPECT_EQ(models::find_drive_speeds(query), c.status) << c.about;
    // ASSERT ends the test on a wrong count, since the loop below would otherwise index past the
    // expected speeds.
    ASSERT_EQ(query.count, Int(c.speeds.size())) << c.about;
    for (Int i = 0; i < query.count; ++i) EXPECT_NEAR(query.speeds[i], c.speeds[std::size_t(i)], 0.02) << c.about;
  }
}

TEST(BeltDrive, carries_the_motor_power_or_says_what_it_can) {
  struct Case {
    const char* about;
    const char *family, *model, *size;
    Real speed, power;
    Status status;
    Int pulley;
    Real permitted;
  };
  // The 108 S can carry 62.07 at this speed: 60 gets a pulley, while 63 gives status 3 and pulley
  // -1 but still reports the limit. The 112 S carries the same 63. With status 4 or 5 the limit is
  // 0.
  const Case cases[] = {
      {"enough", "KRD", "108", "S", 20, 60, 0, 206, 62.07f},
      {"too much", "KRD", "108", "S", 20, 63, 3, -1, 62.07f},
      {"the long machine has the larger drive", "KRD", "112", "S", 20, 63, 0, 306, 109.24f},
      {"direct drive only", "KRD", "188", "", 20, 60, 4, -1, 0},
      {"no data", "DWU", "4", "", 20, 10, 5, -1, 0},
  };
  for (const auto& c : cases) {
    auto query = drive(c.family, c.model, c.size, CompressorKind::piston, "B");
    // Must be set here; left at its default, the query lists speeds as in the test above.
    query.operation = models::SpeedOperation::check_belt_drive;
    query.speed = c.speed;
    query.motor_power = c.power;
    EXPECT_EQ(models::find_drive_speeds(query), c.status) << c.about;
    EXPECT_EQ(query.pulley_code, c.pulley) << c.about;
    EXPECT_NEAR(query.permitted_power, c.permitted, 0.01) << c.about;
  }
}
