#pragma once
#include "base/types.h"

// Liquid and vapour properties of the classic refrigerants that cfc_states.h does not answer; R14, R21, R113 and C318
// have no data for them (but the vapour's heat capacity). Units and refusals as in refrig/common/family_patterns.h.

namespace refrig {

Real QH0165(Real celsius, Int medium, Status& status);
constexpr auto cfc_liquid_heat_capacity = QH0165;
Real QH0162(Real celsius, Int medium, Status& status);
constexpr auto cfc_liquid_viscosity = QH0162;
Real QH0161(Real density, Real celsius, Int medium, Status& status);
constexpr auto cfc_liquid_conductivity = QH0161;
Real QH0148(Real celsius, Real saturation, Int medium, Status& status);
constexpr auto cfc_vapour_viscosity = QH0148;
Real QH1344(Real celsius, Real pressure, Int medium, Status& status);
constexpr auto cfc_vapour_heat_capacity = QH1344;
Real QH0141(Real celsius, Real saturation, Int medium, Status& status);
constexpr auto cfc_vapour_conductivity = QH0141;

}  // namespace refrig
