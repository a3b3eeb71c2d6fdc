#pragma once
#include "base/types.h"

namespace refrig {

/// Where a state lies; also what a slot's `phase_selector` holds.
enum StatePhase : Int { vapour_phase = 1, liquid_phase = 2, two_phases = 3, supercritical_phase = 4 };

}  // namespace refrig
