#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"

namespace unit {

/// Gives the evaporator or condenser of the unit a first saturation temperature in °C: 8 K beside its secondary medium
/// when the exchanger decides it (shell-and-tube or a given model), else that of the compressor stage.
void QH0066(exchanger::Position kind);
constexpr auto estimate_saturation_temperature = QH0066;

/// Gives both stages first evaporating and condensing temperatures from the secondary media of evaporator and
/// condenser.
void QH0212();
constexpr auto estimate_start_temperatures = QH0212;

}  // namespace unit
