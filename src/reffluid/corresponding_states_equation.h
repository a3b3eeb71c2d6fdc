#pragma once
#include "reffluid/fluid_file.h"
#include "reffluid/helmholtz_derivatives.h"

// Equation of state "ECS": that of a reference fluid at a conformal state. Components only (slots 1 to 5); the
// reference fluid of component k is slot -k.

namespace reffluid {

/// Reads the section and names the reference fluid with its equation of state.
ReferenceSectionSetUp SETECS;

/// A shape factor with its derivatives by temperature and density.
struct ShapeFactor {
  double value = 1, dt = 0, dtt = 0, dd = 0, ddd = 0, dtd = 0;
};
ShapeFactor FJ(int slot, double t, double d);  // for the temperature: T0 = T/f
ShapeFactor HJ(int slot, double t, double d);  // for the density: D0 = D·h

/// Without the third density derivative, which stays 0.
HelmholtzDerivatives PHIECS(int slot, double tau, double delta);
CriticalPoint CRTECS(int slot);

}  // namespace reffluid
