#pragma once
#include "base/types.h"

// R404A, R407C, R507, R410A, R290 and R744 (medium codes 15 to 20) from polynomial fits. °C, Pa, m³/kg, kJ/kg, kJ/(kg
// K), W/(m K), Pa s. Status 1: no fit for this code or no saturation state, 2: outside the fitted range. The vapour
// members put the current medium slot on the dew side and leave it there.

namespace refrig {

enum class BlendGiven : Int { pressure = 1, temperature = 2 };

/// Saturation on the side that the current slot's `bubble_side` names: temperature from pressure or the other way
/// round, with the saturated enthalpy. Status 1: pressure below 10 Pa, 2: no fit for this code, 3: outside the limits.
void QH0790(BlendGiven given, Int medium, Real& pressure, Real& celsius, Real& enthalpy, Status& status);
constexpr auto find_blend_saturation = QH0790;

Real QH1044(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto blend_vapour_volume = QH1044;
Real QH1046(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto blend_vapour_enthalpy = QH1046;
Real QH1541(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto blend_vapour_entropy = QH1541;
Real QH1542(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto blend_vapour_viscosity = QH1542;
Real QH1543(Int medium, Real pressure, Real entropy, Status& status);
constexpr auto blend_temperature_from_entropy = QH1543;
Real QH1358(Int medium, Real pressure, Real enthalpy, Status& status);
constexpr auto blend_temperature_from_enthalpy = QH1358;
/// `saturation` is the saturation temperature of the vapour's pressure.
Real QH1546(Int medium, Real saturation, Real celsius, Status& status);
constexpr auto blend_vapour_heat_capacity = QH1546;
Real QH1547(Int medium, Real saturation, Real celsius, Status& status);
constexpr auto blend_vapour_conductivity = QH1547;

// Saturated liquid.
Real QH1401(Int medium, Real celsius, Status& status);
constexpr auto blend_liquid_entropy = QH1401;
Real QH1047(Int medium, Real celsius, Status& status);
constexpr auto blend_liquid_enthalpy = QH1047;
Real QH1048(Int medium, Real celsius, Status& status);
constexpr auto blend_liquid_volume = QH1048;
Real QH1548(Int medium, Real celsius, Status& status);
constexpr auto blend_liquid_heat_capacity = QH1548;
Real QH1549(Int medium, Real celsius, Status& status);
constexpr auto blend_liquid_conductivity = QH1549;
Real QH1550(Int medium, Real celsius, Status& status);
constexpr auto blend_liquid_viscosity = QH1550;
/// N/m
Real QH1411(Int medium, Real celsius, Status& status);
constexpr auto blend_surface_tension = QH1411;

}  // namespace refrig
