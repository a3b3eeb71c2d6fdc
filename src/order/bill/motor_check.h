#pragma once
#include <vector>

#include "order/input/reasons.h"
#include "order/items/ordered_unit.h"

namespace order {

/// Why the catalogue's motor would not do for the unit: too small for full load, of a wrong speed, or for another
/// voltage. Empty when it does, or when the unit is ordered without one.
std::vector<Reason> find_motor_faults(const OrderedUnit& unit);

}  // namespace order
