#pragma once
#include "base/types.h"

// Liquid and vapour properties of the classic refrigerants that cfc_states.h does not answer; R14, R21, R113 and C318
// have no data for them (but the vapour's heat capacity). Units and refusals as in refrig/common/family_patterns.h.

namespace refrig {

Real cfc_liquid_heat_capacity(Real celsius, Int medium, Status& status);
constexpr auto QH0165 = cfc_liquid_heat_capacity;
Real cfc_liquid_viscosity(Real celsius, Int medium, Status& status);
constexpr auto QH0162 = cfc_liquid_viscosity;
Real cfc_liquid_conductivity(Real density, Real celsius, Int medium, Status& status);
constexpr auto QH0161 = cfc_liquid_conductivity;
Real cfc_vapour_viscosity(Real celsius, Real saturation, Int medium, Status& status);
constexpr auto QH0148 = cfc_vapour_viscosity;
Real cfc_vapour_heat_capacity(Real celsius, Real pressure, Int medium, Status& status);
constexpr auto QH1344 = cfc_vapour_heat_capacity;
Real cfc_vapour_conductivity(Real celsius, Real saturation, Int medium, Status& status);
constexpr auto QH0141 = cfc_vapour_conductivity;

}  // namespace refrig
