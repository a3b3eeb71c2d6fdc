#pragma once
#include "reffluid/fluid_state.h"

namespace reffluid {

// The conformal state of a slot: where its reduced residual Helmholtz energy and its compressibility factor have the
// given values. `t` (K) and `d` (mol/L) start the search and return its result.

/// Both at once. -58: not converged; the result is then that of CONFD, or the start values.
void CONFTD(int slot, double helmholtz, double compressibility, double& t, double& d, ErrorReport& report);
/// The best fit within 20 % of the start density. -58: not converged, `d` is the last trial.
void CONFD(int slot, double helmholtz, double compressibility, double& t, double& d, ErrorReport& report);
/// The temperature that gives the Helmholtz energy at a fixed density; the latest estimate when it does not converge.
void CONFT(int slot, double helmholtz, double d, double& t);

}  // namespace reffluid
