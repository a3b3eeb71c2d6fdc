#pragma once
#include "base/types.h"

// Refrigerant vapour by medium code; units, slots and statuses as in refrig/properties/saturation.h. `saturation` is
// the saturation temperature in °C of the pressure at which the vapour stands. Common statuses: 1 temperature, 4 no
// model, 10 the model failed; the others are named at each function.

namespace refrig {

/// Specific volume at pressure and temperature. Status 3: pressure not above 0.
Real QH1357(Int medium, Real pressure, Real celsius, Status& status, Status& member_status);
constexpr auto vapour_volume = QH1357;

/// Specific enthalpy at pressure and temperature (up to 500 °C and 500 bar). Status 3: pressure out of range.
Real QH1373(Int medium, Real pressure, Real celsius, Status& status);
constexpr auto vapour_enthalpy = QH1373;

/// Specific enthalpy where the volume is known already; codes 60 to 99 put their own volume into `volume`.
/// Status 1: no model, 2: an input out of range, 3: the model failed.
Real QH1399(Int medium, Real pressure, Real& volume, Real celsius, Status& status, Status& member_status);
constexpr auto vapour_enthalpy_at_volume = QH1399;

/// Specific entropy at volume and temperature, codes 1 to 14 and 21 only. Status 2: volume not above 0.
Real QH1400(Int medium, Real volume, Real celsius, Status& status, Status& member_status);
constexpr auto vapour_entropy = QH1400;

/// Specific heat capacity, codes 1 to 29 only. Status 8: `saturation` too low, 9: above `celsius`.
Real QH1403(Int medium, Real saturation, Real celsius, Status& status, Status& member_status);
constexpr auto vapour_heat_capacity = QH1403;

/// Thermal conductivity, codes 1 to 29 only. Status 8: `saturation` too low, 9: above `celsius`.
Real QH1406(Int medium, Real saturation, Real celsius, Status& status, Status& member_status);
constexpr auto vapour_conductivity = QH1406;

/// Dynamic viscosity. Status 8: `saturation` too low, 9: above `celsius`.
Real QH1407(Int medium, Real saturation, Real celsius, Status& status, Status& member_status);
constexpr auto vapour_viscosity = QH1407;

/// Isentropic exponent: the tabulated one, or cp/cv at the state for fluids without one.
/// Status 1: no model, 2: no heat capacities; `exponent` is then the table's 10.0.
void QH1168(Int medium, Real pressure, Real celsius, Real& exponent, Status& status);
constexpr auto find_isentropic_exponent = QH1168;

}  // namespace refrig
