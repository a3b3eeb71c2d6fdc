#pragma once
#include "hxplate/zones/runner.h"

namespace hxplate {

/// Joins the resistances of both sides: leaves the wall temperatures, the zone values and the area per watt.
/// False when the streams come closer than 0.09 K somewhere; that difference has then been used.
bool WallTemperatures(V7Runner& runner);

/// Whether the cold side boils and leaves superheated.
bool leaves_superheated(const V7Runner& runner);

/// Of such a side, the weight of its outlet point in a mean over the plate.
double superheat_weight(const V7Runner& runner);

}  // namespace hxplate
