#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates KRA 347 and 447 (type code 9).
Status QH0876(FamilyRating& rating);
constexpr auto rate_large_kra = QH0876;

}  // namespace screw
