#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates the standard models: 109 to 202 and 330 (type codes 5, 7, 10 to 12, 15 to 17, 20, 33 to 35, 42 to 45). With a
/// converter (drive letter R) the speed follows the load down to 16.7 1/s.
Status rate_standard_family(FamilyRating& rating);
constexpr auto QH0024 = rate_standard_family;

}  // namespace screw
