#pragma once
#include "reffluid/common/helmholtz_derivatives.h"
#include "reffluid/saturation/saturation_state.h"

namespace reffluid {

/// Finds a pure fluid's saturation pressure at `state.t`, or its saturation temperature at `state.p`, by halving the
/// interval below the critical point: slow, but it arrives where Newton's steps lose one of the phases.
/// False when there are no two phases, as in the last few millikelvin below the critical point.
bool halve_saturation_pressure(const Composition& x, const CriticalPoint& critical, SaturationState& state);
bool halve_saturation_temperature(const Composition& x, const CriticalPoint& critical, double t_min,
                                  SaturationState& state);

}  // namespace reffluid
