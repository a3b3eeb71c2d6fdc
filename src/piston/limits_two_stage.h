#pragma once
#include "piston/limits_common.h"

namespace piston {

/// The two-stage families TVLN and TKRD.
LimitFindings QH1363(const OperatingPoint& point);
constexpr auto check_two_stage_limits = QH1363;

/// The same on R12 and R502, in an older form that only says that limits are broken.
LimitFindings QH0294(const OperatingPoint& point);
constexpr auto check_older_two_stage_limits = QH0294;

}  // namespace piston
