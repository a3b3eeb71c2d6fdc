#pragma once
#include <string>
#include <vector>

#include "order/items/ordered_unit.h"

namespace order {

/// The options that a model brings into an order. Those of list B are its accessories.
struct OptionCodes {
  std::vector<std::string> a, b;
};

/// Those that fit the unit's equipment; none for a model without options.
OptionCodes list_option_codes(const OrderedUnit& unit);
constexpr auto QH0085 = list_option_codes;

/// Those of any unit of the model.
OptionCodes all_option_codes(std::string_view family, std::string_view size);

/// The code number under which the catalogue holds an option of list B.
std::string accessory_key(std::string_view family, std::string_view size, bool converter, std::string_view option);

}  // namespace order
