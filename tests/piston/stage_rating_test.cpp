/*
 * Rates single high-stage compressors and compares capacity, power, efficiencies, corrected loads
 * and error texts with known figures. A test changes the stage record or the refrigerant
 * selection, calls the fixture's rate(), which picks the rating for the family, and reads the
 * results from the same global stage and cycle records. Because these records keep their values
 * between calls, a test that rates several machines either resets them or relies on what the
 * previous call left. The last tests call the efficiency curves and load steps directly, without
 * the fixture.
 */
#include "piston/rating/stage_rating.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <cstring>

#include "piston/rating/bitz_rating.h"
#include "piston/rating/dwu_rating.h"
#include "piston/rating/efficiency_fits.h"
#include "piston/rating/load_steps.h"
#include "records/instances.h"
#include "records/message_texts.h"
#include "refrig/common/fluid_slots.h"
#include "tests/slot_messages.h"

using namespace piston;

namespace {

constexpr Int slot = records::message_slot::high_stage;

/// One high stage with ammonia, -10/35 °C, 5 K superheat, 2 K subcooling, no line losses, 1460 rpm.
class StageRating : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    records::message_register.current_message_slot = slot;
    // Refrigerant, evaporating and condensing temperature are not set here; they come from the
    // defaults of the records. The compressor is not reset either, so a drive letter set in a test
    // holds until that test ends.
    stage = {};
    stage.suction_superheat = 5;
    stage.suction_line_loss = 0;
    // 1460 rpm in revolutions per second.
    stage.shaft_speed = 24.3333f;
  }
  Status rate(std::string_view family, std::string_view model) {
    compressor.family_code = family;
    compressor.model_number = model.substr(0, 3);
    compressor.length_letter = model.size() > 3 ? model.substr(3) : std::string_view();
    const auto& reference = records::stage_aux_records.high;
    // DWU and BITZ have ratings of their own, and BITZ takes no reference record. Any other family
    // goes to the general piston rating, which has to reject names it does not know.
    if (family == "DWU") return rate_dwu(StagePart::high_stage, 0, compressor, stage, cycle, reference);
    if (family == "BITZ") return rate_bitz(StagePart::high_stage, 0, compressor, stage, cycle);
    return rate_piston_stage(StagePart::high_stage, 0, compressor, stage, cycle, reference);
  }
  static std::string text(records::MessageKind kind, Int number) {
    Text<128> text;
    records::find_message_text(slot, Int(kind), number, text);
    return text.str();
  }

  records::CompressorDefinition compressor;
  // Both are references into the global records, so a reset or a rating is visible through them at
  // once.
  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageCycleRecord& cycle = records::stage_data.cycle.high;
};

}  // namespace

TEST_F(StageRating, gives_the_known_figures_of_an_ammonia_compressor) {
  ASSERT_EQ(rate("KRD", "108S"), 0);
  EXPECT_NEAR(cycle.swept_volume_flow, 0.12231, 0.0001);
  EXPECT_NEAR(cycle.volumetric_efficiency, 0.7985, 0.004);
  EXPECT_NEAR(cycle.isentropic_efficiency, 0.7784, 0.004);
  // The figures hang together: 0.12231 times the volumetric efficiency 0.7985 is 0.0977 m³/s drawn
  // in, and at about 2.34 kg/m³ of suction gas that makes 0.228 kg/s.
  EXPECT_NEAR(cycle.mass_flow, 0.22837, 0.001);
  EXPECT_NEAR(stage.cooling_capacity, 253.2, 1.3);
  EXPECT_NEAR(stage.shaft_power, 66.97, 0.3);
  EXPECT_NEAR(cycle.discharge_temperature, 113.7, 0.5);
  EXPECT_NEAR(stage.condenser_duty, 309.3, 1.5);
  EXPECT_NEAR(cycle.discharge_temperature_min_load, 141.5, 0.5);
  EXPECT_NEAR(stage.shaft_power_min_load, 20.6, 0.1);
  EXPECT_EQ(stage.minimum_load, 25);
}

TEST_F(StageRating, finds_the_capacities_of_a_selection) {
  struct Case {
    const char* model;
    Real rpm;
    double capacity, cop;
  };
  // One compressor each, at the speeds of four-, six- and eight-pole motors.
  const Case cases[] = {{"104L", 1460, 160.8, 3.67}, {"106E", 730, 148.35, 3.93}, {"106E", 1460, 296.7, 3.75},
                        {"106L", 970, 160.2, 3.85},  {"108L", 1460, 321.6, 3.74}, {"112E", 730, 296.7, 3.97},
                        {"112L", 970, 320.4, 3.90},  {"116L", 730, 321.6, 3.95},  {"108S", 1460, 253.2, 3.78}};
  for (const auto& c : cases) {
    stage.shaft_speed = c.rpm / 60;
    ASSERT_EQ(rate("KRD", c.model), 0) << c.model;
    // The tolerance is relative, half a percent of the expected value.
    EXPECT_NEAR(stage.cooling_capacity, c.capacity, 0.005 * c.capacity) << c.model << ' ' << c.rpm;
    EXPECT_NEAR(stage.cooling_capacity / stage.shaft_power, c.cop, 0.005 * c.cop) << c.model << ' ' << c.rpm;
  }
}

