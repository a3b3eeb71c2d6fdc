/*
 * Checks the choice and judgement of oil separators, the validity of an oil and the liquid volume
 * of a thermosyphon for the high stage. Inputs and results travel through global records: a test
 * writes the compressor, stage and cycle, calls a function and reads back the result record, the
 * status or the messages. The fixture puts these records into a known ammonia state before each
 * test, and tests then change single values. Some calls build on the result of the one before, so
 * their order matters.
 */
#include <gtest/gtest.h>

#include "records/instances.h"
#include "records/message_register.h"
#include "records/stored_compressors.h"
#include "refrig/common/fluid_slots.h"
#include "screw/oil/oil_separator.h"
#include "screw/oil/oil_validity.h"
#include "screw/oil/thermosyphon.h"
#include "screw/run_state.h"
#include "tests/slot_messages.h"

using namespace screw;
using records::MessageKind;

namespace {

using records::CompressorKind;
using records::Stage;

// The members are references into the global records, so a write here is what the tested functions
// see. Nothing is restored after a test; the next SetUp clears what was left behind.
struct OilEquipment : testing::Test {
  records::CompressorDefinition& compressor = records::component_definitions.compressor.high;
  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageCycleRecord& cycle = records::stage_data.cycle.high;
  records::OilSeparatorResult& separator = records::oil_equipment_results.separator.high;
  Status status = 9;

  void SetUp() override {
    records::reset_records();
    // Clears state that is kept apart from the records. Both resets have to come before the values
    // below, or they would wipe them.
    forget_run_state();
    use("NRV", "163", "H");
    use_refrigerant(21);
    // An ammonia compressor at -10/+35 °C
    cycle.total_flow = 0.5f;
    cycle.discharge_volume = 0.12f;
    cycle.discharge_pressure = 13.5e5f;
    cycle.discharge_temperature = 80;
    // 5 m³/h, given in m³/s as about 0.00139.
    stage.oil_flow = 5 / 3600.0f;
    stage.oil_separator_number = 1;
  }
  void use(const char* family, const char* number, const char* letter) {
    compressor.family_code = family;
    compressor.model_number = number;
    compressor.length_letter = letter;
    compressor.drive_letter = records::drive::male;
    compressor.compressor_kind = CompressorKind::screw;
  }
  void use_refrigerant(Int code) {
    records::refrigerant_selection.code = code;
    refrig::set_up_fluid(code, status);
  }
  // The record holds a mass flow, so the wanted volume flow in m³/s is divided by the specific
  // volume: 0.1 / 0.12 = 0.833 kg/s. Set the discharge volume before calling this, because a later
  // change of it would change the gas flow too.
  void set_gas_flow(Real flow) { cycle.total_flow = flow / cycle.discharge_volume; }
  bool warns(Int number) const {
    return records::message_is_set(records::message_slot::high_stage, MessageKind::warning, number);
  }
  bool notes(Int number) const {
    return records::message_is_set(records::message_slot::high_stage, MessageKind::note, number);
  }
};

}  // namespace

TEST_F(OilEquipment, CatalogueSeparatorIsTheSmallestThatTakesGasAndOil) {
  struct Case {
    const char* about;
    const char *family, *number, *letter;
    Int refrigerant;
    Real gas, oil;  // m³/s, m³/h
    const char* name;
    // Number of the note that explains a refusal; 0 stands for a row in which a separator is
    // found.
    Int note;
  };
  const Case cases[] = {
      {"first size", "NRV", "81", "", 21, 0.10f, 5, "TRK 4123/2716D1", 0},
      {"second size", "NRV", "81", "", 21, 0.20f, 5, "TRK 4131/3226D2", 0},
      {"more oil than the first one takes", "NRV", "81", "", 21, 0.10f, 10, "TRK 4131/3226D2", 0},
      {"too much gas", "NRV", "81", "", 21, 0.30f, 5, "", 18},
      {"too much oil", "NRV", "81", "", 21, 0.10f, 30, "", 33},
      {"older edition", "NR1", "163", "H", 21, 0.10f, 5, "TRK 4123/2716D1", 0},
      {"long model starts at the second size", "NRV", "202", "L", 21, 0.10f, 5, "TRK 4131/3226D2", 0},
      {"short model", "NRV", "202", "S", 21, 0.10f, 5, "TRK 4131/3226D1", 0},
      {"not offered for R22", "NRV", "202", "S", 6, 0.10f, 5, "TRK 4131/3226D2", 0},
      {"unknown model", "NRV", "164", "H", 21, 0.10f, 5, "", 61},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    use(c.family, c.number, c.letter);
    use_refrigerant(c.refrigerant);
    set_gas_flow(c.gas);
    stage.oil_flow = c.oil / 3600;
    select_catalogue_separator(SeparatorMode::select, Stage::high);
    EXPECT_EQ(separator.designation, c.name);
    // An unknown model sets two notes, 61 and also 18, hence the extra condition. In the other
    // rows just the expected note may be set, and with 0 none of the three.
    for (const Int note : {18, 33, 61}) EXPECT_EQ(notes(note), note == c.note || (c.note == 61 && note == 18)) << note;
    // The check agrees with the choice, as long as nothing changes.
    if (c.note != 0) continue;
    select_catalogue_separator(SeparatorMode::check, Stage::high);
    EXPECT_TRUE(records::oil_equipment_results.separator_fits.high);
    // Ten times the gas, for example 1 m³/s instead of 0.10, while the designation chosen above
    // stays in the record. The check must now complain about that separator and not pick a larger
    // one.
    set_gas_flow(10 * c.gas);
    select_catalogue_separator(SeparatorMode::check, Stage::high);
    EXPECT_TRUE(high_stage_messages.has(message::stage::oil_separator_too_small));
  }
}

