#pragma once
#include "base/types.h"

// Refrigerant vapour by medium code; units, slots and statuses as in refrig/properties/saturation.h. `saturation` is
// the saturation temperature in °C of the pressure at which the vapour stands. Common statuses: 1 temperature, 4 no
// model, 10 the model failed; the others are named at each function.

namespace refrig {

/// Specific volume at pressure and temperature. Status 3: pressure not above 0.
Real vapour_volume(Int medium, Real pressure, Real celsius, Status& status, Status& member_status);
constexpr auto QH1357 = vapour_volume;

/// Specific enthalpy at pressure and temperature (up to 500 °C and 500 bar). Status 3: pressure out of range.
Real vapour_enthalpy(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto QH1373 = vapour_enthalpy;

/// Specific enthalpy where the volume is known already; codes 60 to 99 put their own volume into `volume`.
/// Status 1: no model, 2: an input out of range, 3: the model failed.
Real vapour_enthalpy_at_volume(Int medium, Real pressure, Real& volume, Real celsius, Status& status,
                               Status& member_status);
constexpr auto QH1399 = vapour_enthalpy_at_volume;

/// Specific entropy at volume and temperature, codes 1 to 14 and 21 only. Status 2: volume not above 0.
Real vapour_entropy(Int medium, Real volume, Real celsius, Status& status, Status& member_status);
constexpr auto QH1400 = vapour_entropy;

/// Specific heat capacity, codes 1 to 29 only. Status 8: `saturation` too low, 9: above `celsius`.
Real vapour_heat_capacity(Int medium, Real saturation, Real celsius, Status& status, Status& member_status);
constexpr auto QH1403 = vapour_heat_capacity;

/// Thermal conductivity, codes 1 to 29 only. Status 8: `saturation` too low, 9: above `celsius`.
Real vapour_conductivity(Int medium, Real saturation, Real celsius, Status& status, Status& member_status);
constexpr auto QH1406 = vapour_conductivity;

/// Dynamic viscosity. Status 8: `saturation` too low, 9: above `celsius`.
Real vapour_viscosity(Int medium, Real saturation, Real celsius, Status& status, Status& member_status);
constexpr auto QH1407 = vapour_viscosity;

/// Isentropic exponent: the tabulated one, or cp/cv at the state for fluids without one.
/// Status 1: no model, 2: no heat capacities; `exponent` is then the table's 10.0.
void find_isentropic_exponent(Int medium, Real pressure, Real celsius, Real& exponent, Status& status);
constexpr auto QH1168 = find_isentropic_exponent;

}  // namespace refrig
