/*
 * Translates between the library's terms and the console's: colour parameters into attribute
 * values, positions into escape sequences and raw key reads into Key values. The functions keep no
 * state of their own; output and input go through the platform calls. Positions are counted
 * differently, so callers must check whether a function takes its column from 0 or from 1.
 */
#include "console/terminal.h"

#include <algorithm>

#include "base/field_reader.h"
#include "base/formatter.h"
#include "platform/console.h"

namespace console {

namespace {

/// Black, red, green, yellow, blue, magenta, cyan, white as the console's blue, green and red bits.
Int colour_bits(Int index) {
  constexpr Int bits[] = {0, 4, 2, 6, 1, 5, 3, 7};
  return index >= 0 && index < 8 ? bits[index] : 0;
}

// Covers keys that arrive as plain characters. Codes above 27 share the value 999; other control
// codes, and the -1 of a missing console, give 0.
Int scan_code(Int key) {
  constexpr Key control_keys[] = {{8, 14}, {9, 15}, {18, 14}, {escape, 1}};
  for (const Key& known : control_keys) {
    if (known.code == key) return known.scan;
  }
  return key > escape ? 999 : 0;
}

}  // namespace

std::optional<Int> parameter_at(std::string_view sequence, std::size_t place) {
  if (place + 2 > sequence.size() || !base::is_numeric(sequence.substr(place, 2))) return std::nullopt;
  return base::read_fixed_field<Int>(sequence.substr(place, 2));
}

Status move_cursor(Int row, Int column) {
  return platform::set_console_cursor(row, column);
}

// Foreground 33 on background 44 with intensity 1 gives 6 + 16 * 1 + 8 = 30. A reverse background
// ignores the foreground and gives 112, or 120 when bright.
Int colour_attribute(Int foreground, Int background, Int intensity) {
  constexpr Int black_on_white = 112, bright = 8;
  const Int colours = background == ansi::reverse ? black_on_white
                                                  : colour_bits(foreground - ansi::black) +
                                                        16 * colour_bits(background - ansi::black_background);
  return colours + (intensity == 1 ? bright : 0);
}

Status choose_colours(Int foreground, Int background, Int intensity) {
  return platform::set_console_colours(colour_attribute(foreground, background, intensity));
}

// Two digits for each number make every sequence 8 characters long: row 3, column 9 becomes
// "03;10" between the opening and the "H".
std::string cursor_sequence(Int row, Int column) {
  return "\33[" + base::format_value(std::clamp(row, 1, rows), "I2.2") + ";" +
         base::format_value(std::clamp(column + 1, 0, columns), "I2.2") + "H";
}

Int write_cursor_sequence(Int row, Int column, base::TextSpan sequence) {
  const std::string whole = cursor_sequence(row, column);
  const Int length = Int(whole.size());
  // A sequence cut short would garble the screen, so a narrow span gets the words instead; the
  // answer is then the span's width.
  sequence.assign(sequence.width() < length ? "NO ROOM" : whole);
  return std::min(length, sequence.width());
}

Int standard_handle(Int kind) {
  return kind >= 1 && kind <= 3 ? kind - 1 : -1;
}

Key wait_for_key(bool echo) {
  constexpr Int extended_key = 224;
  const Int code = platform::read_console_key();
  // A key without a character comes as two reads, a prefix of 0 or 224 and then its scan code. The
  // second must be read here, or the next call would take it for a character.
  if (code == 0 || code == extended_key) return {0, platform::read_console_key()};
  if (echo && code >= ' ' && code < extended_key) write_character(code);
  return {code, scan_code(code)};
}

void write_character(Int code) {
  platform::write_console(std::string(1, code >= 0 && code <= 255 ? char(code) : 'A'));
}

}  // namespace console
