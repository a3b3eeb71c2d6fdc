#pragma once
#include "reffluid/flash/two_phase_search.h"

namespace reffluid {

/// The equilibrium state of composition `z` at `t` (K) and overall `d` (mol/L). On failure `q` is 999: 220 to 226 a
/// step did not converge, 4 above the pressure limit (the state is good), else the number of the range check.
void flash_td(double t, double d, const Composition& z, FlashState& state, ErrorReport& report);
constexpr auto TDFLSH = flash_td;

/// The two-phase part of `flash_td`: pressure, phases and quality at the given overall density. `bounds` is changed.
/// Errors 223 to 226; 225 answers the start values.
void flash_two_phases_td(double t, double d, const Composition& z, SaturationBounds& bounds, FlashState& state,
                         ErrorReport& report);
constexpr auto TDFL2 = flash_two_phases_td;

}  // namespace reffluid
