/*
 * Holds the operating limit checks of piston compressors to known answers. The fixture turns a
 * case into an operating point, check_limits judges it, and the test compares the returned
 * findings, the message texts left in the high-stage slot or the envelope drawn in the shared
 * records. Messages and envelope live in global records, so they have to be read after their own
 * check and before the next one. The fixture resets the records before a test, but most loops do
 * not reset them between cases, so a message that outlived its check would show up in the next
 * case.
 */
#include "piston/limits/limits_common.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "models/type_codes.h"
#include "piston/limits/limits_by_family.h"
#include "piston/rating/machines.h"
#include "records/instances.h"
#include "records/message_texts.h"
#include "records/messages.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"

using namespace piston;
using models::Limit, models::LimitFindings, models::MachineLimit, models::OperatingPoint;

namespace {

constexpr Int slot = records::message_slot::high_stage;

class PistonLimits : public testing::Test {
 protected:
  void SetUp() override {
    // The slot is chosen after the reset, so the reset cannot undo the choice. It has to be the
    // slot that messages() reads, or the texts would be sought in the wrong place.
    records::reset_records();
    records::message_register.current_message_slot = slot;
  }

  /// A direct-driven compressor at 1460 rpm and full load between saturation temperatures.
  static OperatingPoint at(std::string_view family, std::string_view model, Int medium, Real te, Real tc) {
    OperatingPoint point;
    point.family_code = family;
    point.model_number = model.substr(0, 3);
    // "108S" splits into "108" and "S". The size is tested first because substr(3) throws on a
    // name shorter than three characters, such as "28" or "4".
    point.length_letter = model.size() > 3 ? model.substr(3) : std::string_view();
    // A family without such a model gives a null row. The point then carries type code 0 and an
    // empty model code, which is how the "XYZ" cases reach the check.
    const auto* row = models::find_model(family, point.model_number, point.length_letter);
    point.type_code = row ? row->type_code : 0;
    point.model_code = row ? std::string("2") + char(models::compressor_kind(row->type_code)) : "";
    point.medium = medium;
    point.te = te;
    point.tc = point.condensing_temperature = tc;
    // Suction uses the dew side and discharge the bubble side, which differ for a blend with
    // glide. A temperature without a saturation pressure gives 0 instead of stopping the test.
    point.suction_pressure = refrig::pressure_at(refrig::Side::dew, medium, te).value_or(0);
    point.discharge_pressure = refrig::pressure_at(refrig::Side::bubble, medium, tc).value_or(0);
    // Temperature and superheat state the same 5 K twice; a test that changes one has to change
    // the other.
    point.suction_temperature = te + 5;
    point.suction_superheat = 5;
    point.discharge_temperature = point.discharge_temperature_min_load = 100;
    // Speed is in revolutions per second. The float divisor keeps the fraction: 1460 / 60 would be
    // 24 in integers, not 24.33.
    point.speed = 1460 / 60.0f;
    return point;
  }

  /// The warnings and notes that are set, with their values.
  static std::vector<std::string> messages() {
    std::vector<std::string> found;
    // Warnings come before notes, and within a kind the order is by message number, not by the
    // time of writing. Expected lists must follow that order. Errors are of another kind and never
    // appear here.
    for (const Int kind : {2, 3}) {
      for (Int number = 1; number <= 100; ++number) {
        Text<128> text;
        if (records::find_message_text(slot, kind, number, text) == 0) found.push_back(text.str());
      }
    }
    return found;
  }
};

}  // namespace

