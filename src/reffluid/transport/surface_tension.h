#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

SectionSetUp SETST1;

/// Surface tension in N/m of the saturated liquid `x` at `t`. A `d_liquid` (mol/L) of 0 or below is computed and
/// returned. Errors: 121 above the critical temperature and 160 no critical point (both answer 0), 99 unknown model,
/// else the number of the saturation state.
double SURFT6(double t, double& d_liquid, const Composition& x, ErrorReport& report);
/// The same with the density given.
double STN(double t, double d, const Composition& x, ErrorReport& report);

}  // namespace reffluid
