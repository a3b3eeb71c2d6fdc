#pragma once
#include "reffluid/saturation/saturation_state.h"

namespace reffluid {

/// The equilibrium state of composition `z` at `t` (K) and `p` (kPa). On failure `q` is 999: 210 to 215 a step did not
/// converge, 216 to 219 the two-phase search, 2 denser than the equation of state allows (the state is good), else the
/// number of the range check.
void flash_tp(double t, double p, const Composition& z, FlashState& state, ErrorReport& report);
constexpr auto TPFLSH = flash_tp;

/// The two-phase equilibrium at given temperature and pressure, from the estimates in `state` of both densities, both
/// compositions and the quality. Errors 216 to 219; `state` then holds what was found so far.
void flash_two_phases_tp(double t, double p, const Composition& z, FlashState& state, ErrorReport& report);
constexpr auto TPFL2 = flash_two_phases_tp;

}  // namespace reffluid
