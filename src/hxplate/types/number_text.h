#pragma once
#include <string>
#include <string_view>

#include "hxplate/types/values.h"

// Numbers as they stand in reports and notes. The decimal mark is a point, whatever the host's locale.

namespace hxplate {

/// At most `digits` significant digits in at most `width` characters, never with an exponent.
/// `width` asterisks when the value is not given or too large.
std::string FormatSignificant(FloatValue value, int width, int digits);

/// The same for the number at the start of a text; an empty text is not given.
std::string FormatTextSignificant(std::string_view text, int width, int digits);

/// At most `decimals` decimals in at most `width` characters; the leading zero goes first (".5").
/// `width` asterisks when the value is not given or too large.
std::string FormatDecimals(FloatValue value, int width, int decimals);

/// `digits` significant digits without trailing zeros, with an exponent where that is shorter: "12.5", "-1e+35".
std::string general_text(double value, int digits);

/// Exactly `decimals` decimals.
std::string fixed_text(double value, int decimals);

/// The number at the start of a text, behind any blanks; 0 when there is none.
double leading_number(std::string_view text);

/// The text without its trailing blanks.
std::string TrimRight(std::string_view text);

}  // namespace hxplate
