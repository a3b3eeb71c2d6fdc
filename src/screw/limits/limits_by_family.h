#pragma once
#include "models/limit_check.h"

// The checks behind `check_limits`, one for each make of compressor.

namespace screw {

using models::Arrangement;
using models::Limit;
using models::LimitCheck;
using models::LimitFindings;
using models::MachineLimit;
using models::OperatingPoint;

/// NR1 128.
LimitFindings check_nr1_128_limits(const OperatingPoint& point);
constexpr auto QH0253 = check_nr1_128_limits;

/// KRA 236 to 536.
LimitFindings check_kra_limits(const OperatingPoint& point);
constexpr auto QH0252 = check_kra_limits;

/// KRA 347 and 447, and the larger ones of type 6 on refrigerants that these alone may run on.
LimitFindings check_large_kra_limits(const OperatingPoint& point);
constexpr auto QH0871 = check_large_kra_limits;

/// NR1 163.
LimitFindings check_nr1_163_limits(const OperatingPoint& point);
constexpr auto QH0495 = check_nr1_163_limits;

/// KRB.
LimitFindings check_krb_limits(const OperatingPoint& point);
constexpr auto QH0859 = check_krb_limits;

/// NR2, NRV 110 and NR1 110.
LimitFindings check_type_10_to_12_limits(const OperatingPoint& point);
constexpr auto QH0483 = check_type_10_to_12_limits;

/// NR3, NR4, NRV 128, 163, 202 and 330.
LimitFindings check_standard_limits(const OperatingPoint& point);
constexpr auto QH0768 = check_standard_limits;

/// LK, LM and NRV 81 to 89.
LimitFindings check_brenna_limits(const OperatingPoint& point);
constexpr auto QH1163 = check_brenna_limits;

/// NRV 109, 133 and 159.
LimitFindings check_outline_limits(const OperatingPoint& point);
constexpr auto QH0678 = check_outline_limits;

/// The second brand's models under its own names.
LimitFindings check_kesto_limits(const OperatingPoint& point);
constexpr auto QH1625 = check_kesto_limits;

/// The same under the names NRV 120 to 355.
LimitFindings check_kesto_nrv_limits(const OperatingPoint& point);
constexpr auto QH1369 = check_kesto_nrv_limits;

}  // namespace screw