TEST_F(PistonLimits, name_the_limit_that_is_broken_and_its_value) {
  struct Case {
    const char* about;
    const char *family, *model;
    Int medium;
    Real te, tc;
    Limit limit;
    std::vector<std::string> messages;
  };
  // Where two values are printed, they show how far the point is off. For -30/40 the text gives
  // -22.1/34.5, a warmer evaporation or a lower condensation; for two stages with too small a
  // lift, -20/40 gives -21.4/42.5, the opposite direction. Refrigerants are accepted by family:
  // code 15 passes for VLN and is unknown for GZA.
  const Case cases[] = {
      {"ammonia chiller", "KRD", "108S", 21, -10, 35, Limit::none, {}},
      {"too warm",
       "KRD",
       "108S",
       21,
       27,
       45,
       Limit::te_above,
       {"WARNING - evaporating temperature too high ! (max= 25.0 deg.C)"}},
      {"above the ratio line",
       "KRD",
       "108S",
       21,
       -30,
       40,
       Limit::outside_line,
       {"WARNING - operating limits exceeded ! (TE/TC-limit= -22.1 / 34.5 deg.C)"}},
      {"a blend by any of its codes", "VLN", "28", 15, -30, 35, Limit::none, {}},
      {"largest machine on R12",
       "KRD",
       "188",
       2,
       -10,
       35,
       Limit::unknown_refrigerant,
       {"WARNING - no operating limits check for this compr./refrig. combination !"}},
      {"family that is none",
       "XYZ",
       "108S",
       21,
       -10,
       35,
       Limit::unknown_compressor,
       {"WARNING - no operating limits check for this compressor !"}},
      {"DWU",
       "DWU",
       "4",
       21,
       20,
       40,
       Limit::te_above,
       {"WARNING - evaporating temperature too high ! (max= 15.0 deg.C)"}},
      {"heat pump above its line",
       "GZE",
       "104S",
       21,
       10,
       66,
       Limit::outside_line,
       {"WARNING - operating limits exceeded ! (TE/TC-limit= 11.5 / 64.8 deg.C)"}},
      {"semi-hermetic, above the line on its left",
       "BITZ",
       "4G",
       6,
       -28,
       50,
       Limit::outside_line,
       {"WARNING - operating limits exceeded ! (TE/TC-limit= -26.2 / 47.0 deg.C)"}},
      {"semi-hermetic, above its upper line",
       "BITZ",
       "4G",
       6,
       -15,
       62,
       Limit::outside_line,
       {"WARNING - operating limits exceeded ! (TE/TC-limit= -10.0 / 59.0 deg.C)"}},
      {"heat pump on R404A",
       "GZA",
       "24",
       15,
       0,
       50,
       Limit::unknown_refrigerant,
       {"WARNING - no operating limits check for this compr./refrig. combination !"}},
      {"two stages, lift too small",
       "TVLN",
       "28",
       6,
       -20,
       40,
       Limit::outside_line,
       {"WARNING - operating limits exceeded ! (TE/TC-limit= -21.4 / 42.5 deg.C)"}},
      {"two stages, too warm",
       "TVLN",
       "28",
       6,
       -10,
       40,
       Limit::te_above,
       {"WARNING - evaporating temperature too high ! (max= -16.9 deg.C)"}},
      {"two stages, ammonia", "TKRD", "116L", 21, -40, 35, Limit::none, {}},
      {"two stages, older refrigerant",
       "TVLN",
       "28",
       11,
       -20,
       40,
       Limit::te_above,
       {"WARNING - operating limits violated - temperature/pressure !"}},
  };
  for (const auto& c : cases) {
    const LimitFindings found = check_limits(at(c.family, c.model, c.medium, c.te, c.tc));
    EXPECT_EQ(found.limit, c.limit) << c.about;
    // The comparison is with the whole list, so an extra warning fails a case just as a missing
    // one does.
    EXPECT_EQ(messages(), c.messages) << c.about;
  }
}

TEST_F(PistonLimits, of_the_older_two_stage_check_are_an_error_where_there_are_none) {
  namespace error = records::message::stage;
  // Finding and error are separate answers and need not share a name: code 14 on TVLN finds
  // no_limits but reports refrigerant_unknown.
  const struct {
    const char *family, *model;
    Int medium;
    Limit limit;
    records::Message error;
  } cases[] = {
      {"TDWU", "28", 11, Limit::unknown_compressor, error::compressor_unknown},
      {"TVLN", "28", 14, Limit::no_limits, error::refrigerant_unknown},
      {"TKRD", "188", 11, Limit::unknown_refrigerant, error::combination_invalid},
      {"TKRD", "108E", 2, Limit::unknown_refrigerant, error::combination_invalid},
  };
  for (const auto& c : cases) {
    // The reset removes the error of the case before. Without it the last case would pass on the
    // combination_invalid left by its predecessor, which expects the same error.
    SetUp();
    EXPECT_EQ(check_older_two_stage_limits(at(c.family, c.model, c.medium, -40, 30)).limit, c.limit) << c.model;
    // The error is looked up directly because messages() collects only warnings and notes.
    EXPECT_TRUE(records::Messages{slot}.has(c.error)) << c.model;
  }
}

