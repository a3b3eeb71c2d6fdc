#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates KRB 090 and 113 (type code 8): R22, always at full load and without economizer.
Status QH0865(FamilyRating& rating);
constexpr auto rate_krb = QH0865;

/// KRB 113S on R22 at port 1 or 2; `tc` in °C at the compressor.
double QH0817(Int port_number, double pressure_ratio, double tc, double rpm);
constexpr auto krb_volumetric_efficiency = QH0817;

/// The same: torque in N m.
double QH0818(Int port_number, double pressure_ratio, double tc, double rpm);
constexpr auto krb_torque = QH0818;

}  // namespace screw
