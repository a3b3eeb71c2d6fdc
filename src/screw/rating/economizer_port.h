#pragma once
#include "screw/rating/economizer.h"

namespace screw {

/// Rates economizer and side load by the pressure that the port gas finds in the compressor. Raises the errors and
/// notes of the port in the current slot. Status 1: failed.
Status rate_economizer(EconomizerRating& rating);
constexpr auto QH1183 = rate_economizer;

}  // namespace screw
