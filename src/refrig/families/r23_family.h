/*
 * Declares the property functions of one refrigerant and gives each a second, numbered name that
 * is a compile-time pointer to the same function. Callers pass plain numbers and a status by
 * reference; the declarations involve no state object. A vapour state is built up in steps: the
 * volume is found from pressure and temperature, then handed to the enthalpy and entropy
 * functions.
 */
#pragma once
#include "base/types.h"

// R23 (medium code 7) from a Martin-Hou equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real r23_saturation_pressure(Real celsius, Status& status);
// The alias takes its type from the function declared just above, so a changed signature reaches
// both names. An overload declared before this line would leave auto unable to choose.
constexpr auto QH1313 = r23_saturation_pressure;
Real r23_saturation_temperature(Real pressure, Status& status);
constexpr auto QH1322 = r23_saturation_temperature;
Real r23_state_pressure(Real celsius, Real volume, Status& status);
constexpr auto QH1315 = r23_state_pressure;
Real r23_vapour_volume(Real pressure, Real celsius, Status& status);
constexpr auto QH1314 = r23_vapour_volume;
Real r23_vapour_enthalpy(Real pressure, Real celsius, Real volume, Status& status);
constexpr auto QH1316 = r23_vapour_enthalpy;
Real r23_vapour_entropy(Real celsius, Real volume, Status& status);
constexpr auto QH1317 = r23_vapour_entropy;
Real r23_latent_heat(Real celsius, Status& status);
constexpr auto QH1318 = r23_latent_heat;
Real r23_liquid_enthalpy(Real celsius, Status& status);
constexpr auto QH1325 = r23_liquid_enthalpy;
Real r23_liquid_volume(Real celsius, Status& status);
constexpr auto QH1307 = r23_liquid_volume;
Real r23_liquid_heat_capacity(Real celsius, Status& status);
constexpr auto QH1308 = r23_liquid_heat_capacity;
Real r23_liquid_viscosity(Real celsius, Status& status);
constexpr auto QH1310 = r23_liquid_viscosity;
Real r23_liquid_conductivity(Real celsius, Real volume, Status& status);
constexpr auto QH1309 = r23_liquid_conductivity;
Real r23_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status);
constexpr auto QH1321 = r23_temperature_from_enthalpy;
Real r23_temperature_from_entropy(Real pressure, Real entropy, Status& status);
constexpr auto QH1323 = r23_temperature_from_entropy;
// Both temperatures are Real, so a call with them swapped still compiles; the saturation
// temperature goes first.
Real r23_vapour_viscosity(Real saturation, Real celsius, Status& status);
constexpr auto QH1311 = r23_vapour_viscosity;
Real r23_vapour_heat_capacity(Real saturation, Real celsius, Status& status);
constexpr auto QH1324 = r23_vapour_heat_capacity;
Real r23_vapour_conductivity(Real saturation, Real celsius, Status& status);
constexpr auto QH1312 = r23_vapour_conductivity;

}  // namespace refrig
