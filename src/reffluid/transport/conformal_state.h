#pragma once
#include "reffluid/common/fluid_state.h"

namespace reffluid {

/// The conformal state of a slot: where its reduced residual Helmholtz energy and its compressibility factor have the
/// given values. `t` (K) and `d` (mol/L) start the search and return its result. -58: they were not met; the result is
/// then the best fit near the start density, or the start values.
void find_conformal_state(int slot, double helmholtz, double compressibility, double& t, double& d,
                          ErrorReport& report);
constexpr auto CONFTD = find_conformal_state;

}  // namespace reffluid
