#pragma once
#include "kesto/compressor_record.h"

namespace kesto {

/// lbm/min. Up to this the side port counts as unused.
constexpr double least_side_flow = 0.001;

/// Finds the most that the side port takes from gas at the flange state, which is the flow that fills the thread to the
/// pressure behind the side line, and cuts `side_flow` to it. Changes nothing for an unused port. `failed` after a box.
Status CalcSideFlow(CompressorRatingRecord& compressor);

}  // namespace kesto
