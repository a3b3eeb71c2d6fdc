#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

SectionSetUp set_up_collision_integral_1, set_up_collision_integral_2;
constexpr auto SETCI1 = set_up_collision_integral_1;
constexpr auto SETCI2 = set_up_collision_integral_2;

/// Reduced collision integral of a slot at `t` for the energy parameter `epsk` (both K); 1 without a model.
double collision_integral_at(int slot, double t, double epsk);
constexpr auto OMEGA = collision_integral_at;

}  // namespace reffluid
