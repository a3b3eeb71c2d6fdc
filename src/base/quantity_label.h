#pragma once
#include "base/text.h"
#include "base/types.h"

namespace base {

/// Label and value of an input field in the active unit system. `format` is a format for one value whose quoted label
/// names the SI unit: "('drive shaft speed (.s-1): ',f7.1)".
/// Modes 1 and 3 convert into the active system, all others back, with the quantity of the last call of mode 1 or 3.
/// The label ends in front of the first colon, with modes 3 and 4 behind it.
/// Without a format, or when nothing was converted before a conversion back, both outputs stay as they are.
void convert_labelled_value(int mode, PaddedText format, Real value, TextSpan label, Real& result_value);
constexpr auto QH1182 = convert_labelled_value;

}  // namespace base
