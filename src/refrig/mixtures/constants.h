#pragma once
#include "base/types.h"

// Constants of a medium code. Codes 1 to 29 have tabulated values, 30 to 99 take those of the current medium slot.

namespace refrig {

/// Critical pressure in Pa; 0 without a value.
Real critical_pressure(Int medium);
constexpr auto QH0971 = critical_pressure;

/// Critical temperature in °C; -999 for a code outside 1 to 99.
Real critical_temperature(Int medium);
constexpr auto QH1077 = critical_temperature;

/// Isentropic exponent; 10.0 marks a code without one.
Real tabulated_isentropic_exponent(Int medium);
constexpr auto QH0052 = tabulated_isentropic_exponent;

/// Molar mass in g/mol. Status 1: none known, the value is then 0.
void find_molar_mass(Int medium, Real& molar_mass, Status& status);
constexpr auto QH0389 = find_molar_mass;

/// Surface tension in N/m of the saturated liquid at `celsius` with the specific volume `volume`; 0 on failure.
Real surface_tension(Int medium, Real celsius, Real volume);
constexpr auto QH0970 = surface_tension;

}  // namespace refrig
