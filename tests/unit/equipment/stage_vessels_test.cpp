/*
 * Drives the interstage vessel choice, the oil separator count, the package envelope check and the
 * collecting of remarks through the global records: a test writes its inputs there, calls a unit
 * function and reads the result back. The records and the run state outlive a test, so both are
 * reset before the inputs are filled in. Table-driven tests repeat the reset in each round of the
 * loop, which keeps one row from influencing the next.
 */
#include "unit/equipment/stage_vessels.h"

#include <gtest/gtest.h>

#include <cmath>

#include "records/instances.h"
#include "records/message_register.h"
#include "tests/slot_messages.h"
#include "unit/equipment/remarks.h"
#include "unit/run_state.h"

namespace {

using records::Construction;
using records::Stage;

// Gives both stages the same piston compressor and asks for an interstage vessel. Tests call it
// first and change single fields afterwards, because its resets come before anything it sets.
void define_two_stages() {
  records::reset_records();
  unit::forget_run_state();
  for (const Stage stage : records::both_stages) {
    auto& compressor = records::component_definitions.compressor[stage];
    compressor.family_code = "KRD";
    compressor.compressor_kind = records::CompressorKind::piston;
  }
  records::stage_data.stage.high.interstage_cooler_select = true;
  // With a suction volume of 1 the mass flow has the same number as the volume flow, so 80 m³/h is
  // entered as 80 / 3600 = 0.0222.
  records::stage_data.cycle.low.suction_volume = 1;
}

// The rows stand on both sides of a limit: 80 still gets the first model, 80.1 a larger one, and
// 1650.2 is beyond the largest. NAN must end like a flow that is too large.
TEST(InterstageVessel, IsTheSmallestThatTakesTheGas) {
  struct Case {
    Real cubic_metres_per_hour;
    Status status;
    const char* model;
  };
  for (const Case& c : {Case{10, 0, "271000"},
                        {80, 0, "271000"},
                        {80.1f, 0, "351200"},
                        {1650, 0, "992400"},
                        {1650.2f, 2, ""},
                        {NAN, 2, ""}}) {
    define_two_stages();
    records::stage_data.cycle.low.mass_flow = c.cubic_metres_per_hour / 3600;
    // No row expects -1, so a status that was never written is noticed.
    Status status = -1;
    unit::select_interstage_vessel(status);
    EXPECT_EQ(status, c.status) << c.cubic_metres_per_hour;
    const auto& cooler = records::component_definitions.interstage_cooler;
    // The type code and the done flag are expected in the failing rows too; only the model is
    // empty there.
    EXPECT_EQ(cooler.type_code, "EISV");
    EXPECT_EQ(cooler.model, c.model) << c.cubic_metres_per_hour;
    EXPECT_EQ(low_stage_messages.has(message::stage::no_vessel_for_capacity), c.status == 2);
    EXPECT_TRUE(records::unit_run_flags.interstage_step_done);
  }
}

// Status 0 alone does not mean that a vessel was chosen: with the selection switched off it is 0
// as well, and only the type code tells the difference.
TEST(InterstageVessel, IsNotChosenForEveryUnit) {
  Status status;
  define_two_stages();
  records::stage_data.stage.low.load = 99;
  unit::select_interstage_vessel(status);
  EXPECT_EQ(status, 3);
  define_two_stages();
  records::refrigerant_selection.code = 6;
  unit::select_interstage_vessel(status);
  EXPECT_EQ(status, 1);
  define_two_stages();
  records::stage_data.stage.high.interstage_cooler_select = false;
  unit::select_interstage_vessel(status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(records::component_definitions.interstage_cooler.type_code, "none");
}

TEST(OilSeparatorNumber, LiesBetweenOneAndTheCompressors) {
  // The number is raised from 0.5 to 1, kept at 2 and cut from 5 to the 3 compressors.
  for (const auto& [given, used] : {std::pair{0.5f, 1.0f}, {2, 2}, {5, 3}}) {
    define_two_stages();
    records::stage_data.stage.high.number_of_compressors = 3;
    records::stage_data.stage.high.oil_separator_number = given;
    unit::select_oil_separator(screw::SeparatorMode::select, Stage::high);
    EXPECT_EQ(records::stage_data.stage.high.oil_separator_number, used);
  }
}

/// The compressor's own outline, clockwise from the cold end.
void draw_compressor_envelope() {
  // Each pair is the evaporating, then the condensing temperature, so the outline reaches from -50
  // to 25 and from -5 to 60.
  const records::TemperaturePair corners[10] = {{-50, 20}, {-30, 50}, {-10, 60}, {10, 60}, {25, 40},
                                                {10, 0},   {-20, -5}, {-40, -5}, {-50, 0}, {-50, 15}};
  std::copy(std::begin(corners), std::end(corners), records::operating_limits.store.high.corner);
}

TEST(PackageEnvelope, WarnsOfPointsOutside) {
  struct Case {
    const char* about;
    Int kind, type_code;
    const char* length;
    Real te, tc;
    bool warning;
    int points;
  };
  // The same point, -10/50.5, is too hot for kind 8 and allowed for kind 13, so the limits must
  // follow the kind.
  const Case cases[] = {
      {"plate chiller, no warning", 4, 3, "S", -70, 80, false, 4},
      {"shell-and-tube chiller inside", 8, 3, "S", -10, 35, false, 7},
      {"too hot", 8, 3, "S", -10, 50.5f, true, 7},
      {"three kelvins more for the other one", 13, 3, "S", -10, 50.5f, false, 7},
      {"too cold", 8, 33, "S", -36, 35, true, 10},
      {"long screw", 8, 44, "L", -10, 35, false, 10},
      {"tandem screw", 8, 44, "T", -10, 35, false, 10},
      {"screw 45", 8, 45, "S", 21, 35, true, 10},
      {"warm evaporation needs pressure", 9, 3, "S", -5, 12, true, 6},
      {"heat pump chiller inside", 9, 3, "S", -5, 40, false, 6},
      {"no package", 2, 3, "S", -70, 80, false, 0},
      {"package data failed", -8, 3, "S", -70, 80, false, 0},
  };
  for (const Case& c : cases) {
    records::reset_records();
    unit::forget_run_state();
    draw_compressor_envelope();
    records::unit_results.plant.unit_kind = c.kind;
    records::stage_data.stage.high.compressor_type_code = c.type_code;
    records::component_definitions.compressor.high.length_letter = c.length;
    records::unit_equipment.evaporator.saturation_temperature = c.te;
    records::unit_equipment.condenser.saturation_temperature = c.tc;
    unit::check_package_envelope();
    EXPECT_EQ(unit_messages.has(message::unit::outside_chiller_limits), c.warning) << c.about;
    const auto& outline = records::exchanger_results.envelope_te;
    // An entry of -999.9 holds no corner, so this counts the corners drawn; 0 means that no
    // outline was made.
    EXPECT_EQ(std::count_if(std::begin(outline), std::end(outline), [](Real te) { return te != -999.9f; }), c.points)
        << c.about;
  }
}

TEST(Remarks, OfPlateExchangersStandBehindTheMessages) {
  records::reset_records();
  unit::forget_run_state();
  auto& evaporator = records::component_definitions.exchanger.evaporator;
  evaporator.type_code = "EPHE";
  evaporator.construction = Construction::plate;
  evaporator.route = records::Route::plate;
  auto& lines = records::exchanger_data.position.evaporator.remark_lines;
  for (int i = 0; i < 9; ++i) lines[i] = "remark " + std::to_string(i + 1);
  auto& texts = records::slot_record(records::message_slot::evaporator).free_text;
  // Entries 0 to 28 are taken, which leaves three for nine remarks: 1 and 2 get an entry each, and
  // of 3 to 9 only the last remains in entry 31.
  for (int i = 0; i < 29; ++i) texts[i] = "used";
  unit::collect_remarks();
  EXPECT_EQ(texts[28], "used");
  EXPECT_EQ(texts[29], "remark 1");
  EXPECT_EQ(texts[30], "remark 2");
  EXPECT_EQ(texts[31], "remark 9") << "the last one takes what has no room";

  // The nine remark lines are still in the records and entry 31 is free again, so only the changed
  // construction can keep it blank.
  evaporator.construction = Construction::shell_and_tube;
  texts[31] = "";
  unit::collect_remarks();
  EXPECT_TRUE(texts[31].blank()) << "shell-and-tube exchangers have none";
}

}  // namespace
