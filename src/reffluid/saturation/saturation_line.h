#pragma once
#include "reffluid/common/fluid_state.h"

// The last kelvins of a mixture's saturation line. There a trial pressure seldom has both phases, so the densities
// themselves are the unknowns.

namespace reffluid {

/// A phase of given composition, the parent, in equilibrium with its first bubble or drop.
struct LinePoint {
  double t, d_parent, d_incipient;
  Composition incipient;
};

/// Moves `point`, an equilibrium of the parent `x`, up to the temperature `t`. False when the densities of the phases
/// come closer than `least_gap` (mol/L) before, or the line is lost.
bool follow_saturation_line(const Composition& x, double t, double least_gap, LinePoint& point);

}  // namespace reffluid
