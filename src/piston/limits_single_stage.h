#pragma once
#include "piston/limits_common.h"

namespace piston {

/// The families VLN and KRD.
LimitFindings QH1364(const OperatingPoint& point);
constexpr auto check_single_stage_limits = QH1364;

}  // namespace piston
