#pragma once
#include <concepts>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "base/types.h"

// Numbers and texts in the columns that files, answers and printed lists have.
//
// A format is a list such as "(10X,'speed ',F7.1,' RPM',2(I3,','),A)", with or without the outer parentheses:
//   Iw, Iw.m     whole number in w columns, with at least m digits
//   Fw.d         fixed point with d decimals
//   Ew.d         0.ddd and an exponent
//   Gw.d         d significant digits: fixed point from 0.1 up to 10**d, else as E
//   A, Aw        text in its own width, or in w columns (cut on the right, padded on the left)
//   nX  'text'   blanks, literal text
//   /  $         next line, line that is not ended
// A number in front of a descriptor or of a group in parentheses repeats it. Upper and lower case are the same. A
// number too wide for its columns is written as asterisks. Values left at the end of the format go on a new line with
// its last group.

namespace base {

/// One value for a format: a whole number, a real number, or a text (a `Text<N>` counts with its full width).
class FormatItem {
 public:
  enum class Kind { integer, real, text };

  FormatItem(std::integral auto value) : kind(Kind::integer), integer(value) {}
  FormatItem(std::floating_point auto value) : kind(Kind::real), real(value) {}
  FormatItem(std::string_view value) : kind(Kind::text), text(value) {}
  FormatItem(const char* value) : kind(Kind::text), text(value) {}
  FormatItem(const std::string& value) : kind(Kind::text), text(value) {}
  template <int N>
  FormatItem(const Text<N>& value) : kind(Kind::text), text(value.padded()) {}

  Kind kind;
  long long integer = 0;
  double real = 0;
  std::string_view text;
};

/// `value` as one descriptor writes it: format_value(12.345, "F8.2") is "   12.35" without the quotes.
std::string format_value(const FormatItem& value, std::string_view descriptor);

/// All `items` as the format writes them; several lines are separated by '\n'. An invalid format ends the line where
/// the fault stands.
std::string format_line(std::string_view format, std::initializer_list<FormatItem> items = {});

/// What a format made of its values.
struct FormattedLine {
  std::string text;
  bool unfinished = false;  // the format holds "$": the next output goes on in the same line
  Status status = 0;        // 1 the format is not valid, 2 a value does not suit its descriptor
};

/// As `format_line`, for callers whose format or number of values is known only at run time.
FormattedLine write_formatted(std::string_view format, std::span<const FormatItem> items);

}  // namespace base
