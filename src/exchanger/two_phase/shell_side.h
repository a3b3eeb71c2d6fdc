#pragma once
#include "base/types.h"
#include "exchanger/two_phase/tube_side.h"

namespace exchanger {

/// Around the tubes of an exchanger in which a refrigerant boils or condenses: there is the refrigerant itself or the
/// secondary medium, as the shell-side model of the definition (`kind`) says. Writes the shell coefficient into `duty`,
/// for a secondary medium velocity, Reynolds number and pressure drop too; the tube coefficient must be there.
/// `wall_prandtl` is the medium's Prandtl number at the wall, `fouling` comes back in m² K/W. Status 1: no data for
/// this refrigerant on this tube, 2: unknown model or a measure missing, 3: outside the method's range.
void rate_shell_side(const TubeSidePass& pass, const Apparatus& apparatus, Real wall_prandtl,
                     records::TwoPhaseDuty& duty, Real& fouling, Status& status);
constexpr auto QH0390 = rate_shell_side;

}  // namespace exchanger
