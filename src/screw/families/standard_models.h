#pragma once
#include "screw/common/family_rating.h"

// Ratings of the standard models at one shaft speed. `variant` 1 to 3 counts the lengths of a model, `rotor_speed`
// (1/s) is that of the male rotor.

namespace screw {

/// Models with efficiency curves: 110, 163, 202, 330 and the newer 128 (type codes 7, 11, 12, 15, 17, 20, 34, 35, 42,
/// 43).
Status rate_curve_model(FamilyRating& rating, Int variant, Real rotor_speed);
constexpr auto QH0249 = rate_curve_model;

/// Older models 128 with efficiency grids (type codes 5, 10, 16).
Status rate_grid_model(FamilyRating& rating, Int variant, Real rotor_speed);
constexpr auto QH0727 = rate_grid_model;

/// Models 109, 133 and 159, which always run with a converter (type codes 33, 44, 45), at full load.
Status rate_variable_speed_model(FamilyRating& rating, Int variant, Real rotor_speed);
constexpr auto QH0273 = rate_variable_speed_model;

}  // namespace screw
