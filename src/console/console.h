#pragma once
#include <string_view>

#include "base/types.h"

// Texts at fixed places of the screen.

namespace console {

/// The digits of a colour code: 1 = keep trailing blanks, foreground entry, background entry (terminal.h).
namespace colour_code {
constexpr Int plain = 0, full_length = 100, banner = 101, legend = 102;
}

enum class Record : Int { screen_only, in_store };

/// Writes `text` at `row` and `column` (from 1); colour and cursor sequences in it take effect. A colour code outside 0
/// to 999 keeps the last one. Without a console nothing is shown.
void write_console_text(Int row, Int column, Int colour, Record record, std::string_view text);
constexpr auto QH1374 = write_console_text;

/// Clears the screen below its first row, which holds the legend of the keys.
void clear_console();
constexpr auto QH1186 = clear_console;

}  // namespace console
