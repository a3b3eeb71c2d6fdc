// The states at a side's two ends, completed from what is given of them.
#pragma once

#include "hxplate/duty/side_inputs.h"

namespace hxplate {

/// Balances the component flows, and gives a side that changes its phase saturation temperatures for its pressures
/// and the other way round, a superheated outlet its temperature, and the fluid its dew and bubble temperature.
/// Finds ends that cannot be as they are declared. `CheckInputs` must have passed.
Finding PrepareState(DutySide& side);

}  // namespace hxplate
