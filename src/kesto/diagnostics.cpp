/*
 * Turns numbers into short text and lists labelled values in a message box, each after a carriage
 * return.
 */
#include "kesto/diagnostics.h"

#include <charconv>

namespace kesto {

std::string number_text(double value) {
  char digits[32];
  // to_chars writes no terminating null, so the string is built from the range up to the returned
  // end.
  return {digits, std::to_chars(digits, std::end(digits), value, std::chars_format::general, 7).ptr};
}

void show_values(std::string_view title, std::string_view heading, std::initializer_list<LabelledValue> values) {
  std::string text(heading);
  for (const auto& [label, value] : values) text.append("\r").append(label).append(number_text(value));
  show_message(title, text);
}

}  // namespace kesto
