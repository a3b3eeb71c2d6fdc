#pragma once
#include "screw/rating/economizer.h"

namespace screw {

/// Rates economizer and side load by the pressure that the port gas finds in the compressor. Raises the errors and
/// notes of the port in the current slot. Status 1: failed.
Status QH1183(EconomizerRating& rating);
constexpr auto rate_economizer = QH1183;

}  // namespace screw