TEST_F(PistonLimits, judge_speed_and_drive) {
  struct Case {
    const char* about;
    const char *family, *model;
    Int medium;
    Real te, tc, rpm;
    const char* transmission;
    Real shaft_power;
    MachineLimit limit;
    std::vector<std::string> messages;
  };
  // Two messages can stand beside one finding, and which of them the finding names depends on the
  // family. KRD at 1900 rpm breaks 1200 and 1800 and stays above_conditional; DWU at 1800 rpm
  // breaks 1450 and 1750 and becomes too_fast. The KRD 188 belt case runs at 730 rpm to stay below
  // the 840-920 band, which would add a warning of its own.
  const Case cases[] = {
      {"fast",
       "KRD",
       "108S",
       21,
       -10,
       35,
       1501,
       "D",
       60,
       MachineLimit::too_fast,
       {"WARNING - RPM is too high ! (max= 1500 rpm)"}},
      {"slow",
       "VLN",
       "28",
       21,
       -10,
       35,
       870,
       "D",
       60,
       MachineLimit::too_slow,
       {"WARNING - RPM is too low ! (min= 900 rpm)"}},
      {"dense gas",
       "KRD",
       "108S",
       6,
       20,
       45,
       1600,
       "D",
       60,
       MachineLimit::above_conditional,
       {"WARNING - RPM is conditionally too high ! (max= 1200 rpm)"}},
      {"resonance",
       "KRD",
       "188",
       21,
       -10,
       35,
       870,
       "D",
       60,
       MachineLimit::resonance,
       {"WARNING - 840-920 RPM not valid for KRD-188 !"}},
      {"weak belt",
       "KRD",
       "108S",
       21,
       -10,
       35,
       1200,
       "B",
       65,
       MachineLimit::belt_power,
       {"WARNING - power consumption too high for belt drive ! (max= 62 kW)"}},
      {"no belt",
       "KRD",
       "188",
       21,
       -10,
       35,
       730,
       "B",
       65,
       MachineLimit::belt_not_allowed,
       {"WARNING - belt drive not allowed for this compressor !"}},
      {"cold DWU",
       "DWU",
       "4",
       6,
       -25,
       30,
       1500,
       "D",
       5,
       MachineLimit::above_conditional,
       {"WARNING - RPM is conditionally too high ! (max= 1450 rpm)"}},
      {"dense gas, too fast for any",
       "KRD",
       "108S",
       6,
       20,
       45,
       1900,
       "D",
       60,
       MachineLimit::above_conditional,
       {"WARNING - RPM is conditionally too high ! (max= 1200 rpm)", "WARNING - RPM is too high ! (max= 1800 rpm)"}},
      {"cold DWU, too fast for any",
       "DWU",
       "4",
       6,
       -25,
       30,
       1800,
       "D",
       5,
       MachineLimit::too_fast,
       {"WARNING - RPM is conditionally too high ! (max= 1450 rpm)", "WARNING - RPM is too high ! (max= 1750 rpm)"}},
      {"belt", "KRD", "108S", 21, -10, 35, 1200, "B", 50, MachineLimit::none, {}},
  };
  for (const auto& c : cases) {
    OperatingPoint point = at(c.family, c.model, c.medium, c.te, c.tc);
    // This replaces the 1460 rpm of the builder, again in revolutions per second: 1501 rpm becomes
    // 25.017, just over the 25 that 1500 rpm gives.
    point.speed = c.rpm / 60;
    point.transmission = c.transmission;
    point.shaft_power = c.shaft_power;
    EXPECT_EQ(check_limits(point).machine_limit, c.limit) << c.about;
    // Temperature warnings would be listed too, so the temperatures of a new case must lie within
    // the envelope for its machine.
    EXPECT_EQ(messages(), c.messages) << c.about;
  }
}

TEST_F(PistonLimits, tell_the_cooling_that_the_point_needs) {
  struct Case {
    const char* about;
    const char *family, *model;
    Int medium;
    Real te, tc;
    Int region, head, oil;
  };
  // Region depends on the temperatures, cooling on the machine as well: at -10/35 on ammonia the
  // 108S and the 188 share region 3, but head cooling is 3 for one and 2 for the other. In the
  // two-stage R502 cases -40/30 lies in region 1, while condensing at 38 or evaporating at -30
  // leads to region 2.
  const Case cases[] = {
      {"ammonia, small lift", "KRD", "108S", 21, 0, 30, 2, 1, 3},
      {"ammonia, large lift", "KRD", "108S", 21, -10, 35, 3, 3, 2},
      {"ammonia, no warm liquid for a thermo pump", "KRD", "108S", 21, -34, 13, 4, 2, 4},
      {"the smallest machine", "VLN", "4", 21, 0, 30, 2, 1, 2},
      {"two stages on R502, cold", "TKRD", "108S", 11, -40, 30, 1, 1, 3},
      {"two stages on R502, warm condensing", "TVLN", "28", 11, -40, 38, 2, 1, 1},
      {"two stages on R502, warm evaporating", "TKRD", "108S", 11, -30, 30, 2, 1, 3},
      {"R22, cold store", "KRD", "108S", 6, -30, 35, 4, 2, 3},
      {"R22, chiller", "KRD", "108S", 6, 0, 40, 3, 1, 5},
      {"largest machine", "KRD", "188", 21, -10, 35, 3, 2, 2},
      {"heat pump", "GZE", "104S", 21, 20, 60, 1, 2, 2},
      {"two stages", "TKRD", "108S", 21, -40, 35, 2, 3, 2},
  };
  for (const auto& c : cases) {
    const LimitFindings found = check_limits(at(c.family, c.model, c.medium, c.te, c.tc));
    EXPECT_EQ(found.region, c.region) << c.about;
    EXPECT_EQ(found.head_cooling, c.head) << c.about;
    EXPECT_EQ(found.oil_cooling, c.oil) << c.about;
  }
}

