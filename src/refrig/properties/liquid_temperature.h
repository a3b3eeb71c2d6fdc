#pragma once
#include "base/types.h"

// Temperature of saturated refrigerant liquid from a caloric value.

namespace refrig {

/// Temperature in °C at which the liquid has `enthalpy` (kJ/kg).
/// Status 1: code outside 1 to 99, 2: the enthalpy could not be computed, 3: not found.
Real liquid_temperature_from_enthalpy(Int medium, Real enthalpy, Status& status);
constexpr auto QH1076 = liquid_temperature_from_enthalpy;

/// Temperature in °C at which liquid enthalpy / absolute temperature equals `entropy` (kJ/(kg K)): the entropy that
/// `find_state_point` uses for liquids without an entropy of their own. Codes 1 to 29; statuses as above.
Real liquid_temperature_from_entropy(Int medium, Real entropy, Status& status);
constexpr auto QH1078 = liquid_temperature_from_entropy;

}  // namespace refrig
