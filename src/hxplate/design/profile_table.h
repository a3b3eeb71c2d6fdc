#pragma once
#include "hxplate/zones/runner.h"

namespace hxplate {

/// Describes one side of a finished design at its eleven points: fills the result's `profile`, and its `profileTable`
/// with a row for each quantity in the host's units. The columns of both sides run from the hot inlet on.
void BuildProfileTable(const V7Runner& runner, const V7SideData& side);

}  // namespace hxplate
