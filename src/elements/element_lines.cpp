/*
 * Composes element and section lines and takes values out of them. The `transfer_` functions do
 * either, as the mode says; the `write_` functions call them or `deliver` with the shared nesting
 * level as indentation. Each composed line ends in `deliver`, which writes it to a channel or
 * appends it to the document in `xml_queue_state`. Reading goes through `value_of`, which finds
 * the text between the tags. Since the nesting level is shared, each `open_section` needs its
 * `close_section`.
 */
#include "elements/element_lines.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <optional>
#include <span>

#include "base/field_reader.h"
#include "base/formatter.h"
#include "base/text.h"
#include "platform/channels.h"
#include "records/xml_queue_state.h"

namespace elements {

namespace {

constexpr std::size_t longest_line = 255;
constexpr std::size_t longest_number = 20;

std::string_view used_part(std::string_view text) {
  return text.substr(0, std::size_t(base::text_length(text)));
}

constexpr std::string_view section_start = "*start*", section_end = "*end*";

// An empty value becomes one blank, so something always stands between the tags; `value_of` would
// report `<a></a>` as having no value.
std::string compose(std::string_view tag, std::string_view value) {
  const std::string name(used_part(tag));
  return "<" + name + ">" + (value.empty() ? " " : std::string(used_part(value))) + "</" + name + ">";
}

void append_to_document(const std::string& line) {
  auto& document = records::xml_queue_state;
  const std::string indented(std::size_t(std::clamp<Int>(document.nesting_level, 0, longest_line)), ' ');
  // A full document keeps its length; the last line is always the newest.
  document.line_count = std::clamp<Int>(document.line_count + 1, 1, Int(std::size(document.lines)));
  document.lines[document.line_count - 1] = indented + line;
}

/// Hands the line over as the mode says.
void deliver(ElementMode mode, Int channel, Int indentation, std::string& line, Int& line_length) {
  // The limit counts the line without its indentation, which is added afterwards.
  if (line.size() > longest_line) line.resize(longest_line);
  line_length = base::text_length(line);
  if (mode == ElementMode::append) {
    append_to_document(line);
  } else if (channel > 0) {
    const std::string blanks(std::size_t(std::clamp<Int>(indentation, 0, longest_line)), ' ');
    platform::write_line(channel, blanks + line);
  }
}

/// Whether the operation composes a line.
bool writes(ElementMode mode) {
  return mode == ElementMode::write || mode == ElementMode::append;
}

// Bytes of the form 10xxxxxx: 0xB0 continues a letter, 0xC2 starts one.
constexpr bool continues_letter(char byte) {
  return (byte & 0xC0) == 0x80;
}

// The leading one bits of a first byte tell the letter's length: none for ASCII, 2 to 4 for longer
// letters. A single one marks a continuing byte, which can't start a letter, so a lone 0xB0 fails
// while 0xC2 0xB0 passes. A letter cut off at the end fails by its size. Empty text passes.
bool is_utf8(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    const int marks = std::countl_one(static_cast<unsigned char>(text[at]));
    const std::string_view letter = text.substr(at, std::max(marks, 1));
    const bool whole =
        Int(letter.size()) == std::max(marks, 1) && std::ranges::all_of(letter.substr(1), continues_letter);
    if (marks == 1 || marks > 4 || !whole) return false;
    at += letter.size();
  }
  return true;
}

/// What stands between the first ">" and the next "</". Nothing for an empty element and for a section line.
std::optional<std::string_view> value_of(std::string_view line) {
  // Without a ">" `find` gives npos, and adding 1 wraps it to 0, which the next line tests. In
  // `<a>5</a>` the value starts at 3 and ends at 4.
  const auto start = line.find('>') + 1;
  const auto end = start == 0 ? std::string_view::npos : line.find("</", start);
  if (end == std::string_view::npos || end == start) return std::nullopt;
  return line.substr(start, end - start);
}

/// The other programs can't read exponents beyond -30, nor of one digit. `1.2E-45` becomes `1.2E-10`, `3E-5` becomes
/// `3E-05`; a text that merely holds "E-" stays.
void repair_exponent(std::string& value) {
  const auto number = without_padding(value);
  const auto at = number.find("E-");
  if (at == std::string_view::npos || number.find(' ') != std::string_view::npos) return;
  const auto digits = number.substr(at + 2);
  if (at == 0 || digits.empty() || digits.find_first_not_of("0123456789") != std::string_view::npos) return;
  // What stands before the exponent must be a number itself: "PIPE-12" stays, because "PIP" is
  // none.
  if (!base::read_fixed_field<Double>(number.substr(0, at))) return;
  // Digits too many for an Int count as 99 and so as beyond 30.
  const Int exponent = base::read_fixed_field<Int>(digits).value_or(99);
  value = value.substr(0, at + 2) + base::format_value(exponent > 30 ? 10 : exponent, "I2.2");
}

// Reads at most the first 20 bytes of the value. For a Real the last comma becomes the decimal
// point, so "3,5" gives 3.5. A missing or unreadable value gives 0.
template <class Number>
Number number_of(std::string_view line) {
  const auto value = value_of(line);
  if (!value) return 0;
  std::string text(value->substr(0, longest_number));
  if constexpr (std::is_same_v<Number, Real>) {
    if (const auto comma = text.rfind(','); comma != std::string::npos) text[comma] = '.';
  }
  return base::read_fixed_field<Number>(text).value_or(0);
}

/// The operation `transfer` for writers that need neither the line nor its length.
template <class Value, class Transfer>
void write_element(Transfer transfer, const ElementTarget& target, std::string_view tag, Value value) {
  std::string line;
  Int line_length;
  transfer(target.mode, tag, target.channel, records::xml_queue_state.nesting_level, value, line, line_length);
}

}  // namespace

