/*
 * Shows a long computation on a text screen and lets the user pause or stop it. The text given to
 * show_console_progress decides the path: a new banner screen, a new row or a message, and after a
 * message the keyboard is polled, so the result tells the caller whether to go on. Messages fill
 * the rows from 12 to 25 and then start again at 12, instead of scrolling. Their position is kept
 * in one variable shared by all calls and set by the banner, so a banner has to come before the
 * first message.
 */
#include "console/console_progress.h"

#include <algorithm>
#include <string>
#include <vector>

#include "console/console_pages.h"
#include "console/terminal.h"
#include "platform/process.h"

namespace console {

namespace {

// The two-digit codes given to write_key_labels index this table, so a label inserted in the
// middle would change what existing codes show, break_label included. Entry 0 stands in for a code
// that is zero, not numeric or beyond the end.
constexpr std::string_view key_labels[] = {"??????",
                                           "Esc=exit",
                                           "F1=help",
                                           "F2=setup",
                                           "F3=jump",
                                           "F4=prt",
                                           "F5=compute",
                                           "F6=next page",
                                           "F7=graph",
                                           "F6=swop",
                                           "F5=update",
                                           "F9=edit",
                                           "F10=shell",
                                           "F3=delete",
                                           "F4=delete all",
                                           "Home",
                                           "End",
                                           "PgUp",
                                           "Pgdn",
                                           "Arrow Keys",
                                           "Hit ESC to break computing",
                                           "F5=display computed values",
                                           "F9=repaint",
                                           "F9=mix",
                                           "F6=opcon",
                                           "F7=oil",
                                           "F10=log",
                                           "F1=new analysis",
                                           "F8=eco",
                                           "F3=display",
                                           "F4=edit",
                                           "F6=trans.data",
                                           "F3=jump",
                                           "F1=suspend",
                                           "F2=resume",
                                           "F3=back",
                                           "F4=forw.",
                                           "Home=top",
                                           "F5=descr.",
                                           "F6=delete",
                                           "F6=unit",
                                           "F5=noise",
                                           "F3=dim",
                                           "F4=accessories",
                                           "F5=tech.data",
                                           "F6=err/warn",
                                           "F2=mark/unmark",
                                           "F3=discount",
                                           "F3=PZ-exchanger"};
constexpr std::string_view break_label = "20";

struct LineStyle {
  char top_left, top_right, bottom_left, bottom_right, horizontal, vertical;
};
constexpr LineStyle line_styles[] = {
    {' ', ' ', ' ', ' ', ' ', ' '},
    {'\xDA', '\xBF', '\xC0', '\xD9', '\xC4', '\xB3'},
    {'\xC9', '\xBB', '\xC8', '\xBC', '\xCD', '\xBA'},
};
// Entry style - 1 is the five-digit form of the short styles 1 to 16; style 14, for example,
// becomes 22001, the box that the banner uses.
constexpr Int box_styles[] = {0, 11001, 11000, 21001, 11020, 11021, 0,     0,
                              0, 0,     2000,  12001, 12000, 22001, 12020, 12021};

constexpr Int first_message_row = 12;
struct {
  Int row = 0, column = 0;
} cursor;  // where the next message goes

std::string blanks(Int count) {
  return std::string(std::size_t(count), ' ');
}

// Turns pairs of digits into one line of labels, cut to 80 characters; an odd last digit is
// ignored. "0102" gives "Esc=exit - F1=help".
std::string legend_of(std::string_view codes) {
  std::vector<std::string_view> labels;
  std::size_t length = 0;
  for (std::size_t place = 0; place + 1 < codes.size() && labels.size() + 1 < std::size(key_labels); place += 2) {
    const Int number = parameter_at(codes, place).value_or(0);
    labels.push_back(key_labels[number > 0 && number < Int(std::size(key_labels)) ? number : 0]);
    // Counts three characters of separator for each label, the last one included, so the estimate
    // is slightly high. When it reaches 80, single blanks replace " - " to fit more labels in the
    // row.
    length += labels.back().size() + 3;
  }
  std::string line;
  for (const auto label : labels) line += (line.empty() ? "" : length < columns ? " - " : " ") + std::string(label);
  return line.substr(0, columns);
}

// The order matters: write_key_labels clears the screen, so it must come before the box, and the
// box fills its inside, so it must come before the text. The box is 31 wide with a margin of 2 on
// each side, which leaves 27 columns from column 27, exactly the length of both banners.
void draw_banner(std::string_view banner) {
  write_key_labels(break_label, Alignment::centred);
  draw_box(22001, Record::in_store, 8, 25, 31, 3);
  write_console_text(9, 27, colour_code::banner, Record::in_store, banner);
  cursor = {first_message_row, 1};
  // Keys pressed before this screen appeared must not count as a wish to break.
  platform::clear_keyboard();
  write_console_text(cursor.row, cursor.column, colour_code::full_length, Record::in_store, " ");
}

// Moves down one row, or from row 25 back to row 12, and blanks 79 columns there because an older
// message may still stand in that row.
void begin_row() {
  cursor = {cursor.row < rows ? cursor.row + 1 : first_message_row, 1};
  write_console_text(cursor.row, 1, colour_code::plain, Record::in_store, blanks(columns - 1));
}

/// Short texts follow each other in one row.
void write_message(std::string_view text) {
  // Texts of four or more characters begin a row of their own, while shorter ones, such as
  // progress dots, continue where the last text ended. After a banner the first long text
  // therefore lands in row 13, since begin_row moves on from row 12.
  const Int length = base::text_length(text);
  if (length >= 4) begin_row();
  write_console_text(cursor.row, cursor.column, colour_code::plain, Record::in_store, text);
  cursor.column += length;
  if (cursor.column >= columns) begin_row();
}

// Writes over the label row. The marker is nine characters long, so nine blanks remove it again.
void mark_pause(std::string_view marker) {
  write_console_text(1, 65, colour_code::legend, Record::in_store, marker);
}

bool user_breaks() {
  constexpr Int f1 = 59;
  // Without a waiting key the computation goes on at once; wait_for_key would otherwise hold it
  // up.
  if (platform::key_waits() == 0) return false;
  mark_pause(blanks(9));
  Key key = wait_for_key(false);
  // F1 has no character, so it arrives as code 0 with scan code 59. While paused, a further F1
  // keeps the pause, and another key ends it. That key is used up, and Esc ends the pause and the
  // computation together.
  while (key.code == 0 && key.scan == f1) {
    mark_pause("paused...");
    key = wait_for_key(false);
    mark_pause(blanks(9));
  }
  return key.code == escape;
}

}  // namespace

// Esc is noticed only when a message is written; banners, new rows and a display that is off
// return true without looking at the keyboard.
bool show_console_progress(std::string_view text) {
  if (!display_on) return true;
  const auto words = without_padding(text);
  if (words.empty()) {
    draw_banner(" *** C O M P U T I N G *** ");
  } else if (words == "SELECT") {
    draw_banner(" *** S E L E C T I N G *** ");
  } else if (words == "//") {
    begin_row();
  } else {
    write_message(text);
    return !user_breaks();
  }
  return true;
}

void show_console_trace(std::string_view text, Int row, Int column) {
  if (display_on) write_console_text(row, column, colour_code::plain, Record::in_store, text);
}

// Resets the colour stack and clears the stored page together with the visible screen, so that the
// store does not keep text the screen has lost. Blank codes stop there and leave an empty screen.
void write_key_labels(std::string_view codes, Alignment alignment) {
  Int colour = colour_code::plain, used;
  use_colour_stack(StackOperation::reset, colour);
  exchange_page_text(PageOperation::clear, 1, 1, 0, {nullptr, 0}, used);
  clear_console();
  if (without_padding(codes).empty()) return;
  const std::string line = legend_of(without_padding(codes));
  // Not negative, because legend_of cuts its line to 80. For the 26 characters of the break label,
  // centred, room is 54 and the indent 27; the blanks on both sides carry the legend colour across
  // the whole row.
  const Int room = columns - Int(line.size());
  const Int indent = alignment == Alignment::left ? 0 : alignment == Alignment::right ? room : room / 2;
  write_console_text(1, 1, colour_code::legend, Record::in_store, blanks(indent) + line + blanks(room - indent));
}

void draw_box(Int style, Record record, Int row, Int column, Int width, Int height) {
  const Int code = style >= 1 && style <= Int(std::size(box_styles)) ? box_styles[style - 1] : style;
  const auto choice = [](Int digit) { return digit >= 0 && digit <= 2 ? digit : 1; };
  const Int margin = choice(code / 10000), frame_colour = code / 10 % 100, fill_colour = code % 10;
  const LineStyle& line = line_styles[choice(code / 1000 % 10)];
  column = std::clamp(column, 1, columns - 1);
  row = std::clamp(row, 1, rows);
  // The minimum of 5 keeps width - 2 * margin at 1 or more even with margin 2; a negative count
  // would become a huge string size in blanks. The minimum height of 2 leaves room for top and
  // bottom lines.
  width = std::max(std::min(width, columns + 1 - column), 5);
  height = std::max(std::min(height, rows + 1 - row), 2);
  if (column + width >= columns && row + height > rows + 1) --height;

  const std::string across(std::size_t(width - 2), line.horizontal), side(1, line.vertical);
  write_console_text(row, column, frame_colour, record, line.top_left + across + line.top_right);
  // The appended sequence counts columns from 0, so a box at row 8, column 25 addresses row 9,
  // column 27.
  write_console_text(row + height - 1, column, frame_colour, record,
                     line.bottom_left + across + line.bottom_right + cursor_sequence(row + 1, column + 1));
  for (Int inside = row + 1; inside < row + height - 1; ++inside) {
    write_console_text(inside, column, frame_colour, record, side);
    write_console_text(inside, column + width - 1, frame_colour, record, side);
    // Margin 1 fills everything between the two sides, margin 2 leaves one column free beside
    // each, and margin 0 leaves the inside as it was.
    if (margin > 0) write_console_text(inside, column + margin, fill_colour, record, blanks(width - 2 * margin));
  }
}

}  // namespace console
