#pragma once
#include "base/types.h"

// Saturated refrigerant liquid by medium code and temperature; units, slots and statuses as in
// refrig/properties/saturation.h. Statuses: 1 temperature at or below absolute zero, 4 no model for this code, 10 the
// model failed.

namespace refrig {

/// Specific enthalpy.
Real liquid_enthalpy(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto QH1408 = liquid_enthalpy;

/// Specific volume.
Real liquid_volume(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto QH1404 = liquid_volume;

/// Specific heat capacity.
Real liquid_heat_capacity(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto QH1405 = liquid_heat_capacity;

/// Thermal conductivity; `volume` is the liquid's specific volume. Status 2: volume not above 0 where it is needed.
Real liquid_conductivity(Int medium, Real volume, Real celsius, Status& status, Status& member_status);
constexpr auto QH1409 = liquid_conductivity;

/// Dynamic viscosity.
Real liquid_viscosity(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto QH1410 = liquid_viscosity;

}  // namespace refrig
