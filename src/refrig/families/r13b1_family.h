/*
 * Declares the property functions of one refrigerant, each followed by a QH pointer constant that
 * calls the same function. Callers go from pressure and temperature to the vapour volume and from
 * there to enthalpy or entropy; the inverse functions lead from pressure and enthalpy or entropy
 * back to temperature. Each function resets `status` on entry, so a refusal has to be tested
 * before the same variable goes into the next call.
 */
#pragma once
#include "base/types.h"

// R13B1 (medium code 13) from a reduced equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real r13b1_saturation_pressure(Real celsius, Status& status);
constexpr auto QH1296 = r13b1_saturation_pressure;
Real r13b1_saturation_temperature(Real pressure, Status& status);
constexpr auto QH1302 = r13b1_saturation_temperature;
Real r13b1_state_pressure(Real celsius, Real volume, Status& status);
constexpr auto QH1298 = r13b1_state_pressure;
Real r13b1_vapour_volume(Real pressure, Real celsius, Status& status);
constexpr auto QH1297 = r13b1_vapour_volume;
// Volume comes first and pressure third, unlike r134a_vapour_enthalpy() and r23_vapour_enthalpy().
// The types are the same, so a swapped call compiles.
Real r13b1_vapour_enthalpy(Real volume, Real celsius, Real pressure, Status& status);
constexpr auto QH1301 = r13b1_vapour_enthalpy;
Real r13b1_vapour_entropy(Real celsius, Real volume, Status& status);
constexpr auto QH1299 = r13b1_vapour_entropy;
Real r13b1_latent_heat(Real celsius, Status& status);
constexpr auto QH1295 = r13b1_latent_heat;
Real r13b1_liquid_enthalpy(Real celsius, Status& status);
constexpr auto QH1294 = r13b1_liquid_enthalpy;
Real r13b1_liquid_volume(Real celsius, Status& status);
constexpr auto QH1291 = r13b1_liquid_volume;
Real r13b1_liquid_heat_capacity(Real celsius, Status& status);
constexpr auto QH1287 = r13b1_liquid_heat_capacity;
Real r13b1_liquid_viscosity(Real celsius, Status& status);
constexpr auto QH1293 = r13b1_liquid_viscosity;
// Volume precedes temperature here, while r23_liquid_conductivity() takes temperature first.
Real r13b1_liquid_conductivity(Real volume, Real celsius, Status& status);
constexpr auto QH1292 = r13b1_liquid_conductivity;
Real r13b1_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status);
constexpr auto QH1306 = r13b1_temperature_from_enthalpy;
Real r13b1_temperature_from_entropy(Real pressure, Real entropy, Status& status);
constexpr auto QH1300 = r13b1_temperature_from_entropy;
Real r13b1_vapour_viscosity(Real saturation, Real celsius, Status& status);
constexpr auto QH1289 = r13b1_vapour_viscosity;
Real r13b1_vapour_heat_capacity(Real saturation, Real celsius, Status& status);
constexpr auto QH1288 = r13b1_vapour_heat_capacity;
Real r13b1_vapour_conductivity(Real saturation, Real celsius, Status& status);
constexpr auto QH1290 = r13b1_vapour_conductivity;

}  // namespace refrig
