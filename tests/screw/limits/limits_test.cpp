/*
 * Puts single operating points through the limit check of the screw compressors and compares the
 * limits it returns and the warnings it leaves in the records. Most tests are tables: a row
 * becomes an operating point, the refrigerant is set up, the check runs, and limits and warnings
 * are compared with the row. Messages, run state and the drawn outline are global, so the order
 * matters: reset, refrigerant, any messages that should already stand, check, and only then
 * reading. The last two tests look at the drawn outline and go through the list of models.
 */
#include "screw/limits/limits_common.h"

#include <gtest/gtest.h>

#include "models/type_codes.h"
#include "records/instances.h"
#include "records/medium_codes.h"
#include "records/message_register.h"
#include "records/message_texts.h"
#include "records/messages.h"
#include "records/operating_limits.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/run_state.h"
#include "tests/slot_messages.h"

namespace type = models::type;
using namespace screw;
using models::Arrangement, models::Limit, models::LimitFindings, models::OperatingPoint;
namespace medium = records::medium;

namespace {

constexpr Arrangement injected = Arrangement::single_stage_injection,
                      booster_injected = Arrangement::two_stage_injection;

/// A stage that breaks nothing but what `change` does to it: 5 K superheat, 85 °C discharge, 3000 rpm, little power.
struct Case {
  const char* about;
  Int type_code;
  const char *family, *model, *drive;
  Int medium;
  Real te, tc;
  // The number of the limit that the point breaks, or 0 when it lies inside.
  Int envelope_code;
  // What these hold depends on the code. With 16 the value is the highest condensing temperature:
  // 56 °C is answered with 55. With 15 the limit is a point on a line, evaporating first and
  // condensing second: -45 and 45 °C are answered with -42.5 and 40.
  Real limit_value, limit_tc = 0;
  Int speed_code = 0;
  // Speeds are expected in rpm although the point has them in 1/s: 55 1/s is 3300 rpm and breaks a
  // limit of 3000. The same pair also carries limits of the machine that are not speeds, such as a
  // shaft power of 157.6.
  Real speed_limit = 0;
  Int warning = 0;  // 0: none is expected
  void (*change)(OperatingPoint&) = nullptr;
};

OperatingPoint point_of(const Case& c) {
  OperatingPoint point;
  point.type_code = c.type_code;
  point.family_code = c.family;
  const std::string_view model = c.model;
  point.model_number = model.substr(0, model.find_first_not_of("0123456789"));
  point.length_letter = model.substr(point.model_number.view().size());
  point.drive_letter = c.drive;
  point.medium = c.medium;
  point.te = c.te;
  point.tc = c.tc;
  point.port_number = 1;
  point.volume_ratio = 2.6f;
  point.suction_temperature = c.te + 5;
  // Dew side for the suction and bubble side for the discharge, which differ for blends such as
  // R407C. The tests set up the refrigerant before they call this function. Without a pressure the
  // point gets 0.
  point.suction_pressure = refrig::pressure_at(refrig::Side::dew, c.medium, c.te).value_or(0);
  point.discharge_pressure = refrig::pressure_at(refrig::Side::bubble, c.medium, c.tc).value_or(0);
  // Fixed rather than worked out from the temperatures. At 35 °C condensing it leaves 50 K of
  // superheat; the row that wants too little sets 55, which leaves 20 K where 25 are needed.
  point.discharge_temperature = 85;
  point.speed = 50;
  point.maximum_speed = 100;
  point.shaft_power = 10;
  // Last, so that it can overwrite anything above. The pressures are not worked out again, so a
  // change of te, tc or the refrigerant made here would not match them; the rows set those in
  // their own columns.
  if (c.change) c.change(point);
  return point;
}

bool has_warning(Int number) {
  // Reads the slot that SetUp makes the current one; the two must name the same stage.
  return records::message_is_set(records::message_slot::high_stage, records::MessageKind::warning, number);
}

class ScrewLimits : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    forget_run_state();
    // Chosen after the reset, so that the reset cannot undo it.
    records::message_register.current_message_slot = records::message_slot::high_stage;
  }
  // Does not reset anything between rows. A row without a warning that follows one with a warning
  // therefore also shows that the earlier warning has gone.
  void check(std::span<const Case> cases) {
    for (const Case& c : cases) {
      SCOPED_TRACE(std::string(c.family) + c.model + ": " + c.about);
      Status status = 0;
      // Has to come before point_of, which asks for the pressures of this refrigerant.
      refrig::set_up_fluid(c.medium, status);
      const LimitFindings found = check_limits(point_of(c));
      EXPECT_EQ(Int(found.limit), c.envelope_code);
      // Wide enough for expected values that are rounded to one decimal.
      EXPECT_NEAR(found.limit_value, c.limit_value, 0.06);
      EXPECT_NEAR(found.limit_tc, c.limit_tc, 0.06);
      EXPECT_EQ(Int(found.machine_limit), c.speed_code);
      EXPECT_NEAR(found.machine_limit_value, c.speed_limit, 0.1);
      EXPECT_TRUE(c.warning == 0 || has_warning(c.warning)) << c.warning;
      // The condition on the warning keeps this loop from running for rows that expect one. Those
      // rows are only asked for their own number and may have others beside it, except for the two
      // that sum up.
      for (Int number = 1; number <= 90 && c.warning == 0; ++number) EXPECT_FALSE(has_warning(number)) << number;
      // The warnings that sum up stand alone.
      const auto sums_up = [](Int number) { return number == 66 || number == 67; };
      // Runs only for rows that expect 66 or 67. Both may be set together, but no other number up
      // to 90 may be.
      for (Int number = 1; number <= 90 && sums_up(c.warning); ++number)
        EXPECT_TRUE(sums_up(number) || !has_warning(number)) << number;
    }
  }
};

}  // namespace

