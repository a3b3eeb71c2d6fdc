#pragma once
#include "base/types.h"

// Efficiencies of the models 128H of the families NR1, NR2 and NR3, from grids for R22 and R717.

namespace screw {

struct GridEfficiencies {
  Real isentropic = 0, volumetric = 0, pressure_ratio = 0;
};

/// At port 1 or 2 (any other counts as 1), `speed` in 1/s, between the saturation temperatures (°C) of the compressor.
/// Status 2: no grid for the refrigerant, 3: no saturation pressure, 4: outside the grid, answered nevertheless.
Status QH1566(Int port_number, Real speed, Int medium, Real te, Real tc, GridEfficiencies& found);
constexpr auto find_corrected_grid_efficiencies = QH1566;

/// The same between the grids of two speeds; `rpm` in 1/min.
Status QH0386(Int port_number, Real rpm, Int medium, Real te, Real tc, GridEfficiencies& found);
constexpr auto find_interpolated_grid_efficiencies = QH0386;

}  // namespace screw
