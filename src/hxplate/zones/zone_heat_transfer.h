#pragma once
#include "hxplate/zones/runner.h"

// The heat transfer of one side at its eleven points. Each leaves the side's `resistance`, and needs the flow per
// channel, the wall resistance and the other side's resistances as they stand.

namespace hxplate {

/// The whole stream as one phase: as vapour on a condensing side, else as liquid or gas. Also leaves the friction
/// values; on a condensing side the point where the wall falls below the dew point; on a boiling side the regimes.
void SinglePhaseZones(const V7Runner& runner, V7SideData& side);

/// Of a hot side that enters superheated: the point at which the wall gets wet, `DutySide::profileSplitOther`.
void DesuperheatSplit(const V7Runner& runner, V7SideData& side);

/// The hot side from that point on.
void CondensationZones(const V7Runner& runner, V7SideData& side);

/// The boiling side. Also leaves its two-phase flow state and an estimate of the runner's zone values.
void BoilingZones(V7Runner& runner, V7SideData& side);

}  // namespace hxplate