TEST_F(ScrewLimits, of_the_older_families) {
  constexpr Int r22 = medium::r22, r717 = medium::r717, r12 = medium::r12;
  // In this table a broken temperature limit warns with 66 and a broken speed limit with 67,
  // whatever the detail; only a refrigerant without limits has its own number, 37. "On the line"
  // shows that the line itself is still allowed. The two 436M rows at 55 1/s belong together: 3300
  // rpm is too fast at 12 and 45 °C but allowed at 5 and 40 °C. One call can find both kinds of
  // limit, as for the 347H below its ratio line.
  const Case cases[] = {
      {"inside", 5, "NR1", "128H", "M", r717, -10, 35, 0, 0},
      {"hotter than ammonia may get", 5, "NR1", "128H", "M", r717, 0, 56, 16, 55, 0, 0, 0, 66},
      {"injection needs 15 degrees", 5, "NR1", "128H", "M", r22, -10, 12, 20, 15, 0, 0, 0, 66,
       [](OperatingPoint& p) { p.arrangement = injected; }},
      {"on the line", 5, "NR1", "128H", "M", r22, -40, 50, 0, 0},
      {"above the line", 5, "NR1", "128H", "M", r22, -48, 38, 16, 37, 0, 0, 0, 66},
      {"a ratio for low stages", 5, "NR1", "128H", "M", r22, -40, 35, 16, 15, 0, 0, 0, 66,
       [](OperatingPoint& p) { p.volume_ratio = 3; }},
      {"no temperature is allowed", 5, "NR1", "128H", "M", r22, -10, 15, 15, -10, 15, 0, 0, 66,
       [](OperatingPoint& p) { p.volume_ratio = 3; }},
      {"not this ratio for a low stage", 5, "NR1", "128H", "M", r22, -30, 10, 19, 0, 0, 0, 0, 66,
       [](OperatingPoint& p) { p.volume_ratio = 4; }},
      {"driven female rotor", 5, "NR1", "128H", "F", r717, -10, 35, 0, 0, 0, 14, 3600, 67,
       [](OperatingPoint& p) { p.speed = 3700 / 60.0f; }},

      {"inside", 6, "KRA", "436M", "M", r717, -10, 35, 0, 0},
      {"long rotors are for low stages", 6, "KRA", "436B", "M", r22, -10, 20, 16, 15, 0, 0, 0, 66},
      {"slow when it is warm", 6, "KRA", "436M", "M", r22, 12, 45, 0, 0, 0, 14, 3000, 67,
       [](OperatingPoint& p) { p.speed = 55; }},
      {"fast when it is cold", 6, "KRA", "436M", "M", r22, 5, 40, 0, 0, 0, 0, 0, 0,
       [](OperatingPoint& p) { p.speed = 55; }},
      {"largest, with injection", 6, "KRA", "536H", "M", r717, -5, 30, 0, 0, 0, 0, 0, 0,
       [](OperatingPoint& p) { p.arrangement = injected; }},
      {"pressure ratio of R12", 6, "KRA", "436H", "M", r12, -40, 45, 13, 16, 0, 0, 0, 66,
       [](OperatingPoint& p) { p.volume_ratio = 4.8f; }},
      {"propylene is not cooled by injection", 6, "KRA", "236H", "M", medium::r1270l, -10, 35, 48, 0, 0, 0, 0, 66,
       [](OperatingPoint& p) { p.arrangement = injected; }},
      {"as a low stage", 6, "KRA", "436M", "M", r717, -35, -10, 0, 0},
      {"too warm for a low stage", 6, "KRA", "436M", "M", r717, -15, 10, 6, -20, 0, 0, 0, 66},
      // Under 1.90 bar ammonia boils at -20 °C and propylene at -33 °C.
      {"propylene has the pressures of ammonia", 6, "KRA", "236H", "M", medium::r1270l, -25, 0, 6, -32.7f, 0, 0, 0, 66},
      {"R407C is known by each of its codes", 6, "KRA", "536H", "M", medium::r407c, -10, 35, 0, 0},
      {"no limits for R134a", 6, "KRA", "236H", "M", medium::r134a, -10, 35, 5, 0, 0, 0, 0, 37},

      {"inside", 9, "KRA", "347H", "M", r717, -10, 35, 0, 0},
      {"below the ratio line", 9, "KRA", "347H", "M", r717, 0, 12, 15, -3, 15, 22, 4, 66},
      {"too slow", 9, "KRA", "447H", "M", r717, -10, 35, 0, 0, 0, 12, 1000, 67,
       [](OperatingPoint& p) { p.speed = 950 / 60.0f; }},
      {"too little superheat", 9, "KRA", "347H", "M", r22, -10, 35, 50, 25, 0, 0, 0, 66,
       [](OperatingPoint& p) { p.discharge_temperature = 55; }},

      {"female drive", 7, "NR1", "163H", "F", r717, 0, 39, 16, 38.335f, 0, 0, 0, 66},
      {"too slow", 7, "NR1", "163H", "M", r22, 5, 45, 0, 0, 0, 12, 1440, 67,
       [](OperatingPoint& p) { p.speed = 1400 / 60.0f; }},
      {"long rotors, too", 7, "NR1", "163B", "M", r717, -20, 20, 16, 15, 0, 0, 0, 66},
      {"injection", 7, "NR1", "163H", "M", r717, -10, 25, 0, 0, 0, 0, 0, 0,
       [](OperatingPoint& p) { p.arrangement = injected; }},

      {"inside", 8, "KRB", "113S", "M", r22, -10, 20, 0, 0},
      {"below the line", 8, "KRB", "113S", "M", r22, -2, 20, 15, -5, 23, 0, 0, 66},
      {"injection", 8, "KRB", "113S", "M", r22, -10, 35, 20, 0, 0, 0, 0, 66,
       [](OperatingPoint& p) { p.arrangement = injected; }},
  };
  check(cases);
}

