#pragma once
#include "reffluid/fluid_state.h"

// Viscosities (µPa·s) of dilute gases and of dense hard spheres.

namespace reffluid {

/// Dilute gas of one slot and of the mixture.
double ETA0DG(int slot, double t);
double ETAMIX(double t, const Composition& x);
/// Reduced collision integral: (1, 1) for diffusion, every other pair for viscosity.
double OMEGAS(int l, int s, double reduced_temperature);

/// By how much hard spheres of the components' sizes are more viscous than one equivalent kind; never negative.
/// `h` are the volume ratios of the components to the reference fluid.
double DELHSV(double t, double d, const Composition& x, const Composition& h);

using PairMatrix = std::array<std::array<double, max_components>, max_components>;
/// Reduced viscosity of `n` kinds of dense hard spheres: `packing` density, `d` pair diameters, `m` masses.
double ENSKOG(int n, double packing, const PairMatrix& d, const Composition& m, const Composition& x);

double CBRT(double value);

}  // namespace reffluid
