#pragma once
#include "base/types.h"
#include "xmlio/job/element_value.h"

namespace xmlio {

/// Hands an element of the order data to the order system, which keeps what it knows. False for all other elements.
/// Used inside this folder only.
bool decode_order_element(Int tag, const ElementValue& value);

}  // namespace xmlio
