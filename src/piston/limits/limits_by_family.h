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
LimitFindings QH0864(const OperatingPoint& point);
constexpr auto check_dwu_limits = QH0864;

/// Hydrocarbon mixtures (media 30 to 59 and 72) in VLN, TVLN, KRD and TKRD.
LimitFindings QH0479(const OperatingPoint& point);
constexpr auto check_lpg_limits = QH0479;

/// The families VLN and KRD.
LimitFindings QH1364(const OperatingPoint& point);
constexpr auto check_single_stage_limits = QH1364;

/// The two-stage families TVLN and TKRD.
LimitFindings QH1363(const OperatingPoint& point);
constexpr auto check_two_stage_limits = QH1363;

/// The same on R12 and R502, in an older form that sums up the broken limits in two warnings. A compressor or
/// refrigerant that it has no limits for is an error.
LimitFindings QH0294(const OperatingPoint& point);
constexpr auto check_older_two_stage_limits = QH0294;

/// The heat pump families GZA and GZE.
LimitFindings QH1361(const OperatingPoint& point);
constexpr auto check_heat_pump_limits = QH1361;

/// The family BITZ. `designation` names the compressor with the motor that the point needs.
LimitFindings QH0126(const OperatingPoint& point);
constexpr auto check_bitz_limits = QH0126;

enum class BitzMotor : Int { large = 1, small = 2 };

/// Name of a BITZ model with one of its motors; blank when there is none.
Text<5> QH0209(std::string_view family_code, std::string_view model_number, BitzMotor motor);
constexpr auto find_bitz_designation = QH0209;

}  // namespace piston
