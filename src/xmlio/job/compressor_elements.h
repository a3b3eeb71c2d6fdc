#pragma once
#include "base/types.h"
#include "xmlio/job/element_value.h"

namespace xmlio {

/// Puts the value of a compressor, its drive and its oil and economizer equipment into the request; the interstage and
/// cascade data go to the unit. False when the element describes none of these. Used inside this folder only.
bool decode_compressor_element(Int tag, ElementValue& value);

}  // namespace xmlio
