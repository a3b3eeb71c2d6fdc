#pragma once
#include <charconv>
#include <optional>
#include <string>
#include <string_view>

#include "base/types.h"

namespace exchanger {

/// The text of a file for the plate library: one value a line. Its reader needs the name behind each value.
class PlateLines {
 public:
  void whole(std::optional<Int> value, std::string_view name) { line(std::to_string(value.value_or(-32767)), name); }
  void real(std::optional<Real> value, std::string_view name) {
    char digits[24];
    line({digits, std::to_chars(digits, std::end(digits), value.value_or(-1e35f)).ptr}, name);
  }
  /// In quotes, padded to `columns`.
  void quoted(std::string_view value, std::string_view name, std::size_t columns = 0) {
    std::string field = '"' + std::string(value) + '"';
    if (field.size() < columns) field.resize(columns, ' ');
    line(field, name);
  }

  const std::string& text() const { return text_; }

 private:
  void line(std::string_view value, std::string_view name) { text_.append(value).append(" ").append(name) += '\n'; }

  std::string text_;
};

}  // namespace exchanger
