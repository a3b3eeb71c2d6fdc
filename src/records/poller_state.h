#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// State of one polling server: its settings, folders, file names, channels and counters.

namespace records {

/// poller_state.options
struct ProgramOptions {
  Int kesto_link_mode = 0;  // 0 program per run, 1 off, 2 kept running
  Int oil_cooler_route = 0;
  Int part_load_option = 0;
  Int vibration_debug = 0;
  Int kesto_visible = 0;
  Int panel_digit = 0;
  Int pressure_unit_switch = 0;  // 1 = pressure drops in Pa
  Int list_file_switch = 0;
  Int user_limits_switch = 0;          // 1 = the next field holds
  PerStage<Real> user_pressure_limit;  // coolant pressure loss
  Int tabulation_unit_system = 0;
  Int job_order_flag = 0;
};
static_assert(std::is_trivially_copyable_v<ProgramOptions>);

/// poller_state
struct PollerState {
  Text<10> program_name;  // "Kivanta" in the server; shared code branches on it
  Text<256> data_path;    // folder of tables, closing separator
  Text<256> user_data_file;
  Text<256> product_file_stem;  // data folder + "DRAV1"
  Text<132> system_text;        // platform text
  Logical hidden_mode;          // no status window
  Logical transient_mode;       // leave after one job
  Int poller_number = 0;        // 0 none, 1–9
  Text<256> work_dir;           // closing separator
  Text<256> backup_dir;         // closing separator
  Text<256> log_file;           // full name of the log
  Text<256> job_label;          // full name of the job file
  Text<256> answer_file;        // `<name>_OUT.XML`
  Int input_channel = 110;      // job; 49 after a selection
  Int log_channel = 111;        // log
  Int output_channel = 112;     // answer
  Real poll_time = 1.0f;        // s
  Logical keep_temp;            // keep temporary files
  Logical keep_selec;           // keep selection details
  Int requests_handled = 0;
  Int handling_errors = 0;
  Real running_time = 0;  // s
  Real work_time = 0;     // s
  Real work_load = 0;     // %
  Int queue_length = 0;   // further waiting jobs
  Int progress_max = 10;
  Int progress_value = 0;
  Text<33> program_version;  // "1.40-" + date
  Int setup_file_number = 20;
  Logical day_wrap_armed;  // stopwatch: the next midnight counts
  Int midnight_count = 0;  // stopwatch: midnights since its start
  Int logo_mode = 2;
  Int logo_blinks = 0;
  Int logo_sound = 0;
  Int logo_draw = 0;
  Logical logo_switch;
  ProgramOptions options;  // switches of special runs, all off
};
static_assert(std::is_trivially_copyable_v<PollerState>);

extern PollerState poller_state;

}  // namespace records
