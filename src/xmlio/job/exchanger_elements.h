#pragma once
#include "base/types.h"
#include "xmlio/job/element_value.h"

namespace xmlio {

/// Puts a value of an exchanger, its fluids or its plates where the open sections say. False when the element describes
/// none of these. Used inside this folder only.
bool decode_exchanger_element(Int tag, ElementValue& value);

}  // namespace xmlio
