#pragma once
#include "hxplate/zones/thermal_design.h"

namespace hxplate {

/// Finds the channel types, channels and parallel units with the fewest plates that do the duty within its pressure
/// limits; of equal packs the one with the smaller pressure drops. Leaves it in the result block's arrangements and
/// unit count, and with the channel model its stored result. Answers a `design_status`.
int SizePlateCount(V7Runner& runner);

}  // namespace hxplate
