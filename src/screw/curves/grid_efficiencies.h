#pragma once
#include "screw/common/family_steps.h"

// Efficiencies of the models 128H of the families NR1, NR2 and NR3, from grids for R22 and R717.

namespace screw {

/// At port 1 or 2 (any other counts as 1), `speed` in 1/s, from the grids of one speed and corrections for the others.
/// Answers as the families do.
Status find_corrected_grid_efficiencies(Int port_number, Real speed, const CurveStates& at, Efficiencies& found);
constexpr auto QH1566 = find_corrected_grid_efficiencies;

/// The same between the grids of two speeds; `rpm` in 1/min.
Status find_interpolated_grid_efficiencies(Int port_number, Real rpm, const CurveStates& at, Efficiencies& found);
constexpr auto QH0386 = find_interpolated_grid_efficiencies;

}  // namespace screw