std::string spelled_out(std::string_view value) {
  // The order matters: with "<" ahead of "<=", the text "<=" would become "LT=" instead of "LE".
  // Likewise the two-byte degree sign must go before its single second byte.
  constexpr std::pair<std::string_view, std::string_view> signs[] = {
      {"<=", "LE"}, {">=", "GE"}, {"<", "LT"}, {">", "GT"}, {"\xC2\xB0", "DG-"}, {"\xB0", "DG-"}};
  std::string text(value.size(), ' ');
  base::copy_printable(value, text);
  // The degree sign of a code page is a part of many UTF-8 letters.
  for (const auto& [sign, words] : std::span(signs).first(std::size(signs) - is_utf8(value))) {
    for (auto at = text.find(sign); at != text.npos; at = text.find(sign, at)) text.replace(at, sign.size(), words);
  }
  return text;
}

std::string_view fitting_start(std::string_view text, std::size_t width) {
  if (text.size() <= width) return text;
  std::size_t end = width;
  // `text[end]` is the first byte left out. If it continues a letter, the cut moves back to that
  // letter's first byte.
  if (is_utf8(text)) {
    while (end > 0 && continues_letter(text[end])) --end;
  }
  // Only the last "&" before the cut can begin an entity that is cut. "AB&amp;C" at width 6 has
  // its ";" at 6, outside the cut, so "AB" remains; at width 7 the entity fits and stays. An "&"
  // with a blank before the next ";" is plain text.
  const std::size_t entity = text.substr(0, end).rfind('&');
  if (entity == text.npos) return text.substr(0, end);
  const std::size_t entity_end = text.find_first_of("; ", entity);
  const bool is_cut = entity_end != text.npos && entity_end >= end && text[entity_end] == ';';
  return text.substr(0, is_cut ? entity : end);
}

std::string_view text_of(std::string_view line) {
  return value_of(line).value_or("");
}

std::string read_text(std::string_view line) {
  std::string value(value_of(line).value_or(""));
  repair_exponent(value);
  return value;
}

