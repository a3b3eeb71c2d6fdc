#pragma once
#include "base/types.h"

// Thermodynamic states of the classic refrigerants, medium codes 1 to 12 except 7: R11, R12, R13, R14, R21, R22, R113,
// R114, R500, R502 and C318. Units and refusals as in refrig/common/family_patterns.h.

namespace refrig {

Real cfc_saturation_pressure(Real celsius, Int medium, Status& status);
constexpr auto QH1333 = cfc_saturation_pressure;
Real cfc_saturation_temperature(Real pressure, Int medium, Status& status);
constexpr auto QH1338 = cfc_saturation_temperature;
Real cfc_state_pressure(Real celsius, Real volume, Int medium, Status& status);
constexpr auto QH1341 = cfc_state_pressure;
Real cfc_vapour_volume(Real pressure, Real celsius, Int medium, Status& status);
constexpr auto QH1339 = cfc_vapour_volume;
Real cfc_vapour_enthalpy(Real celsius, Real pressure, Real volume, Int medium, Status& status);
constexpr auto QH1340 = cfc_vapour_enthalpy;
Real cfc_vapour_entropy(Real celsius, Real volume, Int medium, Status& status);
constexpr auto QH1356 = cfc_vapour_entropy;
Real cfc_latent_heat(Real celsius, Int medium, Status& status);
constexpr auto QH1337 = cfc_latent_heat;
Real cfc_liquid_enthalpy(Real celsius, Int medium, Status& status);
constexpr auto QH1412 = cfc_liquid_enthalpy;
Real cfc_liquid_volume(Real celsius, Int medium, Status& status);
constexpr auto QH0154 = cfc_liquid_volume;
Real cfc_temperature_from_enthalpy(Real pressure, Real enthalpy, Int medium, Status& status);
constexpr auto QH1343 = cfc_temperature_from_enthalpy;
Real cfc_temperature_from_entropy(Real pressure, Real entropy, Int medium, Status& status);
constexpr auto QH1336 = cfc_temperature_from_entropy;

}  // namespace refrig
