#pragma once
#include <string_view>

#include "base/types.h"
#include "console/console.h"

// What the library shows on a text console while it computes.

namespace console {

/// While this is off, the two displays below touch neither screen nor keyboard.
inline bool display_on = false;

/// Shows a step of the computation; a blank text or "SELECT" draws a new screen, "//" begins a new row. F1 pauses.
/// False when the user has pressed Esc.
bool QH0771(std::string_view text);
constexpr auto show_console_progress = QH0771;

/// Shows the value of an iteration at its own place.
void show_console_trace(std::string_view text, Int row, Int column);

enum class Alignment : Int { left = 1, right = 2, centred = 3 };

/// Clears the screen and writes the labels of keys into its first row; `codes` are their numbers, two digits each.
void QH0172(std::string_view codes, Alignment alignment);
constexpr auto write_key_labels = QH0172;

/// Draws a box, held within the screen. `style` is 1 to 16, or five digits: fill (0 none, 1 all, 2 with a margin),
/// line (0 none, 1 single, 2 double), two for the frame's colour code, one for the fill's.
void QH1376(Int style, Record record, Int row, Int column, Int width, Int height);
constexpr auto draw_box = QH1376;

}  // namespace console
