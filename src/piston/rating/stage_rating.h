#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"

// Rating of one reciprocating compressor. All ratings of this folder share these rules: the refrigerant is that of
// `records::refrigerant_selection`; flows, capacities and powers are those of one compressor; a failure puts an error
// into the current message slot, and the results then mean nothing.

namespace piston {

/// What a rating is for: a stage of the plant, or one half of a compressor that has both stages in one machine.
enum class StagePart : char { high_stage = 'H', low_stage = 'L', compound_high = '1', compound_low = '2' };

/// The stage whose records and curves a part uses.
constexpr records::Stage stage_of(StagePart part) {
  return part == StagePart::low_stage || part == StagePart::compound_low ? records::Stage::low : records::Stage::high;
}

/// No machine has a better isentropic efficiency. Where its curves and corrections promise more, a part load is rated
/// with this one, and full load ends with an error.
constexpr Real highest_efficiency = 1;

/// Rates a compressor of the families VLN, GZA, KRD and GZE. `line_drop` (K) lowers the evaporating temperature of the
/// stage. The stage's load becomes the nearest step that the cylinders can give; a Kelvaris drive (drive letter R)
/// finds the speed and the cylinders for it. Status 1: unknown compressor, 2: the point can't be computed.
Status rate_piston_stage(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
                         records::StageRecord& stage, records::StageCycleRecord& cycle,
                         const records::StageAuxRecord& reference);
constexpr auto QH0200 = rate_piston_stage;

/// The cylinders that a Kelvaris drive runs at `load` (%), and how many it switches at once. Status 1: unknown model.
Status find_active_cylinders(const records::CompressorDefinition& compressor, bool single_cylinder_unloading, Real load,
                             Int& active_cylinders, Int& cylinder_step);
constexpr auto QH0311 = find_active_cylinders;

/// Corrects shaft power (kW) and isentropic efficiency of the KRD models up to 116 for friction at `speed` (1/s).
void correct_series_2_power(Int cylinders, Real speed, Real& shaft_power, Real& efficiency);
constexpr auto QH0362 = correct_series_2_power;

}  // namespace piston
