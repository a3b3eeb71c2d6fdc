/*
 * Keeps a copy of the screen's pages, with a character and a colour number for each cell, and
 * translates between those numbers and the terminal's escape sequences. exchange_page_text checks
 * the place and then stores, reads back, copies or clears. Storing parses the sequences in the
 * text into screen_store.colour, which carries over to the next stored text; reading back starts
 * from the usual colour and composes a sequence wherever the colour changes. The stack of colour
 * codes stands apart from this.
 */
#include "console/console_pages.h"

#include <algorithm>

#include "base/formatter.h"

namespace console {

namespace {

// Intensity 1, the tenth foreground and background 7: 100 + 100 + 7.
constexpr StoredColour highest_colour = 207;
// The place in this list, counted from 1, is what gets stored, so a new order would change the
// meaning of stored cells. 5 and 7 are blink and reverse, which take the place of a colour.
constexpr Int foregrounds[] = {5, 7, 30, 31, 32, 33, 34, 35, 36, 37};

struct Colour {
  Int intensity = 0, foreground = 0, background = 0;

  // Intensity 1, foreground 33 and background digit 4 give 100 + 60 + 4 = 164, as 33 is the sixth
  // in the list.
  StoredColour stored() const { return StoredColour(100 * intensity + 10 * foreground + background); }

