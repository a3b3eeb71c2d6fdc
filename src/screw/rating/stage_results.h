#pragma once
#include "screw/rating/port_rating.h"

namespace screw {

/// Writes what a rated port found into the records of its stage.
void store_port_rating(const StagePoint& point, const PortRating& best, records::StageRecord& stage,
                       records::StageCycleRecord& cycle);

/// Writes the oil's data into the stage and into the duty of its oil cooler. `saturation` in °C, of the refrigerant
/// over the oil.
void store_oil_data(const StagePoint& point, const OilState& oil, Real saturation, records::StageRecord& stage);

/// Adds what follows from a rated stage: the duty of its condenser, the states at its ports, and the liquid that is
/// injected to cool the oil.
void complete_stage(const StagePoint& point, records::StageRecord& stage, records::StageCycleRecord& cycle);

}  // namespace screw
