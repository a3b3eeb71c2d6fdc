#pragma once
#include "order/items/item_database.h"

namespace order {

// The bill of material of one compressor unit. Whatever the job asks for and the catalogue lacks refuses the order.

/// The code numbers of the unit, its equipment and its approval.
void QH0083(const OrderedUnit& unit, ItemDatabase& items);
constexpr auto make_unit_lines = QH0083;

/// Adds the accessories and documents that the job chose and the unit's own documentation, gives every line its text
/// and prices, sorts them, and finds the motor.
void QH0091(const OrderedUnit& unit, ItemDatabase& items);
constexpr auto complete_bill_of_material = QH0091;

}  // namespace order
