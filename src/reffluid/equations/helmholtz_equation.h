#pragma once
#include "reffluid/common/fluid_file.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Equation of state "FEQ": the residual Helmholtz energy as a sum of power, exponential and critical-region terms.

namespace reffluid {

/// Reads the section, or takes R134a from the compiled-in data. Error 1: no such data, too many terms, damaged records.
SectionSetUp set_up_helmholtz_equation;
constexpr auto SETFEQ = set_up_helmholtz_equation;

HelmholtzDerivatives helmholtz_residual_energy(int slot, double tau, double delta);
constexpr auto PHIFEQ = helmholtz_residual_energy;
CriticalPoint helmholtz_critical_point(int slot);
constexpr auto CRTFEQ = helmholtz_critical_point;
ReducingPoint helmholtz_reducing_point(int slot);
constexpr auto REDFEQ = helmholtz_reducing_point;

}  // namespace reffluid
