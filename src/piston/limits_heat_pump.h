#pragma once
#include "piston/limits_common.h"

namespace piston {

/// The heat pump families GZA and GZE.
LimitFindings QH1361(const OperatingPoint& point);
constexpr auto check_heat_pump_limits = QH1361;

}  // namespace piston
