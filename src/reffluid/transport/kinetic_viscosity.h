#pragma once
#include "reffluid/common/fluid_state.h"

// Viscosities (µPa·s) of dilute gases and of dense hard spheres.

namespace reffluid {

/// Dilute gas of one slot and of the mixture.
double ETA0DG(int slot, double t);
double ETAMIX(double t, const Composition& x);

/// By how much hard spheres of the components' sizes are more viscous than one equivalent kind; never negative.
/// `h` are the volume ratios of the components to the reference fluid.
double DELHSV(double t, double d, const Composition& x, const Composition& h);

}  // namespace reffluid
