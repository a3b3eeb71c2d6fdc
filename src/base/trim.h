#pragma once
#include <algorithm>
#include <string_view>

namespace base {

/// `text` from its first character that is none of `blanks`.
constexpr std::string_view without_leading(std::string_view text, std::string_view blanks = " ") {
  return text.substr(std::min(text.find_first_not_of(blanks), text.size()));
}

/// `text` without `blanks` at either end.
constexpr std::string_view trimmed(std::string_view text, std::string_view blanks = " ") {
  text = without_leading(text, blanks);
  return text.substr(0, text.find_last_not_of(blanks) + 1);
}

}  // namespace base
