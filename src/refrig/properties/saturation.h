#pragma once
#include "base/types.h"

// Saturation line of a refrigerant by its medium code.
//
// All property routines of this folder share these rules. Codes 1 to 29 answer from formulas of their own, 30 to 99 for
// the fluid of the current medium slot, which the caller has set up (`refrig::set_up_fluid`). Units: °C, Pa, m³/kg,
// kJ/kg, kJ/(kg K), W/(m K), Pa s. `status` 0 is success; `member_status` is the reason that the answering model gave.
// After a failure only the status counts, the value means nothing.
// For blends the slot's `bubble_side` chooses the bubble line (true) or the dew line (false).

namespace refrig {

/// Saturation pressure in Pa at `celsius`. Status 1: the model failed, 4: no model for this code.
Real saturation_pressure(Int medium, Real celsius, Status& status, Status& member_status);
constexpr auto QH0956 = saturation_pressure;

/// Saturation temperature in °C at `pressure`. Status 4: no model, 8: pressure not above 0, 10: the model failed.
Real saturation_temperature(Int medium, Real pressure, Status& status, Status& member_status);
constexpr auto QH1394 = saturation_temperature;

}  // namespace refrig