TEST_F(ScrewLimits, of_the_newer_families) {
  constexpr Int r22 = medium::r22, r717 = medium::r717;
  // Here the reasons have numbers of their own instead of 66 and 67. Type 7 stands in both tables
  // because its models differ: the 163H sums up with 66, but the 110S answers 45 as type 12 does.
  // A finding and a warning need not go together: the 110L at 2400 rpm gets machine limit 61
  // without a warning, and the 109M on its cold side gets warning 86 without a limit.
  const Case cases[] = {
      {"inside", 11, "NR2", "163H", "M", r22, 0, 40, 0, 0},
      {"a standard unit as low stage", 12, "NRV", "110S", "M", r717, -30, 10, 44, 15, 0, 0, 0, 45},
      {"too hot", 12, "NRV", "110S", "M", r22, 10, 58, 16, 55, 0, 0, 0, 25},
      {"above the ratio line", 12, "NRV", "110S", "M", r22, -45, 45, 15, -42.5f, 40, 0, 0, 31},
      {"preliminary data of the converter", 12, "NRV", "110L", "R", r717, -10, 35, 0, 0, 0, 61, 2500, 0,
       [](OperatingPoint& p) { p.speed = 40; }},
      {"economizer of a low stage", 11, "NR2", "163B", "M", r22, -30, 10, 45, 0, 0, 0, 0, 46,
       [](OperatingPoint& p) { p.economizer_mode = records::economizer::open; }},
      {"like an NRV", 7, "NR1", "110S", "M", r717, -30, 10, 44, 15, 0, 0, 0, 45},

      {"inside", 35, "NRV", "163H", "M", r717, -10, 35, 0, 0},
      {"too warm", 35, "NRV", "163H", "M", r717, 26, 45, 6, 25, 0, 0, 0, 20},
      {"gas too hot", 35, "NRV", "163H", "M", r717, -10, 35, 9, 150, 0, 0, 0, 40,
       [](OperatingPoint& p) { p.discharge_temperature = 151; }},
      {"injection where it is too cold", 35, "NRV", "163H", "M", r717, 0, 30, 20, 34, 0, 0, 0, 35,
       [](OperatingPoint& p) { p.arrangement = injected; }},
      {"too much power", 34, "NRV", "128H", "M", r717, -10, 35, 0, 0, 0, 40, 157.6f, 28,
       [](OperatingPoint& p) { p.shaft_power = 160; }},
      {"slower than the curves", 35, "NRV", "163H", "M", r717, -10, 35, 0, 0, 0, 62, 2950, 55,
       [](OperatingPoint& p) { p.speed = 45; }},
      {"longest one as low stage", 20, "NRV", "330E", "M", r717, -35, -5, 31, 0, 0, 0, 0, 53},
      {"injection into a 202 that is not made for it", 15, "NRV", "202S", "M", r717, -10, 35, 21, 0, 0, 0, 0, 69,
       [](OperatingPoint& p) { p.arrangement = injected; }},
      {"no converter for a 202", 15, "NRV", "202S", "R", r717, -10, 35, 1, 0, 0, 0, 0, 68},
      {"R410A has no limits", 35, "NRV", "163H", "M", medium::r410a, -10, 35, 5, 0, 0, 0, 0, 37},

      {"inside", 33, "NRV", "109M", "R", r717, -10, 35, 0, 0},
      {"outside the hot side", 33, "NRV", "109M", "R", r717, 0, 48, 15, -2.045f, 47.1f, 0, 0, 31},
      {"inside the cold side", 33, "NRV", "109M", "R", r717, -40, 0, 0, 0, 0, 0, 0, 86},
      {"outside the cold side", 33, "NRV", "109M", "R", r717, -40, -6, 15, -41.43f, -5.5f, 0, 0, 31},
      {"cooled by refrigerant", 33, "NRV", "109M", "R", r717, -20, 50, 16, 45, 0, 0, 0, 25,
       [](OperatingPoint& p) { p.oil_cooling_mode = records::oil_cooling::refrigerant; }},
      {"ammonia only", 44, "NRV", "133L", "R", r22, -20, 30, 5, 0, 0, 0, 0, 37},

      {"inside", 22, "NRV", "81", "M", r717, -10, 35, 0, 0},
      {"small ratio is enough for it", 22, "NRV", "81", "M", r717, 10, 24.5f, 0, 0},
      {"but not for a small one", 21, "LK", "13", "M", r717, 10, 24.5f, 10, 7.86f, 26.93f, 0, 0, 38},
      {"less lift than can be at its coldest", 21, "LK", "19", "M", r717, -50, -36, 15, -50.4f, -26.6f, 0, 0, 31,
       [](OperatingPoint& p) { p.speed = 49; }},
      {"discharge pressure of R134a", 21, "LK", "13", "M", medium::r134a, 10, 76, 16, 75.09f, 0, 0, 0, 25},
      {"fast", 22, "NRV", "87", "M", r717, -10, 35, 0, 0, 0, 49, 3648, 50, [](OperatingPoint& p) { p.speed = 62; }},
      {"too fast", 24, "LM", "19", "M", r717, -10, 35, 0, 0, 0, 14, 6000, 24, [](OperatingPoint& p) { p.speed = 110; }},
      {"cold gas", 22, "NRV", "81", "M", r717, -10, 35, 8, -60, 0, 0, 0, 39,
       [](OperatingPoint& p) { p.suction_temperature = -65; }},
      {"injection into a low stage", 22, "NRV", "85", "M", r717, 9.6f, 34, 20, 36.59f, 0, 0, 0, 35,
       [](OperatingPoint& p) { p.arrangement = booster_injected; }},
      {"port of another model", 22, "NRV", "81", "M", r717, -10, 35, 1, 0, 0, 0, 0, 68,
       [](OperatingPoint& p) { p.port_number = 999; }},
  };
  check(cases);
}