TEST_F(PistonLimits, note_what_ammonia_does_at_low_load) {
  OperatingPoint point = at("KRD", "112E", 21, -20, 35);
  point.load = 40;
  // 145 is still below the 150 that the text names; the note is expected all the same, next to the
  // warning for a load of 40 under the 50 % minimum.
  point.discharge_temperature_min_load = 145;
  EXPECT_EQ(check_limits(point).machine_limit, MachineLimit::low_load);
  // The parentheses keep the preprocessor from splitting the braced list at its commas into
  // further macro arguments.
  EXPECT_EQ(messages(),
            (std::vector<std::string>{"WARNING - compressor not allowed to run at capcacity below 50% !",
                                      "NB: at current conditions the min. load is 50 % (10 K superheat)",
                                      "NB: please notice min. load discharge temperature (max 150 deg.C)"}));
}

TEST_F(PistonLimits, choose_the_motor_of_a_semi_hermetic_compressor) {
  struct Case {
    const char* about;
    Real te, tc;
    Int region, oil;
    const char* designation;
  };
  // At -10 evaporating, going from 50 to 56 condensing asks for the larger motor within the same
  // region 2. Outside the envelope the region is 0 and the designation is 20.2Y again.
  const Case cases[] = {
      {"small motor", -10, 50, 2, 3, "20.2Y"},
      {"condensing high", -10, 56, 2, 3, "30.2Y"},
      {"evaporating high", 0, 40, 4, 2, "30.2Y"},
      {"outside", -10, 64, 0, 2, "20.2Y"},
  };
  for (const auto& c : cases) {
    const LimitFindings found = check_limits(at("BITZ", "4G", 6, c.te, c.tc));
    EXPECT_EQ(found.region, c.region) << c.about;
    EXPECT_EQ(found.oil_cooling, c.oil) << c.about;
    EXPECT_EQ(found.designation, c.designation) << c.about;
  }
}

TEST_F(PistonLimits, of_hydrocarbons_are_pressures) {
  records::unit_results.switches.pressure_mode = true;
  OperatingPoint point = at("TVLN", "28", 30, -40, 35);
  // The pressures in Pa overwrite those derived from -40/35. 14 bar lies above the 13.4 bar
  // allowed at 2.0 bar suction.
  point.suction_pressure = 2.0e5f;
  point.discharge_pressure = 14e5f;
  EXPECT_EQ(check_limits(point).limit, Limit::outside_line);
  EXPECT_EQ(messages(),
            std::vector<std::string>{"WARNING - operating limits exceeded ! (PE/PC-limit= 2.0 / 13.4 bar_a)"});
  // Only number and family change; type code, model code and pressures remain those of the TVLN
  // point.
  point.model_number = "188";
  point.family_code = "KRD";
  EXPECT_EQ(check_limits(point).limit, Limit::unknown_compressor);
}

TEST_F(PistonLimits, draw_the_envelope) {
  check_limits(at("KRD", "108S", 21, -10, 35));
  // A reference, not a copy, so the values after the second check are seen through it as well.
  const records::OperatingLimits& drawn = records::operating_limits.work;
  EXPECT_EQ(drawn.designation, "T1011002_0");
  EXPECT_EQ(drawn.axis_range[0], 35);
  EXPECT_EQ(drawn.limit_temperature[3], 53);
  EXPECT_EQ(drawn.corner[2].tc, 53);
  // -999 marks an entry that holds no value, here a corner beyond those in use.
  EXPECT_EQ(drawn.corner[9].te, -999);
  // 25 revolutions per second are the 1500 rpm that the speed warning names for this machine on
  // ammonia.
  EXPECT_EQ(drawn.speed_maximum, 25);
  EXPECT_EQ(drawn.line_kind[9], 10);
  EXPECT_NEAR(drawn.line_start_tc[9], 59.7, 0.5) << "saturation at 26 bar";
  // An unknown family has no envelope, so the check must blank the record instead of leaving the
  // KRD drawing in it.
  check_limits(at("XYZ", "108S", 21, -10, 35));
  EXPECT_EQ(drawn.axis_range[0], -999) << "no envelope of an earlier check";
}
