#pragma once
#include "kestofluids/units.h"

// The US customary units of the package rating.

namespace kesto {

constexpr double rankine_at_0_f = kestofluids::zero_fahrenheit;
constexpr double gallons_per_ft3 = 7.481;
constexpr double btu_per_min_per_hp = 42.40721;
constexpr double btu_per_min_per_ton = 200;
constexpr double kbtu_per_h_per_btu_per_min = 0.06;

}  // namespace kesto
