/*
 * Tests how a valve is chosen when the oil is cooled by injected refrigerant. A test writes the
 * load, temperatures and compressor type into the global records and calls the selection, which
 * tries candidates in order. The outcome is then read back from the exchanger entry, the messages,
 * the log and the candidate file. In a resumable run the search is spread over several calls, with
 * the done flag telling when it has ended. The capacity functions are also tested on their own.
 */
#include "screw/equipment/injection_valves.h"

#include <gtest/gtest.h>

#include <string>

#include "exchanger/common/positions.h"
#include "exchanger/selection/selection_files.h"
#include "models/type_codes.h"
#include "records/instances.h"
#include "records/medium_names.h"
#include "records/message_register.h"
#include "refrig/common/fluid_slots.h"
#include "screw/common/oil_cooler_sides.h"
#include "screw/equipment/kesto_injection_valve.h"
#include "screw/equipment/valve_capacities.h"
#include "screw/run_state.h"
#include "tests/slot_messages.h"

using namespace screw;

namespace {

using records::Stage;

namespace type = models::type;
using exchanger::candidate_file;
using exchanger::read_candidate;
using exchanger::selection_log;

struct InjectionValves : testing::Test {
  // These are references into the global records, not copies: what a test writes here is what the
  // selection reads, and what it stores shows up here at once.
  records::StageRecord& stage = records::stage_data.stage.high;
  records::SinglePhaseDuty& duty = records::stage_data.duty.oil_cooler.high;
  records::ExchangerEntry& entry = records::component_definitions.oil_cooler.high;

  void SetUp() override {
    // The reset comes first, since it would otherwise wipe the values set below.
    records::reset_records();
    forget_run_state();
    platform::open_channel(selection_log, "log.txt", platform::Opening::any);
    platform::open_record_channel(candidate_file, "candidates", platform::Opening::any, 14000);
    records::component_definitions.compressor.high.family_code = "NRV";
    stage.oil_cooling_mode = records::oil_cooling::injection;
    stage.compressor_type_code = type::nrv_128;
    stage.evaporating_temperature = -25;
    stage.condensing_temperature = 35;
    stage.oil_cooler_capacity = 60;
  }
  void TearDown() override {
    platform::close_channel(selection_log, platform::Closing::discard);
    platform::close_channel(candidate_file, platform::Closing::discard);
  }
  // The type code is padded to four characters before the model follows, which is where the blank
  // in "ICM 20-B" comes from. An empty entry gives four blanks, not an empty string.
  std::string name() const { return std::string(entry.type_code.padded()) + entry.model.str(); }
  // Record 1 holds the number of the last record written, and candidates follow from record 2, so
  // one candidate gives 2. The answer stays 0 if nothing could be read.
  Int last_record() const {
    Int number = 0;
    read_candidate(1, number);
    return number;
  }
  std::string last_log_line() const {
    platform::rewind_channel(selection_log);
    std::string line, last;
    while (platform::read_line(selection_log, line) == 0) last = line;
    return last;
  }
};

}  // namespace

