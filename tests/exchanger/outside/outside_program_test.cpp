/*
 * Runs the routes that hand a rating to a separate program, with small shell scripts in place of
 * the real programs. A route writes its question to a file in the working directory, starts the
 * program found beside the data folder and reads the answer file back into the records. The tests
 * install a script with a canned answer, call the route, then check status, messages, the question
 * asked and the values stored. Without an installed script the same calls show how a missing
 * program is reported.
 */
#include "exchanger/outside/outside_program.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "exchanger/common/element_file.h"
#include "exchanger/common/positions.h"
#include "exchanger/outside/evaporative_condenser.h"
#include "exchanger/outside/plate_and_shell_route.h"
#include "exchanger/run_state.h"
#include "records/instances.h"
#include "records/message_register.h"
#include "records/oil_equipment_results.h"
#include "tests/file_texts.h"
#include "tests/slot_messages.h"

namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;
using namespace exchanger;
namespace fs = std::filesystem;

namespace {

constexpr int cooled_side = 0, heated_side = 1;

/// A folder with a data folder in it; programs beside the data folder count as installed.
class OutsidePrograms : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    forget_run_state();
    // Removes what an interrupted run may have left, since a script still lying there would count
    // as an installed program.
    fs::remove_all(base);
    fs::create_directories(base / "DATA");
    records::poller_state.data_path = (base / "DATA/").string();
    auto& evaporator = records::component_definitions.exchanger.evaporator;
    evaporator.type_code = "EWKE";
    evaporator.model = "3";
    auto& duty = records::unit_equipment.evaporator;
    duty.number = 1;
    duty.medium = 200;
    duty.flow_kind = flow_kind::volume;
    duty.capacity = 209.5f;
    duty.inlet_temperature = 12;
    duty.outlet_temperature = 7;
    // The flow is left open, so it has to come out of capacity and temperatures.
    duty.rating_unknown = unknown::flow;
    duty.saturation_temperature = 4;
  }
  void TearDown() override {
    fs::remove_all(base);
    // The transfer files lie in the working directory, outside the base folder, and need removing
    // by name.
    for (const char* file : {"VAHT_INP.XML", "VAHT_OUT.XML", "BALT_INP.XML", "BALT_OUT.XML"}) fs::remove(file);
  }

  /// Installs a program that leaves these lines as its answer.
  void install(const char* program, const std::string& answer_file, const std::string& lines) {
    // The script fails unless its first argument names an existing file, so an answer also proves
    // that the question was written beforehand. The lines have to end with a line break, because
    // the closing EOF must stand alone on its line.
    const fs::path path = base / program;
    std::ofstream(path) << "#!/bin/sh\ntest -f \"$1\" || exit 1\ncat > " << answer_file << " <<EOF\n"
                        << lines << "EOF\n";
    fs::permissions(path, fs::perms::owner_all);
  }

  const fs::path base = fs::current_path() / "outside_programs";
};

TEST_F(OutsidePrograms, MissingOneIsSaidAndChangesNothing) {
  EXPECT_FALSE(plate_and_shell_available());
  // A copy of the whole duty, compared bytewise below: a rating that did not take place must not
  // alter any of it.
  const records::TwoPhaseDuty before = records::unit_equipment.evaporator;
  Status status = -1;
  rate_plate_and_shell(Position::evaporator, status);
  EXPECT_EQ(status, program_missing);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::program_failed));
  EXPECT_EQ(records::slot_record(records::message_slot::evaporator).free_text[0],
            "ERROR - plate-and-shell program not installed: exchanger not rated");
  EXPECT_EQ(std::memcmp(&before, &records::unit_equipment.evaporator, sizeof before), 0);

  rate_evaporative_condenser(EvaporativeMode::rate, status);
  EXPECT_EQ(status, program_missing);
  EXPECT_TRUE(condenser_messages.has(message::evaporator::program_not_run));
  // No program is installed here either, so wrong_input shows that the mode is checked before the
  // program is looked for.
  rate_evaporative_condenser(EvaporativeMode(1), status);
  EXPECT_EQ(status, wrong_input);
}

