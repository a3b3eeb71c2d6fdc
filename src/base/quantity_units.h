#pragma once
#include <string_view>

#include "base/text.h"
#include "base/types.h"

// Values in the unit system that the user chose, and the run-time formats that print them.

namespace base {

/// 0 metric, 1 British, 2 US customary; any other value converts nothing.
extern Int active_unit_system;

/// Operation 1 converts `value` from SI into the active unit system. The quantity is the one whose SI unit stands in
/// the format text; `result` is the format text with the shown unit and its descriptor, `result_length` its length.
/// Operation 2 converts a shown value back, with the quantity of the last operation 1.
/// `placement` 1: the shown unit ends where the SI unit ended; 2: it starts where that started.
/// `mode_word`: "format" receives the quantity's descriptor; one or two characters replace the letter of the
/// descriptors in `result`; "form" gives a format that does not end the line.
/// A `result` narrower than the format text gives the value -99.9.
void convert_quantity(int operation, int placement, PaddedText format, Real value, TextSpan result, Real& result_value,
                      Int& result_length, TextSpan mode_word);
constexpr auto QH0076 = convert_quantity;

/// Writes `value`, converted into the active unit system, with the format text. A value below 1e-10 becomes 0, in the
/// caller's variable too. A format that can't be used gives "output conversion error (QH1572)".
void write_quantity(int placement, PaddedText format, Real& value, TextSpan result);
constexpr auto QH1572 = write_quantity;

/// The format text with "$" in front of its last parenthesis, so that it does not end the line.
void write_open_ended_format(PaddedText format, TextSpan result, Int& result_length);
constexpr auto IOFORM = write_open_ended_format;

}  // namespace base
