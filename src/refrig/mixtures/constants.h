#pragma once
#include "base/types.h"

// Constants of a medium code. Codes 1 to 29 have tabulated values, 30 to 99 take those of the current medium slot.

namespace refrig {

/// Critical pressure in Pa; 0 without a value.
Real QH0971(Int medium);
constexpr auto critical_pressure = QH0971;

/// Critical temperature in °C; -999 for a code outside 1 to 99.
Real QH1077(Int medium);
constexpr auto critical_temperature = QH1077;

/// Isentropic exponent; 10.0 marks a code without one.
Real QH0052(Int medium);
constexpr auto tabulated_isentropic_exponent = QH0052;

/// Molar mass in g/mol. Status 1: none known, the value is then 0.
void QH0389(Int medium, Real& molar_mass, Status& status);
constexpr auto find_molar_mass = QH0389;

/// Surface tension in N/m of the saturated liquid at `celsius` with the specific volume `volume`; 0 on failure.
Real QH0970(Int medium, Real celsius, Real volume);
constexpr auto surface_tension = QH0970;

}  // namespace refrig
