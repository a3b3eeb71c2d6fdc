#pragma once
#include "reffluid/common/fluid_state.h"

// Viscosities (µPa·s) of dilute gases and of dense hard spheres.

namespace reffluid {

/// Dilute gas of one slot and of the mixture.
double kinetic_viscosity(int slot, double t);
constexpr auto ETA0DG = kinetic_viscosity;
double kinetic_mixture_viscosity(double t, const Composition& x);
constexpr auto ETAMIX = kinetic_mixture_viscosity;

/// By how much hard spheres of the components' sizes are more viscous than one equivalent kind; never negative.
/// `h` are the volume ratios of the components to the reference fluid.
double hard_sphere_excess_viscosity(double t, double d, const Composition& x, const Composition& h);
constexpr auto DELHSV = hard_sphere_excess_viscosity;

}  // namespace reffluid
