#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/convection/shell_flow.h"

// A liquid or gas around the tubes by the method of Bell and Delaware (shell model 9): an ideal bank of tubes,
// corrected for the streams that leak through the baffles and pass around the bundle. Needs three baffle spaces.

namespace exchanger {

/// Coefficient on the outer surface in W/(m² K). `volume_flow` in m³/s. On failure the result is 0.
/// Status 1: no flow crosses the bundle, 2: no Colburn factor, 3: properties, 10: fewer than three baffle spaces.
Real bell_delaware_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                               Real wall_viscosity, Status& status);
constexpr auto QH1643 = bell_delaware_coefficient;

/// Pressure drop in Pa from nozzle to nozzle, with the velocity and the Reynolds number of the bundle.
/// Status 10: fewer than three baffle spaces.
Real bell_delaware_pressure_drop(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                                 Real wall_viscosity, ShellFilm& film, Status& status);
constexpr auto QH1674 = bell_delaware_pressure_drop;

}  // namespace exchanger
