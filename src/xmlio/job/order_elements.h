#pragma once
#include <string_view>

#include "base/types.h"

namespace xmlio {

/// Hands an element of the order data to the order system, which keeps what it knows. False for all other elements.
/// Used inside this folder only.
bool decode_order_element(Int tag, std::string_view value);

}  // namespace xmlio
