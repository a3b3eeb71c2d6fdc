#pragma once
#include "screw/family_rating.h"

namespace screw {

/// Rates KRB 090 and 113 (type code 8): R22, always at full load and without economizer.
Status QH0865(FamilyRating& rating);
constexpr auto rate_krb = QH0865;

}  // namespace screw
