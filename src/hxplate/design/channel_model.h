#pragma once
#include "hxplate/zones/runner.h"

// Rating and sizing by the channel model, which takes its task from cards.

namespace hxplate {

/// Rates the runner's pack; in a design with a `plateCount`, finds the pack within so many plates, of which
/// `oddChannelSide` has the extra channel. Answers a `hxcore::status`. Channel counts and pressure drops are taken over
/// after any run, the other results after a good one. A card that cannot be made, or kept when it should be, is
/// reported to the sink and counts as unreadable, with nothing taken over.
int Run(V7Runner& runner, ShortValue oddChannelSide = no_count, ShortValue plateCount = no_count);

/// Keeps the results of the last run.
void CopyExternalData(V7Runner& runner);

/// Takes over the kept results as if they had just been computed, and the area of their pack. Answers a
/// `design_status`.
int ReplayStoredResults(V7Runner& runner);

/// Writes FYS1.DAT and FYS2.DAT of the last run, if there was one: hosts march with them on their own.
void LeaveFluidCards(const CalcContext& context);

}  // namespace hxplate
