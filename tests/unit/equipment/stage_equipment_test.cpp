/*
 * Takes one rated high stage through the steps that choose its motor, oil separator, economizer
 * and oil cooler. A test calls define() or one of its variants, then rate() for the cycle, and
 * then run_pass(), which repeats take_equipment_step until the stage reports its pass as done. All
 * of them work on the global records, to which the fixture's references point, so changes made
 * between rate() and run_pass() reach the selection without a new rating. The last test goes
 * through compute_unit instead.
 */
#include "unit/equipment/stage_equipment.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>

#include "models/definition_check.h"
#include "records/data_folder.h"
#include "records/exchanger_data.h"
#include "records/instances.h"
#include "requests/cycle_step.h"
#include "requests/unit_computation.h"
#include "tests/file_texts.h"
#include "tests/slot_messages.h"
#include "unit/compressors/shaft_speeds.h"
#include "unit/run_state.h"
#include "unit/setup/unit_setup.h"

namespace {

using records::EquipmentRound;
using records::Stage;

// Index of the two sides in the arrays of an oil cooler's duty.
constexpr int oil_side = 0, coolant_side = 1;

namespace selection = records::selection;
namespace economizer = records::economizer;
namespace oil_cooling = records::oil_cooling;

/// A single-stage ammonia unit at -10/35 °C with a motor, rated; its equipment is still to be chosen.
class StageEquipment : public testing::Test {
 protected:
  struct Machine {
    const char *family, *model, *length, *drive;
    Real motor_power;
    Int poles;
  };
  static constexpr Machine piston = {"KRD", "108", "S", "", 75, 4};
  static constexpr Machine screw = {"NRV", "163", "H", "M", 132, 2};

  void define(const Machine& machine) {
    records::reset_records();
    unit::forget_run_state();
    // Needed after each reset, since one test points the data path to a copy of its own.
    records::settle_data_folder();
    // Makes each call stop after a step, which is what lets run_pass() count calls.
    records::unit_run_flags.resumable_run = true;
    auto& definition = records::component_definitions.compressor.high;
    definition.family_code = machine.family;
    definition.model_number = machine.model;
    definition.length_letter = machine.length;
    definition.drive_letter = machine.drive;
    stage.suction_superheat = 5;
    stage.suction_line_loss = 0;
    stage.motor_defined = true;
    // Nothing is selected by default; the define_ variants below switch on what they need.
    stage.oil_cooler_selection = selection::none;
    stage.economizer_selection = selection::none;
    motor.line_frequency = 50;
    motor.pole_number = machine.poles;
    motor.rated_power = machine.motor_power;
    motor.motor_number = motor.start_mode = 1;
    motor.drive_letter = records::transmission::direct;
    auto& water = records::stage_data.duty.oil_cooler.high;
    water.medium[coolant_side] = 200;
    water.inlet_temperature[coolant_side] = 25;
    water.outlet_temperature[coolant_side] = 30;
    water.fouling[coolant_side] = 2e-4f;
  }

  void define_water_cooled_screw() {
    // define() resets all records, so it has to come before the settings of this variant.
    define(screw);
    stage.oil_cooling_mode = oil_cooling::water;
    stage.oil_cooler_selection = selection::select;
  }
  void define_screw_with_exchangers() {
    define_water_cooled_screw();
    stage.economizer_mode = economizer::closed;
    stage.economizer_approach = 5;
    stage.economizer_selection = selection::select;
  }

  void rate() {
    Text<128> message;
    // The definition is checked before the set-up, and a refusal prints its message.
    ASSERT_EQ(models::check_compressor_definition(records::refrigerant_selection.designation, Stage::high, message), 0)
        << message.view();
    ASSERT_EQ(unit::set_up_unit(unit::SetupStep::begin), 0);
    records::unit_run_flags.resume_point = -1;
    // The limit turns a rating that never finishes into an ordinary test result instead of a hang.
    for (int calls = 0; calls < 200 && !records::unit_run_flags.cycle_done; ++calls) {
      Status status;
      requests::take_cycle_step(records::unit_loop_state.cycle_elapsed, status);
      ASSERT_EQ(status, 0);
    }
  }

