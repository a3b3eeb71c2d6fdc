#pragma once
#include "reffluid/common/fluid_file.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Equation of state "FEQ": the residual Helmholtz energy as a sum of power, exponential and critical-region terms.

namespace reffluid {

/// Reads the section, or takes R134a from the compiled-in data. Error 1: no such data, too many terms, damaged records.
SectionSetUp SETFEQ;

HelmholtzDerivatives PHIFEQ(int slot, double tau, double delta);
CriticalPoint CRTFEQ(int slot);
ReducingPoint REDFEQ(int slot);

}  // namespace reffluid