TEST_F(ScrewLimits, of_the_second_brand) {
  constexpr Int r717 = medium::r717;
  // Ignores the point and sets a record instead. As point_of calls it, the flag is set after the
  // reset and just before the check. Without it the 120S passes at -62 °C; with it -62 °C is
  // answered with the limit of -59. The flag alone is not enough, as the row inside the outline
  // shows.
  const auto warned = [](OperatingPoint&) { records::unit_results.second_brand_warnings.high = true; };
  const Case cases[] = {
      {"inside", 32, "KLM", "496", "M", r717, -10, 35, 0, 0},
      {"gas too hot", 28, "KLR", "24", "M", r717, -10, 35, 9, 121.1f, 0, 0, 0, 40,
       [](OperatingPoint& p) { p.discharge_temperature = 121.2f; }},
      {"too slow", 29, "NR1", "283S", "M", r717, -10, 35, 0, 0, 0, 12, 720, 23,
       [](OperatingPoint& p) { p.speed = 700 / 60.0f; }},
      {"above the outline", 32, "KLM", "676", "M", r717, 20, 50, 15, 20, 36.6f, 0, 0, 31},
      {"unknown size", 29, "NR1", "283Z", "M", r717, -10, 35, 1, 0, 0, 0, 0, 68},

      {"the maker found nothing", 36, "NRV", "120S", "M", r717, -62, 30, 0, 0},
      {"too cold", 36, "NRV", "120S", "M", r717, -62, 10, 7, -59, 0, 0, 0, 21, warned},
      {"below the bottom line", 36, "NRV", "120S", "M", r717, 0, 5, 15, -5, 10, 0, 0, 31, warned},
      {"inside, whatever the maker means", 36, "NRV", "120S", "M", r717, 0, 55, 0, 0, 0, 0, 0, 0, warned},
      {"outline of R22", 36, "NRV", "120S", "M", medium::r22, -66, 20, 7, -65, 0, 0, 0, 21, warned},
      {"too fast", 41, "NR1", "355S", "M", r717, -10, 35, 0, 0, 0, 14, 3000, 24,
       [](OperatingPoint& p) {
         p.speed = 55;
         // The expected limit is the point's own maximum: 50 1/s are 3000 rpm, and 55 1/s are
         // 3300. The default of 100 1/s would let this speed pass.
         p.maximum_speed = 50;
       }},
      {"no outline for R410A", 36, "NRV", "120S", "M", medium::r410a, -10, 35, 5, 0, 0, 0, 0, 37},
  };
  for (const Case& c : cases) {
    // Each row starts afresh, because the flag set by one row would still stand for the next, and
    // for these compressors the check leaves earlier messages in place, as the next test shows.
    SetUp();
    check({&c, 1});
  }
}