  /// Runs one pass and answers how many calls it took; 200 = it did not end.
  static int run_pass(EquipmentRound round, Int from = 50) {
    auto& flags = records::unit_run_flags;
    flags.resume_point = from;
    // A flag left from an earlier pass would end the loop below at once, with no call made.
    flags.stage_pass_done = flags.motor_step_done = flags.interstage_step_done = flags.selection_pending = false;
    int calls = 0;
    Status status = 0;
    // Ends on a failing status too, so a low count alone does not prove success; the tests look at
    // the chosen equipment as well.
    while (calls < 200 && !flags.stage_pass_done && status == 0) {
      unit::take_equipment_step(round, 1, status);
      ++calls;
    }
    return calls;
  }

  // These refer to the global records of the high stage and show each change as soon as a step
  // makes it.
  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageMotorRecord& motor = records::exchanger_data.motor.high;
  const records::MotorResult& motor_result = records::unit_results.motor_result.high;
  const records::ExchangerEntry& economizer = records::component_definitions.economizer.high;
  const records::ExchangerEntry& oil_cooler = records::component_definitions.oil_cooler.high;
};

TEST_F(StageEquipment, OfAReciprocatingCompressor) {
  define(piston);
  rate();
  // The counts are exact here, so adding, merging or splitting a step changes them. The pass of
  // the stage starts at resume point 50, that of the unit at 61.
  EXPECT_EQ(run_pass(EquipmentRound::high), 7);
  EXPECT_EQ(run_pass(EquipmentRound::unit, 61), 4);
  // Together with the efficiency this gives the shaft power: 70.15 * 0.9506 is about 66.7 kW,
  // below the rated 75.
  EXPECT_NEAR(motor_result.line_power, 70.15, 0.1);
  EXPECT_NEAR(motor_result.efficiency, 95.06, 0.05);
  EXPECT_NEAR(motor_result.rated_current, 132.6, 0.2);
  // With a single stage the plant's line power is that of its motor.
  EXPECT_NEAR(records::unit_results.plant.line_power, 70.15, 0.1);
  EXPECT_EQ(records::oil_equipment_results.separator.high.designation, "TRZN 3206D");
  EXPECT_NEAR(records::stage_data.cycle.high.cover_cooling_flow, 1.023e-4, 1e-6);
  EXPECT_GT(records::exchanger_data.sound.high.total_power_level, 100);
  EXPECT_FALSE(std::filesystem::exists("H_vessels.log")) << "nothing was selected that writes a log";
}

TEST_F(StageEquipment, OfAScrewWithVesselEconomizer) {
  define(screw);
  stage.economizer_mode = economizer::open;
  stage.economizer_selection = selection::select;
  rate();
  // A bound, not an exact count: a pass that gets stuck would return 200.
  EXPECT_LT(run_pass(EquipmentRound::high), 20);
  EXPECT_EQ(economizer.type_code, "ESEP");
  EXPECT_EQ(economizer.model, "271000");
  EXPECT_NEAR(records::unit_equipment.economizer.high.capacity, 53.1, 0.5);
  EXPECT_NEAR(motor_result.line_power, 122.2, 0.5);
  EXPECT_EQ(records::oil_equipment_results.separator.high.designation, "TRK 4123/2716D1");
  EXPECT_NEAR(records::oil_equipment_results.separator.high.load, 31.1, 0.5);
  EXPECT_EQ(records::oil_equipment_results.separator.high.nozzle_text, "DN65");
  EXPECT_NE(text_of("H_vessels.log").find("ESEP-411200 : may be used"), std::string::npos);
}

TEST_F(StageEquipment, OfAScrewWithExchangers) {
  define_screw_with_exchangers();
  rate();
  EXPECT_LT(run_pass(EquipmentRound::high), 30);
  EXPECT_EQ(economizer.model, "161860");
  const auto& cooled = records::unit_equipment.economizer.high;
  // The chosen exchanger must deliver the liquid temperature that the cycle was rated with, or
  // cycle and equipment would describe different plants.
  EXPECT_NEAR(cooled.outlet_temperature, stage.economizer_liquid_temperature, 0.2);
  EXPECT_NEAR(cooled.overall_k, 1350, 40);
  EXPECT_NEAR(cooled.saturation_temperature, 2.5, 0.3);
  EXPECT_EQ(oil_cooler.type_code, "XOCS");
  EXPECT_EQ(oil_cooler.model, "212440");
  // A water-cooled oil cooler keeps its duty in the stage data, one cooled by refrigerant in the
  // unit equipment.
  const auto& oil = records::stage_data.duty.oil_cooler.high;
  EXPECT_NEAR(oil.capacity, 67.7, 1);
  EXPECT_NEAR(oil.outlet_temperature[oil_side], 48.8, 0.3);
  EXPECT_NEAR(oil.overall_k, 271, 8);
  EXPECT_EQ(oil.medium[oil_side], stage.oil_number);
  // The fouling given by the user in define() has to survive the selection.
  EXPECT_NEAR(oil.fouling[coolant_side], 2e-4, 1e-7);
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::slow_water)) << "slow water";
}

