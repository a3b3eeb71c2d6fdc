#pragma once
#include <string_view>

#include "base/types.h"

// The text console of a program that was started from one: 25 rows of 80 cells, counted from 0. Without a console
// nothing is shown and no key ever comes.

namespace platform {

/// 0 done, 1 there is no console.
Status set_console_cursor(Int row, Int column);

/// Colours of what is written next, the sum of blue 1, green 2, red 4, bright 8, and behind the letters blue 16, green
/// 32, red 64. 0 done, 1 there is no console.
Status set_console_colours(Int colours);

/// Writes at the cursor without ending the line. Characters above 127 are those of the DOS code page.
void write_console(std::string_view text);

/// Waits for a key and answers its code without showing it. 0 announces a key without a character (F1 …, arrows), whose
/// own code the next call answers. -1 without a console.
Int read_console_key();

/// Whether a key waits. It stays there.
bool console_key_waits();

}  // namespace platform
