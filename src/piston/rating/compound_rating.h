#pragma once
#include "piston/rating/stage_rating.h"

namespace piston {

/// Rates a compressor with both stages in one machine (TVLN, TKRD) as a stage of its own: finds the intermediate
/// temperature at which its halves balance. The low-stage records of the plant take the results of the low half, whose
/// condensing temperature is the intermediate one; their `liquid_subcooling` is an input: the difference of a closed
/// interstage cooler, 0 for an open one. Status 1: unknown compressor, 2: low half failed, 3: high half failed, 4: no
/// balance.
Status rate_compound_compressor(Real line_drop, bool show_progress, const records::CompressorDefinition& compressor,
                                records::StageRecord& stage, records::StageCycleRecord& cycle,
                                const records::StageAuxRecord& reference);
constexpr auto QH0295 = rate_compound_compressor;

}  // namespace piston
