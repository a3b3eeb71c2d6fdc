#pragma once
#include "screw/common/family_steps.h"

namespace screw {

/// Efficiencies of NRV 202 and, with the volume of 202L, of NRV 330: R22 and R717. `variant` 1 or 2, `speed` in 1/s,
/// `swept_volume` in dm³ per revolution. Answers as the families do.
Status find_type_15_efficiencies(Int variant, Real speed, double swept_volume, bool liquid_injection,
                                 const CurveStates& at, Efficiencies& found);
constexpr auto QH1256 = find_type_15_efficiencies;

}  // namespace screw