TEST_F(StageRating, runs_on_whole_cylinders) {
  struct Case {
    const char *family, *model;
    bool single_cylinders;
    Real wanted, load;
    Int cylinders;
    bool corrected;
  };
  // The load moves to what whole cylinders can give: 60 % of four cylinders becomes 3 of 4, or 75
  // %. 50 % of six needs three cylinders, which the 106S reaches only with single cylinders
  // allowed; otherwise it runs on 4 of 6, or 66.7 %. A shift as small as 50.05 to 50 is not
  // reported, and neither is the VLN 4 going to full load.
  const Case cases[] = {
      {"KRD", "104S", false, 60, 75, 3, true},    {"KRD", "104S", false, 50.05f, 50, 2, false},
      {"KRD", "106S", false, 50, 66.7f, 4, true}, {"KRD", "106S", true, 50, 50, 3, false},
      {"KRD", "116L", true, 1, 12.5f, 2, true},   {"VLN", "4", false, 50, 100, 4, false},
  };
  Real last_capacity = 0;
  for (const auto& c : cases) {
    records::reset_records();
    // SetUp also clears load_corrected; a message left from the case before would spoil the cases
    // that expect none.
    SetUp();
    stage.load = c.wanted;
    stage.extended_unload = c.single_cylinders;
    ASSERT_EQ(rate(c.family, c.model), 0) << c.model;
    EXPECT_EQ(stage.load, c.load) << c.model << ' ' << c.wanted;
    EXPECT_EQ(stage.active_cylinders, c.cylinders) << c.model << ' ' << c.wanted;
    EXPECT_EQ(high_stage_messages.has(message::stage::load_corrected), c.corrected) << c.model << ' ' << c.wanted;
    // Neighbouring cases must differ in capacity, which shows that the corrected load reaches the
    // result and is not merely stored.
    EXPECT_NE(stage.cooling_capacity, last_capacity);
    last_capacity = stage.cooling_capacity;
  }
}

TEST_F(StageRating, lets_a_speed_control_follow_the_load) {
  // rate() does not touch the drive letter, so it applies to the later ratings in the loop too.
  compressor.drive_letter = records::drive::converter;
  ASSERT_EQ(rate("KRD", "108S"), 0);
  // The converter replaces the 24.33 of SetUp by 25, that is 1500 rpm, and full capacity is
  // measured there.
  EXPECT_EQ(stage.shaft_speed, 25);
  const Real full = stage.cooling_capacity;
  Real cop = 0;
  for (const Real load : {75.0f, 50.0f, 35.0f, 20.0f, 5.0f}) {
    stage.load = load;
    ASSERT_EQ(rate("KRD", "108S"), 0) << load;
    // stage.load is read after the rating and may differ from the load asked for; capacity has to
    // match the corrected one.
    EXPECT_NEAR(stage.cooling_capacity, full * stage.load / 100, 0.005 * full) << load;
    // 11.667 revolutions per second are 700 rpm, the slowest speed accepted here.
    EXPECT_GE(stage.shaft_speed, 11.667f) << load;
    EXPECT_LE(stage.shaft_speed, 25) << load;
    // The first pass compares with 0 and only proves a positive figure; the real comparison is 50
    // % against 75 %. Lower loads are left out of it.
    if (load >= 50) {
      EXPECT_GT(stage.cooling_capacity / stage.shaft_power, cop) << "slow machines lose less, " << load;
    }
    cop = stage.cooling_capacity / stage.shaft_power;
  }
  // By swept volume alone, 2 of 8 cylinders at 11.667 / 25 of the speed would give 11.7 %; the
  // expected 10.6 % is lower, as the slow machine delivers less for its volume.
  EXPECT_NEAR(stage.load, 10.6, 0.2) << "two cylinders at the slowest speed";
}

