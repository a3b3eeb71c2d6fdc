// A reciprocating ammonia unit over grids of operating points.

#include "unit/table/tabulation.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>
#include <vector>

#include "auxfluids/brines.h"
#include "base/quantity_units.h"
#include "platform/channels.h"
#include "records/data_folder.h"
#include "records/instances.h"
#include "records/messages.h"
#include "requests/cycle_step.h"
#include "tests/file_texts.h"
#include "tests/slot_messages.h"
#include "unit/run_state.h"
#include "unit/table/tabulation_columns.h"
#include "unit/table/tabulation_header.h"

using unit::Axis;

namespace {

namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;

/// What a project file would bring back.
struct Project {
  // The initialisers copy the global records at the moment a Project is constructed, so `project =
  // {}` takes a fresh snapshot of whatever the test has set up by then.
  records::StageData stages = records::stage_data;
  records::ComponentDefinitions definitions = records::component_definitions;
  records::TwoPhaseDuty evaporator = records::unit_equipment.evaporator, condenser = records::unit_equipment.condenser;
  records::UnitResults results = records::unit_results;
};
Project project;

// Puts the snapshot back over the global records and answers 0 for success. The tabulation
// settings are no part of the snapshot: they are emptied, not restored.
Status load_project() {
  records::stage_data = project.stages;
  records::component_definitions = project.definitions;
  records::unit_equipment.evaporator = project.evaporator;
  records::unit_equipment.condenser = project.condenser;
  records::unit_results = project.results;
  records::tabulation_settings = {};
  return 0;
}

/// The numbers of each row behind the last heading's underline, or of each block's.
std::vector<std::vector<double>> rows() {
  std::vector<std::vector<double>> found;
  bool in_rows = false;
  for (const auto& line : lines_of("tabulat.tmp")) {
    if (line.find("----") != line.npos) {
      // Rows start only after an underline and stop at a blank line, so the heading of a following
      // block is never read as numbers.
      in_rows = true;
    } else if (line.empty()) {
      in_rows = false;
    } else if (in_rows) {
      std::istringstream text(line);
      auto& row = found.emplace_back();
      // Extraction stops at the first word that is no number, so a failed point gives a short row:
      // "-120.0     ERROR - ..." becomes {-120}. Numbers that open a comment, as in "100. 50./",
      // are still taken, so a row can also be longer than its columns.
      for (double value; text >> value;) row.push_back(value);
    }
  }
  return found;
}

// Gives each test the same plant, a KRD 108 S at 1460 rpm, on freshly reset records. A test
// changes records and axes first and calls run() after that, because run() takes the snapshot to
// which reload_project later returns.
class Tabulation : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    unit::forget_run_state();
    base::active_unit_system = 0;
    records::poller_state.program_name = "Kivanta";
    records::settle_data_folder();
    auto& compressor = records::component_definitions.compressor.high;
    compressor.family_code = "KRD";
    compressor.model_number = "108";
    compressor.length_letter = "S";
    auto& stage = records::stage_data.stage.high;
    // Shaft speed is held in revolutions per second: 1460 / 60 = 24.33.
    stage.shaft_speed = 1460 / 60.0f;
    stage.suction_superheat = 5;
    stage.suction_line_loss = 0;
    unit::reload_project = load_project;
  }
  // Both hooks are globals that outlive a test. A reload outside this fixture now fails with 2,
  // and a set-up function replaced by a test is exchanged for the real one again.
  void TearDown() override {
    unit::reload_project = [] { return Status(2); };
    unit::tabulation_set_up = unit::set_up_unit;
  }

  // Replaces the whole setting of the axis, so fields not named here fall back to their defaults.
  // The kind matters for the two medium axes, where it selects which quantity is varied.
  static void vary(Axis axis, Real start, Real step, Int count, Int kind = 0) {
    unit::settings_of(axis) = {.active = true, .start = start, .step = step, .count = count, .kind = kind};
  }

  /// Computes the table as the server does; answers the number of calls.
  static int run(bool resumable, Status expected = 0) {
    // The snapshot must come before the set-up and the first step, since either may change the
    // records that a reload has to bring back.
    project = {};
    auto& flags = records::unit_run_flags;
    flags = {};
    flags.resumable_run = resumable;
    flags.resume_point = -1;
    EXPECT_EQ(unit::set_up_unit(unit::SetupStep::begin), 0);
    Status status = 0;
    int calls = 0;
    do {
      Real elapsed = 0;
      requests::take_cycle_step(elapsed, status);
      ++calls;
    } while (status == 0 && !flags.cycle_done && calls < 10000);
    // The loop ends on a status other than 0, when the cycle reports that it is done, or after
    // 10000 calls, which keeps a run that makes no progress from hanging the test.
    EXPECT_EQ(status, expected);
    return calls;
  }
};

}  // namespace

