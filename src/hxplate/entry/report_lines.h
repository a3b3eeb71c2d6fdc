#pragma once
#include <string>
#include <string_view>

#include "hxplate/types/calc_context.h"

namespace hxplate {

/// The lines of a result file: a value column of 35 bytes, the key, and the end and side that the value belongs to.
///   12.5                kW             Heat Load, Hot side
class ReportLines {
 public:
  static constexpr int none = no_count;  ///< for a side or an end

  explicit ReportLines(const CalcContext& context) : context_(context) {}

  /// In the host's display unit. A value that is not given shows its mark.
  void number(std::string_view key, FloatValue value, Quantity quantity, int side = none, int end = none);
  void count(std::string_view key, ShortValue value) { words(key, std::to_string(value)); }
  void words(std::string_view key, std::string value, int side = none, int end = none);

  std::string text;

 private:
  const CalcContext& context_;
};

/// `value` × `factor`, unless it is not given.
constexpr FloatValue scaled(FloatValue value, float factor) {
  return given(value) ? value * factor : value;
}

}  // namespace hxplate