TEST_F(StageEquipment, TheOptionsOfAPlantChooseOtherOilCoolers) {
  const struct {
    // The first case takes another type through the route and accepts any model of it, hence the
    // null. The second switches to the plant's own list, where exactly one model must result.
    Int route, own_list;
    const char *type, *model;
  } cases[] = {{3, 0, "XOAS", nullptr}, {0, 1, "XOCS", "323040"}};
  std::filesystem::remove_all("data");
  std::filesystem::copy(DATA_FOLDER, "data");
  // The list names 161260 first, but 323040 is expected: the order alone does not decide, the
  // cooler must also manage the duty. The 212440 of the ordinary selection is not in the list and
  // so cannot be the result.
  std::ofstream("data/boilcool.vs2") << "COMPRESSOR 163\nR717 XOCS 161260 323040\nREST XOCS 413040\n";
  for (const auto& [route, own_list, type, model] : cases) {
    define_water_cooled_screw();
    records::poller_state.options.oil_cooler_route = route;
    records::poller_state.options.list_file_switch = own_list;
    rate();
    // define() settles the folder anew for each case, so the copy has to be named after it. Set
    // here, after rate(), it applies to the selection only.
    records::poller_state.data_path = "./data/";
    EXPECT_LT(run_pass(EquipmentRound::high), 40);
    EXPECT_EQ(oil_cooler.type_code, type);
    EXPECT_TRUE(model ? oil_cooler.model == model : !oil_cooler.model.blank())
        << oil_cooler.model.view() << text_of("H_vessels.log");
    const auto& oil = records::stage_data.duty.oil_cooler.high;
    EXPECT_GE(oil.capacity, stage.oil_cooler_capacity * 0.99);
    // Oil may reach the compressor at most 0.3 K warmer than the rating assumed.
    EXPECT_LE(oil.outlet_temperature[oil_side], stage.oil_inlet_temperature + 0.3);
  }
}

TEST_F(StageEquipment, OilCooledByBoilingRefrigerant) {
  define(screw);
  stage.oil_cooling_mode = oil_cooling::refrigerant;
  stage.oil_cooler_selection = selection::select;
  rate();
  EXPECT_LT(run_pass(EquipmentRound::high), 30);
  EXPECT_EQ(oil_cooler.type_code, "EOCR");
  EXPECT_EQ(oil_cooler.model, "214510") << text_of("H_vessels.log");
  const auto& duty = records::unit_equipment.oil_cooler.high;
  EXPECT_NEAR(duty.capacity, stage.oil_cooler_capacity, 0.1);
  // The refrigerant boils at about the condensing temperature, which limits how cold the oil can
  // get.
  EXPECT_GE(duty.saturation_temperature, stage.condensing_temperature - 0.2);
  EXPECT_EQ(duty.outlet_temperature, stage.oil_inlet_temperature);
}

/// Condenser and oil cooler of these packages share one water pump.
TEST_F(StageEquipment, AnOilCoolerThatTakesMorePressureThanTheCondenserGetsLessWater) {
  define_water_cooled_screw();
  rate();
  // Set after the rating, so only the choice of equipment sees the package with its common pump.
  records::unit_results.plant.unit_kind = 8;
  records::unit_equipment.condenser.pressure_drop = 0.46f;  // a quarter of what the cooler takes
  EXPECT_LT(run_pass(EquipmentRound::high), 40);
  const auto& duty = records::stage_data.duty.oil_cooler.high;
  // The water was to leave at 30 °C. From 25 to 35 it warms by 10 K instead of 5, so the same heat
  // takes half the flow, and the pressure drop falls well below the 4 * 0.46 = 1.84 of the full
  // flow.
  EXPECT_NEAR(duty.outlet_temperature[coolant_side], 35, 0.2);
  EXPECT_LT(duty.pressure_drop[coolant_side], 4 * 0.46);
  EXPECT_FALSE(oil_cooler.model.blank()) << text_of("H_vessels.log");
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::outlet_adjusted));
}

