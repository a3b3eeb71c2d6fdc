#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"

namespace unit {

/// Gives the evaporator or condenser of the unit a first saturation temperature in °C: 8 K beside its secondary medium
/// when the exchanger decides it (shell-and-tube or a given model), else that of the compressor stage.
void estimate_saturation_temperature(exchanger::Position kind);
constexpr auto QH0066 = estimate_saturation_temperature;

/// Gives both stages first evaporating and condensing temperatures from the secondary media of evaporator and
/// condenser.
void estimate_start_temperatures();
constexpr auto QH0212 = estimate_start_temperatures;

}  // namespace unit