// Compares two selections that differ in the discharge temperature. The third carry-over value is
// the sum of the first two, and the limits of 0.1 and 20 catch an error in the units.
TEST_F(OilEquipment, CarryOverIsAFewPartsPerMillion) {
  set_gas_flow(0.1f);
  stage.oil_number = 351;
  select_catalogue_separator(SeparatorMode::select, Stage::high);
  EXPECT_NEAR(separator.load, 65.8, 0.1);
  EXPECT_GT(separator.carry_over[0], 0.1);
  EXPECT_LT(separator.carry_over[2], 20);
  EXPECT_FLOAT_EQ(separator.carry_over[2], separator.carry_over[0] + separator.carry_over[1]);
  // Hotter gas carries more oil vapour.
  const Real cold = separator.carry_over[0];
  // The discharge volume stays at 0.12, so the gas flow is still 0.1 m³/s and the rise comes from
  // the temperature alone.
  cycle.discharge_temperature = 100;
  select_catalogue_separator(SeparatorMode::select, Stage::high);
  EXPECT_GT(separator.carry_over[0], 2 * cold);
  // Without a separator result to work on, the function reports status 2.
  EXPECT_EQ(find_oil_carry_over(Stage::high, 351, {}, 0), 2);
}

// The gas speed is the volume flow over 0.3761: 0.1 m³/s gives 0.27 m/s and passes, while 1 m³/s
// gives 2.66 m/s and raises the message. The second call checks the separator that the first one
// selected.
TEST_F(OilEquipment, SeparatorOfTheSecondBrandIsJudgedByGasSpeed) {
  use("NRV", "233", "L");
  compressor.plate_equipment = "1";
  set_gas_flow(0.1f);
  size_oil_separator(SeparatorMode::select, Stage::high);
  EXPECT_EQ(separator.designation, "TRK 3761D1");
  EXPECT_EQ(separator.number_of_separators, 3);
  EXPECT_NEAR(separator.gas_velocity, 0.1 / 0.3761, 0.001);
  EXPECT_FALSE(high_stage_messages.has(message::stage::oil_separator_gas_flow));
  set_gas_flow(1);
  size_oil_separator(SeparatorMode::check, Stage::high);
  EXPECT_EQ(separator.oversize, 1);
  EXPECT_TRUE(high_stage_messages.has(message::stage::oil_separator_gas_flow));
  use("NRV", "355", "L");
  size_oil_separator(SeparatorMode::select, Stage::high);
  EXPECT_TRUE(high_stage_messages.has(message::stage::no_oil_separator));

  // Model 355 L is still set here, so a value is stored even though no separator was found for it.
  // The expected figure is (53 + 609.8) / 1000 = 0.663.
  store_separator_oil_value(Stage::high);
  EXPECT_NEAR(records::oil_equipment_results.separator_oil_value.high, (53 + 320 * 1.9055) / 1000, 1e-4);
}

