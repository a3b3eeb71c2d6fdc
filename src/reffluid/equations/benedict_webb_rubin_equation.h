#pragma once
#include "reffluid/common/fluid_file.h"
#include "reffluid/common/helmholtz_derivatives.h"

// Equation of state "BWR": pressure as a function of temperature and density with 32 coefficients.

namespace reffluid {

/// Reads the section, or takes R134a or R123 from the compiled-in data. Error 1: no such data, damaged records.
SectionSetUp set_up_bwr_equation;
constexpr auto SETBWR = set_up_bwr_equation;

HelmholtzDerivatives bwr_residual_energy(int slot, double tau, double delta);
constexpr auto PHIBWR = bwr_residual_energy;
/// The critical point, which is also the reducing point of this equation.
CriticalPoint bwr_critical_point(int slot);
constexpr auto CRTBWR = bwr_critical_point;

}  // namespace reffluid
