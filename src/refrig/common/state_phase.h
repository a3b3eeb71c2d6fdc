#pragma once
#include "base/types.h"

namespace refrig {

/// Where a state lies; also what a slot's `phase_selector` holds.
enum StatePhase : Int { vapour_phase = 1, liquid_phase = 2, two_phases = 3, supercritical_phase = 4 };

/// Saturated vapour whose own values are given back lies a rounding's width off the dew line: from this vapour fraction
/// on a state is vapour.
constexpr double least_vapour_fraction = 0.9999;

}  // namespace refrig
