#pragma once
#include "base/types.h"
#include "refrig/common/cycle_input.h"

// Refrigerant properties around a compression cycle.

namespace refrig {

namespace cycle_status {
constexpr Status out_of_range = 1;  // `limit` is the temperature that was overstepped
constexpr Status no_mixture = 2;    // the set-up of a hydrocarbon mixture failed
constexpr Status unknown_mode = 3;
constexpr Status no_model = 4;          // for this code
constexpr Status no_suction_point = 5;  // a hydrocarbon mixture has no saturation there
constexpr Status member_failed = 10;    // a property could not be computed
}  // namespace cycle_status

/// Fills `records::cycle_state` for one cycle; fields outside the mode keep their values. Temperatures in °C, the line
/// values in K. Sets the current slot's surface tension too. In a transfer computation
/// (`unit_results.switches.cycle_transfer`) `te` and `tc` carry the suction and condensing pressures in Pa.
/// `status` is 0 or a `cycle_status`.
void compute_cycle_properties(Int medium, CycleInput cycle, Real& limit, Status& status);
constexpr auto QH1286 = compute_cycle_properties;

}  // namespace refrig
