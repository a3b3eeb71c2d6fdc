#pragma once
#include "base/types.h"

// R13B1 (medium code 13) from a reduced equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real QH1296(Real celsius, Status& status);
constexpr auto r13b1_saturation_pressure = QH1296;
Real QH1302(Real pressure, Status& status);
constexpr auto r13b1_saturation_temperature = QH1302;
Real QH1298(Real celsius, Real volume, Status& status);
constexpr auto r13b1_state_pressure = QH1298;
Real QH1297(Real pressure, Real celsius, Status& status);
constexpr auto r13b1_vapour_volume = QH1297;
Real QH1301(Real volume, Real celsius, Real pressure, Status& status);
constexpr auto r13b1_vapour_enthalpy = QH1301;
Real QH1299(Real celsius, Real volume, Status& status);
constexpr auto r13b1_vapour_entropy = QH1299;
Real QH1295(Real celsius, Status& status);
constexpr auto r13b1_latent_heat = QH1295;
Real QH1294(Real celsius, Status& status);
constexpr auto r13b1_liquid_enthalpy = QH1294;
Real QH1291(Real celsius, Status& status);
constexpr auto r13b1_liquid_volume = QH1291;
Real QH1287(Real celsius, Status& status);
constexpr auto r13b1_liquid_heat_capacity = QH1287;
Real QH1293(Real celsius, Status& status);
constexpr auto r13b1_liquid_viscosity = QH1293;
Real QH1292(Real volume, Real celsius, Status& status);
constexpr auto r13b1_liquid_conductivity = QH1292;
Real QH1306(Real pressure, Real enthalpy, Status& status);
constexpr auto r13b1_temperature_from_enthalpy = QH1306;
Real QH1300(Real pressure, Real entropy, Status& status);
constexpr auto r13b1_temperature_from_entropy = QH1300;
Real QH1289(Real saturation, Real celsius, Status& status);
constexpr auto r13b1_vapour_viscosity = QH1289;
Real QH1288(Real saturation, Real celsius, Status& status);
constexpr auto r13b1_vapour_heat_capacity = QH1288;
Real QH1290(Real saturation, Real celsius, Status& status);
constexpr auto r13b1_vapour_conductivity = QH1290;

}  // namespace refrig
