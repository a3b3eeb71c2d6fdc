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
Real QH0921(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid, Real wall_viscosity,
            ShellFilm& film, Status& status);
constexpr auto baffled_shell_coefficient = QH0921;

/// Pressure drop of a baffled shell with its nozzles, by streams that pass through, around and past the baffles.
/// Status 1: a measure or property missing, 2: the streams don't settle.
Real QH0080(const Apparatus& apparatus, Real volume_flow, Real density, Real viscosity, Status& status);
constexpr auto baffled_shell_head = QH0080;

/// Coefficient of a bundle with plate fins (shell model 5). Status 1: a measure or property missing.
Real QH0175(const Apparatus& apparatus, Real volume_flow, const FluidProperties& fluid, ShellFilm& film,
            Status& status);
constexpr auto plate_fin_coefficient = QH0175;

/// Pressure drop of a bundle with plate fins. Status 1: a measure or property missing.
Real QH0179(const Apparatus& apparatus, Real volume_flow, Real density, Real viscosity, Status& status);
constexpr auto plate_fin_head = QH0179;

}  // namespace exchanger
