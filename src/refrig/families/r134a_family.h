#pragma once
#include "base/types.h"

// R134a (medium code 14) from a reduced equation of state. Units and refusals as in
// refrig/common/family_patterns.h; `saturation` is the saturation temperature of the vapour's pressure.

namespace refrig {

Real QH0982(Real celsius, Status& status);
constexpr auto r134a_saturation_pressure = QH0982;
Real QH0997(Real pressure, Status& status);
constexpr auto r134a_saturation_temperature = QH0997;
Real QH0984(Real celsius, Real volume, Status& status);
constexpr auto r134a_state_pressure = QH0984;
Real QH0983(Real pressure, Real celsius, Status& status);
constexpr auto r134a_vapour_volume = QH0983;
Real QH0985(Real pressure, Real celsius, Real volume, Status& status);
constexpr auto r134a_vapour_enthalpy = QH0985;
Real QH0986(Real celsius, Real volume, Status& status);
constexpr auto r134a_vapour_entropy = QH0986;
Real QH0987(Real celsius, Status& status);
constexpr auto r134a_latent_heat = QH0987;
Real QH1010(Real celsius, Status& status);
constexpr auto r134a_liquid_enthalpy = QH1010;
Real QH0974(Real celsius, Status& status);
constexpr auto r134a_liquid_volume = QH0974;
Real QH0975(Real celsius, Status& status);
constexpr auto r134a_liquid_heat_capacity = QH0975;
Real QH0978(Real celsius, Status& status);
constexpr auto r134a_liquid_viscosity = QH0978;
Real QH0977(Real celsius, Status& status);
constexpr auto r134a_liquid_conductivity = QH0977;
Real QH0995(Real pressure, Real enthalpy, Status& status);
constexpr auto r134a_temperature_from_enthalpy = QH0995;
Real QH1008(Real pressure, Real entropy, Status& status);
constexpr auto r134a_temperature_from_entropy = QH1008;
Real QH0979(Real saturation, Real celsius, Status& status);
constexpr auto r134a_vapour_viscosity = QH0979;
Real QH1009(Real saturation, Real celsius, Status& status);
constexpr auto r134a_vapour_heat_capacity = QH1009;
Real QH0981(Real saturation, Real celsius, Status& status);
constexpr auto r134a_vapour_conductivity = QH0981;

}  // namespace refrig
