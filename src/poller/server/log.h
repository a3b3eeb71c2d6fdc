#pragma once
#include <string_view>

#include "base/types.h"

// The server's log: a text file in the work folder, one line an event.

namespace poller {

enum class LogStart : Int {
  program = 1,   // sets the folders and takes the settings and a number first
  settings = 2,  // the work folder or number has changed
};

namespace log_status {
constexpr Status not_created = 1, settings_unreadable = 2, no_free_number = 3;
constexpr Status new_settings = 5;  // the log is open
}  // namespace log_status

/// Sets the counters of `poller_state` to their start and opens a new log; one of the same name is replaced.
Status open_log(LogStart start);
constexpr auto QH1701 = open_log;

/// Adds a line with date and time in front of `event`, and has it on the disk at once. Nothing happens while no log is
/// open.
void write_log_line(std::string_view event);

/// Logs what went wrong with a file, and hands `status` on.
Status log_failure(Status status, std::string_view event, std::string_view file);

}  // namespace poller
