#pragma once
#include "base/types.h"

// Corrections that the ratings of screw compressors share.

namespace screw {

/// What the indicated efficiency loses by `volume_ratio` against the best one that the model can be set to. `variant`
/// is 1 to 3 for the lengths of a model. The volume ratio comes back within the model's range. Status 1: type code
/// without a range, 2: isentropic exponent outside 1.01 to 10; the factor is then 1.
Real QH0444(Int type_code, Int variant, Real& volume_ratio, Real pressure_ratio, Real exponent, Status& status);
constexpr auto find_volume_ratio_factor = QH0444;

/// Shaft power at `load` (%) in % of full-load power; coefficients by powers of the pressure ratio, then of the load.
/// Status 1: load outside 0 to 100 or ratio below 1.
Real part_load_power(const float (&coefficients)[5][5], Real load, Real pressure_ratio, Status& status);

/// The same for the models with efficiency curves.
Real QH0233(Real load, Real pressure_ratio, Status& status);
constexpr auto curve_model_part_load_power = QH0233;

/// The same for the models with efficiency grids.
Real QH0693(Real load, Real pressure_ratio, Status& status);
constexpr auto grid_model_part_load_power = QH0693;

/// Corrects volumetric efficiency and power for a hydrocarbon mixture (codes 30 to 59) by what the current medium slot
/// holds. `tc` in °C at the compressor.
void QH1381(Int medium, double pressure_ratio, double tc, double& volumetric_efficiency, double& power);
constexpr auto correct_for_mixture = QH1381;

/// Oil class of the hydrocarbon mixture in the current medium slot: 1 or 2.
Int QH1498();
constexpr auto mixture_class = QH1498;

/// The pressure drives less oil than the compressor needs; the flow is then what it needs.
constexpr Status least_oil_flow = 2;

/// Oil flow in m³/s of NRV 330 at a pressure difference in Pa, `speed` in 1/s.
/// Status 1: `variant` outside 1 to 3, or `least_oil_flow`.
Real QH1167(Int variant, Real pressure_difference, Real speed, Int medium, Status& status);
constexpr auto find_oil_flow_by_variant = QH1167;

/// The same for NRV 202.
Real QH1875(Real pressure_difference, Real speed, Int medium, Status& status);
constexpr auto find_oil_flow = QH1875;

}  // namespace screw