TEST_F(Tabulation, answers_each_point_and_ends_where_the_unit_cannot_be_set_up) {
  // The counter is static because the lambda captures nothing and can reach only variables of
  // static duration.
  static int answered = 0;
  unit::answer_point = [] { ++answered; };
  vary(Axis::evaporating, 0, -10, 2);
  run(false);
  // TearDown() does not touch this hook, so it is cleared here; otherwise later tests would go on
  // counting.
  unit::answer_point = nullptr;
  EXPECT_EQ(answered, 2);

  // The set-up hook fails with 2, while the table itself is expected to end with 1 and a message.
  // TearDown() puts the real function back.
  unit::tabulation_set_up = [](unit::SetupStep) { return Status(2); };
  run(false, 1);
  EXPECT_TRUE(records::unit_messages.has(records::message::unit::table_not_read));
}

TEST_F(Tabulation, computes_each_point_as_a_unit_of_its_own) {
  // Two condensing temperatures, 25 and 35, times four evaporating ones, 20, 10, 0 and -10, make
  // eight points. The evaporating temperature runs fastest, and 20/25 is left out, so seven rows
  // remain and the second block starts at index 3.
  vary(Axis::condensing, 25, 10, 2);
  vary(Axis::evaporating, 20, -10, 4);
  run(false);
  const auto at_once = lines_of("tabulat.tmp");
  const auto table = rows();
  // 20/25 °C is too close for a compressor.
  const double evaporating[] = {10, 0, -10, 20, 10, 0, -10};
  ASSERT_EQ(table.size(), std::size(evaporating));
  for (std::size_t i = 0; i < table.size(); ++i) EXPECT_EQ(table[i][0], evaporating[i]);
  // The export holds one line for each row and no heading, so its line count equals the number of
  // rows.
  EXPECT_EQ(lines_of("tab_export.tmp").size(), table.size());

  // More calls than rows show that a resumable run really returns between steps. The axes are not
  // set again, so this run relies on their outlasting the first one, although load_project()
  // empties the settings.
  EXPECT_GT(run(true), 7);
  EXPECT_EQ(lines_of("tabulat.tmp"), at_once) << "step by step";

  records::tabulation_settings = {};
  records::stage_data.stage.high.evaporating_temperature = 0;
  records::stage_data.stage.high.condensing_temperature = 35;
  run(false);
  const auto& stage = records::stage_data.stage.high;
  // Row 5 is the point 0/35: three rows at 25 °C, then 20, 10 and 0 at 35 °C. The same point
  // computed without a table must agree within the rounding of the printed figures, one decimal
  // here and two for the COP.
  EXPECT_NEAR(table[5][1], stage.cooling_capacity, 0.051);
  EXPECT_NEAR(table[5][2], stage.shaft_power, 0.051);
  EXPECT_NEAR(table[5][3], stage.condenser_duty, 0.051);
  EXPECT_NEAR(table[5][4], stage.cop, 0.0051);
}

