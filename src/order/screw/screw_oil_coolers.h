#pragma once
#include "order/items/item_database.h"

namespace order {

// The lines of what the computation chose for a screw unit. A model without a code refuses the order.

/// Injection valves and plate-and-shell coolers of the second brand's sizes.
void add_oil_cooling_120_to_355(const OrderedUnit& unit, const ItemDatabase& items);
constexpr auto QH1736 = add_oil_cooling_120_to_355;

/// Liquid injection of the other sizes, and all shell-and-tube and plate coolers.
void add_oil_cooler_line(const OrderedUnit& unit, const ItemDatabase& items);
constexpr auto QH0647 = add_oil_cooler_line;

void add_economizer_line(const OrderedUnit& unit, const ItemDatabase& items);
constexpr auto QH0648 = add_economizer_line;

}  // namespace order
