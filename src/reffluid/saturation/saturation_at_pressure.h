#pragma once
#include "reffluid/saturation/saturation_state.h"

namespace reffluid {

/// Bubble point (`kph` 1: `x` is the liquid) or dew point (`kph` 2: `x` is the vapour) at `p` in kPa.
/// Errors: 141 above the critical pressure (answers the critical point); 142 to 144 and 148 not converged, or colder
/// than the equation of state goes; 140 no critical point; below 100 the number of the range check.
void find_saturation_at_pressure(double p, const Composition& x, Int kph, SaturationState& state, ErrorReport& report);
constexpr auto SATP = find_saturation_at_pressure;

}  // namespace reffluid
