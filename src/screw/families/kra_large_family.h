#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates KRA 347 and 447 (type code 9).
Status rate_large_kra(FamilyRating& rating);
constexpr auto QH0876 = rate_large_kra;

}  // namespace screw
