/*
 * Brings the server to a state in which it can log, then adds the lines. At program start the
 * folders, settings and number come first, because the log's path is made from them; after a
 * change of settings this step is skipped. The counters are reset next, which also sets the
 * channel that all later lines go to. Each line is dropped silently while that channel is closed,
 * so logging can be called at any time.
 */
#include "poller/server/log.h"

#include <string>

#include "base/date_time.h"
#include "base/formatter.h"
#include "base/text.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "poller/server/server_settings.h"
#include "records/poller_state.h"

namespace poller {

namespace {

using records::poller_state;

constexpr Status numbers_damaged = 2;

Status prepare_folders_and_settings() {
  constexpr Int highest_number = 100;  // that the command line can give
  // Defaults: reading the settings replaces them where the registry names a folder, and otherwise
  // stores them there.
  poller_state.work_dir = "C:\\WORK\\POLLER\\";
  poller_state.backup_dir = "C:\\WORK\\POLLER\\BUP\\";
  platform::make_folder(poller_state.work_dir);
  platform::make_folder(poller_state.backup_dir);
  const Int given = poller_state.poller_number;
  if (given >= 1 && given <= highest_number && hold_number(given)) {
    const Status status = manage_server_settings(SettingsOperation::read);
    // Its status is dropped: 10 to 100 don't fit the registered list and give 4, yet the lock on
    // the folder still holds them.
    manage_server_settings(SettingsOperation::register_number);
    return status;
  }
  const Status status = manage_server_settings(SettingsOperation::read_and_take_number);
  if (status != numbers_damaged && status != log_status::no_free_number) return status;
  // The list may name servers that died.
  manage_server_settings(SettingsOperation::rebuild_numbers);
  // One retry only. A second 2 or 3 goes back to `open_log`, which then opens no log.
  return manage_server_settings(SettingsOperation::read_and_take_number);
}

void reset_counters() {
  auto& state = poller_state;
  state.input_channel = 110;
  state.log_channel = 111;
  state.output_channel = 112;
  state.requests_handled = state.handling_errors = 0;
  state.work_time = state.work_load = 0;
  state.progress_value = 0;
  state.job_label = state.answer_file = "";
}

}  // namespace

Status open_log(LogStart start) {
  // Kept now, as taking a number may overwrite it; the log notes the difference below.
  const Int given_number = poller_state.poller_number;
  const Status settings = start == LogStart::program ? prepare_folders_and_settings() : 0;
  reset_counters();
  auto& state = poller_state;
  const auto name = "poller_log_" + base::format_value(state.poller_number, "I3.3") + ".txt";
  state.log_file = state.work_dir.str() + name;
  if (settings == log_status::no_free_number) return settings;
  if (settings == numbers_damaged) return log_status::settings_unreadable;
  platform::make_folder(state.work_dir);  // one that the settings name may be new
  // After a change of settings the channel may still hold the former log.
  platform::close_channel(state.log_channel);
  platform::delete_file(state.log_file);
  if (platform::open_channel(state.log_channel, state.log_file, platform::Opening::fresh) != 0)
    return log_status::not_created;
  write_log_line("Poller log started - ");
  if (start == LogStart::program && given_number > 0 && given_number != state.poller_number) {
    write_log_line("poller number in use - " + base::format_value(given_number, "I3.3"));
  }
  // Statuses 1 and 4 end as 0: the log is open and the server has its settings, even if the
  // registry could not be written.
  return settings == log_status::new_settings ? settings : 0;
}

void write_log_line(std::string_view event) {
  if (!platform::channel_is_open(poller_state.log_channel)) return;
  std::string line = " " + base::time_stamp() + ": " + std::string(event);
  base::copy_printable(std::string(line), line);  // a job's name may hold a line end
  platform::write_line(poller_state.log_channel, line);
  platform::flush_channel(poller_state.log_channel);
}

Status log_failure(Status status, std::string_view event, std::string_view file) {
  write_log_line(std::string(event) + " - " + std::string(file));
  return status;
}

}  // namespace poller
