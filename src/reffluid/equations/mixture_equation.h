#pragma once
#include "reffluid/common/fluid_state.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Mixture model "HMX": the components' equations at common reduced variables plus a departure function for each pair.

namespace reffluid {

ReducingPoint mixture_reducing_point(const Composition& x);
constexpr auto REDHMX = mixture_reducing_point;
HelmholtzDerivatives mixture_residual_energy(double tau, double delta, const Composition& x);
constexpr auto PHIHMX = mixture_residual_energy;
/// Estimate of the critical point by the pairs' critical lines. Error 1: a pair has none; its part is then linear.
void estimate_critical_point(const Composition& x, CriticalPoint& critical, ErrorReport& report);
constexpr auto CRTHMX = estimate_critical_point;

}  // namespace reffluid
