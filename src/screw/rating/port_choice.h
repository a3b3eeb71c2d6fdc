#pragma once
#include <vector>

#include "records/stage.h"
#include "screw/rating/port_rating.h"

namespace screw {

/// The ports at which a stage has to be rated, in their order: the one that the job fixes, or all of the model. Settles
/// what the stage record says about them: a port that its model does not have counts as not given. Empty: no such port.
std::vector<VolumeRatioPort> ports_to_rate(const records::CompressorDefinition& compressor, records::Stage which,
                                           Real pressure_ratio, records::StageRecord& stage);

}  // namespace screw