TEST_F(ScrewLimits, leave_standing_what_the_second_brands_program_found) {
  constexpr records::Message oil_pump = records::message::stage::oil_pump_must_run,
                             cold_gas = records::message::stage::suction_too_cold;
  for (const Case& c : {Case{"", models::type::klm_100, "KLM", "496", "M", medium::r717, -10, 35, 0, 0},
                        Case{"", models::type::nrv_120, "NRV", "120S", "M", medium::r717, -10, 35, 0, 0}}) {
    SetUp();
    Status status = 0;
    refrig::set_up_fluid(c.medium, status);
    // Raised after the reset, which would clear them, and before the check, which must not.
    records::stage_messages.raise(oil_pump);
    records::stage_messages.raise(cold_gas, -60);
    check_limits(point_of(c));
    EXPECT_TRUE(records::stage_messages.has(oil_pump)) << c.family;
    Text<128> text;
    records::find_message_text(records::message_register.current_message_slot, Int(cold_gas.kind), cold_gas.number,
                               text);
    // The text shows that the message has kept its value of -60 and not just its number.
    EXPECT_NE(text.str().find("(min= -60 deg.C)"), std::string::npos) << text.str();
  }
}

TEST_F(ScrewLimits, are_drawn) {
  Status status = 0;
  refrig::set_up_fluid(medium::r717, status);
  // A reference to the global record, so it shows the outline of the latest check and has to be
  // read before the next one.
  const auto& drawn = records::operating_limits.work;
  struct Drawing {
    Int type_code;
    const char *family, *model, *designation;
  };
  constexpr Drawing drawings[] = {{35, "NRV", "163H", "T0111136_0"},
                                  {15, "NRV", "202S", "T0111137_0"},
                                  {12, "NRV", "110L", "110-L/717"},
                                  {22, "NRV", "85", "85/717"},
                                  {45, "NRV", "159L", "159-L/717"}};
  for (const Drawing& d : drawings) {
    SCOPED_TRACE(d.model);
    const Case inside = {"", d.type_code, d.family, d.model, "M", medium::r717, -20, 28, 0, 0};
    // This call also fills in the outline that the lines below look at.
    EXPECT_EQ(check_limits(point_of(inside)).limit, Limit::none);
    EXPECT_EQ(drawn.designation, d.designation);
    // Every corner lies in the rectangle, and the point within the corners' range.
    const Real(&limits)[4] = drawn.limit_temperature;
    for (const auto& corner : drawn.corner) {
      // A temperature below -900 marks a place in the list that holds no corner.
      if (corner.te < -900) continue;
      // The limits are lowest and highest evaporating, then lowest and highest condensing
      // temperature. Corners may stand out by up to 12 K at the lower ends, and by 0.5 and 8.5 K
      // at the upper ones.
      EXPECT_GE(corner.te, limits[0] - 12);
      EXPECT_LE(corner.te, limits[1] + 0.5);
      EXPECT_GE(corner.tc, limits[2] - 12);
      EXPECT_LE(corner.tc, limits[3] + 8.5);
    }
    EXPECT_LT(drawn.axis_range[1], drawn.axis_range[0]);
  }
}

