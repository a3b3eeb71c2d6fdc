#include "base/quantity_units.h"

#include <algorithm>
#include <cmath>

#include "base/formatter.h"
#include "base/quantity_table.h"

namespace base {

Int active_unit_system = 0;

namespace {

constexpr int working_width = 132;
constexpr std::string_view descriptor_marks[] = {",f", ",F", ",g", ",G"};

/// The quantity of the last conversion into shown units; 0 when its format text named none. A conversion back uses it.
int last_quantity = 0;

// Positions in format texts count from 1; 0 is nowhere.

int find(std::string_view text, std::string_view pattern, int from = 1) {
  const auto found = text.find(pattern, std::size_t(std::max(from, 1) - 1));
  return found == std::string_view::npos ? 0 : int(found) + 1;
}

char character(std::string_view text, int position) {
  return position >= 1 && position <= int(text.size()) ? text[std::size_t(position - 1)] : ' ';
}

bool is_digit(char c) {
  return c >= '0' && c <= '9';
}

/// Where an edit descriptor begins and the place behind it; both 0 when there is none.
struct Place {
  int first = 0;
  int end = 0;
};

/// The next descriptor of a real number that follows a comma.
Place find_descriptor(std::string_view format, int from) {
  int comma = 0;
  for (const auto mark : descriptor_marks) {
    if (comma == 0) comma = find(format, mark, from);
  }
  const char next = character(format, comma + 2);
  if (comma == 0 || !(is_digit(next) || next == ' ')) return {};
  int end = find(format, ",", comma + 2);
  if (end == 0) end = find(format, ")", comma + 2);
  return end == 0 ? Place{} : Place{comma + 1, end};
}

/// Puts the shown unit in the place of the SI unit `key`, which begins at `start`.
void replace_unit(TextSpan text, std::string_view given, std::string_view key, int start, std::string_view unit,
                  int placement) {
  const int key_end = start + int(key.size()) - 1;
  const bool opened = character(given, start - 1) == '(';
  const bool closed = character(given, key_end + 1) == ')';
  int first;
  if (placement == 2) {
    first = key.front() == ' ' ? start + 1 : start;
  } else {
    // The unit takes the room in front of the key, but not the apostrophe with which the label begins.
    const int label = int(given.rfind('\'', std::size_t(start - 1)) + 1);
    first = std::max(key_end - int(unit.size()) + 1, label + 1 + int(opened));
  }
  int last = first + int(unit.size()) - 1;

  text.put_characters(start, key_end, "");
  if (opened) {
    text.put_characters(start - 1, start - 1, "");
    text.put_characters(first - 1, first - 1, "(");
  }
  if (closed) {
    text.put_characters(key_end + 1, key_end + 1, "");
    text.put_characters(last + 1, last + 1, ")");
  }
  // A unit that covers the apostrophe behind the label pushes it to the right.
  const int apostrophe = find(text.padded(), "'", first);
  if (apostrophe != 0 && apostrophe <= last) ++last;
  text.put_characters(first, last, unit);
  if (find(text.padded(), "'", last + 1) == 0) {
    text.put_characters(last + 1, last + 1, "'");
    if (closed) text.put_characters(last + 2, last + 2, ")");
  }
}

/// Decimals with which `value` fits `width` columns, at most `decimals`.
int fitting_decimals(double value, int width, int decimals) {
  const double magnitude = std::abs(value);
  const bool below_one = value > -1 && value <= 1;
  const int digits = below_one ? 0 : int(std::min<double>(width, std::floor(std::log10(magnitude)) + 1));
  int fitting = below_one ? decimals : std::clamp(width - digits - 1, 0, decimals);
  if (value < 0 && width - fitting - 1 <= digits) --fitting;
  return std::clamp(fitting, 0, decimals);
}

/// Gives every descriptor of the format the quantity's own one, with as many decimals as the value leaves room for.
void replace_descriptors(TextSpan text, std::string_view given, std::string_view descriptor, double value,
                         char letter) {
  Place place{0, 1};
  while ((place = find_descriptor(given, place.end)).first != 0) {
    const int first = place.first;
    text.put_characters(first, place.end - 1, descriptor);
    if (letter != ' ') text[first - 1] = letter;
    const char width = character(text.padded(), first + 1);
    const char decimals = character(text.padded(), first + 3);
    if (!is_digit(width) || !is_digit(decimals)) return;
    text[first + 2] = char('0' + fitting_decimals(value, width - '0', decimals - '0'));
  }
}

/// The first descriptor of a format that names no quantity: "(F7.1)".
void report_own_descriptor(std::string_view format, TextSpan mode_word) {
  const std::string upper = upper_case(format);
  int comma = find(upper, ",F");
  if (comma == 0) comma = find(upper, ",G");
  if (comma == 0) return;
  int count = 0;
  for (; count < 5; ++count) {
    const char c = character(upper, comma + 2 + count);
    if (!is_digit(c) && c != '.') break;
  }
  if (count >= 3) mode_word.assign("(" + upper.substr(std::size_t(comma), std::size_t(count + 1)) + ")");
}

/// Replaces the descriptor in the caller's mode word when the new one finds room.
void replace_mode_descriptor(TextSpan mode_word, std::string_view descriptor) {
  constexpr int descriptor_width = 6;
  const Place place = find_descriptor(mode_word.padded(), 1);
  if (place.first == 0 || place.first > mode_word.width() - descriptor_width) return;
  const std::string rest(mode_word.view().substr(std::size_t(place.end - 1)));
  if (place.first + descriptor_width + int(rest.size()) - 1 > mode_word.width()) return;
  mode_word.put_characters(place.first, place.first + descriptor_width - 1, descriptor);
  mode_word.put_characters(place.first + descriptor_width, mode_word.width(), rest);
}

}  // namespace

void convert_quantity(int operation, int placement, PaddedText format, Real value, TextSpan result, Real& result_value,
                      Int& result_length, TextSpan mode_word) {
  const std::string given(format);
  const int used = std::min(text_length(given), result.width());
  result.assign(given);
  if (active_unit_system < 0 || active_unit_system > 2) {
    result_value = value;
    result_length = used;
    return;
  }
  if (result.width() < int(given.size())) {
    result_value = -99.9f;
    result_length = used;
    return;
  }
  if (operation == 2) {
    result_value = value;
    if (last_quantity == 0) return;
    const ShownUnit& shown = quantity(last_quantity).shown[active_unit_system];
    result_value = Real((double(value) - shown.offset) / shown.factor);
    return;
  }

  last_quantity = find_quantity(given);
  if (last_quantity == 0) {
    result_value = value;
    result_length = used;
    report_own_descriptor(given, mode_word);
    return;
  }
  const Quantity& found = quantity(last_quantity);
  const ShownUnit& shown = found.shown[active_unit_system];
  result_value = Real(double(value) * shown.factor + shown.offset);

  Text<working_width> working = std::string_view(given);
  replace_unit(working, given, found.key, find(given, found.key), shown.unit, placement);
  const std::string mode(mode_word.view());
  const bool short_mode = mode.size() < 3;
  replace_descriptors(working, given, shown.descriptor, result_value, short_mode && !mode.empty() ? mode[0] : ' ');

  const bool asks_descriptor = mode == "format" || mode == "FORMAT";
  if (asks_descriptor) {
    mode_word.assign("(" + std::string(shown.descriptor) + ")");
  } else if (!short_mode) {
    replace_mode_descriptor(mode_word, shown.descriptor);
  }
  const int length = text_length(working.padded());
  if (short_mode || asks_descriptor) {
    result.assign(working.view());
    result_length = std::min(length, result.width());
  } else if (length <= working_width - 12) {
    write_open_ended_format(working.characters(1, length + 12), result, result_length);
  }
}

void write_quantity(int placement, PaddedText format, Real& value, TextSpan result) {
  if (std::abs(value) < 1e-10f) value = 0;
  Text<70> shown_format, mode = "form";
  Real shown_value;
  Int length = 0;
  convert_quantity(1, placement, format, value, shown_format, shown_value, length, mode);
  const FormatItem items[] = {shown_value};
  const auto line = write_formatted(shown_format.padded().substr(0, std::size_t(length)), items);
  const bool fits = int(without_padding(line.text).size()) <= result.width();
  result.assign(line.status == 0 && fits ? std::string_view(line.text) : "output conversion error (QH1572)");
}

void write_open_ended_format(PaddedText format, TextSpan result, Int& result_length) {
  const int width = int(format.size());
  const int used = int(without_padding(format).size());
  int end = int(format.rfind(')') + 1);
  if (end == 0) end = width;
  // A format may fill its text; then the parenthesis alone is replaced.
  const int room = used == 0 ? width : std::min(used + 1, width);
  if (std::max(room, end) + 2 > result.width()) {
    result.assign("(1x,'NO ROOM FOR FORMAT')");
    result_length = 25;
    return;
  }
  result.assign(format);
  result.put_characters(end, end + 2, ",$)");
  result_length = end + 2;
}

}  // namespace base
