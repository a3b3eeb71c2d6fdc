#pragma once
#include "order/items/item_database.h"

namespace order {

/// The unit lines of a screw: unit, drive or control, oil cooling, economizer. False when it can't be ordered as it was
/// computed, and has none.
bool make_screw_unit_lines(const OrderedUnit& unit, const ItemDatabase& items);

}  // namespace order
