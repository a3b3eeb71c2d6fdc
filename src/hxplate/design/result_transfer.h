#pragma once
#include "hxplate/zones/runner.h"

// From the working values of a finished design to the candidate's result block.

namespace hxplate {

/// Counts that the arrangements do not use become 0, and their channel types empty.
void NormalisePassConfigs(V7Runner& runner);

/// Pack, coefficients, margin, ranking value, notes; pressure drops, velocities, ends and flows of both sides.
/// The result becomes valid.
void StoreResults(V7Runner& runner);

/// The physical properties of both streams at their ends.
void StoreFluidResults(V7Runner& runner);

}  // namespace hxplate
