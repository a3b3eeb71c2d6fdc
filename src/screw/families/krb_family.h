#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates KRB 090 and 113 (type code 8): R22, always at full load and without economizer.
Status rate_krb(FamilyRating& rating);
constexpr auto QH0865 = rate_krb;

/// KRB 113S on R22 at port 1 or 2; `tc` in °C at the compressor.
double krb_volumetric_efficiency(Int port_number, double pressure_ratio, double tc, double rpm);
constexpr auto QH0817 = krb_volumetric_efficiency;

/// The same: torque in N m.
double krb_torque(Int port_number, double pressure_ratio, double tc, double rpm);
constexpr auto QH0818 = krb_torque;

}  // namespace screw
