#pragma once
#include <functional>
#include <optional>

#include "hxplate/types/values.h"

// Finds the saturation temperature at which an exchanger has just the required margin.

namespace hxplate {

/// Where the saturation temperature may lie, °C. One end is open: there the search takes a span from `reference`.
struct SearchRange {
  bool condenser = false;  ///< the margin grows with the temperature; an evaporator's falls
  float start = 0;
  float reference = 0;
  FloatValue lowest = not_given, highest = not_given;  ///< the end near the secondary's temperatures must be given
};

/// The margin at a saturation temperature minus the required one, in percentage points; none when it cannot be rated.
using MarginError = std::function<std::optional<float>(float celsius)>;

/// The temperature at which the error is within 0.2 points, or the end of the range that comes nearest.
/// None when no temperature of the range can be rated.
std::optional<float> find_zero_margin_error(const SearchRange& range, const MarginError& margin_error);

}  // namespace hxplate
