/*
 * Tests the choice of plate-and-shell oil coolers, which are rated by an external program. A small
 * shell script takes the place of that program: it reads the number of plates from the input file
 * and writes temperatures and pressure drops to VAHT_OUT.XML. The selection rates the sizes in
 * turn, logs a verdict on each and leaves the chosen one in the exchanger entry, the duty and the
 * position record. Everything passes through global records and files in the working directory, so
 * the fixture has to prepare and clear both around a test.
 */
#include "screw/equipment/plate_and_shell_oil_cooler.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "exchanger/outside/plate_and_shell_route.h"
#include "exchanger/selection/selection_files.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "screw/run_state.h"
#include "tests/slot_messages.h"

namespace selection = records::selection;
using namespace screw;
using records::MessageKind;
using records::Stage;
namespace fs = std::filesystem;

namespace {

using exchanger::candidate_file;
using exchanger::read_candidate;
using exchanger::selection_log;

// Indices into the two-element arrays of the duty. With refrigerant cooling the oil moves to the
// second side, so oil_side fits the liquid-cooled tests only.
constexpr int oil_side = 0, coolant_side = 1;

struct PlateOilCooler : testing::Test {
  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageCycleRecord& cycle = records::stage_data.cycle.high;
  records::SinglePhaseDuty& duty = records::stage_data.duty.oil_cooler.high;
  records::ExchangerEntry& entry = records::component_definitions.oil_cooler.high;
  // The program goes into this folder and its data one level below, in DATA, which is the path
  // handed over in the records.
  const fs::path base = fs::current_path() / "plate_programs";
  // A value that none of the tests expects, so a status of 0 has to come from the call.
  Status status = 9;

  void SetUp() override {
    records::reset_records();
    forget_run_state();
    fs::create_directories(base / "DATA");
    records::poller_state.data_path = (base / "DATA/").string();
    platform::open_channel(selection_log, "log.txt", platform::Opening::any);
    platform::open_record_channel(candidate_file, "candidates", platform::Opening::any, 14000);
    auto& compressor = records::component_definitions.compressor.high;
    compressor.family_code = "NRV";
    compressor.model_number = "283";
    compressor.length_letter = "S";  // 116 or 146 plates
    stage.oil_cooler_selection = selection::select;
    stage.oil_cooler_capacity = 200;
    stage.oil_flow = 0.004f;
    stage.oil_inlet_temperature = 45;
    cycle.discharge_temperature = 80;
    cycle.suction_pressure = 3e5f;
    cycle.discharge_pressure = 13.5e5f;
    duty.medium[coolant_side] = 200;
    duty.flow_kind[oil_side] = duty.flow_kind[coolant_side] = records::flow_kind::volume;
    duty.inlet_temperature[coolant_side] = 25;
    duty.outlet_temperature[coolant_side] = 35;
    // The coolant's temperatures are given, 25 to 35 °C, and its flow is left for the rating to
    // find.
    duty.rating_unknown[coolant_side] = records::unknown::flow;
    // The oil stands on side 1, or on side 2 when refrigerant cools it.
    duty.heat_capacity[oil_side] = duty.heat_capacity[coolant_side] = 2;
    duty.density[oil_side] = duty.density[coolant_side] = 850;
    duty.conductivity[oil_side] = duty.conductivity[coolant_side] = 0.13f;
    duty.viscosity[oil_side] = duty.viscosity[coolant_side] = 0.02f;
    // A program whose coolers cool the oil by 1 K for each 4 plates.
    install(
        "plates=`sed -n 's/.*<plates> *\\([0-9]*\\).*/\\1/p' $1`\n"
        "echo \"<outlet_temperature>$((80 - plates / 4))</outlet_temperature>\" > VAHT_OUT.XML\n"
        "echo '<inlet_temperature>80</inlet_temperature>' >> VAHT_OUT.XML\n"
        "echo '<saturation_temperature>30</saturation_temperature>' >> VAHT_OUT.XML\n"
        "echo '<pressure_drop>40</pressure_drop>' >> VAHT_OUT.XML\n"
        "echo '<pressure_drop>20</pressure_drop>' >> VAHT_OUT.XML\n");
  }
  void TearDown() override {
    platform::close_channel(selection_log, platform::Closing::discard);
    platform::close_channel(candidate_file, platform::Closing::discard);
    fs::remove_all(base);
    // The exchange files lie in the working directory, outside base, and are removed by name.
    // Removing a file that was not written is no error, which matters where the program did not
    // run.
    fs::remove("VAHT_INP.XML");
    fs::remove("VAHT_OUT.XML");
  }
  // Writes the commands as a shell script under the name of the real program, so the tests need a
  // system that runs such scripts whatever the file's extension. The stream is a temporary and
  // closes at the end of its statement, before the file is made executable and started.
  void install(const std::string& commands) {
    const fs::path program = base / "Vahterus_XML.exe";
    std::ofstream(program) << "#!/bin/sh\n" << commands;
    fs::permissions(program, fs::perms::owner_all);
  }
  // Returns the log from its beginning, lines of earlier selections included. Tests that select
  // more than once therefore search it for a phrase instead of comparing the whole.
  std::string log() const {
    platform::rewind_channel(selection_log);
    std::string line, all;
    while (platform::read_line(selection_log, line) == 0) all += line + "\n";
    return all;
  }
  Int last_record() const {
    Int number = 0;
    read_candidate(1, number);
    return number;
  }
  bool warning(Int number) const {
    return records::message_is_set(records::message_slot::high_stage_oil_cooler, MessageKind::warning, number);
  }
  bool done() const { return records::unit_run_flags.oil_cooler_done.high; }
};

}  // namespace

