#pragma once
#include "piston/rating/efficiency_fits.h"
#include "piston/rating/rating_steps.h"
#include "records/stage.h"
#include "records/stage_aux_records.h"
#include "records/stage_data.h"

namespace piston {

/// Efficiencies of the reference compressor of a stage, on its own refrigerant between the pressures of the operating
/// point: what stands in for a machine that has no curves for the plant's refrigerant. `speed` in 1/s is used where the
/// reference has none. Status 1: unknown model, 2: no such temperatures for the reference refrigerant, 3: no curve.
Status find_reference_efficiencies(const records::StageAuxRecord& reference, records::Stage which,
                                   const PointTemperatures& at, const records::StageRecord& stage, Real speed,
                                   Efficiencies& efficiencies);
constexpr auto QH0329 = find_reference_efficiencies;

}  // namespace piston
