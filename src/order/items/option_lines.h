#pragma once
#include "order/items/ordered_unit.h"

namespace order {

/// Writes the code numbers of the options that the unit's family accepts into `order_input.option_list_a` and `_b`:
/// those that its unit lines hold, and those of its two lists.
void add_option_codes(const OrderedUnit& unit);
constexpr auto QH0304 = add_option_codes;

/// Screws accept none.
bool check_option_code(const OrderedUnit& unit, std::string_view option);
constexpr auto QH0328 = check_option_code;

}  // namespace order
