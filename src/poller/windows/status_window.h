#pragma once
#include "base/types.h"

// The window in which the server shows what it does.

namespace poller {

constexpr Int status_dialog = 17600;

/// Fields of the status dialog.
namespace status_field {
constexpr Int stop_button = 1001;
constexpr Int action = 1006;
constexpr Int started = 1008;
constexpr Int running_time = 1010;
constexpr Int requests_handled = 1012;
constexpr Int message = 1013;
constexpr Int poller_number = 1014;
constexpr Int work_time = 1016;
constexpr Int work_load = 1018;
constexpr Int queue_length = 1020;
constexpr Int progress_bar = 1022;
constexpr Int handling_errors = 1023;
constexpr Int reset_button = 1025;
}  // namespace status_field

/// Commands of its menu.
namespace status_command {
constexpr Int settings = 40002;
constexpr Int about = 40003;
constexpr Int log_display = 40004;
constexpr Int save_as_xml = 40005;
}  // namespace status_command

/// Opens the main window with the logo and, in it, the status dialog, which is selected. A hidden one stays in memory.
/// From here on computations show their progress in it.
void open_status_window(bool hidden);

/// Draws the main window anew and selects the status dialog.
void redraw_status_window();

/// A code of 1 or more moves the progress bar one step, from its end back to 0; others change nothing. Status 0.
Status advance_progress_bar(Int code);
constexpr auto QH1710 = advance_progress_bar;

/// A tick of a computation: moves the progress bar, or in the interactive program the progress dialog.
Status show_progress_tick(Int code);

}  // namespace poller
