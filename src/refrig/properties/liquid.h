#pragma once
#include "base/types.h"

// Saturated refrigerant liquid by medium code and temperature; units, slots and statuses as in
// refrig/properties/saturation.h. Statuses: 1 temperature at or below absolute zero, 4 no model for this code, 10 the
// model failed.

namespace refrig {

/// Specific enthalpy.
Real QH1408(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto liquid_enthalpy = QH1408;

/// Specific volume.
Real QH1404(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto liquid_volume = QH1404;

/// Specific heat capacity.
Real QH1405(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto liquid_heat_capacity = QH1405;

/// Thermal conductivity; `volume` is the liquid's specific volume. Status 2: volume not above 0 where it is needed.
Real QH1409(Int medium, Real volume, Real celsius, Status& status, Status& member_status);
constexpr auto liquid_conductivity = QH1409;

/// Dynamic viscosity.
Real QH1410(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto liquid_viscosity = QH1410;

}  // namespace refrig
