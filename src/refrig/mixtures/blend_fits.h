#pragma once
#include "base/types.h"

// R404A, R407C, R507, R410A, R290 and R744 (medium codes 15 to 20) from polynomial fits. °C, Pa, m³/kg, kJ/kg, kJ/(kg
// K), W/(m K), Pa s. Status 1: no fit for this code or no saturation state, 2: outside the fitted range. The vapour
// members put the current medium slot on the dew side and leave it there.

namespace refrig {

enum class BlendGiven : Int { pressure = 1, temperature = 2 };

/// Saturation on the side that the current slot's `bubble_side` names: temperature from pressure or the other way
/// round, with the saturated enthalpy. Status 1: pressure below 10 Pa, 2: no fit for this code, 3: outside the limits.
void find_blend_saturation(BlendGiven given, Int medium, Real& pressure, Real& celsius, Real& enthalpy, Status& status);
constexpr auto QH0790 = find_blend_saturation;

Real blend_vapour_volume(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto QH1044 = blend_vapour_volume;
Real blend_vapour_enthalpy(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto QH1046 = blend_vapour_enthalpy;
Real blend_vapour_entropy(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto QH1541 = blend_vapour_entropy;
Real blend_vapour_viscosity(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto QH1542 = blend_vapour_viscosity;
Real blend_temperature_from_entropy(Int medium, Real pressure, Real entropy, Status& status);
constexpr auto QH1543 = blend_temperature_from_entropy;
Real blend_temperature_from_enthalpy(Int medium, Real pressure, Real enthalpy, Status& status);
constexpr auto QH1358 = blend_temperature_from_enthalpy;
/// `saturation` is the saturation temperature of the vapour's pressure.
Real blend_vapour_heat_capacity(Int medium, Real saturation, Real celsius, Status& status);
constexpr auto QH1546 = blend_vapour_heat_capacity;
Real blend_vapour_conductivity(Int medium, Real saturation, Real celsius, Status& status);
constexpr auto QH1547 = blend_vapour_conductivity;

// Saturated liquid.
Real blend_liquid_entropy(Int medium, Real celsius, Status& status);
constexpr auto QH1401 = blend_liquid_entropy;
Real blend_liquid_enthalpy(Int medium, Real celsius, Status& status);
constexpr auto QH1047 = blend_liquid_enthalpy;
Real blend_liquid_volume(Int medium, Real celsius, Status& status);
constexpr auto QH1048 = blend_liquid_volume;
Real blend_liquid_heat_capacity(Int medium, Real celsius, Status& status);
constexpr auto QH1548 = blend_liquid_heat_capacity;
Real blend_liquid_conductivity(Int medium, Real celsius, Status& status);
constexpr auto QH1549 = blend_liquid_conductivity;
Real blend_liquid_viscosity(Int medium, Real celsius, Status& status);
constexpr auto QH1550 = blend_liquid_viscosity;
/// N/m
Real blend_surface_tension(Int medium, Real celsius, Status& status);
constexpr auto QH1411 = blend_surface_tension;

}  // namespace refrig
