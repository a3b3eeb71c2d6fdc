#pragma once
#include <span>

#include "order/items/ordered_unit.h"

namespace order {

/// The motors, kW, with which a size is sold as a package with a converter.
std::span<const Int> drive_powers(std::string_view size);

/// The code of that package; blank, and the order is refused, when there is none for the unit's motor.
std::string QH0711(const OrderedUnit& unit);
constexpr auto find_drive_code = QH0711;

/// The line of the chosen control. One that screws don't have refuses the order.
void QH0649(const OrderedUnit& unit);
constexpr auto add_control_line = QH0649;

}  // namespace order
