/*
 * Declares the property functions of one refrigerant, each followed by a QH name that is a
 * constant pointer to the same function, so both names run the same code. The number comes back as
 * the return value and the outcome through `status`, which callers have to test before they use
 * the number. Vapour properties are reached in steps: pressure and temperature give the volume,
 * which the enthalpy and entropy functions then take as input.
 */
#pragma once
#include "base/types.h"

// R134a (medium code 14) from a reduced equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real r134a_saturation_pressure(Real celsius, Status& status);
// The pointer takes its type from the declaration above, so a changed signature reaches the users
// of both names.
constexpr auto QH0982 = r134a_saturation_pressure;
Real r134a_saturation_temperature(Real pressure, Status& status);
constexpr auto QH0997 = r134a_saturation_temperature;
Real r134a_state_pressure(Real celsius, Real volume, Status& status);
constexpr auto QH0984 = r134a_state_pressure;
Real r134a_vapour_volume(Real pressure, Real celsius, Status& status);
constexpr auto QH0983 = r134a_vapour_volume;
// Pressure comes first and volume third, the reverse of r13b1_vapour_enthalpy(). All three are
// Real, so the compiler accepts a call with them swapped.
Real r134a_vapour_enthalpy(Real pressure, Real celsius, Real volume, Status& status);
constexpr auto QH0985 = r134a_vapour_enthalpy;
Real r134a_vapour_entropy(Real celsius, Real volume, Status& status);
constexpr auto QH0986 = r134a_vapour_entropy;
Real r134a_latent_heat(Real celsius, Status& status);
constexpr auto QH0987 = r134a_latent_heat;
Real r134a_liquid_enthalpy(Real celsius, Status& status);
constexpr auto QH1010 = r134a_liquid_enthalpy;
Real r134a_liquid_volume(Real celsius, Status& status);
constexpr auto QH0974 = r134a_liquid_volume;
Real r134a_liquid_heat_capacity(Real celsius, Status& status);
constexpr auto QH0975 = r134a_liquid_heat_capacity;
Real r134a_liquid_viscosity(Real celsius, Status& status);
constexpr auto QH0978 = r134a_liquid_viscosity;
Real r134a_liquid_conductivity(Real celsius, Status& status);
constexpr auto QH0977 = r134a_liquid_conductivity;
Real r134a_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status);
constexpr auto QH0995 = r134a_temperature_from_enthalpy;
Real r134a_temperature_from_entropy(Real pressure, Real entropy, Status& status);
constexpr auto QH1008 = r134a_temperature_from_entropy;
Real r134a_vapour_viscosity(Real saturation, Real celsius, Status& status);
constexpr auto QH0979 = r134a_vapour_viscosity;
Real r134a_vapour_heat_capacity(Real saturation, Real celsius, Status& status);
constexpr auto QH1009 = r134a_vapour_heat_capacity;
Real r134a_vapour_conductivity(Real saturation, Real celsius, Status& status);
constexpr auto QH0981 = r134a_vapour_conductivity;

}  // namespace refrig
