#pragma once
#include "order/items/ordered_unit.h"

namespace order {

/// Writes the code numbers of the options that the unit's family accepts into `order_input.option_list_a` and `_b`:
/// those that its unit lines hold, and those of its two lists.
void QH0304(const OrderedUnit& unit);
constexpr auto add_option_codes = QH0304;

/// Screws accept none.
bool QH0328(const OrderedUnit& unit, std::string_view option);
constexpr auto check_option_code = QH0328;

}  // namespace order
