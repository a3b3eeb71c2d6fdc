#pragma once
#include <span>

#include "order/items/ordered_unit.h"

namespace order {

/// The motors, kW, with which a size is sold as a package with a converter.
std::span<const Int> drive_powers(std::string_view size);

/// The code of that package; blank, and the order is refused, when there is none for the unit's motor.
std::string find_drive_code(const OrderedUnit& unit);
constexpr auto QH0711 = find_drive_code;

/// The line of the chosen control. One that screws don't have refuses the order.
void add_control_line(const OrderedUnit& unit);
constexpr auto QH0649 = add_control_line;

}  // namespace order