TEST_F(Tabulation, begins_each_temperature_with_full_load) {
  // With start and count both 0, the load falls from 100 by the step for as long as it stays
  // positive: 100, 70, 40, 10. The load runs fastest, so the list begins anew at the second
  // evaporating temperature.
  vary(Axis::load, 0, 30, 0);
  vary(Axis::evaporating, -10, 5, 2);
  run(false);
  const auto table = rows();
  const double loads[] = {100, 70, 40, 10, 100, 70, 40, 10};
  ASSERT_EQ(table.size(), std::size(loads));
  for (std::size_t i = 0; i < table.size(); ++i) EXPECT_EQ(table[i][0], loads[i]);
  EXPECT_NEAR(table[1][1], 0.7 * table[0][1], 0.1);
}

TEST_F(Tabulation, tells_how_parallel_compressors_share_a_part_load) {
  records::stage_data.stage.high.number_of_compressors = 2;
  records::unit_results.part_load.high.load = 75;
  vary(Axis::load, 0, 25, 0);
  run(false);
  std::string comments;
  // The share of the two compressors is the last nine characters of a line, "100. 50./" for
  // example. For two equal machines 75 % is 100 and 50, 50 % is 100 and 0, and 25 % is 50 and 0.
  for (const auto& line : lines_of("tabulat.tmp"))
    if (line.ends_with('/')) comments += line.substr(line.size() - 9);
  EXPECT_EQ(comments, "100. 50./100.  0./ 50.  0./") << "at 75, 50 and 25 %";
}

/// A chiller that cools glycol to ever higher temperatures, with cold and with warm cooling water.
TEST_F(Tabulation, varies_the_media_of_both_exchangers) {
  auto& entries = records::component_definitions.exchanger;
  entries.evaporator.type_code = "EFLA";
  entries.evaporator.model = "513040";
  entries.condenser.type_code = "CSHA";
  entries.condenser.model = "413040";
  auto& glycol = records::unit_equipment.evaporator;
  glycol = {.number = 1, .medium = 202, .companion_value = 50, .fouling = 1e-4f, .flow_kind = flow_kind::volume};
  glycol.inlet_temperature = 4;
  // The flow is the unknown on both sides, because the table prescribes the outlet temperatures
  // and the inlets are fixed.
  glycol.rating_unknown = unknown::flow;
  glycol.definition_selector = records::defined_by::companion;
  auto& water = records::unit_equipment.condenser;
  water = {.number = 1, .medium = 200, .fouling = 1e-4f, .flow_kind = flow_kind::volume};
  water.inlet_temperature = 15;
  water.rating_unknown = unknown::flow;
  records::stage_data.stage.high.suction_superheat = 0;
  constexpr Int outlet = 2;
  // Glycol outlets of -8, -4 and 0 run fastest, within water outlets of 20 and 35. Rows i and i -
  // 3 therefore share a glycol outlet and differ in the water only.
  vary(Axis::evaporator_medium, -8, 4, 3, outlet);
  vary(Axis::condenser_medium, 20, 15, 2, outlet);
  run(true);
  const auto table = rows();
  ASSERT_EQ(table.size(), 6u);
  for (std::size_t i = 0; i < 6; ++i) {
    const auto& row = table[i];
    const double glycol_outlet = row[2], flow = row[3];
    EXPECT_EQ(glycol_outlet, -8 + 4 * double(i % 3)) << "0 °C is a temperature too";
    // Density and heat capacity are taken at the mean of inlet and outlet; for an outlet of -8
    // that is (4 - 8) / 2 = -2 °C.
    auxfluids::MediumProperties mean{.medium = 202, .temperature = Real(4 + glycol_outlet) / 2, .companion = 50};
    EXPECT_EQ(auxfluids::find_medium_properties(mean), 0);
    // Heat balance of the glycol: the printed flow is in m3/h, so dividing by 3600 gives m3/s and
    // the product comes out in kW, compared within 1 %.
    EXPECT_NEAR(row[1], flow / 3600 * mean.density * mean.heat_capacity * (4 - glycol_outlet), 0.01 * row[1]);
    if (i % 3 > 0) {
      EXPECT_GT(row[1], table[i - 1][1]);
    }
    if (i >= 3) {
      EXPECT_LT(row[4], table[i - 3][4]) << "warm water costs power";
    }
  }
}

