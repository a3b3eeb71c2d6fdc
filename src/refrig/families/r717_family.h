/*
 * Gives the ammonia functions two names each, a descriptive one and a numbered constant pointing
 * to it. A caller with pressure and temperature first asks for the vapour volume, then passes it
 * on to enthalpy or entropy; one that has enthalpy or entropy goes back to temperature through the
 * inverse functions. The status argument carries the outcome, so check it before using the
 * returned number.
 */
#pragma once
#include "base/types.h"

// Ammonia (medium code 21) from a reduced equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real r717_saturation_pressure(Real celsius, Status& status);
constexpr auto QH1226 = r717_saturation_pressure;
Real r717_saturation_temperature(Real pressure, Status& status);
constexpr auto QH1236 = r717_saturation_temperature;
Real r717_state_pressure(Real celsius, Real volume, Status& status);
constexpr auto QH1228 = r717_state_pressure;
Real r717_vapour_volume(Real pressure, Real celsius, Status& status);
constexpr auto QH1227 = r717_vapour_volume;
// Volume must belong to the same pressure and temperature, since density comes from it and
// pressure enters only through its product with volume.
Real r717_vapour_enthalpy(Real pressure, Real celsius, Real volume, Status& status);
constexpr auto QH1229 = r717_vapour_enthalpy;
Real r717_vapour_entropy(Real celsius, Real volume, Status& status);
constexpr auto QH1230 = r717_vapour_entropy;
Real r717_latent_heat(Real celsius, Status& status);
constexpr auto QH1231 = r717_latent_heat;
Real r717_liquid_enthalpy(Real celsius, Status& status);
constexpr auto QH1251 = r717_liquid_enthalpy;
Real r717_liquid_volume(Real celsius, Status& status);
constexpr auto QH1220 = r717_liquid_volume;
Real r717_liquid_heat_capacity(Real celsius, Status& status);
constexpr auto QH1221 = r717_liquid_heat_capacity;
Real r717_liquid_viscosity(Real celsius, Status& status);
constexpr auto QH1223 = r717_liquid_viscosity;
// Takes the liquid's specific volume alone; temperature acts only through it, for example by way
// of r717_liquid_volume.
Real r717_liquid_conductivity(Real volume, Status& status);
constexpr auto QH1222 = r717_liquid_conductivity;
Real r717_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status);
constexpr auto QH1235 = r717_temperature_from_enthalpy;
Real r717_temperature_from_entropy(Real pressure, Real entropy, Status& status);
constexpr auto QH1237 = r717_temperature_from_entropy;
Real r717_vapour_viscosity(Real saturation, Real celsius, Status& status);
constexpr auto QH1224 = r717_vapour_viscosity;
Real r717_vapour_heat_capacity(Real saturation, Real celsius, Status& status);
constexpr auto QH1238 = r717_vapour_heat_capacity;
Real r717_vapour_conductivity(Real saturation, Real celsius, Status& status);
constexpr auto QH1225 = r717_vapour_conductivity;

}  // namespace refrig
