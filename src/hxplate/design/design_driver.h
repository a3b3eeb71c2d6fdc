#pragma once
#include "hxplate/duty/duty.h"
#include "hxplate/plates/plate_limits.h"
#include "hxplate/plates/refrigerant_corrections.h"
#include "hxplate/types/item.h"
#include "hxplate/types/item_result.h"

namespace hxplate {

/// Designs or rates every selected plate of the item for a solved duty, each into its block of `results`. A plate
/// without a solution has `resultValid` off and says why in `errorText`. The best candidate, else the first, becomes
/// the context's current one. Throws `NumericError`.
void Attach(Duty& duty, Item& item, ItemResults& results, const ThLimitsFile& limits, RefCorrFile& corrections);

}  // namespace hxplate
