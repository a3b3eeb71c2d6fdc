#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "console/terminal.h"

// What the screen shows, kept as characters with one byte of colour each.

namespace console {

/// 100 × intensity + 10 × foreground (1 blink, 2 reverse, 3 to 10 black to white) + background (0 to 7).
using StoredColour = std::uint8_t;

struct ScreenStore {
  struct Cell {
    char character = 0;
    StoredColour colour = 0;
  };
  using Page = std::array<std::array<Cell, columns>, rows>;

  Int page = 1;
  StoredColour colour = 0;  // of what is stored next
  std::array<Page, 5> pages = {};
};
inline ScreenStore screen_store;

enum class PageOperation : Int { store, read_back, copy_page_before, clear };

namespace page_status {
constexpr Status no_such_page = 1, no_such_row = 2, no_such_column = 3, bad_sequence = 4, no_such_operation = 5,
                 text_too_short = 6;
}

/// Stores `text` with its colour sequences in the current page from `row` and `column` (from 1), or reads `count` cells
/// back into it; `used` is its last position used. Cells that were stored before a failure stay.
Status exchange_page_text(PageOperation operation, Int row, Int column, Int count, base::TextSpan text, Int& used);
constexpr auto QH1377 = exchange_page_text;

enum class ColourOperation : Int { parse = 1, compose, usual };

namespace colour_status {
constexpr Status no_such_operation = 1, unknown = 2, no_number = 3;
}

/// `parse` reads the sequence at the start of `sequence` into `colour`, starting from the store's colour; `compose`
/// gives the sequence of `colour`; `usual` gives both for the terminal's first entries. `length` is at least 1.
Status convert_colour_sequence(ColourOperation operation, std::string& sequence, StoredColour& colour, Int& length);
constexpr auto QH1449 = convert_colour_sequence;

enum class StackOperation : Int { reset, push, pop, read };

/// A stack of 25 colour codes, of which the last two digits are kept. It never runs over or empty.
void use_colour_stack(StackOperation operation, Int& colour_code);
constexpr auto QH1420 = use_colour_stack;

}  // namespace console
