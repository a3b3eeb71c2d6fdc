#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

SectionSetUp SETCI1, SETCI2;

/// Reduced collision integral of a slot at `t` for the energy parameter `epsk` (both K); 1 without a model.
double OMEGA(int slot, double t, double epsk);

}  // namespace reffluid