TEST_F(ScrewLimits, exist_for_every_model) {
  int checked = 0;
  for (const auto& row : models::model_rows()) {
    if (models::compressor_kind(row.type_code) != records::CompressorKind::screw) continue;
    models::for_each_word(row.models, [&](std::string_view model) {
      // Copies, because the row below needs strings that end in a zero, which a view into a list
      // of words does not promise. They must live as long as the row that points into them.
      const std::string name(model), family(row.family_code);
      const bool converter = row.type_code == type::nrv_109 || row.type_code > type::nr4_163;
      // Ammonia where the row lists it, and R22 for the others.
      const bool ammonia = models::holds_word(row.high_stage_refrigerants, "717");
      const Case inside = {"",
                           row.type_code,
                           family.c_str(),
                           name.c_str(),
                           converter ? "R" : "M",
                           ammonia ? medium::r717 : medium::r22,
                           -20,
                           28,
                           0,
                           0};
      Status status = 0;
      refrig::set_up_fluid(inside.medium, status);
      const LimitFindings found = check_limits(point_of(inside));
      // These have no limit sheets, and the check says so.
      const bool has_sheet =
          row.type_code != type::nrv_250 && !(converter && (name.back() == 'S' || name.back() == 'E'));
      // One of the two messages must be there exactly when there is no sheet, so a model that
      // loses its limits is noticed as well as one that gains them.
      EXPECT_EQ(high_stage_messages.has(message::stage::no_limits_for_compressor) ||
                    high_stage_messages.has(message::stage::limits_not_checked),
                !has_sheet)
          << family << ' ' << name;
      // The long rotors are limited to 15 °C condensing in the tables above, so the 28 °C used
      // here has to break limit 16.
      const bool long_rotor = name.back() == 'B';  // a low stage
      const bool needs_pump = name == "330S";
      // The missing sheet is asked for first, since it outweighs the other reasons. The 250 is the
      // exception among those without one: it gets its message but no limit.
      const Int expected = !has_sheet   ? (row.type_code == type::nrv_250 ? 0 : 1)
                           : long_rotor ? 16
                           : needs_pump ? 22
                                        : 0;
      EXPECT_EQ(Int(found.limit), expected) << family << ' ' << name;
      ++checked;
    });
  }
  // Guards against a loop that skips rows and so passes without checking them. The number has to
  // follow when screw models are added to the list or taken out.
  EXPECT_EQ(checked, 120);
}
