#pragma once
#include "order/items/item_database.h"

namespace order {

/// Makes the unit's motor, with its supply and mounting, the motor item of its stage. That of a unit with a converter
/// stays blank: its drive line holds the motor. A motor that is missing in the job or the catalogue refuses the order.
void find_order_motor(const OrderedUnit& unit, ItemDatabase& items);
constexpr auto QH0087 = find_order_motor;

}  // namespace order