TEST_F(OilEquipment, ConnectionFollowsTheGasOfOneVessel) {
  separator.designation = "TRK 4131/3226D2";
  set_gas_flow(0.2f);
  choose_separator_connection(Stage::high);
  EXPECT_EQ(separator.nozzle_text, "DN100");  // 0.1 m³/s · √(8.33/1000) · 3600 = 32.9
  EXPECT_EQ(separator.vessel_count, 2);
  // Ten times the gas would ask for a larger nozzle; the unchanged text shows that the function
  // fills in a nozzle only where none is given.
  set_gas_flow(2);
  choose_separator_connection(Stage::high);
  EXPECT_EQ(separator.nozzle_text, "DN100");  // a text that stands there is kept
  // The text has to be emptied first, or the old DN100 would be kept and hide that this
  // designation yields no connection.
  separator.nozzle_text = "";
  separator.designation = "TRJ 650 X";
  choose_separator_connection(Stage::high);
  EXPECT_TRUE(separator.nozzle_text.blank());
}

// A status of -1 goes with the rows that raise no warning, 0 with those that raise one. A note
// alone, as for oil 372, does not change the status.
TEST_F(OilEquipment, OilMustSuitRefrigerantAndConditions) {
  struct Case {
    const char* about;
    Int oil, refrigerant;
    Real te, concentration;
    Status status;
    Int warning, note;
  };
  const Case cases[] = {
      {"ammonia", 351, 21, -30, 100, -1, 0, 0},
      {"much refrigerant in the oil", 355, 21, -30, 60, 0, 11, 55},
      {"R22", 352, 6, -30, 80, -1, 0, 0},
      {"wrong pair", 352, 14, -30, 100, 0, 14, 0},
      {"for warm evaporators only", 355, 6, -5, 100, 0, 10, 0},
      {"untested refrigerant", 351, 2, -30, 100, 0, 7, 0},
      {"older oil", 310, 21, -30, 100, 0, 8, 0},
      {"oil of the second brand", 372, 21, -30, 100, -1, 0, 20},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    // Starts each row from fresh records, so that a warning of the row before cannot be taken for
    // one of this row.
    SetUp();
    records::refrigerant_selection.code = c.refrigerant;
    stage.oil_number = c.oil;
    stage.evaporating_temperature = c.te;
    stage.oil_concentration = c.concentration;
    stage.oil_inlet_temperature = 45;
    check_oil_validity(OilValidity::stage_oil, 0, Stage::high, status);
    EXPECT_EQ(status, c.status);
    for (const Int number : {7, 8, 10, 11, 14, 79}) EXPECT_EQ(warns(number), number == c.warning) << number;
    for (const Int number : {19, 20, 55, 77}) EXPECT_EQ(notes(number), number == c.note) << number;
    EXPECT_TRUE(records::unit_run_flags.oil_check_done);
  }
  // Here the oil comes as an argument, while the stage record still holds 372 from the last row
  // with its conditions.
  check_oil_validity(OilValidity::given_oil, 351, Stage::high, status);
  EXPECT_EQ(status, -1);
  compressor.compressor_kind = CompressorKind::piston;
  // Cleared by hand, so that the flag proves that the call for a piston compressor sets it as
  // well.
  records::unit_run_flags.oil_check_done = false;
  check_oil_validity(OilValidity::stage_oil, 0, Stage::high, status);
  EXPECT_TRUE(records::unit_run_flags.oil_check_done);
}

TEST_F(OilEquipment, ThermosyphonLiquidOfAllStages) {
  stage.condensing_temperature = 35;
  stage.oil_cooling_mode = records::oil_cooling::refrigerant;
  stage.oil_cooler_capacity = 50;
  // A reference to the record, so each later comparison reads the volume of the latest call.
  const auto& volume = records::exchanger_results.thermosyphon_volume;
  find_thermosyphon_volume(status);
  ASSERT_EQ(status, 0);
  // 50 kW · 300 s / 1124 kJ/kg of liquid with 588 kg/m³
  EXPECT_NEAR(volume, 22.7, 0.3);

  records::component_definitions.repeat_switch.high = true;
  records::component_definitions.repeat_count.high = 2;
  // The repeated compressors are read from their own store, which therefore needs copies of the
  // machine and its stage. Two equal ones double the volume: 2 · 22.7 = 45.4 litres.
  for (auto& stored : records::stored_compressors.high) {
    stored.compressor = compressor;
    stored.stage = stage;
  }
  find_thermosyphon_volume(status);
  EXPECT_NEAR(volume, 45.4, 0.6);
  // One stored compressor at a different load makes the call fail with status 1, and the volume
  // goes to 0 instead of keeping the earlier sum.
  records::stored_compressors.high[1].stage.load = 75;
  find_thermosyphon_volume(status);
  EXPECT_EQ(status, 1);
  EXPECT_EQ(volume, 0);
}
