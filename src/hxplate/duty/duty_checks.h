// What a duty must be like before and after its heat balance. Each check answers its first finding.
#pragma once

#include "hxplate/duty/duty.h"
#include "hxplate/duty/side_inputs.h"

namespace hxplate {

/// Both sides have passed `CheckInputs`. Fewer than five known quantities are a finding; of more, the heat load and
/// then one of a complete side are set free, never the one that has just changed.
Finding CheckParameters(Duty& duty, const DutySide* changed_side, Change change);

/// The hot stream cools, the cold one warms up, and at both ends the hot one is the warmer. Tests what is known.
Finding CheckTemperatures(const Duty& duty);

/// The solved duty lies within its fluids' data, flows the right way, and does not cross between its ends.
Finding CheckRanges(const Duty& duty);

/// A vapour that should condense or boil above its critical temperature, one finding for each.
std::vector<Finding> CheckCriticalTemperatures(const DutySide& side);

}  // namespace hxplate
