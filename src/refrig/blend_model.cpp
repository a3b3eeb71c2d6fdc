#include "refrig/blend_fits.h"
#include "refrig/property_models.h"

// The fits of the blends under the argument lists of `PropertyModel`.

namespace refrig {
const PropertyModel blend_model = {};
const PropertyModel hydrocarbon_model = {};
const PropertyModel reference_model = {};
}  // namespace refrig