TEST_F(InjectionValves, TheFirstValveThatCoversTheLoad) {
  struct Case {
    const char* about;
    Int medium, type;
    Real te, tc, load, count;
    const char *name, *log;
    bool common = false;
  };
  // The load is divided among the compressors unless they share an oil cooler: 20 for two gives
  // the valve that 10 gives for one, while 80 with a common cooler gives the same valve as 80 for
  // one. Condensing at 14 or 53.01 °C lies outside the limits, so no valve is tried.
  const Case cases[] = {
      {"ammonia", 21, 34, -25, 35, 10, 1, "TEAT  20-8", "TEAT  20-8  : chosen ! - capacity"},
      {"more load", 21, 34, -25, 35, 80, 1, "TEAT 85-33", "TEAT 85-33  : chosen !"},
      {"two compressors, each with its own", 21, 34, -25, 35, 20, 2, "TEAT  20-8", "TEAT  20-8  : chosen !"},
      {"two compressors have one valve", 21, 34, -25, 35, 80, 2, "TEAT 85-33", "TEAT 85-33  : chosen !", true},
      {"more than the list of small types has", 21, 34, -25, 35, 150, 1, "",
       "              none selected - none found"},
      {"large type", 21, 15, -25, 35, 120, 1, "TEAT 85-55", "TEAT 85-55  : chosen !"},
      {"R22", 6, 15, -25, 35, 45, 1, "TEAT 85-85", "TEAT 85-85  : chosen !"},
      {"KRA", 21, 9, -25, 35, 60, 1, "TEAT 85-33", "TEAT 85-33  : chosen !"},
      {"condensing too cold", 21, 34, -25, 14, 10, 1, "", "              none defined - TC outside limits"},
      {"condensing too hot", 21, 34, -25, 53.01f, 10, 1, "", "              none defined - TC outside limits"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    stage.compressor_type_code = c.type;
    stage.evaporating_temperature = c.te;
    stage.condensing_temperature = c.tc;
    stage.oil_cooler_capacity = c.load;
    stage.number_of_compressors = c.count;
    stage.common_oil_cooler = c.common;
    // Cleared so that the check below sees the flag of this round.
    records::unit_run_flags.oil_cooler_done.high = false;
    select_injection_cooling(c.medium, Stage::high);
    EXPECT_EQ(name(), c.name[0] == 0 ? "    " : c.name);
    EXPECT_TRUE(last_log_line().starts_with(c.log)) << last_log_line();
    EXPECT_TRUE(records::unit_run_flags.oil_cooler_done.high);
    // The rows share one set of records, so this also shows that a successful selection takes back
    // the message of a failed one before it.
    EXPECT_EQ(high_oil_cooler_messages.has(message::oil_cooler::none_selected), c.name[0] == 0);
  }
}

// With resumable_run set, a call rates one candidate and returns. The candidate file grows by a
// record a call, and neither the done flag nor the message that nothing was selected may appear
// while the search is still going on.
TEST_F(InjectionValves, ResumableRunTriesOneCandidateACall) {
  auto& flags = records::unit_run_flags;
  flags.resumable_run = true;
  stage.oil_cooler_capacity = 80;  // the fourth candidate
  for (int call = 1; call <= 4; ++call) {
    select_injection_cooling(21, Stage::high);
    EXPECT_EQ(bool(flags.oil_cooler_done.high), call == 4);
    EXPECT_EQ(last_record(), call + 1);
    EXPECT_FALSE(high_oil_cooler_messages.has(message::oil_cooler::none_selected));
  }
  EXPECT_EQ(name(), "TEAT 85-33");
  Text<10> valve;
  Real inlet = 0;
  // Record 3 is the second candidate, because record 1 is taken by the counter. Its inlet is the
  // condensing temperature of 35 °C.
  EXPECT_EQ(read_candidate(3, valve, inlet), 0);
  EXPECT_EQ(valve, "TEAT 20-12");
  EXPECT_EQ(inlet, 35);
}

TEST_F(InjectionValves, LowStageIsFedFromTheHighStage) {
  auto& low = records::stage_data.stage.low;
  records::component_definitions.compressor.low.family_code = "NRV";
  // Copies the whole high stage, so it has to precede the changes to the low stage below.
  low = stage;
  low.evaporating_temperature = -40;
  low.condensing_temperature = -10;
  low.oil_cooler_capacity = 20;
  for (const Int type_code : {type::kra_347, type::nrv_128}) {
    low.compressor_type_code = type_code;
    // Emptied for each compressor type, so that a valve or temperature from the first round cannot
    // pass for a result of the second.
    records::component_definitions.oil_cooler.low = {};
    records::stage_data.duty.oil_cooler.low = {};
    select_injection_cooling(21, Stage::low);
    EXPECT_EQ(records::component_definitions.oil_cooler.low.type_code, "TEAT") << type_code;
    // The liquid arrives at the 35 °C of the high stage, not at the low stage's own -10 °C.
    EXPECT_EQ(records::stage_data.duty.oil_cooler.low.inlet_temperature[feed_side], 35) << type_code;
  }
  EXPECT_EQ(low.injection_pressure_low, 0);
  // The low stage's condensing temperature still counts: at 16 °C no valve is found, although the
  // feed remains at 35 °C.
  low.condensing_temperature = 16;
  select_injection_cooling(21, Stage::low);
  EXPECT_TRUE(low_oil_cooler_messages.has(message::oil_cooler::none_selected));
}

TEST_F(InjectionValves, OtherRefrigerantsAndLevelValves) {
  select_injection_cooling(14, Stage::high);
  // Only the type code is filled in here. That no valve exists for the refrigerant has a message
  // of its own, distinct from the one for an unsuccessful search.
  EXPECT_EQ(name(), "TEAT");
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::no_valve_for_refrigerant));
  EXPECT_FALSE(high_oil_cooler_messages.has(message::oil_cooler::none_selected));

  stage.compressor_type_code = type::nrv_81;
  records::component_definitions.compressor.high.model_number = "85";
  // No reset in between: the selection itself has to replace the entry and withdraw the earlier
  // message.
  select_injection_cooling(6, Stage::high);
  EXPECT_EQ(name(), "AKVA 20_2");
  EXPECT_FALSE(high_oil_cooler_messages.has(message::oil_cooler::no_valve_for_refrigerant));
  EXPECT_EQ(entry.medium_name_2, records::medium_name(351));
}

