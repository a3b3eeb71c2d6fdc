#pragma once
#include "base/types.h"

// The file by which the other servers of the machine see that this one lives and keeps its number.

namespace poller {

constexpr Int alive_interval = 30000;  // ms between two signs of life
constexpr Int alive_timer = 3;         // gives the time for the next one, also while a dialog is open

/// Writes the file under the server's current number and folder. One that it wrote under others is deleted.
void write_alive_file();
/// Writes it when the time has come: computations take the timer's messages away.
void refresh_alive_file();
void delete_alive_file();

}  // namespace poller
