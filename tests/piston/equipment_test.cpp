/*
 * Checks the choice of oil separators and the cooling water of the heads for piston compressors.
 * use() names the compressor in the global records of the high stage; a test adds refrigerant and
 * temperatures, calls the function and reads the results and messages. The separator functions
 * take a mode and share one result record, so a check judges the designation that an earlier
 * select, or the test itself, has put there.
 */
#include <gtest/gtest.h>

#include "piston/equipment/head_cooling.h"
#include "piston/equipment/oil_separators.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "tests/slot_messages.h"

using namespace piston;

namespace {

using records::CompressorKind;
using records::Interstage;
using records::Stage;

struct PistonEquipment : testing::Test {
  records::CompressorDefinition& compressor = records::component_definitions.compressor.high;
  records::StageRecord& stage = records::stage_data.stage.high;
  records::OilSeparatorResult& separator = records::oil_equipment_results.separator.high;

  void SetUp() override { records::reset_records(); }
  void use(const char* family, const char* model, const char* letter, CompressorKind kind = CompressorKind::piston) {
    compressor.family_code = family;
    compressor.model_number = model;
    compressor.length_letter = letter;
    // The same for all tests; it comes back at the end of the unit name "MEQT26  D".
    compressor.drive_letter = "D";
    compressor.compressor_kind = kind;
  }
};

}  // namespace

TEST_F(PistonEquipment, HeatPumpSeparatorFollowsTheOperatingPoint) {
  struct Case {
    const char* about;
    const char *family, *model, *letter;
    Int refrigerant;
    Real te, tc;
    const char* name;
    bool refused;
  };
  // An empty name goes with a refusal. The small letters of the second case show that family and
  // length letter are found in either case.
  const Case cases[] = {
      {"thin gas", "GZE", "108", "S", 18, 10, 40, "TRZN 6006HP", false},
      {"on from the first line", "gze", "108", "s", 63, 0, 50, "TRZN 5008HP", false},
      {"dense gas", "GZE", "108", "S", 53, -30, 50, "TRZN 3207HP", false},
      {"one size only", "GZA", "24", "", 21, 0, 50, "TRZN 2106HP", false},
      {"refrigerant without separators", "GZA", "24", "", 14, 0, 50, "", true},
      {"unknown model", "GZA", "25", "", 21, 0, 50, "", true},
  };
  for (const auto& c : cases) {
    use(c.family, c.model, c.letter);
    records::refrigerant_selection.code = c.refrigerant;
    stage.evaporating_temperature = c.te;
    stage.condensing_temperature = c.tc;
    // Naming the unit must already give the message when there is no separator for it, and
    // selecting must leave that message as it is. The check comes last because it needs the
    // designation that select has stored.
    select_heat_pump_separator(SeparatorMode::name_unit, Stage::high);
    EXPECT_EQ(high_stage_messages.has(message::stage::no_oil_separator), c.refused) << c.about;
    select_heat_pump_separator(SeparatorMode::select, Stage::high);
    EXPECT_EQ(separator.designation, c.name) << c.about;
    EXPECT_EQ(high_stage_messages.has(message::stage::no_oil_separator), c.refused) << c.about;
    select_heat_pump_separator(SeparatorMode::check, Stage::high);
    // After a refusal the designation is empty, and the check must then report that it does not
    // fit.
    EXPECT_EQ(bool(records::oil_equipment_results.separator_fits.high), !c.refused) << c.about;
  }
  separator.designation = "TRZN 3207HP";  // too small for thin gas
  use("GZE", "108", "S");
  records::refrigerant_selection.code = 18;
  stage.evaporating_temperature = 10;
  stage.condensing_temperature = 40;
  select_heat_pump_separator(SeparatorMode::check, Stage::high);
  EXPECT_TRUE(records::oil_equipment_results.separator_fits.high);  // the last one has no line of its own
  separator.designation = "TRZN 5008HP";
  select_heat_pump_separator(SeparatorMode::check, Stage::high);
  EXPECT_TRUE(records::oil_equipment_results.separator_fits.high);
}

TEST_F(PistonEquipment, PackagedChillerNeedsASeparatorInTheColdOnly) {
  use("GZA", "26", "");
  records::refrigerant_selection.code = 21;
  // These exchanger types together with GZA 26 make the packaged unit, which gets a name and kind
  // 9 of its own.
  records::component_definitions.exchanger.evaporator.type_code = "EMQP";
  records::component_definitions.exchanger.condenser.type_code = "CMQP";
  stage.evaporating_temperature = -10;
  select_heat_pump_separator(SeparatorMode::name_unit, Stage::high);
  EXPECT_EQ(records::unit_results.plant.unit_name, "MEQT26  D");
  EXPECT_EQ(records::unit_results.plant.unit_kind, 9);
  select_heat_pump_separator(SeparatorMode::select, Stage::high);
  EXPECT_TRUE(separator.designation.blank());
  EXPECT_TRUE(high_stage_messages.has(message::stage::oil_separator_not_required) &&
              !high_stage_messages.has(message::stage::oil_separator_required));
  // Only the evaporating temperature changes, from -10 to -20, and nothing is reset. The second
  // select must therefore fill the blank designation and also take back the message of the first,
  // since the two messages exclude each other.
  stage.evaporating_temperature = -20;
  select_heat_pump_separator(SeparatorMode::select, Stage::high);
  EXPECT_FALSE(separator.designation.blank());
  EXPECT_TRUE(high_stage_messages.has(message::stage::oil_separator_required) &&
              !high_stage_messages.has(message::stage::oil_separator_not_required));
}

