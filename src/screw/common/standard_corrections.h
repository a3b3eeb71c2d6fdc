#pragma once
#include "base/types.h"

// Corrections that the ratings of screw compressors share.

namespace screw {

/// What the indicated efficiency loses by `volume_ratio` against the best one that the model can be set to. `variant`
/// is 1 to 3 for the lengths of a model. The volume ratio comes back within the model's range. Status 1: type code
/// without a range, 2: isentropic exponent outside 1.01 to 10; the factor is then 1.
Real find_volume_ratio_factor(Int type_code, Int variant, Real& volume_ratio, Real pressure_ratio, Real exponent,
                              Status& status);
constexpr auto QH0444 = find_volume_ratio_factor;

/// Shaft power at `load` (%) in % of full-load power; coefficients by powers of the pressure ratio, then of the load.
/// Status 1: load outside 0 to 100 or ratio below 1.
Real part_load_power(const float (&coefficients)[5][5], Real load, Real pressure_ratio, Status& status);

/// The same for the models with efficiency curves.
Real curve_model_part_load_power(Real load, Real pressure_ratio, Status& status);
constexpr auto QH0233 = curve_model_part_load_power;

/// The same for the models with efficiency grids.
Real grid_model_part_load_power(Real load, Real pressure_ratio, Status& status);
constexpr auto QH0693 = grid_model_part_load_power;

/// Corrects volumetric efficiency and power for a hydrocarbon mixture (codes 30 to 59) by what the current medium slot
/// holds. `tc` in °C at the compressor.
void correct_for_mixture(Int medium, double pressure_ratio, double tc, double& volumetric_efficiency, double& power);
constexpr auto QH1381 = correct_for_mixture;

/// Oil class of the hydrocarbon mixture in the current medium slot: 1 or 2.
Int mixture_class();
constexpr auto QH1498 = mixture_class;

/// The pressure drives less oil than the compressor needs; the flow is then what it needs.
constexpr Status least_oil_flow = 2;

/// Oil flow in m³/s of NRV 330 at a pressure difference in Pa, `speed` in 1/s.
/// Status 1: `variant` outside 1 to 3, or `least_oil_flow`.
Real find_nrv_330_oil_flow(Int variant, Real pressure_difference, Real speed, Int medium, Status& status);
constexpr auto QH1167 = find_nrv_330_oil_flow;

/// The same for NRV 202.
Real find_nrv_202_oil_flow(Real pressure_difference, Real speed, Int medium, Status& status);
constexpr auto QH1875 = find_nrv_202_oil_flow;

}  // namespace screw
