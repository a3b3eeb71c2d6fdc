#pragma once
#include "reffluid/saturation/saturation_state.h"

namespace reffluid {

/// Bubble point (`kph` 1: `x` is the liquid) or dew point (`kph` 2: `x` is the vapour) at `t` in K.
/// Errors: 121 above the critical temperature (answers the critical point), 122 to 124 and 128 not converged, 120 no
/// critical point, below 100 the number of the range check (pressure and densities are then 0).
void find_saturation_at_temperature(double t, const Composition& x, Int kph, SaturationState& state,
                                    ErrorReport& report);
constexpr auto SATT = find_saturation_at_temperature;

}  // namespace reffluid
