#pragma once
#include "reffluid/common/fluid_state.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Mixture model "HMX": the components' equations at common reduced variables plus a departure function for each pair.

namespace reffluid {

ReducingPoint REDHMX(const Composition& x);
HelmholtzDerivatives PHIHMX(double tau, double delta, const Composition& x);
/// Estimate of the critical point by the pairs' critical lines. Error 1: a pair has none; its part is then linear.
void CRTHMX(const Composition& x, CriticalPoint& critical, ErrorReport& report);

}  // namespace reffluid
