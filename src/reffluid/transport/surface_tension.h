#pragma once
#include "reffluid/common/fluid_file.h"

namespace reffluid {

SectionSetUp set_up_surface_tension_1;
constexpr auto SETST1 = set_up_surface_tension_1;

/// Surface tension in N/m of the saturated liquid `x` at `t`. A `d_liquid` (mol/L) of 0 or below is computed and
/// returned. Errors: 121 above the critical temperature and 160 no critical point (both answer 0), 99 unknown model,
/// else the number of the saturation state.
double find_surface_tension(double t, double& d_liquid, const Composition& x, ErrorReport& report);
constexpr auto SURFT6 = find_surface_tension;
/// The same with the density given.
double surface_tension_at(double t, double d, const Composition& x, ErrorReport& report);
constexpr auto STN = surface_tension_at;

}  // namespace reffluid
