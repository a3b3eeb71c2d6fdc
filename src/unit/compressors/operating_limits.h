#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/stage.h"
#include "records/stage_data.h"

namespace unit {

/// Holds one rated stage against the limits of its compressor. `outcome` takes the code of the first
/// envelope limit and that of the first speed limit that is broken, 0 for none; 30 as speed code means that the point
/// has to be computed as a booster. Messages go to the slot of the stage, the envelope to its store in
/// `operating_limits`, the limits and the state of the oil to the stage record.
void check_operating_limits(records::Stage which, const records::CompressorDefinition& compressor,
                            records::StageRecord& stage, const records::StageCycleRecord& cycle,
                            const records::StageMotorRecord& motor, Int (&outcome)[2]);
constexpr auto QH1632 = check_operating_limits;

}  // namespace unit
