/*
 * Feeds progress codes to the dialog the way a computation does, through report_progress and the
 * hook records::progress_tick, and reads the fields and bars back. SetUp describes a unit first,
 * because code -1 opens the dialog and marks the components found in those records.
 */
#include "poller/windows/progress_dialog.h"

#include "platform/dialogs.h"
#include "platform/windows.h"
#include "poller/windows/status_window.h"
#include "records/progress.h"
#include "tests/poller/window_test.h"
#include "tests/virtual_display.h"

using platform::get_field_state;
using platform::get_progress_bar;
using platform::WDialogGetString;
using records::report_progress;

namespace {

class ProgressDialog : public WindowTest {
 protected:
  void SetUp() override {
    WindowTest::SetUp();
    records::poller_state.program_name = "DRAV1";
    records::progress_tick = poller::show_progress_tick;
    auto& components = records::component_definitions;
    components.compressor.high.family_code = "NRV";
    components.compressor.high.compressor_kind = records::CompressorKind::screw;
    components.exchanger.condenser.type_code = "CON";
    records::stage_data.stage.high.economizer_mode = records::economizer::closed;
    // Too low for its field: the dialog is expected to show the limit -999.0 instead. The two
    // values below test rounding, 35.04 to 35.0 and 37.6 to 38.
    records::stage_data.stage.high.evaporating_temperature = -1234.5f;
    records::stage_data.stage.high.condensing_temperature = 35.04f;
    records::unit_results.part_load.high.load = 37.6f;
  }
  void TearDown() override {
    // Has to come while the hook is still set; afterwards a report no longer reaches the dialog.
    report_progress(-2);
    records::progress_tick = nullptr;
    WindowTest::TearDown();
  }
};

}  // namespace

TEST_F(ProgressDialog, shows_the_components_of_the_unit) {
  platform::initialise_windows(true);
  EXPECT_EQ(report_progress(-1), 0);
  std::string enabled;
  // One character for each of the 13 labels. The expected marks stand at places 1, 4, 9, 11 and
  // 13, which are labels 1001, 1004, 1009, 1011 and 1013.
  for (Int label = 1001; label <= 1013; ++label) enabled += get_field_state(label) ? 'x' : '-';
  EXPECT_EQ(enabled, "x--x----x-x-x");

  for (int tick = 0; tick < 3; ++tick) report_progress(1);
  EXPECT_EQ(get_progress_bar(1100), 3);
  report_progress(2);
  EXPECT_EQ(get_progress_bar(1100), 4) << "codes 1 and 2 share their count";
  EXPECT_EQ(WDialogGetString(1200), "te=-999.0 C");
  EXPECT_EQ(WDialogGetString(1201), "tc= 35.0 C");
  // With this flag the same field shows the load in place of the evaporating temperature.
  records::unit_run_flags.load_display = true;
  report_progress(3);
  EXPECT_EQ(WDialogGetString(1200), "load= 38. %");
  // Eleven reports leave the bar at 1, so it has started again on the way instead of stopping when
  // full.
  for (int tick = 0; tick < 11; ++tick) report_progress(120);
  EXPECT_EQ(get_progress_bar(1112), 1) << "full bars begin again";
  EXPECT_TRUE(WDialogGetString(1206).starts_with("time:    0."));
}

TEST_F(ProgressDialog, is_a_real_window) {
  ASSERT_TRUE(start_virtual_display());
  poller::open_status_window(false);
  ASSERT_TRUE(platform::windows_are_visible());
  report_progress(-1);
  for (const Int code : {1, 1, 1, 12, 12, 51, 53, 53, 0, 7}) report_progress(code);
  keep_picture("progress");
  EXPECT_EQ(get_progress_bar(1103), 2);
}
