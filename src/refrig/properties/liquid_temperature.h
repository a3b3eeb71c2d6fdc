#pragma once
#include "base/types.h"

// Temperature of saturated refrigerant liquid from a caloric value.

namespace refrig {

/// Temperature in °C at which the liquid has `enthalpy` (kJ/kg).
/// Status 1: code outside 1 to 99, 2: the enthalpy could not be computed, 3: not found.
Real QH1076(Int medium, Real enthalpy, Status& status);
constexpr auto liquid_temperature_from_enthalpy = QH1076;

/// Temperature in °C at which liquid enthalpy / absolute temperature equals `entropy` (kJ/(kg K)): the entropy that
/// `find_state_point` uses for liquids without an entropy of their own. Codes 1 to 29; statuses as above.
Real QH1078(Int medium, Real entropy, Status& status);
constexpr auto liquid_temperature_from_entropy = QH1078;

}  // namespace refrig