bool read_logical(std::string_view line, bool otherwise) {
  const auto value = value_of(line);
  // `otherwise` counts only when nothing stands between the tags. Any text that is there gives
  // true for TRUE in upper or lower case, else false.
  return value ? base::upper_case(without_padding(*value)) == "TRUE" : otherwise;
}

Real read_real(std::string_view line) {
  return number_of<Real>(line);
}

Int read_integer(std::string_view line) {
  return number_of<Int>(line);
}

void transfer_text(ElementMode mode, std::string_view tag, Int channel, Int indentation, std::string& value,
                   std::string& line, Int& line_length) {
  line_length = 0;
  if (mode == ElementMode::read) value = read_text(line);
  if (!writes(mode)) return;
  const std::string name(used_part(tag));
  const auto mark = without_padding(value);
  line = mark == section_start ? "<" + name + ">"
         : mark == section_end ? "</" + name + ">"
                               : compose(tag, spelled_out(value));
  deliver(mode, channel, indentation, line, line_length);
}

void transfer_logical(ElementMode mode, std::string_view tag, Int channel, Int indentation, Logical& value,
                      std::string& line, Int& line_length) {
  line_length = 0;
  // The present value is passed as the default, so a missing element leaves it unchanged.
  if (mode == ElementMode::read) value = read_logical(line, value);
  if (!writes(mode)) return;
  line = compose(tag, value ? "True" : "FALSE");
  deliver(mode, channel, indentation, line, line_length);
}

void transfer_real(ElementMode mode, std::string_view tag, Int channel, Int indentation, Real& value, std::string& line,
                   Int& line_length) {
  line_length = 0;
  if (mode == ElementMode::read) value = read_real(line);
  // Infinity and NaN write no element at all: `line` stays as it was and its length is 0.
  if (!writes(mode) || !std::isfinite(value)) return;
  // This also sets the caller's variable to 0, as `value` is a reference; `write_real` passes a
  // copy.
  if (std::abs(value) < 1e-10f) value = 0;
  auto text = base::format_value(value, "G20.5");
  std::erase(text, ' ');
  line = compose(tag, text);
  deliver(mode, channel, indentation, line, line_length);
}

void transfer_integer(ElementMode mode, std::string_view tag, Int channel, Int indentation, Int& value,
                      std::string& line, Int& line_length) {
  line_length = 0;
  if (mode == ElementMode::read) value = read_integer(line);
  if (!writes(mode)) return;
  line = compose(tag, std::to_string(value));
  deliver(mode, channel, indentation, line, line_length);
}

// Goes past `transfer_text`, where a value of "*start*" or "*end*" would turn into a section line.
void write_text(ElementTarget target, std::string_view tag, std::string_view value) {
  std::string line = compose(tag, spelled_out(value));
  Int line_length;
  deliver(target.mode, target.channel, records::xml_queue_state.nesting_level, line, line_length);
}

void write_section_line(ElementTarget target, std::string_view tag, SectionLine line) {
  write_element(transfer_text, target, tag, std::string(line == SectionLine::first ? section_start : section_end));
}

void write_logical(ElementTarget target, std::string_view tag, bool value) {
  write_element(transfer_logical, target, tag, Logical(value));
}

void write_real(ElementTarget target, std::string_view tag, Real value) {
  write_element(transfer_real, target, tag, value);
}

void write_integer(ElementTarget target, std::string_view tag, Int value) {
  write_element(transfer_integer, target, tag, value);
}

void open_section(ElementTarget target, std::string_view tag) {
  write_section_line(target, tag, SectionLine::first);
  records::xml_queue_state.nesting_level += 2;
}

void close_section(ElementTarget target, std::string_view tag) {
  // Lowered before the line is written, as `open_section` raises it after: from level 2 both tags
  // stand at 2 and the content at 4.
  records::xml_queue_state.nesting_level -= 2;
  write_section_line(target, tag, SectionLine::last);
}

}  // namespace elements
