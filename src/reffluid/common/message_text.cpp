/*
 * Turns numbers into fixed-width text and strings pieces together for error messages; `decimal`
 * and `whole` also use `join` to build the format, such as "F13.10", that they hand to `base`.
 */
#include "reffluid/common/message_text.h"

#include <algorithm>
#include <charconv>

#include "base/formatter.h"

namespace reffluid {

std::string scientific(double value) {
  // The E format of `base` has no digit in front of the point.
  char digits[32];
  const auto end = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::scientific, 3).ptr;
  std::string text(digits, end);
  std::replace(text.begin(), text.end(), 'e', 'E');
  // Blanks in front fill up to 11 characters: 1.235E+03 has nine and gets two. A longer text would
  // stay whole.
  return std::string(std::size_t(std::max<int>(0, 11 - int(text.size()))), ' ') + text;
}

std::string decimal(double value, int width, int decimals) {
  return base::format_value(value, join({"F", std::to_string(width), ".", std::to_string(decimals)}));
}

std::string whole(Int value, int width) {
  return base::format_value(value, join({"I", std::to_string(width)}));
}

std::string join(std::initializer_list<std::string_view> pieces) {
  std::string text;
  for (const auto piece : pieces) text += piece;
  return text;
}

}  // namespace reffluid
