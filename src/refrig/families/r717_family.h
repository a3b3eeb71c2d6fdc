#pragma once
#include "base/types.h"

// Ammonia (medium code 21) from a reduced equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real QH1226(Real celsius, Status& status);
constexpr auto r717_saturation_pressure = QH1226;
Real QH1236(Real pressure, Status& status);
constexpr auto r717_saturation_temperature = QH1236;
Real QH1228(Real celsius, Real volume, Status& status);
constexpr auto r717_state_pressure = QH1228;
Real QH1227(Real pressure, Real celsius, Status& status);
constexpr auto r717_vapour_volume = QH1227;
Real QH1229(Real pressure, Real celsius, Real volume, Status& status);
constexpr auto r717_vapour_enthalpy = QH1229;
Real QH1230(Real celsius, Real volume, Status& status);
constexpr auto r717_vapour_entropy = QH1230;
Real QH1231(Real celsius, Status& status);
constexpr auto r717_latent_heat = QH1231;
Real QH1251(Real celsius, Status& status);
constexpr auto r717_liquid_enthalpy = QH1251;
Real QH1220(Real celsius, Status& status);
constexpr auto r717_liquid_volume = QH1220;
Real QH1221(Real celsius, Status& status);
constexpr auto r717_liquid_heat_capacity = QH1221;
Real QH1223(Real celsius, Status& status);
constexpr auto r717_liquid_viscosity = QH1223;
Real QH1222(Real volume, Status& status);
constexpr auto r717_liquid_conductivity = QH1222;
Real QH1235(Real pressure, Real enthalpy, Status& status);
constexpr auto r717_temperature_from_enthalpy = QH1235;
Real QH1237(Real pressure, Real entropy, Status& status);
constexpr auto r717_temperature_from_entropy = QH1237;
Real QH1224(Real saturation, Real celsius, Status& status);
constexpr auto r717_vapour_viscosity = QH1224;
Real QH1238(Real saturation, Real celsius, Status& status);
constexpr auto r717_vapour_heat_capacity = QH1238;
Real QH1225(Real saturation, Real celsius, Status& status);
constexpr auto r717_vapour_conductivity = QH1225;

}  // namespace refrig
