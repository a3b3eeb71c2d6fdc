#pragma once
#include "base/types.h"

// R23 (medium code 7) from a Martin-Hou equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real QH1313(Real celsius, Status& status);
constexpr auto r23_saturation_pressure = QH1313;
Real QH1322(Real pressure, Status& status);
constexpr auto r23_saturation_temperature = QH1322;
Real QH1315(Real celsius, Real volume, Status& status);
constexpr auto r23_state_pressure = QH1315;
Real QH1314(Real pressure, Real celsius, Status& status);
constexpr auto r23_vapour_volume = QH1314;
Real QH1316(Real pressure, Real celsius, Real volume, Status& status);
constexpr auto r23_vapour_enthalpy = QH1316;
Real QH1317(Real celsius, Real volume, Status& status);
constexpr auto r23_vapour_entropy = QH1317;
Real QH1318(Real celsius, Status& status);
constexpr auto r23_latent_heat = QH1318;
Real QH1325(Real celsius, Status& status);
constexpr auto r23_liquid_enthalpy = QH1325;
Real QH1307(Real celsius, Status& status);
constexpr auto r23_liquid_volume = QH1307;
Real QH1308(Real celsius, Status& status);
constexpr auto r23_liquid_heat_capacity = QH1308;
Real QH1310(Real celsius, Status& status);
constexpr auto r23_liquid_viscosity = QH1310;
Real QH1309(Real celsius, Real volume, Status& status);
constexpr auto r23_liquid_conductivity = QH1309;
Real QH1321(Real pressure, Real enthalpy, Status& status);
constexpr auto r23_temperature_from_enthalpy = QH1321;
Real QH1323(Real pressure, Real entropy, Status& status);
constexpr auto r23_temperature_from_entropy = QH1323;
Real QH1311(Real saturation, Real celsius, Status& status);
constexpr auto r23_vapour_viscosity = QH1311;
Real QH1324(Real saturation, Real celsius, Status& status);
constexpr auto r23_vapour_heat_capacity = QH1324;
Real QH1312(Real saturation, Real celsius, Status& status);
constexpr auto r23_vapour_conductivity = QH1312;

}  // namespace refrig