TEST_F(StageEquipment, EndsWhateverIsAskedFor) {
  struct Case {
    const char* about;
    // Applied between rating and selection, so the steps also meet states that a rating would not
    // leave behind.
    std::function<void(records::StageRecord&)> change;  // of the rated stage
    const char *economizer, *oil_cooler;                // models
    std::function<bool()> told;                         // what the user hears of it
  };
  const Case cases[] = {
      {"equipment of other stages' kind",
       [](auto& s) { s.economizer_selection = s.oil_cooler_selection = selection::none; }, "", "", [] { return true; }},
      {"part load without a full-load run", [](auto& s) { s.load = 60; }, "", "",
       [] {
         // One cause is told in three places: to the oil cooler, to the economizer and to the
         // stage.
         return high_oil_cooler_messages.has(message::oil_cooler::none_preselected) &&
                high_economizer_messages.has(message::economizer::none_preselected) &&
                high_stage_messages.has(message::stage::no_economizer_selected);
       }},
      {"a stopped compressor", [](auto& s) { s.load = 0.5f; }, "", "",
       [] { return text_of("H_vessels.log").find("stopped compressor - no oil cooler") != std::string::npos; }},
      {"an economizer mode without economizer", [](auto& s) { s.economizer_mode = 3; }, "", "212440",
       [] { return true; }},
      {"oil that needs no cooling", [](auto& s) { s.oil_cooler_capacity = s.oil_cooler_capacity_min_load = 0.04f; },
       "161860", "", [] { return high_oil_cooler_messages.has(message::oil_cooler::not_needed); }},
      {"no data of the oil", [](auto& s) { s.oil_number = 1000; }, "161860", "",
       [] { return high_oil_cooler_messages.has(message::oil_cooler::no_oil_data); }},
      {"water warmer than the oil",
       [](auto&) {
         // The oil leaves its cooler at about 49 °C in the test with exchangers, so water that
         // enters at 55 cannot cool it.
         records::stage_data.duty.oil_cooler.high.inlet_temperature[coolant_side] = 55;
         records::stage_data.duty.oil_cooler.high.outlet_temperature[coolant_side] = 60;
       },
       "161860", "", [] { return high_oil_cooler_messages.has(message::oil_cooler::coolant_too_warm); }},
      {"water that gets colder",
       [](auto&) { records::stage_data.duty.oil_cooler.high.outlet_temperature[coolant_side] = 20; }, "161860", "",
       [] { return high_oil_cooler_messages.has(message::oil_cooler::coolant_cools_down); }},
      {"more oil heat than any cooler takes", [](auto& s) { s.oil_cooler_capacity = 5000; }, "161860", "",
       [] {
         // Both messages must appear: that nothing was selected, and the hint to compute the
         // cooler another way.
         return high_oil_cooler_messages.has(message::oil_cooler::none_selected) &&
                high_oil_cooler_messages.has(message::oil_cooler::compute_as_subcooler);
       }},
      {"an unknown way of oil cooling", [](auto& s) { s.oil_cooling_mode = 7; }, "161860", "", [] { return true; }},
      {"a condenser warmer than the oil should get",
       [](auto& s) {
         // Oil at 30 °C is colder than the condensing temperature of 35, which refrigerant boiling
         // at that level cannot achieve.
         s.oil_cooling_mode = oil_cooling::refrigerant;
         s.oil_inlet_temperature = 30;
       },
       "161860", "", [] { return high_oil_cooler_messages.has(message::oil_cooler::condenser_too_warm); }},
      {"any model", [](auto& s) { s.economizer_selection = s.oil_cooler_selection = selection::also_select; }, "161860",
       "212440", [] { return high_economizer_messages.has(message::economizer::not_standard); }},
  };
  for (const Case& c : cases) {
    // Starts afresh for each row, because the previous change went into the shared records.
    define(screw);
    stage.economizer_mode = economizer::closed;
    stage.economizer_approach = 5;
    stage.economizer_selection = selection::select;
    stage.oil_cooling_mode = oil_cooling::water;
    stage.oil_cooler_selection = selection::select;
    rate();
    c.change(stage);
    // The main point of the table: both passes must come to an end whatever the state, and a stuck
    // one would count 200 calls.
    EXPECT_LT(run_pass(EquipmentRound::high), 60) << c.about;
    EXPECT_LT(run_pass(EquipmentRound::unit, 61), 60) << c.about;
    // An empty string in the row means that no model may be left in the record.
    EXPECT_EQ(economizer.model, c.economizer) << c.about;
    EXPECT_EQ(oil_cooler.model, c.oil_cooler) << c.about << "\n" << text_of("H_vessels.log");
    EXPECT_TRUE(c.told()) << c.about;
  }
}

