#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"

namespace unit {

/// Rates the compressors of one stage, which are all alike: capacities, powers and flows in the records are
/// those of all of them, torque that of one. Reciprocating compressors with a free load run between two of their
/// capacity steps. `line_drop` (K) lowers the evaporating temperature.
/// Status 1: the rating failed; the stage's message slot says why.
void rate_compressor(const records::CompressorDefinition& compressor, records::StageRecord& stage,
                     records::StageCycleRecord& cycle, const records::StageAuxRecord& reference, records::Stage which,
                     Real line_drop, bool fixed_load, Status& status);
constexpr auto QH0090 = rate_compressor;

/// kW that one of the rated compressors takes while it runs. Its mean power is less when it stands for a part of the
/// time, or runs on a lower capacity step.
Real running_power(const records::StageRecord& stage, const records::StageCycleRecord& cycle);

/// Holds both rated stages against the operating limits of their compressors. What it finds goes to the message
/// register and to `unit_results.limit_outcome`.
void check_stage_limits();
constexpr auto QH0118 = check_stage_limits;

/// The same for the compressor that the records of `stage` hold now, which may be one of several.
void check_compressor_limits(records::Stage stage);

}  // namespace unit
