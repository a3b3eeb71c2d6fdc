#pragma once
#include <functional>

#include "hxcore/runs/calculation.h"

// Iterations around whole runs. They change the cards, and answer false when the last run has failed.

namespace hxcore {

/// Where the card names no limit, runs whose pressure drops are compared get a finer one than others: a condenser's
/// friction and head nearly cancel, and the little by which a run misses its ends must not hide the drop.
void refine_limit(GlobalCard& global);

/// Runs the calculation; while it fails for its first guess of the flows, again with more or less of side 1's.
bool FlowRateRetry(Cards& cards, ChannelCalculation& calculation, Workspace& work,
                   const BySide<double>& saturation_correction = {});

/// What a given pack does. With `first_or_last` the flows are those of the channel at one end of the pack, which has
/// the pressure drops of the card's limits. A refrigerant whose given saturation temperature lies at the far end of
/// the march is started so that it arrives there.
bool find_performance(Cards& cards, ChannelCalculation& calculation, Workspace& work, bool first_or_last);

/// Searches, from the card's margin downwards, the largest margin with which the pack on the cards still does the duty.
/// `run_mode` computes the cards.
bool AreaMarginStep(Cards& cards, Workspace& work, const std::function<bool()>& run_mode);

}  // namespace hxcore
