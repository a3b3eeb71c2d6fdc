#pragma once

#include "base/types.h"

// Torque of the machine on which KRA 347 was measured. KRA 347 and 447, NRV 202 and NRV 330 have its rotors in their
// own sizes.

namespace screw {

/// In N m at 2950 rpm on R22 (QH0815) or R717 (QH0882); `tc` in °C at the compressor.
double base_torque(Int medium, double tc, double pressure_ratio);

/// Factor for another speed of this machine.
double base_torque_speed_factor(double rpm);

}  // namespace screw