  /// False for a foreground that the store does not know.
  bool apply(Int parameter) {
    if (parameter == 0 || parameter == 1) {
      intensity = parameter;
    } else if (parameter >= ansi::black_background) {
      background = parameter - ansi::black_background;
    } else {
      const auto found = std::ranges::find(foregrounds, parameter);
      if (found == std::end(foregrounds)) return false;
      foreground = Int(found - foregrounds) + 1;
    }
    return true;
  }
};

Status apply_parameter(std::string_view sequence, std::size_t place, Colour& colour) {
  const auto parameter = parameter_at(sequence, place);
  if (!parameter) return colour_status::no_number;
  return colour.apply(*parameter) ? 0 : colour_status::unknown;
}

Status find_usual_colour(Colour& colour) {
  if (const Status status = apply_parameter(terminal.foreground[0], 2, colour)) return status;
  if (const Status status = apply_parameter(terminal.foreground[0], 5, colour)) return status;
  return apply_parameter(terminal.background[0], 2, colour);
}

/// The store's colour, with the usual one for what is not valid in it. Its intensity stays in the foreground's tens.
Colour current_colour(const Colour& usual) {
  const Int code = screen_store.colour > highest_colour ? 0 : screen_store.colour;
  // 123 becomes foreground 12 and background 3 with intensity 0, so stored() gives 123 again when
  // a sequence changes neither.
  Colour colour{0, code / 10, code % 10};
  if (colour.foreground < 1 || colour.foreground > 17) colour = {usual.intensity, usual.foreground, colour.background};
  if (colour.background > 7) colour.background = usual.background;
  return colour;
}

/// ESC[ppm, ESC[pp;ppm or ESC[pp;pp;ppm. An escape character in front of anything else is passed over.
Status parse_parameters(std::string_view sequence, Colour& colour, Int& length) {
  length = 1;
  if (sequence[4] != 'm' && sequence[4] != ';') return 0;
  length = sequence[4] == 'm' ? 5 : sequence[7] == 'm' ? 8 : 11;
  if (length == 11 && (sequence[7] != ';' || sequence[10] != 'm')) return colour_status::unknown;
  for (std::size_t place = 2; Int(place) < length; place += 3) {
    if (const Status status = apply_parameter(sequence, place, colour)) return status;
  }
  return 0;
}

// The caller pads the sequence to 20 characters, which is why fixed places can be looked at
// without a check of the length.
Status parse(std::string_view sequence, const Colour& usual, Colour& colour, Int& length) {
  const auto begins_with = [&](const std::string& known) {
    length = Int(known.size());
    // Every text starts with an empty one, so an empty terminal entry has to be ruled out first.
    return !known.empty() && sequence.starts_with(known);
  };
  if (sequence[0] == bell) {
    length = std::max(terminal.bell_length, 1);
  } else if (sequence[0] != escape) {
    return colour_status::unknown;
  } else if (sequence[1] == '[' && sequence[7] == 'H') {
    length = 8;
  } else if (begins_with(terminal.clear_screen)) {
    return 0;
  } else if (begins_with(terminal.normal_colour)) {
    colour = usual;
  } else if (sequence[3] == 'm') {
    length = 4;
    if (sequence[2] != '5' && sequence[2] != '7') return colour_status::unknown;
    colour.apply(sequence[2] - '0');
  } else {
    return parse_parameters(sequence, colour, length);
  }
  return 0;
}

/// A cell that was never given a colour has the usual foreground.
std::string compose(StoredColour code, const Colour& usual) {
  Int part = code > highest_colour ? 0 : code / 10;
  if (part == 0) part = 10 * usual.intensity + usual.foreground;
  const Int background = ansi::black_background + (code > highest_colour ? 0 : code % 10);
  // For code 164 the part is 16: 15 / 10 gives intensity 1 and 15 % 10 leads to 33. Taking 1 off
  // first keeps part 10, the tenth foreground, at intensity 0.
  return "\33[" +
         base::format_line("(I2.2,';',I2.2,';',I2.2)", {(part - 1) / 10, foregrounds[(part - 1) % 10], background}) +
         "m";
}

auto& cells_of(Int row) {
  return screen_store.pages[std::size_t(screen_store.page - 1)][std::size_t(row - 1)];
}

// Counts on from used, which has to be 0 on entry. Sequences add to it but fill no cell, and they
// are still obeyed behind the last column. The first character without a cell ends the loop with
// status 0 and is counted too.
Status store(Int row, Int column, std::string_view text, Int& used) {
  for (auto cell = cells_of(row).begin() + (column - 1); used < Int(text.size());) {
    const char character = text[std::size_t(used)];
    Int length = 1;
    if (character == escape || character == bell) {
      std::string sequence(text.substr(std::size_t(used), 20));
      if (convert_colour_sequence(ColourOperation::parse, sequence, screen_store.colour, length) != 0)
        return page_status::bad_sequence;
    } else if (cell == cells_of(row).end()) {
      ++used;
      break;
    } else {
      *cell++ = {character, screen_store.colour};
    }
    used += length;
  }
  return 0;
}

Status read_back(Int row, Int column, Int count, std::string line, base::TextSpan text, Int& used) {
  if (column + count - 1 > columns) return page_status::no_such_column;
  for (Int i = 0; i < count; ++i) {
    const auto& cell = cells_of(row)[std::size_t(column - 1 + i)];
    // The first cell is compared with the usual colour, which exchange has just set and whose
    // sequence opens the line.
    if (cell.colour != screen_store.colour) {
      screen_store.colour = cell.colour;
      std::string sequence;
      convert_colour_sequence(ColourOperation::compose, sequence, screen_store.colour, used);
      line += sequence;
    }
    line += cell.character;
  }
  text.assign(line);
  used = Int(line.size());
  return used > text.width() ? page_status::text_too_short : 0;
}

Status exchange(PageOperation operation, Int row, Int column, Int count, base::TextSpan text, Int& used) {
  auto& [page, colour, pages] = screen_store;
  // The place is checked for every operation, so clearing a page needs a valid row and column too.
  if (page < 1 || page > Int(pages.size())) return page_status::no_such_page;
  if (row < 1 || row > rows) return page_status::no_such_row;
  if (column < 1 || column > columns) return page_status::no_such_column;
  if (operation < PageOperation::store || operation > PageOperation::clear) return page_status::no_such_operation;
  if (operation == PageOperation::store) return store(row, column, text.padded(), used);
  if (operation == PageOperation::copy_page_before && page == 1) return 0;

  std::string usual;
  Int length;
  if (convert_colour_sequence(ColourOperation::usual, usual, colour, length) != 0) return page_status::bad_sequence;
  if (operation == PageOperation::read_back) return read_back(row, column, count, usual, text, used);
  auto& current = pages[std::size_t(page - 1)];
  if (operation == PageOperation::copy_page_before) {
    current = pages[std::size_t(page - 2)];
  } else {
    for (auto& cells : current) cells.fill({' ', colour});
  }
  return 0;
}

}  // namespace

Status exchange_page_text(PageOperation operation, Int row, Int column, Int count, base::TextSpan text, Int& used) {
  used = 0;
  const Status status = exchange(operation, row, column, count, text, used);
  // The length of a sequence, or a line longer than the text, can carry used past the width.
  used = std::min(used, text.width());
  return status;
}

Status convert_colour_sequence(ColourOperation operation, std::string& sequence, StoredColour& colour, Int& length) {
  Colour usual;
  if (const Status status = find_usual_colour(usual)) return status;
  if (operation == ColourOperation::parse) {
    Colour parsed = current_colour(usual);
    // Works on a copy, so that a sequence refused half-way leaves the caller's colour as it was.
    const Status status = parse(Text<20>(sequence).padded(), usual, parsed, length);
    if (status == 0) colour = parsed.stored();
    return status;
  }
  if (operation == ColourOperation::compose) {
    sequence = compose(colour, usual);
  } else if (operation == ColourOperation::usual) {
    sequence = terminal.foreground[0] + terminal.background[0];
    colour = usual.stored();
  } else {
    return colour_status::no_such_operation;
  }
  length = Int(sequence.size());
  return 0;
}

// The operations are compared by their order: up to push the top entry is written, from read on it
// is answered. A push onto the full stack overwrites the top entry, and a pop at the bottom stays
// there. The hundreds of a code are dropped: 101 is kept as 1.
void use_colour_stack(StackOperation operation, Int& colour_code) {
  static std::array<Int, 25> stack;  // lives as long as the screen does
  static auto top = stack.begin();
  if (operation == StackOperation::reset) top = stack.begin();
  if (operation == StackOperation::push && top + 1 != stack.end()) ++top;
  if (operation == StackOperation::pop && top != stack.begin()) --top;
  if (operation <= StackOperation::push) *top = colour_code % 100;
  if (operation >= StackOperation::read) colour_code = *top;
}

}  // namespace console
