#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "base/types.h"

// Numbers out of texts. `Number` is Int, Real or Double. A text that is no such number, or one that is out of its
// range, gives no value: `read_free_value<Int>(text).value_or(0)`, or test it.

namespace base {

/// The number that fills a field of fixed columns. Blanks anywhere in it are ignored, and a blank field is 0. A real
/// field without a decimal point has its last `implied_decimals` digits behind the point: "1234" with 1 is 123.4.
template <class Number>
std::optional<Number> read_fixed_field(std::string_view field, int implied_decimals = 0);

/// The first value of a text whose values are separated by blanks, commas or tabs; what follows it is ignored. A
/// missing value is no number.
template <class Number>
std::optional<Number> read_free_value(std::string_view text);

/// Takes the next value off the front of `rest`, with the separator behind it. A repeat count ("3*0.5") is taken off
/// one by one. Nothing is taken when the value is no number.
template <class Number>
std::optional<Number> take_free_value(std::string& rest);

}  // namespace base
