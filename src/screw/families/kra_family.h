#pragma once
#include "screw/common/family_rating.h"

namespace screw {

/// Rates KRA 236 to 536 (type code 6).
Status QH0272(FamilyRating& rating);
constexpr auto rate_kra = QH0272;

/// Shaft power at `load` (%) in % of full-load power. `tc` in °C at the compressor.
/// Status 1: load outside 0 to 100 or ratio below 1.
Real QH0694(Real load, Real pressure_ratio, Real tc, Status& status);
constexpr auto kra_part_load_power = QH0694;

}  // namespace screw
