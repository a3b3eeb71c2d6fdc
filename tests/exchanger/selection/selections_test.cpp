/*
 * Lets the selections pick oil coolers and refrigerant-boiling exchangers from the catalogue, and
 * checks the chosen model, the status and the log. A selection gets a request with candidates and
 * limits, but reads the type code and the duty from the global records and writes the model, the
 * results and a done flag back there. The fixtures therefore reset the records, open the log and
 * candidate channels and fill in a duty before each call. Tests with several cases run `TearDown`
 * and `SetUp` themselves between them, and whatever a case changes in the records has to come
 * after that.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/positions.h"
#include "exchanger/run_state.h"
#include "exchanger/selection/oil_cooler_selection.h"
#include "exchanger/selection/selection_files.h"
#include "exchanger/selection/shell_and_tube_selection.h"
#include "exchanger/single_phase/oil_cooler_train_list.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

// Indices into the two-element arrays of a single-phase duty.
constexpr int oil_side = 0, coolant_side = 1;

namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;
namespace selection = records::selection;

/// Log and candidate file of a selection are open, as a selection of the unit has them.
class Selections : public testing::Test {
 protected:
  // The reset wipes the data path too, so it is set again before anything is read from the
  // catalogue. Both channels have to be open before a selection runs, because it writes to them.
  void SetUp() override {
    records::reset_records();
    forget_run_state();
    records::poller_state.data_path = DATA_FOLDER "/";
    platform::open_channel(selection_log, "selection.log", platform::Opening::any);
    platform::open_record_channel(candidate_file, "candidates", platform::Opening::any, 14000);
  }
  // Both files are discarded, so that the next case searches a log with only its own lines.
  void TearDown() override {
    platform::close_channel(selection_log, platform::Closing::discard);
    platform::close_channel(candidate_file, platform::Closing::discard);
  }
  /// The refrigerant may flow on both sides of an exchanger.
  static void use_refrigerant(Int code) {
    // The fluid is set up with slot 1 current and the result in `slot[0]` is copied to `slot[2]`,
    // so that a rating finds the refrigerant on the other side as well.
    records::refrigerant_selection.code = code;
    auto& media = records::medium_slots;
    media.current_slot = 1;
    Status status;
    refrig::set_up_fluid(code, status);
    media.slot[2] = media.slot[0];
  }
  static std::string log() {
    std::string all, line;
    // Reads from the start, as the selection has left the channel behind its last line. Each line
    // gets its line break back, which lets a test count lines.
    platform::rewind_channel(selection_log);
    while (platform::read_line(selection_log, line) == 0) all += line + "\n";
    return all;
  }
};

class OilCoolerSelections : public Selections {
 protected:
  void SetUp() override {
    Selections::SetUp();
    records::component_definitions.oil_cooler.high.type_code = "XOCS";
    auto& duty = records::stage_data.duty.oil_cooler.high;
    duty.tube_side = 2;
    duty.medium[oil_side] = 999;  // a mineral oil of grade 68
    duty.density[oil_side] = 853;
    duty.heat_capacity[oil_side] = 2.08f;
    duty.conductivity[oil_side] = 0.13f;
    duty.viscosity[oil_side] = 0.0216f;
    duty.fouling[oil_side] = duty.fouling[coolant_side] = 2e-4f;
    duty.medium[coolant_side] = 200;
    duty.flow_kind[oil_side] = duty.flow_kind[coolant_side] = flow_kind::volume;
    duty.flow[oil_side] = 1.736e-3f;
    duty.inlet_temperature[oil_side] = 70.7f;
    duty.inlet_temperature[coolant_side] = 25;
    duty.outlet_temperature[coolant_side] = 30;
    // The oil's outlet and the coolant's flow are to be found from the capacity. The oil carries
    // 1.736e-3 · 853 · 2.08 = 3.08 kW/K, so 64 kW cool it by 20.8 K, from 70.7 to about 49.9 °C.
    duty.rating_unknown[oil_side] = unknown::outlet;
    duty.rating_unknown[coolant_side] = unknown::flow;
  }

  // The order of the patterns matters: they are tried from first to last, and the first that meets
  // capacity and limits is chosen.
  OilCoolerRequest request = {.position = Position::high_oil_cooler,
                              .patterns = {"161860", "211840", "212440", "273040"},
                              .size = {},
                              .capacity = 64,
                              .pressure_limit = 12};
  // These three are references into the global records. They stay bound when `SetUp` resets the
  // records and show whatever the last selection wrote.
  records::SinglePhaseDuty& duty = records::stage_data.duty.oil_cooler.high;
  records::ExchangerEntry& entry = records::component_definitions.oil_cooler.high;
  Logical& done = records::unit_run_flags.oil_cooler_done.high;
};

TEST_F(OilCoolerSelections, TakeTheFirstModelThatDoes) {
  struct Case {
    const char* about;
    // Runs after `SetUp` and before the selection, and may change the request or the records.
    std::function<void(OilCoolerSelections&, OilCoolerRequest&)> change;
    Status status;
    const char *model, *log;
  };
  auto& stage = records::stage_data.stage.high;
  // An empty model means that nothing may be entered, and `log` is only a part of the expected
  // text. A negative pressure limit is one that no candidate can keep. A lone candidate is
  // accepted with status 0 although its capacity is too low, and the log says so.
  const Case cases[] = {
      {"cools enough", [](auto&, auto&) {}, 0, "212440", "XOCS-212440 : chosen ! - capacity: act./wanted :"},
      {"a small one is enough", [](auto&, auto& r) { r.capacity = 30; }, 0, "161860", "XOCS-161860 : chosen !"},
      {"more than any can do", [](auto&, auto& r) { r.capacity = 500; }, selection_status::none_found, "",
       "none selected - no exchanger found"},
      {"a single candidate is taken as it is", [](auto&, auto& r) { r.patterns = {"161860"}; }, 0, "161860",
       "capacity too low - actual/required :"},
      {"the oil may not lose pressure", [](auto&, auto& r) { r.pressure_limit = -0.4f; }, selection_status::none_found,
       "", "pressure loss too high:"},
      {"? fits any character", [](auto&, auto& r) { r.patterns = {"27????"}; }, 0, "273060", "XOCS-273060 : chosen !"},
      {"too long for the room", [](auto&, auto& r) { r.size.largest_length = 2000; }, selection_status::none_found, "",
       "XOCS-212440 : not selectable or physically too big"},
      {"kept because the user says so",
       [&stage](auto&, auto& r) {
         // A kept cooler needs no capacity of its own to be accepted: the same model is too small
         // for these 64 kW when it stands among others.
         stage.oil_cooler_selection = selection::keep;
         r.patterns = {"161860"};
       },
       0, "161860", "XOCS-161860 : exchanger fixed !"},
      {"nothing left to find",
       [](auto&, auto&) { records::stage_data.duty.oil_cooler.high.flow[coolant_side] = 0.003f; },
       selection_status::nothing_to_find, "", "none selected - degree of freedom error"},
      {"plates are selected elsewhere",
       [](auto&, auto&) { records::component_definitions.oil_cooler.high.type_code = "XPHE"; },
       selection_status::none_found, "", "none selected - no exchanger found"},
      {"the older type has a successor",
       [](auto&, auto&) { records::component_definitions.oil_cooler.high.type_code = "SOCW"; }, 0, "212440",
       "XOCC-212440 : chosen !"},
  };
  for (const Case& c : cases) {
    // The framework has already run `SetUp` once, so each round first closes those channels and
    // then starts afresh. The last round's channels are closed by the framework's own `TearDown`.
    TearDown();
    SetUp();
    OilCoolerRequest changed = request;
    c.change(*this, changed);
    Status status = -1;
    select_oil_cooler(changed, status);
    EXPECT_EQ(status, c.status) << c.about;
    EXPECT_EQ(entry.model, c.model) << c.about;
    // The flag says that the selection has ended, not that it found something, so it has to be set
    // after a failure as well.
    EXPECT_TRUE(done) << c.about;
    EXPECT_NE(log().find(c.log), std::string::npos) << c.about << "\n" << log();
  }
}

TEST_F(OilCoolerSelections, TryTenModelsWhenNoneIsNamedAndThoseThatNoneReplaces) {
  // No patterns are given, so the selection has to supply its own. At 5000 kW each of them fails,
  // which forces it through the whole list: one log line for each of ten models and one for the
  // final verdict.
  request.patterns = {};
  request.capacity = 5000;
  Status status;
  select_oil_cooler(request, status);
  EXPECT_EQ(status, selection_status::none_found);
  const std::string tried = log();
  EXPECT_EQ(std::ranges::count(tried, '\n'), 10 + 1) << tried;
  // Small boosters, little water, large screws and the largest
  for (const char* model : {"XOCS-161240", "XOCS-161880", "XOCS-413040", "XOCS-513040"})
    EXPECT_NE(tried.find(model), std::string::npos) << tried;
}

/// Little oil needs a cooler in which it still flows fast enough, a dry cooler's warm glycol needs a large one.
TEST_F(OilCoolerSelections, HaveSizesForEachPlantOfAMiddleScrew) {
  struct Case {
    const char* about;
    const char* compressor;
    Int coolant;
    Real coolant_inlet, oil_flow, oil_inlet, oil_viscosity, capacity;
  };
  constexpr Int water = 200, ethylene_glycol = 202;
  // Both duties bring the oil to about 50 °C. In the first, 0.493e-3 · 853 · 2.08 = 0.875 kW/K and
  // 6.3 kW make 7.2 K below 57.3 °C; in the second, 1.99 kW/K and 49.6 kW make 24.9 K below 74.7
  // °C.
  const Case cases[] = {
      {"ice water on a cool day", "128", water, 15, 0.493e-3f, 57.3f, 0.033f, 6.3f},
      {"cold store with a dry cooler", "133", ethylene_glycol, 35, 1.122e-3f, 74.7f, 0.022f, 49.6f},
  };
  for (const Case& c : cases) {
    TearDown();
    SetUp();
    const auto row = std::ranges::find(standard_oil_coolers.rows, c.compressor, &OilCoolerRow::compressor);
    ASSERT_NE(row, standard_oil_coolers.rows.end());
    // Candidates and type come from the table's own row, so the test fails if a row offers no size
    // that fits its plant. Which size is chosen stays open.
    const auto sizes = standard_oil_coolers.candidates(*row);
    request.patterns.assign(sizes.begin(), sizes.end());
    request.capacity = c.capacity;
    entry.type_code = row->type;
    duty.medium[coolant_side] = c.coolant;
    duty.inlet_temperature[coolant_side] = c.coolant_inlet;
    duty.outlet_temperature[coolant_side] = c.coolant_inlet + 5;
    duty.flow[oil_side] = c.oil_flow;
    duty.inlet_temperature[oil_side] = c.oil_inlet;
    duty.viscosity[oil_side] = c.oil_viscosity;
    Status status = -1;
    select_oil_cooler(request, status);
    EXPECT_EQ(status, 0) << c.about << "\n" << log();
  }
}

TEST_F(OilCoolerSelections, RunInStepsToTheSameResult) {
  Status status;
  select_oil_cooler(request, status);
  // A copy, because `duty` refers to the record that the following `SetUp` clears.
  const records::SinglePhaseDuty at_once = duty;
  const Real area = records::exchanger_results.geometry[result_index(Position::high_oil_cooler)].transfer_area;

  SetUp();
  records::unit_run_flags.resumable_run = true;
  int calls = 0;
  // In a resumable run a call handles one candidate and returns, and `done` tells when to stop.
  // The limit of 100 keeps a selection that never finishes from hanging the test. Four patterns
  // and one call that meets the end of the list make 5.
  while (!done && calls < 100) {
    select_oil_cooler(request, status);
    ASSERT_EQ(status, 0);
    ++calls;
  }
  EXPECT_EQ(calls, 5);  // the larger one is tried too, and the end of the list found
  EXPECT_FALSE(records::unit_run_flags.pending);
  EXPECT_EQ(entry.model, "212440");
  EXPECT_EQ(duty.capacity, at_once.capacity);
  EXPECT_EQ(duty.pass_count, 3);
  EXPECT_EQ(records::exchanger_results.geometry[result_index(Position::high_oil_cooler)].transfer_area, area);
  EXPECT_NE(log().find("XOCS-273040 : may be used"), std::string::npos) << log();
  Int last_record = 0;
  read_candidate(1, last_record);
  EXPECT_EQ(last_record, 5);
}

TEST_F(OilCoolerSelections, AFixedCoolerThatIsTooSmallWarnsTheStage) {
  records::stage_data.stage.high.oil_cooler_selection = selection::keep;
  for (const Real capacity : {64.0f, 30.0f}) {
    SetUp();
    // `SetUp` has just reset the stage data, so the choice to keep the cooler is entered again. At
    // 64 kW this model is too small and the stage is warned; at 30 kW it is enough and no message
    // may appear.
    records::stage_data.stage.high.oil_cooler_selection = selection::keep;
    request.patterns = {"161860"};
    request.capacity = capacity;
    Status status;
    select_oil_cooler(request, status);
    EXPECT_EQ(high_stage_messages.has(message::stage::kept_oil_cooler_too_small), capacity == 64);
  }
}

TEST_F(OilCoolerSelections, TryLongerTrainsBeforeLargerCoolers) {
  records::stage_data.stage.high.oil_coolers_in_series = true;
  // The first model has to be tried as a train of two and then of three before the larger one gets
  // its turn. Two in series do not reach 109 kW and three do, so the second pattern is never
  // chosen.
  request.patterns = {"212440", "273040"};
  request.coolers = 3;
  request.capacity = 109;
  Status status;
  select_oil_cooler(request, status);
  EXPECT_EQ(status, 0) << log();
  EXPECT_EQ(entry.model, "212440");
  EXPECT_EQ(duty.number, 3);
  EXPECT_NE(log().find("XOCS-212440-2:capacity too low"), std::string::npos) << log();
  TrainHeader header;
  ASSERT_EQ(read_train_header(request.position, header), 0);
  // Record 1 is the header and records 2 and 3 are the train of two, so the train of three begins
  // at record 4.
  EXPECT_EQ(header.first_of_group, 4);  // behind the header and the train of two
}

class EconomizerSelections : public Selections {
 protected:
  void SetUp() override {
    Selections::SetUp();
    constexpr Int r717 = 21;
    use_refrigerant(r717);
    records::component_definitions.economizer.high.type_code = "EECA";
    auto& duty = records::unit_equipment.economizer.high;
    duty.number = 1;
    duty.medium = 100 + r717;
    duty.liquid_temperature = duty.inlet_temperature = 33;
    duty.superheat = 8;
    duty.reference_temperature = 35;
    duty.fouling = 5e-5f;
    // 45.6 kW from 0.3679 kg/s are 124 kJ/kg. With about 4.75 kJ/(kg K) for liquid ammonia that is
    // some 26 K, so the liquid leaves at about 7 °C.
    duty.capacity = 45.6f;
    duty.flow_kind = flow_kind::mass;
    duty.flow = 0.3679f;
  }

  ShellAndTubeRequest request = {.position = Position::high_economizer,
                                 .patterns = {"161860", "212460", "323060"},
                                 .size = {},
                                 .pressure_limit = 5,
                                 .wanted_temperature = 1.4f};
  records::TwoPhaseDuty& duty = records::unit_equipment.economizer.high;
  records::ExchangerEntry& entry = records::component_definitions.economizer.high;
};

TEST_F(EconomizerSelections, TakeTheFirstThatBoilsAtThePortPressure) {
  struct Case {
    const char* about;
    Real wanted, pressure_limit;
    Status status;
    const char *model, *log;
  };
  // The refrigerant has to boil at the wanted temperature or warmer. Against liquid leaving at
  // about 7 °C, 1.4 °C allows a wide approach, 4 °C a narrow one that needs more surface, and 7 °C
  // none at all.
  const Case cases[] = {
      {"the smallest", 1.4f, 5, 0, "161860", "EECA-161860 : chosen ! - approx. approach ="},
      {"a closer approach needs a larger one", 4.0f, 5, 0, "212460", "EECA-161860 : cap. too low - approx. approach ="},
      {"warmer than the liquid", 7, 5, selection_status::none_found, "", "none selected - no exchanger found"},
      {"the liquid may not lose pressure", 1.4f, -1, selection_status::none_found, "", "pressure loss too high:"},
  };
  for (const Case& c : cases) {
    TearDown();
    SetUp();
    const auto settings = records::exchanger_engine_settings;
    request.wanted_temperature = c.wanted;
    request.pressure_limit = c.pressure_limit;
    Status status = -1;
    select_shell_and_tube(request, status);
    EXPECT_EQ(status, c.status) << c.about;
    EXPECT_EQ(entry.model, c.model) << c.about;
    EXPECT_NE(log().find(c.log), std::string::npos) << c.about << "\n" << log();
    EXPECT_TRUE(records::unit_run_flags.economizer_done.high) << c.about;
    // The selection may change the engine settings while it rates, but has to put them back on
    // success and on failure alike.
    EXPECT_EQ(records::exchanger_engine_settings.refresh_mode, settings.refresh_mode) << c.about;
    if (c.status != 0) {
      EXPECT_EQ(duty.saturation_temperature, 0) << "nothing of a rejected exchanger stays: " << c.about;
    }
  }
}

class RefrigerantSelections : public Selections {
 protected:
  static constexpr Int r22 = 6;

  /// An exchanger in which R22 boils at `wanted` °C.
  Status select(Position position, std::string_view type, const ModelPatterns& patterns,
                const records::TwoPhaseDuty& duty, Real wanted) {
    // Closes and reopens everything, so one test can call this several times. Refrigerant, type
    // and duty are entered only afterwards, since the reset would wipe them.
    TearDown();
    SetUp();
    use_refrigerant(r22);
    const auto& row = *find_position(position);
    row.entry->type_code = type;
    *row.two_phase_duty = duty;
    Status status = -1;
    select_shell_and_tube(
        {.position = position, .patterns = patterns, .size = {}, .pressure_limit = 6, .wanted_temperature = wanted},
        status);
    return status;
  }

  const records::TwoPhaseDuty liquid = {.number = 1,
                                        .medium = 100 + r22,
                                        .liquid_temperature = 33,
                                        .superheat = 8,
                                        .reference_temperature = 35,
                                        .fouling = 2e-4f,
                                        .capacity = 10,
                                        .flow_kind = flow_kind::mass,
                                        .flow = 1,
                                        .inlet_temperature = 33};
  // The inlet temperature is left out and has to be found: 2e-3 m³/s · 950 kg/m³ · 1.9 kJ/(kg K)
  // are 3.61 kW/K, so oil that gives off 15 kW and leaves at 50 °C enters at about 54.2 °C.
  const records::TwoPhaseDuty oil = {.number = 1,
                                     .medium = 999,
                                     .liquid_temperature = 45,
                                     .superheat = 8,
                                     .fouling = 2e-4f,
                                     .capacity = 15,
                                     .flow_kind = flow_kind::volume,
                                     .flow = 2e-3f,
                                     .outlet_temperature = 50,
                                     .heat_capacity = 1.9f,
                                     .density = 950,
                                     .conductivity = 0.13f,
                                     .viscosity = 0.04f};
};

/// An ample exchanger could boil so warm that its valve had less than 10 K. What counts is where it really boils.
TEST_F(RefrigerantSelections, JudgeTheValveAtTheWantedTemperature) {
  const ModelPatterns economizers = {"513640", "614240"}, coolers = {"325010", "414510"};
  EXPECT_EQ(select(Position::high_economizer, "EECH", economizers, liquid, 22), 0) << log();
  // Only 1.5 K separate this from the accepted case above, with the same candidates and the same
  // duty.
  EXPECT_EQ(select(Position::high_economizer, "EECH", economizers, liquid, 23.5f), selection_status::none_found);
  // Boiling at 45 °C is far warmer than the 23.5 °C refused to the economizer, so the valve's
  // limit must not be applied to this exchanger.
  EXPECT_EQ(select(Position::high_oil_cooler, "EOCR", coolers, oil, 45), 0) << "a thermosiphon has no valve\n" << log();
}

TEST_F(RefrigerantSelections, HaveAnEconomizerForTheLongScrewsOfASize) {
  const auto row = std::ranges::find(economizer_rows, "283", &EconomizerRow::compressor);
  ASSERT_NE(row, economizer_rows.end());
  records::TwoPhaseDuty duty = liquid;  // that of an NRV 283X at -32/35 °C
  duty.capacity = 410;
  duty.flow = 7.75f;
  // `sizes[2]` is the third list of the row, and the two pointers mark the range of its first
  // three patterns. The test asks that one of them takes 410 / 7.75 = 53 kJ/kg out of the liquid
  // while boiling at -16 °C.
  EXPECT_EQ(select(Position::high_economizer, "EECH", {row->sizes[2], row->sizes[2] + 3}, duty, -16), 0) << log();
}

}  // namespace
