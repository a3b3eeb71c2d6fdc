#pragma once
#include "reffluid/common/fluid_file.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Equation of state "ECS": that of a reference fluid at a conformal state. Components only (slots 1 to 5); the
// reference fluid of component k is slot -k.

namespace reffluid {

/// Reads the section and names the reference fluid with its equation of state.
ReferenceSectionSetUp set_up_ecs_equation;
constexpr auto SETECS = set_up_ecs_equation;

/// Without the third density derivative, which stays 0.
HelmholtzDerivatives ecs_residual_energy(int slot, double tau, double delta);
constexpr auto PHIECS = ecs_residual_energy;
CriticalPoint ecs_critical_point(int slot);
constexpr auto CRTECS = ecs_critical_point;

}  // namespace reffluid
