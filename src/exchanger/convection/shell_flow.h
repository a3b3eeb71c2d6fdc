#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"

// Heat transfer and pressure drop of a liquid or gas that flows around the tubes. Coefficients in W/(m² K) refer to the
// outer surface, pressure drops are heads in m of the fluid, `volume_flow` is in m³/s. On failure the result is 0.

namespace exchanger {

struct ShellFilm {
  Real reynolds = 0;
  Real velocity = 0;  // m/s
};

/// Section in m² between two baffles that the tubes leave free across the shell; not above 0 when there is none.
double free_cross_section(const Apparatus& apparatus);

/// Coefficient of a baffled bundle of plain or low-finned tubes. Status 1: a measure or property missing.
Real baffled_shell_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid,
                               Real wall_viscosity, ShellFilm& film, Status& status);
constexpr auto QH0921 = baffled_shell_coefficient;

/// Pressure drop of a baffled shell with its nozzles, by streams that pass through, around and past the baffles.
/// Status 1: a measure or property missing, 2: the streams don't settle.
Real baffled_shell_head(const Apparatus& apparatus, Real volume_flow, Real density, Real viscosity, Status& status);
constexpr auto QH0080 = baffled_shell_head;

/// Coefficient of a bundle with plate fins (shell model 5). Status 1: a measure or property missing.
Real plate_fin_coefficient(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid, ShellFilm& film,
                           Status& status);
constexpr auto QH0175 = plate_fin_coefficient;

/// Pressure drop of a bundle with plate fins. Status 1: a measure or property missing.
Real plate_fin_head(const Apparatus& apparatus, Real volume_flow, Real density, Real viscosity, Status& status);
constexpr auto QH0179 = plate_fin_head;

}  // namespace exchanger
