#pragma once
#include "refrig/saturation_sides.h"

namespace piston {

using refrig::pressure_at;
using refrig::Side;
using refrig::temperature_at;

}  // namespace piston
