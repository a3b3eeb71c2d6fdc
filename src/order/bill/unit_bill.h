#pragma once
#include "order/items/item_database.h"

namespace order {

// The bill of material of one compressor unit. Whatever the job asks for and the catalogue lacks refuses the order.

/// The code numbers of the unit, its equipment and its approval.
void make_unit_lines(const OrderedUnit& unit, ItemDatabase& items);
constexpr auto QH0083 = make_unit_lines;

/// Adds the accessories and documents that the job chose and the unit's own documentation, gives every line its text
/// and prices, sorts them, and finds the motor.
void complete_bill_of_material(const OrderedUnit& unit, ItemDatabase& items);
constexpr auto QH0091 = complete_bill_of_material;

}  // namespace order
