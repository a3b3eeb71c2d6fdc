#pragma once
#include <string_view>

#include "base/types.h"

// The server's log: a text file in the work folder, one line an event.

namespace poller {

enum class LogStart : Int {
  program = 1,   // sets the folders and takes the settings and a number first
  settings = 2,  // the work folder or number has changed
};

/// Sets the counters of `poller_state` to their start and opens a new log; one of the same name is replaced. Status 0
/// open; 1 the file cannot be created; 2 the settings cannot be read; 3 no number is free for this server; 5 open, and
/// the settings were new.
Status QH1701(LogStart start);
constexpr auto open_log = QH1701;

/// Adds a line with date and time in front of `event`, and has it on the disk at once. Nothing happens while no log is
/// open.
void write_log_line(std::string_view event);

}  // namespace poller