TEST_F(PistonEquipment, SeparatorOfTheOtherFamilies) {
  struct Case {
    const char* about;
    const char *family, *model, *letter;
    CompressorKind kind;
    Int refrigerant;
    Real te;
    Interstage interstage;
    const char* name;
    Real value;
  };
  using enum records::CompressorKind;
  // KRD 116 E needs a smaller separator as it gets colder: TRZN 6006D at 25 °C, 5008HP at 10 and
  // 4107D at -5. For TKRD 108 S the same point gives two different separators, depending on
  // whether the interstage cooling is open or closed.
  const Case cases[] = {
      {"largest", "KRD", "116", "E", piston, 21, 25, Interstage::open, "TRZN 6006D", 0},
      {"middle", "KRD", "116", "E", piston, 21, 10, Interstage::open, "TRZN 5008HP", 170},
      {"smallest", "KRD", "116", "E", piston, 21, -5, Interstage::open, "TRZN 4107D", 165},
      {"two stages, open", "TKRD", "108", "S", compound_piston, 21, -40, Interstage::open, "TRZN 2106D/3206D", 81},
      {"two stages, closed", "TKRD", "108", "S", compound_piston, 21, -40, Interstage::closed, "TRZN 2106D", 0},
      {"VLN on R134a", "VLN", "24", "", piston, 14, -10, Interstage::open, "TRKH-VLN", 0},
      {"VLN on ammonia", "VLN", "38", "", piston, 21, -10, Interstage::open, "TRZN 3206D", 81},
  };
  for (const auto& c : cases) {
    use(c.family, c.model, c.letter, c.kind);
    records::refrigerant_selection.code = c.refrigerant;
    records::unit_definition.head.interstage_kind = c.interstage;
    // The two half degrees cancel: 25.5 less a line loss of 0.5 is the 25 of the first case.
    stage.evaporating_temperature = c.te + 0.5f;
    stage.suction_line_loss = 0.5f;
    select_piston_separator(SeparatorMode::select, Stage::high);
    EXPECT_EQ(separator.designation, c.name) << c.about;
    // The records are not reset between cases, so select must also write a 0: the closed two-stage
    // case follows one that left 81 here.
    EXPECT_EQ(separator.catalogue_value[0], c.value) << c.about;
  }
  use("KRD", "116", "E");
  // At 10 °C the table above calls for TRZN 5008HP, so this smaller one must not pass. Refrigerant
  // 21 and the line loss of 0.5 are still those of the last case.
  separator.designation = "TRZN 4107D";
  stage.evaporating_temperature = 10;
  select_piston_separator(SeparatorMode::check, Stage::high);
  EXPECT_FALSE(records::oil_equipment_results.separator_fits.high);
}

TEST_F(PistonEquipment, RangesGoIntoTheLimitDiagram) {
  use("KRD", "116", "E");
  // A mark in the working diagram; drawing must carry it over into the store of the high stage.
  records::operating_limits.work.corner[0].te = 7;
  select_piston_separator(SeparatorMode::draw, Stage::high);
  // A reference, so the checks after the second drawing read the new diagram.
  const auto& diagram = records::operating_limits.store.high;
  EXPECT_EQ(diagram.corner[0].te, 7);
  EXPECT_EQ(diagram.line_start_te[6], 20);
  EXPECT_EQ(diagram.line_start_te[7], 0);
  EXPECT_EQ(diagram.line_end_tc[7], 55);
  EXPECT_EQ(diagram.line_start_te[8], -999);
  EXPECT_EQ(records::oil_equipment_results.candidates.high.designation[0], "TRZN 6006D");

  use("GZE", "108", "S");
  records::refrigerant_selection.code = 18;
  // Draws over the first diagram without a reset. This machine has one more line, so entry 8 must
  // change from -999 to -51, and a fourth candidate appears.
  select_heat_pump_separator(SeparatorMode::draw, Stage::high);
  EXPECT_EQ(diagram.line_start_te[8], -51);
  EXPECT_EQ(diagram.line_end_tc[8], 58);
  EXPECT_EQ(records::oil_equipment_results.candidates.high.designation[3], "TRZN 3207HP");
}

TEST_F(PistonEquipment, HeadCoolingWater) {
  use("KRD", "104", "S");
  stage.number_of_compressors = 2;
  stage.shaft_power = 100;
  const auto& cycle = records::stage_data.cycle.high;
  find_cooling_water(Stage::high);
  EXPECT_EQ(cycle.cover_cooling_flow, -999);  // cooled by air
  stage.cover_cooling_mode = 2;
  find_cooling_water(Stage::high);
  // The flow is that of both compressors: 275 * 2 = 550, divided by 3600000, is about 0.000153.
  EXPECT_FLOAT_EQ(cycle.cover_cooling_flow, 275 * 2 / 3600000.0f);
  // The loss goes by the flow through one compressor, 275 and not 550: 0.054082 + 3.54475e-06 *
  // 75625 is about 0.322.
  EXPECT_FLOAT_EQ(cycle.cover_cooling_loss, 0.054082f + 3.54475e-06f * 275 * 275);
  // Without shaft power there is no result, and the loss of the call before must be replaced by
  // -999 and not linger.
  stage.shaft_power = 0;
  find_cooling_water(Stage::high);
  EXPECT_EQ(cycle.cover_cooling_loss, -999);
}
