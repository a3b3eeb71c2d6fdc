#pragma once
#include "base/types.h"
#include "exchanger/phase_change/flow_boiling.h"

// Refrigerant that rises through the tubes by its own circulation, as in refrigerant-cooled oil coolers (tube-side
// model 8).

namespace exchanger {

/// Refrigerant mass flow through these tubes, in times of what evaporates.
constexpr Real natural_circulation = 1.2f;

/// Coefficient in W/(m² K) on the inner surface; `heat_flux` in W/m², pressures in Pa. 0 when an input is not above 0.
Real reduced_pressure_boiling_coefficient(Real pressure, Real critical_pressure, Real heat_flux);
constexpr auto QH0281 = reduced_pressure_boiling_coefficient;

/// Loss from the liquid's inlet to the vapour's outlet with the column above it, as a change of the saturation
/// temperature in K; 0 when a measure is missing.
Real circulation_temperature_change(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant);
constexpr auto QH0308 = circulation_temperature_change;

}  // namespace exchanger
