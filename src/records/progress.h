#pragma once
#include <string_view>

#include "base/types.h"

// What a computation tells the person who waits for it. The program that runs it hands in where it is shown.

namespace records {

/// Shows a mark or a short text of the step that runs.
void show_progress(std::string_view text);
constexpr auto QH0771 = show_progress;

/// Shows the value of an iteration variable. Codes 1 to 9 show the integer, 10 to 30 the real value.
void trace_iteration(Int code, Real real_value, Int integer_value);
constexpr auto QH0029 = trace_iteration;

/// One tick of the progress display: -1 opens it, -2 closes it, other codes name the component that is computed.
/// Status 2: the program has no such display.
Status report_progress(Int code);
constexpr auto QH1564 = report_progress;

/// Handed in by the programs; none of them is set at start.
extern void (*progress_display)(std::string_view text);
extern void (*trace_display)(std::string_view text, Int row, Int column);  // places of an 80 x 25 console, from 1
extern Status (*progress_tick)(Int code);
extern void (*redraw_windows)();

}  // namespace records
