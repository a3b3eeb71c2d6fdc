#pragma once
#include "base/types.h"
#include "refrig/common/cycle_input.h"

// Refrigerant properties around a compression cycle.

namespace refrig {

/// Fills `records::cycle_state` for one cycle; fields outside the mode keep their values. Temperatures in °C, the line
/// values in K. Sets the current slot's surface tension too. In a transfer computation
/// (`unit_results.switches.cycle_transfer`) `te` and `tc` carry the suction and condensing pressures in Pa.
/// Status 1: `limit` is the temperature that was overstepped, 3: unknown mode, 4: no model for this code, 10: a
/// property could not be computed; hydrocarbon mixtures only: 2 set-up failed, 5 no saturation at suction.
void compute_cycle_properties(Int medium, CycleInput cycle, Real& limit, Status& status);

/// The same with the argument list of the export.
void QH1286(CycleMode mode, Int medium, Real te, Real tc, Real liquid_temperature, Real suction_temperature,
            Real suction_line_superheat, Real suction_line_drop, Real discharge_line_rise, Real& limit, Status& status);

}  // namespace refrig
