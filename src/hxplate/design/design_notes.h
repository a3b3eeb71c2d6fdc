#pragma once
#include "hxplate/zones/runner.h"

namespace hxplate {

/// Looks a finished design over and appends what an engineer should know of it to the result's notes, one a line.
/// Also stores the result's refrigerant correction. `maldistribution` is that of the boiling side in percent.
/// The result block must be filled.
void CollectNotes(V7Runner& runner, int maldistribution);

}  // namespace hxplate
