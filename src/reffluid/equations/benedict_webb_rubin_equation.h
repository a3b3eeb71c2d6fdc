#pragma once
#include "reffluid/common/fluid_file.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Equation of state "BWR": pressure as a function of temperature and density with 32 coefficients.

namespace reffluid {

/// Reads the section, or takes R134a or R123 from the compiled-in data. Error 1: no such data, damaged records.
SectionSetUp SETBWR;

HelmholtzDerivatives PHIBWR(int slot, double tau, double delta);
/// The critical point, which is also the reducing point of this equation.
CriticalPoint CRTBWR(int slot);

}  // namespace reffluid
