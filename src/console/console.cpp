/*
 * Shows a text at a given place of the screen in the colours of a numeric code and, on request,
 * keeps a copy in the page store. A terminal receives one string of cursor sequence, colour
 * sequences and text, while a console has the sequences in the text carried out through calls.
 * Both ways share pen, so a text without a valid code goes out with the code of the text before
 * it.
 */
#include "console/console.h"

#include <algorithm>
#include <string>

#include "console/console_pages.h"
#include "console/terminal.h"
#include "platform/console.h"
#include "platform/process.h"

namespace console {

namespace {

constexpr std::size_t longest_text = 120;

/// The colours of the screen stay from one text to the next.
struct Pen {
  Int code = 0;
  Int foreground = 0, background = 0, intensity = 0;

  // Code 123 means trailing blanks kept, foreground entry 2 and background entry 3.
  const std::string& foreground_entry() const { return terminal.foreground[std::size_t(code / 10 % 10)]; }
  const std::string& background_entry() const { return terminal.background[std::size_t(code % 10)]; }
  void put_into_force() {
    if (foreground == 0) foreground = ansi::white;
    choose_colours(foreground, background, intensity);
  }
} pen;

/// A console is told its cursor and colours by calls; a terminal gets the sequences themselves.
bool has_console_calls() {
  return platform::system_kind().starts_with("WIN32-CONSOLE");
}

// Takes over all three values or none: when one of them can't be read, pen keeps its colours.
void take_colours_of_code() {
  const auto intensity = parameter_at(pen.foreground_entry(), 2), foreground = parameter_at(pen.foreground_entry(), 5);
  const auto background = parameter_at(pen.background_entry(), 2);
  if (!intensity || !foreground || !background) return;
  pen = {pen.code, *foreground, *background, *intensity};
  pen.put_into_force();
}

std::string_view trimmed(std::string_view text) {
  // A text of blanks only is kept whole as well, since trimming would leave nothing of it to
  // write.
  const bool whole = pen.code / 100 == 1 || without_padding(text).empty();
  return text.substr(0, std::min(whole ? text.size() : std::size_t(base::text_length(text)), longest_text));
}

/// The text behind its colour sequences, or what to show in its place when the store refuses it.
std::string compose(Int row, Int column, Record record, std::string_view text) {
  // The colour sequences count towards the limit: when they take 8 and 5 characters, 107 are left
  // for the text.
  std::string line = (pen.foreground_entry() + pen.background_entry() + std::string(text)).substr(0, longest_text);
  Int used;
  const Status status =
      record == Record::in_store ? exchange_page_text(PageOperation::store, row, column, 0, line, used) : 0;
  return status == 0 ? line : "QH1374/QH1377-buffer storage error - kom = " + std::to_string(status);
}

/// Does what the sequence at the start of `text` asks for. Answers its length, 0 when it is none.
std::size_t obey(std::string_view text, Record record) {
  const auto ends = [&](std::size_t length, char letter) {
    return text.size() >= length && text[length - 1] == letter;
  };
  // Parameters have two digits each, so they stand at 2, 5 and 8, and the place of the closing
  // letter tells the form.
  const auto first = parameter_at(text, 2), second = parameter_at(text, 5), third = parameter_at(text, 8);
  const auto set_colours = [&](Int foreground, Int background, std::size_t length) {
    pen.foreground = foreground == ansi::black && record == Record::screen_only ? ansi::white : foreground;
    pen.background = background;
    pen.put_into_force();
    return length;
  };
  // Of three parameters the first is left aside, and pen keeps its intensity.
  if (ends(11, 'm') && second && third) return set_colours(*second, *third, 11);
  if (ends(8, 'm') && first && second) return set_colours(*first, *second, 8);
  if (ends(8, 'H') && first && second) {
    move_cursor(*first - 1, *second - 1);
    return 8;
  }
  return ends(5, 'm') && first ? set_colours(pen.foreground, *first, 5) : 0;
}

void emulate(std::string_view text, Record record) {
  for (auto start = text.find(escape); start != text.npos; start = text.find(escape)) {
    platform::write_console(text.substr(0, start));
    const std::size_t length = obey(text.substr(start), record);
    // An escape that starts no known sequence is written as a character and skipped alone, so the
    // loop always moves on.
    if (length == 0) write_character(escape);
    text.remove_prefix(start + std::max<std::size_t>(length, 1));
  }
  pen.put_into_force();
  platform::write_console(text);
}

}  // namespace

void write_console_text(Int row, Int column, Int colour, Record record, std::string_view text) {
  if (colour >= 0 && colour <= 999) pen.code = colour;
  if (!has_console_calls()) {
    return platform::write_console(cursor_sequence(row, column - 1) + compose(row, column, record, trimmed(text)));
  }
  move_cursor(row - 1, column - 1);
  take_colours_of_code();
  if (record == Record::in_store) {
    text = trimmed(text);
    // Called for what it stores; the string is not needed, as emulate writes the text itself.
    compose(row, column, record, text);
  }
  emulate(text, record);
}

void clear_console() {
  if (!has_console_calls())
    return write_console_text(1, 1, colour_code::plain, Record::in_store, terminal.clear_screen);
  for (Int row = 2; row <= rows; ++row) {
    // A character in the very last cell would scroll the screen.
    const std::string blanks(row == rows ? columns - 1 : columns, ' ');
    // Goes into the store as well, so that the page there loses its old text too.
    write_console_text(row, 1, colour_code::full_length, Record::in_store, blanks);
  }
}

}  // namespace console
