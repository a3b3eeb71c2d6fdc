#pragma once
#include "hxplate/zones/thermal_design.h"

namespace hxplate {

/// Tries the arrangements in which the plate is kept in stock, each both ways round, with more and more parallel units
/// until one is valid. Leaves the one with the fewest channels in the result block and its place in the plate entry's
/// `state`. Answers a `design_status`.
int SearchArrangements(V7Runner& runner);

}  // namespace hxplate