// The script divides in whole numbers: 116 plates give 80 - 29 = 51 °C, 146 plates give 80 - 36 =
// 44 °C. With 46 °C wanted, the first size is too small and the second is chosen.
TEST_F(PlateOilCooler, TheFirstSizeThatCoolsEnough) {
  stage.oil_inlet_temperature = 46;
  select_liquid_cooled_oil_cooler(Stage::high, status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(entry.type_code, "XWKE");
  EXPECT_EQ(entry.model, "3");
  // Half the number of plates: 146/2 = 73.
  EXPECT_EQ(records::exchanger_data.position.oil_cooler.high.channel_number[0], 73);
  EXPECT_EQ(duty.outlet_temperature[oil_side], 44);
  EXPECT_FLOAT_EQ(duty.flow[oil_side], 0.004f);
  EXPECT_EQ(duty.medium[oil_side], 351);
  EXPECT_EQ(log(),
            "XWKE-3116 :   oil temp.- out higher than wanted -  51.0 ( 46.0) deg.C\n"
            "XWKE-3146 :   chosen !    - oil temp-out (appr.) =   44 deg.C\n");
  // Two candidates, in records 2 and 3 behind the counter in record 1.
  EXPECT_EQ(last_record(), 3);
  EXPECT_FALSE(high_oil_cooler_messages.has(message::oil_cooler::none_fits));
  EXPECT_TRUE(done());

  // The chosen one comes back although a later one was rated after it.
  stage.oil_inlet_temperature = 55;
  select_liquid_cooled_oil_cooler(Stage::high, status);
  EXPECT_EQ(duty.outlet_temperature[oil_side], 51);
  EXPECT_EQ(records::exchanger_data.position.oil_cooler.high.channel_number[0], 58);
  EXPECT_NE(log().find("XWKE-3146 :   may be used - oil temp"), std::string::npos);
}

TEST_F(PlateOilCooler, NoneFits) {
  // Colder than the 44 °C that the larger standard size reaches.
  stage.oil_inlet_temperature = 36;
  select_liquid_cooled_oil_cooler(Stage::high, status);
  EXPECT_EQ(status, 0);
  EXPECT_TRUE(entry.type_code.blank());
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::none_fits));
  EXPECT_TRUE(done());

  stage.oil_cooler_selection = selection::also_select;  // any size: the largest one does
  select_liquid_cooled_oil_cooler(Stage::high, status);
  // 111 channels are 222 plates, which the script cools to 80 - 55 = 25 °C. The size is outside
  // the standard ones, hence the other message, and the refusal of the first selection is
  // withdrawn.
  EXPECT_EQ(records::exchanger_data.position.oil_cooler.high.channel_number[0], 111);
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::not_standard));
  EXPECT_FALSE(high_oil_cooler_messages.has(message::oil_cooler::none_fits));
}

