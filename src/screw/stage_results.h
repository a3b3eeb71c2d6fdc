#pragma once
#include "screw/port_rating.h"

namespace screw {

/// Writes what a rated port found into the records of its stage. `given` is the stage as the caller gave it.
void store_port_rating(const StagePoint& point, const PortRating& best, records::StageRecord& stage,
                       records::StageCycleRecord& cycle);

/// Completes the stage: duty of the condenser, discharge state, the states at the ports and the liquid that is injected
/// to cool the oil. Status 3: a state can't be computed, with its error in the current slot.
Status complete_stage(const StagePoint& point, records::StageRecord& stage, records::StageCycleRecord& cycle);

}  // namespace screw