TEST_F(StageRating, says_why_it_fails) {
  struct Case {
    const char* about;
    const char *family, *model;
    Int medium;
    Real te, tc, speed;
    Status status;
    Int error;
    const char* text;
  };
  // Status 1 stands for a compressor that is not found, 2 for a point that cannot be rated. Values
  // in the texts are converted or replaced: 0.9 per second prints as 54 RPM, a NaN as xxxxx, and a
  // condensing temperature of 110 prints the limit of 105.0.
  const Case cases[] = {
      {"no such size", "KRD", "108X", 21, -10, 35, 24, 1, 3, "ERROR - compressor unknown !"},
      {"no number", "KRD", "ABC", 21, -10, 35, 24, 1, 3, "ERROR - compressor unknown !"},
      {"too slow", "KRD", "108S", 21, -10, 35, 0.9f, 2, 38,
       "ERROR - speed not defined or too high ( 54 RPM) - please correct !"},
      {"no number for a speed", "KRD", "108S", 21, -10, 35, NAN, 2, 38,
       "ERROR - speed not defined or too high (xxxxx RPM) - please correct !"},
      {"upside down", "KRD", "108S", 21, 35, -10, 24, 2, 5,
       "ERROR - TC < TE ! - check input or 2-stage compressor combination !"},
      {"beyond the refrigerant", "KRD", "108S", 21, -10, 110, 24, 2, 6,
       "ERROR - refrigerant validity limits violated ( 105.0 deg.C) !"},
      {"wrong refrigerant", "KRD", "108S", 14, -10, 35, 24, 2, 39,
       "ERROR - compressor cannot be used with chosen refrigerant ( 14 ) !"},
      {"no curve", "KRD", "188", 11, -10, 35, 15, 2, 9, "ERROR - efficiency computation error ( -10.0 / 35.0 deg.C) !"},
      {"semi-hermetic on ammonia", "BITZ", "4Z", 21, -10, 35, 24, 2, 7, "ERROR - refrigerant unknown ( 21 ) !"},
      {"DWU without a size", "DWU", "6", 21, -10, 35, 24, 1, 3, "ERROR - compressor unknown !"},
  };
  for (const auto& c : cases) {
    // The reset has to come before the assignments, since it would wipe them, and it clears the
    // error of the case before.
    SetUp();
    records::refrigerant_selection.code = c.medium;
    stage.evaporating_temperature = c.te;
    stage.condensing_temperature = c.tc;
    stage.shaft_speed = c.speed;
    EXPECT_EQ(rate(c.family, c.model), c.status) << c.about;
    EXPECT_EQ(text(records::MessageKind::error, c.error), c.text) << c.about;
  }
}

TEST_F(StageRating, never_needs_less_than_a_machine_can) {
  records::refrigerant_selection.code = 6;
  stage.evaporating_temperature = -55;
  EXPECT_NE(rate("KRD", "116S"), 0);
  EXPECT_TRUE(high_stage_messages.has(message::stage::no_power));
  // A part load may only help to form another one.
  stage.load = 50;
  EXPECT_EQ(rate("KRD", "116S"), 0);
  EXPECT_EQ(cycle.isentropic_efficiency, highest_efficiency);

  stage.load = 100;
  stage.evaporating_temperature = -45;
  EXPECT_EQ(rate("BITZ", "4G"), 0);
  EXPECT_LT(cycle.isentropic_efficiency, 0.7) << "far beyond the pressure ratios of its curves";
  // Evaporation stays at -45 from the step above, so the DWU works between -45 and -20.
  stage.condensing_temperature = -20;
  EXPECT_EQ(rate("DWU", "5"), 0);
  EXPECT_LT(cycle.isentropic_efficiency, 0.9) << "a booster, colder than its curves";
}

TEST_F(StageRating, follows_the_curves_of_a_DWU_wherever_it_may_run) {
  // Pairs of refrigerant code and the lowest condensing temperature its curve is followed to. Only
  // the first element names the pair type; the braces after it take it over.
  for (const auto& [medium, coldest] : {std::pair(6, 20), {14, 10}, {15, 10}, {21, 10}}) {
    records::refrigerant_selection.code = medium;
    stage.evaporating_temperature = -30;
    stage.condensing_temperature = Real(coldest);
    // The expected curve is read at -30 itself, so a loss in the suction line must not shift the
    // temperature at which the rating reads it.
    stage.suction_line_loss = 2;
    Efficiencies curve;
    ASSERT_EQ(find_dwu_efficiencies(-30, Real(coldest), medium, curve), 0);
    ASSERT_EQ(rate("DWU", "5"), 0);
    EXPECT_NEAR(cycle.isentropic_efficiency, curve.isentropic, 0.0001) << medium;
    // A hundredth of a degree below the limit another way of finding the efficiency may take over;
    // the result must not jump by more than 0.003.
    stage.condensing_temperature -= 0.01f;
    ASSERT_EQ(rate("DWU", "5"), 0);
    EXPECT_NEAR(cycle.isentropic_efficiency, curve.isentropic, 0.003) << medium << ", a little below its limit";
  }
}

