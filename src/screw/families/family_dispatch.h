#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Has the compressor's family rate it, and raises the message of what went wrong or what was changed in the current
/// slot. The answer is one of `rated::…`.
Status rate_by_family(FamilyRating& rating);
constexpr auto QH0110 = rate_by_family;

}  // namespace screw
