#pragma once
#include <string_view>

#include "piston/limits_common.h"

namespace piston {

/// The family BITZ. `designation` names the compressor with the motor that the point needs.
LimitFindings QH0126(const OperatingPoint& point);
constexpr auto check_bitz_limits = QH0126;

enum class BitzMotor : Int { large = 1, small = 2 };

/// Name of a BITZ model with one of its motors; blank when there is none.
Text<5> QH0209(std::string_view family_code, std::string_view model_number, BitzMotor motor);
constexpr auto find_bitz_designation = QH0209;

}  // namespace piston
