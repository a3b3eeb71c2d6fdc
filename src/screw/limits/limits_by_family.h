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
LimitFindings QH0253(const OperatingPoint& point);
constexpr auto check_type_5_limits = QH0253;

/// KRA 236 to 536.
LimitFindings QH0252(const OperatingPoint& point);
constexpr auto check_kra_limits = QH0252;

/// KRA 347 and 447, and the larger ones of type 6 on refrigerants that these alone may run on.
LimitFindings QH0871(const OperatingPoint& point);
constexpr auto check_large_kra_limits = QH0871;

/// NR1 163.
LimitFindings QH0495(const OperatingPoint& point);
constexpr auto check_nr1_limits = QH0495;

/// KRB.
LimitFindings QH0859(const OperatingPoint& point);
constexpr auto check_krb_limits = QH0859;

/// NR2, NRV 110 and NR1 110.
LimitFindings QH0483(const OperatingPoint& point);
constexpr auto check_type_10_to_12_limits = QH0483;

/// NR3, NR4, NRV 128, 163, 202 and 330.
LimitFindings QH0768(const OperatingPoint& point);
constexpr auto check_standard_limits = QH0768;

/// LK, LM and NRV 81 to 89.
LimitFindings QH1163(const OperatingPoint& point);
constexpr auto check_brenna_limits = QH1163;

/// NRV 109, 133 and 159.
LimitFindings QH0678(const OperatingPoint& point);
constexpr auto check_outline_limits = QH0678;

/// The second brand's models under its own names.
LimitFindings QH1625(const OperatingPoint& point);
constexpr auto check_kesto_limits = QH1625;

/// The same under the names NRV 120 to 355.
LimitFindings QH1369(const OperatingPoint& point);
constexpr auto check_kesto_nrv_limits = QH1369;

}  // namespace screw
