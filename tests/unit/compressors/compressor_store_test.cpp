/*
 * Exercises use_compressor_store through the global records it works on, where a result of 0 means
 * success and 1 or 3 a refusal. The fixture resets those records and captures two high stage
 * compressors, so a test body starts with both stored and number 2 still selected. Each test then
 * changes live records or files, runs operations and compares the store, the live records or the
 * disk.
 */
#include "unit/compressors/compressor_store.h"

#include <gtest/gtest.h>

#include "platform/channels.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "records/instances.h"
#include "unit/run_state.h"

using unit::StoreOperation;
using unit::use_compressor_store;

namespace {

using records::Stage;

class CompressorStore : public testing::Test {
 protected:
  void SetUp() override {
    // Records and run state are global and outlive a test, so both are cleared before anything is
    // captured.
    records::reset_records();
    unit::forget_run_state();
    records::poller_state.data_path = R"(C:\STORE\DATA\)";
    platform::make_folder(R"(C:\STORE\DATA\)");
    records::component_definitions.repeat_count.high = 2.7f;
    for (const Int number : {1, 2}) {
      choose(number);
      definition().family_code = "KRD";
      definition().model_number = number == 1 ? "104" : "112";
      definition().length_letter = "S";
      stage().external_interstage_load = 40;
      stage().shaft_power = Real(number);
      // A fatal failure here makes GoogleTest skip the test body, so no test runs on a half filled
      // store.
      ASSERT_EQ(use_compressor_store(StoreOperation::capture, "", Stage::high), 0);
    }
  }
  static void choose(Int number) { records::unit_order_link.compressor_number = number; }
  static records::CompressorDefinition& definition() { return records::component_definitions.compressor.high; }
  static records::StageRecord& stage() { return records::stage_data.stage.high; }
};

// Closes channel 60 again, because the tests reuse that number for the next file.
void write_file(const char* name, const char* line) {
  platform::open_channel(60, name, platform::Opening::any);
  platform::write_line(60, line);
  platform::close_channel(60);
}

}  // namespace

TEST_F(CompressorStore, restores_a_compressor_with_its_logs) {
  write_file("H_vessels.log", "second");
  write_file("H_vessels.log.01", "first");
  choose(1);
  // Differs from the 40 present at capture, so the check below can tell a load left alone from one
  // that was restored.
  stage().external_interstage_load = 55;
  EXPECT_EQ(use_compressor_store(StoreOperation::restore, "", Stage::high), 0);
  EXPECT_EQ(definition().model_number, "104");
  EXPECT_EQ(stage().external_interstage_load, 55) << "the load of the intermediate level is the stage's";
  std::string line;
  platform::open_channel(60, "H_vessels.log", platform::Opening::existing);
  platform::read_line(60, line);
  platform::close_channel(60);
  EXPECT_EQ(line, "first");
}

TEST_F(CompressorStore, shares_the_operating_conditions) {
  stage().evaporating_temperature = -31;
  EXPECT_EQ(use_compressor_store(StoreOperation::share_conditions, "", Stage::high), 0);
  const auto& stored = records::stored_compressors.high;
  EXPECT_EQ(stored[0].stage.evaporating_temperature, -31);
  EXPECT_EQ(stored[1].stage.evaporating_temperature, -31);
  // The load was 40 at both captures, but after sharing only the first compressor carries it, so
  // the stage's load counts once and not as 80.
  EXPECT_EQ(stored[0].stage.external_interstage_load, 40);
  EXPECT_EQ(stored[1].stage.external_interstage_load, 0);
}

TEST_F(CompressorStore, refuses_what_it_does_not_have) {
  choose(3);
  EXPECT_EQ(use_compressor_store(StoreOperation::restore, "", Stage::high), 1);
  // Back to a captured number, so that the operation value is the only reason left for a refusal.
  choose(1);
  EXPECT_EQ(use_compressor_store(StoreOperation(6), "", Stage::high), 1);
  records::component_definitions.repeat_count.low = 1;
  EXPECT_EQ(use_compressor_store(StoreOperation::restore, "", Stage::low), 3);
  // Only a bare file name is accepted: empty, parent folder, drive, slash and wildcard each give
  // 1.
  for (const char* name : {"", R"(..\JOB)", "C:JOB", "a/b", "JOB*"}) {
    EXPECT_EQ(use_compressor_store(StoreOperation::load, name, Stage::high), 1) << name;
  }
}

TEST_F(CompressorStore, saves_and_loads_without_losing_foreign_files) {
  choose(2);
  ASSERT_EQ(use_compressor_store(StoreOperation::save, "Cold store 7", Stage::high), 0);
  EXPECT_TRUE(records::project_data.multiple_file_created);
  EXPECT_EQ(platform::file_size(R"(C:\STORE\DATA\COLD STORE 7.MUH)"), 3 * 25104);
  // With the store emptied, model 112 can only come back from the file. Shaft power was 2 at
  // capture, so the 0 expected below is the value this reset leaves.
  for (auto& stored : records::stored_compressors.high) stored = {};
  EXPECT_EQ(use_compressor_store(StoreOperation::load, "Cold store 7", Stage::high), 0);
  EXPECT_EQ(records::stored_compressors.high[1].compressor.model_number, "112");
  EXPECT_EQ(records::stored_compressors.high[1].stage.shaft_power, 0) << "what was computed since stays";

  const char* const foreign = R"(C:\STORE\DATA\NEWER.MUH)";
  write_file(foreign, "0004 of a newer program");
  // Loading refuses the foreign file with 3 and leaves it in place. Saving under the same name
  // succeeds, with the foreign file expected under the added ending .OLD.
  EXPECT_EQ(use_compressor_store(StoreOperation::load, "newer", Stage::high), 3);
  EXPECT_TRUE(platform::file_exists(foreign));
  EXPECT_EQ(use_compressor_store(StoreOperation::save, "newer", Stage::high), 0);
  EXPECT_TRUE(platform::file_exists(R"(C:\STORE\DATA\NEWER.MUH.OLD)"));
}