TEST_F(StageEquipment, OneCallDoesAllWhenTheRunIsNotResumable) {
  define_screw_with_exchangers();
  rate();
  // Switched off only after the rating. The single call must then choose the same models as the
  // stepwise pass does.
  records::unit_run_flags.resumable_run = false;
  EXPECT_EQ(run_pass(EquipmentRound::high), 1);
  EXPECT_EQ(economizer.model, "161860");
  EXPECT_EQ(oil_cooler.model, "212440");
}

TEST_F(StageEquipment, AnUnwritableFolderFailsTheUnitWithAReason) {
  define(piston);
  rate();
  std::filesystem::remove("H_vessels.log");
  // A folder of the same name keeps the log from being opened for writing.
  std::filesystem::create_directory("H_vessels.log");  // in the way of the log
  records::unit_run_flags.resumable_run = true;
  // The step is called by hand because run_pass() returns only the number of calls and keeps the
  // status to itself.
  records::unit_run_flags.resume_point = 50;
  Status status = 0;
  unit::take_equipment_step(EquipmentRound::high, 1, status);
  // Removes the folder so that later tests can write their log again.
  std::filesystem::remove("H_vessels.log");
  EXPECT_EQ(status, 1);
  // The pass must count as done even on failure, otherwise a caller that waits for this flag would
  // go on calling.
  EXPECT_TRUE(records::unit_run_flags.stage_pass_done);
  EXPECT_TRUE(unit_messages.has(message::unit::file_in_use));
}

/// Three equal compressors at 80 %: two run at full load, the third takes the rest.
TEST_F(StageEquipment, CompressorsThatShareALoadStayOneStage) {
  define(screw);
  stage.number_of_compressors = 3;
  // 80 % of three compressors is 240 % of one: two at 100 and the third at 40.
  records::unit_results.part_load.high.load = 80;
  stage.economizer_mode = economizer::closed;
  stage.economizer_approach = 5;
  stage.economizer_selection = selection::select;
  stage.oil_cooling_mode = oil_cooling::water;
  stage.oil_cooler_selection = selection::select;
  Text<128> message;
  ASSERT_EQ(models::check_compressor_definition(records::refrigerant_selection.designation, Stage::high, message), 0);
  // The whole computation runs here instead of rate() and run_pass(), because the load is divided
  // among the compressors within it.
  ASSERT_EQ(requests::compute_unit(requests::RunMode::server), 0);
  // The division must not remain in the record: the stage still reports three compressors at 80 %,
  // not the two or the one of a partial run.
  EXPECT_EQ(stage.number_of_compressors, 3);
  EXPECT_EQ(stage.load, 80);
  // 453.4 is the capacity of one compressor at full load, so the stage has to reach about 1088.
  EXPECT_NEAR(stage.cooling_capacity, 0.8 * 3 * 453.4, 5);
  // The water carries the oil's heat away, so the condenser gets the cooling capacity plus the
  // shaft power less that part.
  EXPECT_NEAR(stage.condenser_duty, stage.cooling_capacity + stage.shaft_power - stage.oil_cooler_capacity, 3);
  EXPECT_NEAR(motor_result.line_power, stage.shaft_power / 0.957, 2);
  // The same models as for a single compressor at full load: the one running at 40 % must not
  // decide the size.
  EXPECT_EQ(economizer.model, "161860");
  EXPECT_EQ(oil_cooler.model, "212440");
}

}  // namespace