TEST_F(StageRating, passes_through_a_part_load_whose_gas_is_too_hot_to_compute) {
  stage.evaporating_temperature = -50;
  stage.condensing_temperature = -5;
  stage.load = 25;
  // The rating succeeds and says by a message that its minimum-load figures are approximate,
  // instead of failing the whole stage.
  EXPECT_EQ(rate("VLN", "28"), 0);
  EXPECT_TRUE(high_stage_messages.has(message::stage::minimum_load_approximate));
}

TEST_F(StageRating, compresses_a_gas_between_two_pressures) {
  // With this switch the two temperature fields carry pressures and the superheat carries the gas
  // temperature. 30 over 15 bar gives the ratio of 2 below, and as nothing evaporates the cooling
  // capacity is 0.
  records::unit_results.switches.cycle_transfer = true;
  records::refrigerant_selection.code = 71;
  Status status = 0;
  refrig::set_up_fluid(71, status);
  ASSERT_EQ(status, 0);
  stage.evaporating_temperature = 15e5f;  // Pa
  stage.condensing_temperature = 30e5f;
  stage.suction_superheat = 20;  // °C, the gas itself
  ASSERT_EQ(rate("GZA", "28"), 0);
  EXPECT_EQ(cycle.suction_temperature, 20);
  EXPECT_NEAR(cycle.pressure_ratio, 2, 0.001);
  EXPECT_GT(cycle.isentropic_efficiency, 0.4);
  EXPECT_GT(stage.shaft_power, 10);
  EXPECT_EQ(stage.cooling_capacity, 0);
}

TEST_F(StageRating, does_not_depend_on_what_was_rated_before) {
  ASSERT_EQ(rate("KRD", "108S"), 0);
  const records::StageCycleRecord first = cycle;
  records::refrigerant_selection.code = 6;
  stage.evaporating_temperature = -30;
  ASSERT_EQ(rate("VLN", "28"), 0);
  ASSERT_EQ(rate("DWU", "4"), 0);
  // A failing rating is put in on purpose, as it might leave half-filled results behind.
  ASSERT_EQ(rate("KRD", "108X"), 1);
  records::refrigerant_selection.code = 21;
  stage.evaporating_temperature = -10;
  ASSERT_EQ(rate("KRD", "108S"), 0);
  // The bytes are compared, without tolerance: one field carried over from the VLN or DWU would be
  // enough to fail.
  EXPECT_EQ(std::memcmp(&first, &cycle, sizeof first), 0);
}

TEST(BitzEfficiencies, follow_the_pressure_ratio) {
  Status status = 0;
  EXPECT_NEAR(bitz_volumetric_efficiency(6, 5, status), 0.769, 0.001);
  EXPECT_NEAR(bitz_isentropic_efficiency(6, 5, status), 0.687, 0.001);
  EXPECT_EQ(status, 0);
  // Outside the curves the functions return 1 as efficiency and report through the status: 2 for a
  // pressure ratio out of range, 1 for a refrigerant without a curve.
  EXPECT_EQ(bitz_isentropic_efficiency(6, 0.01f, status), 1);
  EXPECT_EQ(status, 2);
  EXPECT_EQ(bitz_volumetric_efficiency(21, 5, status), 1);
  EXPECT_EQ(status, 1);
}

TEST(LoadSteps, of_machines_without_unloading_are_known) {
  records::message_register.current_message_slot = slot;
  const auto noted = [](std::string_view model) {
    Real load = 60;
    Int count = 0;
    find_load_steps(LoadOperation::snap, model, false, load, {}, count);
    EXPECT_EQ(load, 100) << model;
    return high_stage_messages.has(message::stage::no_load_steps);
  };
  for (const char* model : {"3", "5", "4Z", "12"}) EXPECT_FALSE(noted(model)) << model;
  // "40" has to come last: nothing clears the message between the calls, so it would still be
  // found for the models after it.
  EXPECT_TRUE(noted("40"));
}

TEST(LoadSteps, are_listed_as_far_as_there_is_room) {
  Real load = 0;
  std::array<Real, 4> steps = {};
  Int count = 0;
  EXPECT_EQ(find_load_steps(LoadOperation::list, "112", true, load, steps, count), 0);
  // The count stops at the four places of the array. 41.7 is 5 of 12 cylinders.
  EXPECT_EQ(count, 4);
  EXPECT_EQ(steps[3], 41.7f);
  EXPECT_EQ(find_load_steps(LoadOperation::list, "40", false, load, steps, count), 0);
  EXPECT_EQ(count, 1);
  EXPECT_EQ(steps[0], 100);
  // The place was filled by the listing before; a shorter list must overwrite the rest with 0.
  EXPECT_EQ(steps[1], 0);
  load = 49.7f;
  EXPECT_EQ(find_load_steps(LoadOperation::snap, "104", false, load, {}, count), 1);
  EXPECT_EQ(load, 75);
}
