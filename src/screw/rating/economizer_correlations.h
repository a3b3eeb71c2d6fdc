#pragma once
#include "screw/rating/economizer.h"

// Economizers of older compressors, from fits instead of the flow through the port. They know no side load. Errors are
// raised in the current slot.

namespace screw {

/// By the pressure ratio, for R22, R134A, R404A and R507, R407C and its like, R717.
/// Status 1: other refrigerant, 2: property failure.
Status rate_economizer_by_pressure_ratio(EconomizerRating& rating);
constexpr auto QH1052 = rate_economizer_by_pressure_ratio;

/// By the compressor family. The volume ratio comes back as 0 for type code 7.
/// Status 1: compressor not covered, 2: refrigerant not covered, 3: property failure.
Status rate_economizer_by_family(EconomizerRating& rating);
constexpr auto QH0814 = rate_economizer_by_family;

}  // namespace screw