TEST_F(Tabulation, says_which_point_failed_and_goes_on) {
  // The points are -120, which no compressor here can reach, and 0. The failed one must leave its
  // own line and not stop the next.
  vary(Axis::evaporating, -120, 120, 2);
  run(true);
  const auto lines = lines_of("tabulat.tmp");
  EXPECT_EQ(lines[lines.size() - 2], "            -120.0     ERROR - Compressor (2)");
  EXPECT_GT(rows().back()[1], 300);
}

TEST_F(Tabulation, reports_what_it_can_not_read_or_write) {
  vary(Axis::evaporating, -10, 5, 2);
  unit::reload_project = [] { return Status(2); };
  run(true, 1);
  EXPECT_TRUE(unit_messages.has(message::unit::table_not_read));

  // Resets the records with their messages and brings back the working reload hook, so the second
  // half does not see the first failure.
  SetUp();
  vary(Axis::evaporating, -10, 5, 2);
  // A directory of the same name makes the export impossible to open for writing. A file left by
  // an earlier test has to go first, or the directory could not be created.
  std::filesystem::remove("tab_export.tmp");
  std::filesystem::create_directory("tab_export.tmp");
  run(true, 2);
  EXPECT_TRUE(unit_messages.has(message::unit::table_not_written));
  std::filesystem::remove("tab_export.tmp");
}

TEST_F(Tabulation, heads_the_columns_with_what_they_show) {
  struct Case {
    const char* about;
    std::initializer_list<Axis> axes;
    Int kind;  // of the medium's axis
    bool exchangers, pressures;
    Int unit_system;
    const char* heading;
  };
  // clang-format off
  const Case cases[] = {
      {"evaporating", {Axis::evaporating}, 0, false, false, 0,
       "T-evap.(d.C)   Qe(kW)    N(kW)      Qc(kW)     COP   comm."},
      {"condensing, American", {Axis::condensing}, 0, false, false, 2,
       "T-cond.(d.F)   Qe(TR)    N(BHP)     Qc(kBTU/h) COP   comm."},
      {"pressures", {Axis::condensing, Axis::evaporating}, 0, false, true, 0,
       "P-evap.(b_a)   Qe(kW)    N(kW)      Qc(kW)     COP   comm."},
      {"load", {Axis::load}, 0, false, false, 0,
       "Part load(%)   Qe(kW)    N(kW)      Qc(kW)     COP   comm."},
      {"load, with exchangers", {Axis::load}, 0, true, false, 0,
       "Part load(%)   Qe(kW)    Tout(d.C) flow(m3/h)  COP   comm."},
      {"outlet of the condenser's medium decides, not the load", {Axis::load, Axis::condenser_medium}, 2, true, true, 0,
       "T-cond.(d.C)   Qe(kW)    Tout(d.C) flow(m3/h)  COP   comm."},
      {"flow of the evaporator's medium", {Axis::evaporating, Axis::evaporator_medium}, 3, true, false, 0,
       "T-evap.(d.C)   Qe(kW)    flow(m3/h)Tout(d.C)   COP   comm."},
      {"no exchanger, no medium", {Axis::evaporating, Axis::evaporator_medium}, 1, false, false, 0,
       "T-evap.(d.C)   Qe(kW)    N(kW)      Qc(kW)     COP   comm."},
  };
  // clang-format on
  for (const auto& c : cases) {
    // Without this, the axes of the previous case would stay active and decide the heading.
    records::tabulation_settings = {};
    for (Axis axis : c.axes) vary(axis, 0, 1, 2, c.kind);
    records::component_definitions.exchanger.evaporator.type_code =
        records::component_definitions.exchanger.condenser.type_code = c.exchangers ? "OEVA" : "";
    // With exchangers the two middle columns show the medium. In the cases with a medium axis the
    // varied quantity comes first: kind 2 gives Tout then flow, kind 3 gives flow then Tout.
    records::unit_equipment.evaporator.rating_unknown = unknown::outlet;
    records::unit_equipment.condenser.rating_unknown = unknown::flow;
    records::unit_results.switches.pressure_mode = c.pressures;
    base::active_unit_system = c.unit_system;
    Text<68> heading, underline;
    unit::build_table_heading(heading, underline);
    EXPECT_EQ(heading.view(), c.heading) << c.about;
    EXPECT_EQ(underline.view(), std::string(heading.view().size(), '-')) << c.about;
  }
}

