#pragma once
#include "hxcore/march/channel_pass.h"

namespace hxcore {

/// Fills the result record from the last pass and its profile, all but the margins and the first pass's flows. Notes
/// an error when the values are no numbers, or when the pressure drops do not lead from the inlet to the outlet.
void FillResultSummary(const PassInput& input, const Pass& pass, Workspace& work);

}  // namespace hxcore
