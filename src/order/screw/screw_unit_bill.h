#pragma once
#include "order/items/item_database.h"

namespace order {

/// The unit lines of a screw: unit, drive or control, oil cooling, economizer.
void make_screw_unit_lines(const OrderedUnit& unit, const ItemDatabase& items);

}  // namespace order