TEST_F(Tabulation, lists_what_all_points_have_in_common) {
  auto& definitions = records::component_definitions;
  auto& low = definitions.compressor.low;
  low.family_code = "NRV";
  low.model_number = "163";
  low.length_letter = "H";
  low.drive_letter = records::drive::male;
  low.compressor_kind = records::CompressorKind::screw;
  low.drive_class = records::DriveClass::male;  // hides the drive
  low.port_mode = records::PortMode::fixed;
  records::stage_data.stage.low.port_number = 2;
  records::stage_data.stage.low.fixed_volume_ratio = 3.5f;
  records::stage_data.stage.low.economizer_mode = records::economizer::closed;
  definitions.repeat_switch.high = true;
  // The count is fractional, and the expected list has two rank lines for the high stage: 2.7 is
  // cut to 2, not rounded to 3.
  definitions.repeat_count.high = 2.7f;
  for (auto& stored : records::stored_compressors.high) stored.compressor = definitions.compressor.high;
  records::unit_results.part_load.high.start_order[0] = 2;
  definitions.exchanger.evaporator.type_code = "OEVA";
  definitions.exchanger.evaporator.model = "2530D";
  records::unit_equipment.evaporator.rating_unknown = unknown::outlet;
  records::unit_equipment.evaporator.inlet_temperature = -30;
  // Stored in m3/s and listed in m3/h: 0.01 * 3600 = 36.0. The inlet temperature of -30 is missing
  // from the list, as it is the quantity varied by the axis below.
  records::unit_equipment.evaporator.flow = 0.01f;
  vary(Axis::evaporator_medium, -40, 5, 2, 1);

  platform::open_channel(85, "conditions.txt", platform::Opening::any);
  // Starting from 9 shows that the call itself sets the status to 0.
  Status status = 9;
  unit::write_operating_conditions(85, status);
  // The channel is closed before the file is read back, so that everything written has reached it.
  platform::close_channel(85);
  EXPECT_EQ(status, 0);
  const auto lines = lines_of("conditions.txt");
  EXPECT_EQ(records::tabulation_settings.line_count, Int(lines.size()));
  const std::vector<std::string> expected = {
      "          High Stage compressor type   KRD",
      "          rank  2 - KRD 108 S",
      "          rank  2 - KRD 108 S",
      "          refrigerant                  R 717",
      "          compressor load             %  100.0",
      "          condensing  temperature deg.C   35.0",
      "          suction     line loss       K    0.0",
      "          discharge   line loss       K    0.0",
      "          total suction superheat     K    5.0",
      "          suction line  superheat     K    0.0",
      "          condenser liquid subcool.   K    2.0",
      "",
      "          Low Stage compressor type    NRV 163 H",
      "          port number                        2",
      "          internal volume ratio            3.5",
      "          number of compressors           1.00",
      "          compressor load             %  100.0",
      "          drive shaft speed         RPM 1200.0",
      "          suction     line loss       K    0.5",
      "          discharge   line loss       K    0.0",
      "          total suction superheat     K    8.0",
      "          suction line  superheat     K    0.0",
      "          intermed. temp. difference  K    2.0",
      "          oil cooling system   refrig. cooling",
      "          economiser type               closed",
      "          Evaporator type              OEVA 2530D",
      "          brine flow rate          m3/h   36.0",
  };
  EXPECT_EQ(lines, expected);
}
