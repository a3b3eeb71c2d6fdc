#pragma once
#include <string_view>

#include "models/limit_check.h"

// The checks behind `check_limits`, one for each make of compressor.

namespace piston {

using models::Limit;
using models::LimitFindings;
using models::MachineLimit;
using models::OperatingPoint;

/// The family DWU.
LimitFindings check_dwu_limits(const OperatingPoint& point);
constexpr auto QH0864 = check_dwu_limits;

/// Hydrocarbon mixtures (media 30 to 59 and 72) in VLN, TVLN, KRD and TKRD.
LimitFindings check_lpg_limits(const OperatingPoint& point);
constexpr auto QH0479 = check_lpg_limits;

/// The families VLN and KRD.
LimitFindings check_single_stage_limits(const OperatingPoint& point);
constexpr auto QH1364 = check_single_stage_limits;

/// The two-stage families TVLN and TKRD.
LimitFindings check_two_stage_limits(const OperatingPoint& point);
constexpr auto QH1363 = check_two_stage_limits;

/// The same on R12 and R502, in an older form that sums up the broken limits in two warnings. A compressor or
/// refrigerant that it has no limits for is an error.
LimitFindings check_older_two_stage_limits(const OperatingPoint& point);
constexpr auto QH0294 = check_older_two_stage_limits;

/// The heat pump families GZA and GZE.
LimitFindings check_heat_pump_limits(const OperatingPoint& point);
constexpr auto QH1361 = check_heat_pump_limits;

/// The family BITZ. `designation` names the compressor with the motor that the point needs.
LimitFindings check_bitz_limits(const OperatingPoint& point);
constexpr auto QH0126 = check_bitz_limits;

enum class BitzMotor : Int { large = 1, small = 2 };

/// Name of a BITZ model with one of its motors; blank when there is none.
Text<5> find_bitz_designation(std::string_view family_code, std::string_view model_number, BitzMotor motor);
constexpr auto QH0209 = find_bitz_designation;

}  // namespace piston
