#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// One element a line: `<tag>value</tag>`, and the section lines `<tag>` and `</tag>`.

namespace elements {

enum class ElementMode : Int {
  write = 1,   // to an open channel; channel 0 only composes the line
  read = 2,    // takes the value out of a line
  append = 3,  // to the document in memory
};

/// Where a writer's elements go.
struct ElementTarget {
  ElementMode mode = ElementMode::write;
  Int channel = 0;
};

// What nearly every writer does: the line is indented by the shared nesting level.

/// The text with LE, GE, LT, GT and DG- for its comparison and degree signs, so that it can't be taken for elements.
std::string spelled_out(std::string_view value);

/// The start of a job's text that fits into `width` bytes. No UTF-8 letter and no entity such as `&amp;` is cut in two:
/// a client's parser would refuse the whole answer for it.
std::string_view fitting_start(std::string_view text, std::size_t width);

/// Spelled out; no text opens or closes a section.
void write_text(ElementTarget target, std::string_view tag, std::string_view value);
void write_logical(ElementTarget target, std::string_view tag, bool value);
/// Five significant digits.
void write_real(ElementTarget target, std::string_view tag, Real value);
void write_integer(ElementTarget target, std::string_view tag, Int value);
enum class SectionLine { first, last };
/// Leaves the nesting level as it is.
void write_section_line(ElementTarget target, std::string_view tag, SectionLine line);
/// Writes the section's first line and indents what follows by two more.
void open_section(ElementTarget target, std::string_view tag);
void close_section(ElementTarget target, std::string_view tag);

// What nearly every reader does: a missing or unreadable value is blank, 0 or `otherwise`.

/// The value as it stands.
std::string_view text_of(std::string_view line);
/// The value of another program; an exponent that this one can't write is repaired.
std::string read_text(std::string_view line);
bool read_logical(std::string_view line, bool otherwise = false);
Real read_real(std::string_view line);
Int read_integer(std::string_view line);

// The whole operations. `value` is read or written as the mode says; `line` is the composed line without its
// indentation, or the line to read; `line_length` is its used length, 0 when reading. `indentation` counts in mode
// `write` only. A text value "*start*" or "*end*" gives a section line. A write that failed shows when the channel is
// closed.

void transfer_text(ElementMode mode, std::string_view tag, Int channel, Int indentation, std::string& value,
                   std::string& line, Int& line_length);
constexpr auto QH0152 = transfer_text;
void transfer_logical(ElementMode mode, std::string_view tag, Int channel, Int indentation, Logical& value,
                      std::string& line, Int& line_length);
constexpr auto QH0145 = transfer_logical;
void transfer_real(ElementMode mode, std::string_view tag, Int channel, Int indentation, Real& value, std::string& line,
                   Int& line_length);
constexpr auto QH0151 = transfer_real;
void transfer_integer(ElementMode mode, std::string_view tag, Int channel, Int indentation, Int& value,
                      std::string& line, Int& line_length);
constexpr auto QH0150 = transfer_integer;

}  // namespace elements
