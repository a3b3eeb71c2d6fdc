#pragma once
#include "order/items/item_database.h"

namespace order {

// The lines of what the computation chose for a screw unit. A model without a code refuses the order.

/// Injection valves and plate-and-shell coolers of the second brand's sizes.
void QH1736(const OrderedUnit& unit, const ItemDatabase& items);
constexpr auto add_oil_cooling_120_to_355 = QH1736;

/// Liquid injection of the other sizes, and all shell-and-tube and plate coolers.
void QH0647(const OrderedUnit& unit, const ItemDatabase& items);
constexpr auto add_oil_cooler_line = QH0647;

void QH0648(const OrderedUnit& unit, const ItemDatabase& items);
constexpr auto add_economizer_line = QH0648;

}  // namespace order