TEST_F(OutsidePrograms, EvaporatorComesBackRated) {
  // Two pressure drops come back under the same tag and only their order tells them apart: first 4
  // kPa on the refrigerant side, then 30 kPa for the water.
  install("Vahterus_XML.exe", "VAHT_OUT.XML",
          "<capacity>210.0</capacity>\n<saturation_temperature>3.5</saturation_temperature>\n"
          "<inlet_temperature>12.0</inlet_temperature>\n<outlet_temperature>7.0</outlet_temperature>\n"
          "<pressure_drop>4.0</pressure_drop>\n<pressure_drop>30.0</pressure_drop>\n"
          "<coefficient>2500</coefficient>\n<area>20</area>\n<plates>116</plates>\n<margin>5</margin>\n");
  EXPECT_TRUE(plate_and_shell_available());
  Status status = -1;
  rate_plate_and_shell(Position::evaporator, status);
  ASSERT_EQ(status, rated);
  const std::string asked = text_of("VAHT_INP.XML");
  EXPECT_NE(asked.find("<application>evaporator</application>"), std::string::npos);
  EXPECT_NE(asked.find("<mode>design</mode>"), std::string::npos);
  EXPECT_NE(asked.find("<refrigerant>R717</refrigerant>"), std::string::npos);
  const auto& duty = records::unit_equipment.evaporator;
  EXPECT_FLOAT_EQ(duty.saturation_temperature, 3.5f);
  // 209.5 / (4.19 · 5 · 1000) = 0.0100 m³/s, with 5 K between inlet and outlet.
  EXPECT_NEAR(duty.flow, 209.5 / (4.19 * 5 * 1000), 1e-4) << "closed from the heat balance, m³/s";
  // 30 kPa / 9.81 = 3.06 m.
  EXPECT_NEAR(duty.pressure_drop, 3.06, 0.01) << "m of water";
  // 4 kPa at 17.7 kPa/K make about 0.23 K.
  EXPECT_NEAR(duty.refrigerant_temperature_change, 4000 / 17700.0, 0.005) << "R717 at 3.5 °C: 17.7 kPa/K";
  // The model "3" followed by the 116 plates of the answer.
  EXPECT_EQ(result_of(Position::evaporator).model_text, "3116");
  EXPECT_FALSE(evaporator_messages.has(message::evaporator::program_failed));
}

TEST_F(OutsidePrograms, FailuresHaveTheirStatus) {
  Status status = -1;
  install("Vahterus_XML.exe", "VAHT_OUT.XML", "<error>too small</error>\n");
  rate_plate_and_shell(Position::evaporator, status);
  EXPECT_EQ(status, error_in_answer);
  EXPECT_EQ(records::slot_record(records::message_slot::evaporator).free_text[0], "ERROR - too small");

  // This script writes under another name. The answer file of the run before must not be taken for
  // a new answer, or the status would still be error_in_answer.
  install("Vahterus_XML.exe", "elsewhere.tmp", "");
  rate_plate_and_shell(Position::evaporator, status);
  EXPECT_EQ(status, no_answer);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::transfer_file_failed));
  // TearDown does not know this name.
  fs::remove("elsewhere.tmp");

  records::unit_equipment.evaporator.capacity = 0;
  rate_plate_and_shell(Position::evaporator, status);
  EXPECT_EQ(status, wrong_input);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::input));
  rate_plate_and_shell(Position::subcooler, status);
  EXPECT_EQ(status, wrong_input) << "not a refrigerant exchanger";
}

TEST_F(OutsidePrograms, TwoLiquidsAndEvaporativeCondenser) {
  auto& duty = records::stage_data.duty.subcooler;
  duty.medium[cooled_side] = 200;
  duty.medium[heated_side] = 202;
  duty.companion_value[heated_side] = 30;
  duty.flow_kind[cooled_side] = duty.flow_kind[heated_side] = flow_kind::volume;
  duty.flow[cooled_side] = duty.flow[heated_side] = 0.002f;
  duty.inlet_temperature[cooled_side] = 30;
  duty.inlet_temperature[heated_side] = 10;
  duty.outlet_temperature[heated_side] = 18;
  // Each side leaves something different open: the glycol's flow and 8 K rise fix the capacity,
  // and the water's outlet then follows from it.
  duty.rating_unknown[cooled_side] = unknown::outlet;
  duty.rating_unknown[heated_side] = unknown::capacity;
  install("Vahterus_XML.exe", "VAHT_OUT.XML",
          "<capacity>60</capacity>\n<inlet_temperature>30</inlet_temperature>\n"
          "<outlet_temperature>22.8</outlet_temperature>\n<coefficient>3000</coefficient>\n<area>4</area>\n");
  Status status = -1;
  rate_liquid_plate_and_shell(Position::subcooler, status);
  ASSERT_EQ(status, rated);
  EXPECT_NE(text_of("VAHT_INP.XML").find("<capacity>6"), std::string::npos) << "from the glycol's heat balance";
  EXPECT_FLOAT_EQ(duty.capacity, 60);
  // 60 kW / (3000 W/m²K · 4 m²) = 5 K. It follows from coefficient and area, as the end
  // temperatures would give about 12.4 K.
  EXPECT_NEAR(duty.mean_temperature_difference, 5, 1e-4);

  auto& condenser = records::unit_equipment.condenser;
  condenser.capacity = 300;
  // For this route the outlet temperature field carries the wet bulb temperature, as the question
  // checked below shows.
  condenser.outlet_temperature = 21;
  install("BALT.EXE", "BALT_OUT.XML", "<condensing_temperature>33.4</condensing_temperature>\n");
  rate_evaporative_condenser(EvaporativeMode::rate, status);
  EXPECT_EQ(status, rated);
  EXPECT_FLOAT_EQ(condenser.saturation_temperature, 33.4f);
  EXPECT_NE(text_of("BALT_INP.XML").find("<wet_bulb_temperature>21.000</wet_bulb_temperature>"), std::string::npos);
}

}  // namespace
