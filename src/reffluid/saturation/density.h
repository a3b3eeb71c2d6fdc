#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// Density in mol/L at `t` (K) and `p` (kPa) of the liquid (`kph` 1) or the vapour (`kph` 2). Above the critical point
/// `kph` does not count. With `start` 1 a positive `d` starts the search. Errors: 200 no critical point, 201 no phase
/// named, 202 and 203 not converged (`d` is then the last trial). A finding of the range check stays in `report` beside
/// a good density.
void find_phase_density(double t, double p, const Composition& x, Int kph, Int start, double& d, ErrorReport& report);
constexpr auto TPRHO = find_phase_density;

}  // namespace reffluid
