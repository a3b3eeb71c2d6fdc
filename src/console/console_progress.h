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
bool show_console_progress(std::string_view text);
constexpr auto QH0771 = show_console_progress;

/// Shows the value of an iteration at its own place.
void show_console_trace(std::string_view text, Int row, Int column);

enum class Alignment : Int { left = 1, right = 2, centred = 3 };

/// Clears the screen and writes the labels of keys into its first row; `codes` are their numbers, two digits each.
void write_key_labels(std::string_view codes, Alignment alignment);
constexpr auto QH0172 = write_key_labels;

/// Draws a box, held within the screen. `style` is 1 to 16, or five digits: fill (0 none, 1 all, 2 with a margin),
/// line (0 none, 1 single, 2 double), two for the frame's colour code, one for the fill's.
void draw_box(Int style, Record record, Int row, Int column, Int width, Int height);
constexpr auto QH1376 = draw_box;

}  // namespace console
