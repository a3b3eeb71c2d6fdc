#pragma once
#include <string_view>

#include "base/types.h"

// What a computation tells the person who waits for it. The program that runs it hands in where it is shown.

namespace records {

/// Shows a mark or a short text of the step that runs.
void QH0771(std::string_view text);
constexpr auto show_progress = QH0771;

/// Shows the value of an iteration variable. Codes 1 to 9 show the integer, 10 to 30 the real value.
void QH0029(Int code, Real real_value, Int integer_value);
constexpr auto trace_iteration = QH0029;

/// One tick of the progress display: -1 opens it, -2 closes it, other codes name the component that is computed.
/// Status 2: the program has no such display.
Status QH1564(Int code);
constexpr auto report_progress = QH1564;

/// Handed in by the programs; none of them is set at start.
extern void (*progress_display)(std::string_view text);
extern void (*trace_display)(std::string_view text, Int row, Int column);  // places of an 80 x 25 console, from 1
extern Status (*progress_tick)(Int code);
extern void (*redraw_windows)();

}  // namespace records
