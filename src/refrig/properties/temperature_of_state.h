#pragma once
#include "base/types.h"

// Temperature of refrigerant vapour from its pressure and a second value; units, slots and statuses as in
// refrig/properties/saturation.h. Statuses: 3 pressure not above 0, 4 no model for this code, 10 the model failed.

namespace refrig {

/// Temperature in °C at pressure and enthalpy. Status 1: hydrocarbon mixtures, when the state is not vapour.
Real temperature_from_enthalpy(Int medium, Real pressure, Real enthalpy, Status& status, Status& member_status);
constexpr auto QH1359 = temperature_from_enthalpy;

/// Temperature in °C at pressure and entropy. Status 3 also when a fluid of the codes 30 to 99 is not vapour there.
Real temperature_from_entropy(Int medium, Real pressure, Real entropy, Status& status, Status& member_status);
constexpr auto QH1360 = temperature_from_entropy;

}  // namespace refrig
