#pragma once
#include "screw/common/family_rating.h"

// Ratings of the standard models at one shaft speed. `variant` 1 to 3 counts the lengths of a model, `rotor_speed`
// (1/s) is that of the male rotor.

namespace screw {

/// Models with efficiency curves: 110, 163, 202, 330 and the newer 128 (type codes 7, 11, 12, 15, 17, 20, 34, 35, 42,
/// 43).
Status QH0249(FamilyRating& rating, Int variant, Real rotor_speed);
constexpr auto rate_curve_model = QH0249;

/// Older models 128 with efficiency grids (type codes 5, 10, 16).
Status QH0727(FamilyRating& rating, Int variant, Real rotor_speed);
constexpr auto rate_grid_model = QH0727;

/// Models 109, 133 and 159, which always run with a converter (type codes 33, 44, 45), at full load.
Status QH0273(FamilyRating& rating, Int variant, Real rotor_speed);
constexpr auto rate_variable_speed_model = QH0273;

}  // namespace screw
