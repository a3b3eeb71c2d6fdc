#pragma once
#include <string_view>

#include "base/types.h"

namespace drives {

/// IEC frame size of a motor of `maker` ("SCHORCH", "LEROY", "ABB", "SIEMENS", any case, further words allowed) for a
/// shaft power in kW. `drive_letter` "R" = driven by a frequency converter. Blank where the maker offers no motor.
Text<8> motor_frame_size(char drive_letter, std::string_view maker, Int frequency, Int poles, Int enclosure,
                         Real power);

}  // namespace drives
