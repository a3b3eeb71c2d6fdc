#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates KRA 236 to 536 (type code 6).
Status rate_kra(FamilyRating& rating);
constexpr auto QH0272 = rate_kra;

/// Shaft power at `load` (%) in % of full-load power. `tc` in °C at the compressor.
/// Status 1: load outside 0 to 100 or ratio below 1.
Real kra_part_load_power(Real load, Real pressure_ratio, Real tc, Status& status);
constexpr auto QH0694 = kra_part_load_power;

}  // namespace screw
