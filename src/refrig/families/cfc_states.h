#pragma once
#include "base/types.h"

// Thermodynamic states of the classic refrigerants, medium codes 1 to 12 except 7: R11, R12, R13, R14, R21, R22, R113,
// R114, R500, R502 and C318. Units and refusals as in refrig/common/family_patterns.h.

namespace refrig {

Real QH1333(Real celsius, Int medium, Status& status);
constexpr auto cfc_saturation_pressure = QH1333;
Real QH1338(Real pressure, Int medium, Status& status);
constexpr auto cfc_saturation_temperature = QH1338;
Real QH1341(Real celsius, Real volume, Int medium, Status& status);
constexpr auto cfc_state_pressure = QH1341;
Real QH1339(Real pressure, Real celsius, Int medium, Status& status);
constexpr auto cfc_vapour_volume = QH1339;
Real QH1340(Real celsius, Real pressure, Real volume, Int medium, Status& status);
constexpr auto cfc_vapour_enthalpy = QH1340;
Real QH1356(Real celsius, Real volume, Int medium, Status& status);
constexpr auto cfc_vapour_entropy = QH1356;
Real QH1337(Real celsius, Int medium, Status& status);
constexpr auto cfc_latent_heat = QH1337;
Real QH1412(Real celsius, Int medium, Status& status);
constexpr auto cfc_liquid_enthalpy = QH1412;
Real QH0154(Real celsius, Int medium, Status& status);
constexpr auto cfc_liquid_volume = QH0154;
Real QH1343(Real pressure, Real enthalpy, Int medium, Status& status);
constexpr auto cfc_temperature_from_enthalpy = QH1343;
Real QH1336(Real pressure, Real entropy, Int medium, Status& status);
constexpr auto cfc_temperature_from_entropy = QH1336;

}  // namespace refrig