TEST_F(PlateOilCooler, GivenCoolerIsOnlyRated) {
  // With keep and an empty entry there is nothing to rate. The step still ends, with a message.
  stage.oil_cooler_selection = selection::keep;
  select_liquid_cooled_oil_cooler(Stage::high, status);
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::none_preselected));
  EXPECT_TRUE(done());
  entry.type_code = "XWKE";
  entry.model = "3";
  // Type and model do not tell the size; the 73 channels do, and lead to XWKE-3146.
  records::exchanger_data.position.oil_cooler.high.channel_number[0] = 73;
  select_liquid_cooled_oil_cooler(Stage::high, status);
  EXPECT_FALSE(high_oil_cooler_messages.has(message::oil_cooler::none_preselected));
  EXPECT_EQ(entry.model, "3");
  EXPECT_EQ(duty.outlet_temperature[oil_side], 44);
  EXPECT_NE(log().find("XWKE-3146 :   exchanger fixed !"), std::string::npos);
}

TEST_F(PlateOilCooler, CooledByRefrigerant) {
  // At 35 °C condensing the oil gets 5 K warmer than with the 30 °C that the wanted outlet needs.
  stage.condensing_temperature = stage.condensing_bubble = 35;
  // The script answers 51 and 44 °C, and the 5 K bring them to 56 and 49 °C. Against 50 °C the
  // first fails and the second is chosen.
  stage.oil_inlet_temperature = 50;
  select_refrigerant_cooled_oil_cooler(Stage::high, status);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(entry.type_code, "EWKE");
  EXPECT_EQ(entry.medium_name_1, " R 717");
  EXPECT_EQ(log(),
            "EWKE-3116 :   oil temp.- out higher than wanted -  56.0 ( 50.0) deg.C\n"
            "EWKE-3146 :   chosen !    - oil temp-out (appr.) =   49 deg.C\n");
  // Equal to the wanted oil temperature, which is already refused: oil cannot be cooled down to
  // the temperature of the refrigerant that condenses at it.
  stage.condensing_bubble = 50;
  select_refrigerant_cooled_oil_cooler(Stage::high, status);
  EXPECT_NE(log().find("oil temp. < condensing temp. - impossible"), std::string::npos);
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::none_fits));
}

TEST_F(PlateOilCooler, Refusals) {
  struct Case {
    const char* about;
    // A plain function pointer, so the lambdas capture nothing and reach the test through the
    // argument.
    void (*change)(PlateOilCooler&);
    Status status;
    Int warning;
  };
  // Status 4 covers three impossible sets of temperatures, and the warning number tells which.
  // Equality counts too: oil wanted at 25 °C is refused with coolant entering at 25 °C. A missing
  // program gives status 0, just as a search without a result does.
  const Case cases[] = {
      {"compressor without such coolers",
       [](PlateOilCooler&) { records::component_definitions.compressor.high.model_number = "163"; }, 1, 0},
      {"coolant gets colder", [](PlateOilCooler& t) { t.duty.outlet_temperature[coolant_side] = 20; }, 4, 8},
      {"coolant warmer than the wanted oil", [](PlateOilCooler& t) { t.stage.oil_inlet_temperature = 25; }, 4, 9},
      {"coolant warmer than the gas", [](PlateOilCooler& t) { t.duty.outlet_temperature[coolant_side] = 85; }, 4, 10},
      {"program missing", [](PlateOilCooler& t) { fs::remove_all(t.base); }, 0, 0},
      {"no candidate file", [](PlateOilCooler&) { platform::close_channel(candidate_file); }, 3, 0},
  };
  for (const auto& c : cases) {
    // The framework calls SetUp and TearDown once per test, so the loop calls them itself for each
    // row. Both therefore run twice in a row at the ends of the loop and have to stand that.
    SetUp();
    c.change(*this);
    select_liquid_cooled_oil_cooler(Stage::high, status);
    EXPECT_EQ(status, c.status) << c.about;
    for (const Int number : {8, 9, 10}) EXPECT_EQ(warning(number), number == c.warning) << c.about;
    // Holds for refusals as well: whatever the reason, the step must count as finished.
    EXPECT_TRUE(done()) << c.about;
    TearDown();
  }
}