TEST_F(InjectionValves, ValveCapacities) {
  Status status;
  // The terms add up to 152.52. Below, 99999 is just too low and gives capacity 0 with status 1;
  // status 2 and 3 stand for a first argument out of range and an unknown size.
  EXPECT_NEAR(modulating_valve_capacity_r717(0, 1000000, "80-1", status), 29.01 + 312.96 - 374.57 + 247.0 - 61.88, 0.1);
  EXPECT_GT(modulating_valve_capacity_r717(32, 1800000, " 300", status), 100);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(modulating_valve_capacity_r717(0, 99999, "80-1", status), 0);
  EXPECT_EQ(status, 1);
  modulating_valve_capacity_r22(36, 1000000, "80-1", status);
  EXPECT_EQ(status, 2);
  modulating_valve_capacity_r22(30, 1000000, "80-8", status);
  EXPECT_EQ(status, 3);
  // The orifices follow each other without a gap.
  Real last = 0;
  for (const Int orifice : {1, 2, 3, 5, 8, 12, 20, 33, 55, 85}) {
    // Orifices up to 20 belong to the small function and those from 33 to the large one. Starting
    // from 0, each capacity must exceed the one before, also across the change of function.
    const auto capacity = orifice < 21 ? small_orifice_capacity : large_orifice_capacity;
    const Real found = capacity(1000000, 21, orifice, status);
    EXPECT_EQ(status, 0);
    EXPECT_GT(found, last);
    last = found;
  }
  small_orifice_capacity(1000000, 21, 33, status);
  EXPECT_EQ(status, 3);
  large_orifice_capacity(1000000, 14, 33, status);
  EXPECT_EQ(status, 2);
}

TEST_F(InjectionValves, SecondBrandGetsItsOwnValve) {
  Status status = 0;
  // The fluid is set up before the selection, which here also has to turn the load into a
  // refrigerant flow: 200/1124 = 0.178.
  refrig::set_up_fluid(21, status);
  stage.compressor_type_code = type::nrv_283;
  stage.oil_cooler_capacity = 200;
  auto& rating = records::unit_results.rating_result.high;
  rating.injection_port = 1;
  rating.valve_pressure_drop = 300000;
  select_injection_cooling(21, Stage::high);
  EXPECT_EQ(name(), "ICM 20-B");
  EXPECT_NEAR(rating.injection_flow, 200 / 1124.0, 0.002);
  EXPECT_GT(duty.capacity, 200);
  // Record 8 means seven candidates, in records 2 to 8.
  EXPECT_EQ(last_record(), 8);
  EXPECT_FALSE(high_oil_cooler_messages.has(message::oil_cooler::none_selected));

  // Nothing is found for refrigerant 17, so the valve of the first selection must be gone from the
  // entry as well.
  records::refrigerant_selection.code = 17;
  select_injection_cooling(17, Stage::high);
  EXPECT_TRUE(entry.type_code.blank());
  EXPECT_TRUE(high_oil_cooler_messages.has(message::oil_cooler::none_selected));
  EXPECT_EQ(last_log_line(), "              none found !");

  // A kept valve is taken over as it stands and logged as fixed, even with the refrigerant for
  // which the search has just found none.
  stage.oil_cooler_selection = records::selection::keep;
  entry.type_code = "ICM";
  entry.model = "25-A";
  select_injection_cooling(17, Stage::high);
  EXPECT_EQ(exchanger::result_of(exchanger::Position::high_oil_cooler).model_text, "ICM 25-A");
  EXPECT_EQ(last_log_line(), "ICM 25-A       - oil cooler fixed !");
}
