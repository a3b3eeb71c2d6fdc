#pragma once
#include "hxplate/plates/calculation_object.h"

namespace hxplate {

inline constexpr const char* no_plates_text =
    "No available PHEs!\r\n(Sometimes depending on that material and thickness is not specified.)";

/// Makes the item's `selected` plates from the available ones, unless the user has chosen or nothing has changed.
/// Of more than seven it keeps those with the seven lowest estimated costs, ties included, and clears `reliable`.
void SelectPlates(CalculationObject& calculation);

}  // namespace hxplate
