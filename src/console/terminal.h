#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "base/text.h"
#include "base/types.h"

// The screen of 25 rows by 80 columns: its control sequences, its cursor and its colours.

namespace console {

constexpr Int rows = 25, columns = 80;
constexpr char escape = 27, bell = 7;

/// Parameters of a colour sequence.
namespace ansi {
constexpr Int reverse = 7, black = 30, white = 37, black_background = 40;
}

/// The sequences of the terminal. The last two digits of a colour code choose a foreground and a background entry.
struct TerminalDefinition {
  std::string clear_screen = "\33[2J", normal_colour = "\33[0m";
  Int bell_length = 1;
  std::array<std::string, 10> foreground = {"\33[00;37m", "\33[01;37m", "\33[01;33m", "\33[01;31m", "\33[01;32m",
                                            "\33[01;36m", "\33[00;30m", "\33[00;34m", "\33[00;35m", "\33[00;36m"};
  std::array<std::string, 10> background = {"\33[40m", "\33[44m", "\33[41m", "\33[42m", "\33[43m",
                                            "\33[45m", "\33[46m", "\33[47m", "\33[40m", "\33[40m"};
};
inline TerminalDefinition terminal;

/// The number in the two characters of `sequence` from `place` (counted from 0); nothing when they are none.
std::optional<Int> parameter_at(std::string_view sequence, std::size_t place);

/// Moves the cursor; row and column count from 0. 1 = there is no console.
Status move_cursor(Int row, Int column);
constexpr auto SETCUR = move_cursor;

/// The console's attribute for the parameters of a colour sequence; those that it does not know are black.
Int colour_attribute(Int foreground, Int background, Int intensity);
/// Colours of what is written next. 1 = there is no console.
Status choose_colours(Int foreground, Int background, Int intensity);
constexpr auto SETCOL = choose_colours;

/// The sequence that moves the cursor to `row` (from 1) and `column` (from 0), both held within the screen, or
/// "NO ROOM" in less than 8 characters. Answers its length.
Int write_cursor_sequence(Int row, Int column, base::TextSpan sequence);
constexpr auto CURPOS = write_cursor_sequence;
std::string cursor_sequence(Int row, Int column);

/// Handle of the standard input (kind 1), output (2) or error (3); else -1.
Int standard_handle(Int kind);
constexpr auto GETHAND = standard_handle;

struct Key {
  Int code = 0;  // 0 for a key without a character, -1 without a console
  Int scan = 0;
};
/// Waits for a key.
Key wait_for_key(bool echo);
constexpr auto KEYIN = wait_for_key;

/// Writes one character; "A" for a code that is none.
void write_character(Int code);
constexpr auto CHAROUT = write_character;

}  // namespace console
