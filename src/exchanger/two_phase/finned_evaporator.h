#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/convection/shell_flow.h"
#include "records/unit_equipment.h"

// Evaporators in which the refrigerant boils in finned tubes and may be superheated at their end, while the secondary
// medium flows across the bundle.

namespace exchanger {

/// Rates the unit's evaporator of this kind for `duty`: completes the secondary side and finds the evaporating
/// temperature and all results. Status 1: no solution.
void QH1872(records::TwoPhaseDuty& duty, Status& status);
constexpr auto rate_finned_evaporator = QH1872;

/// Coefficient around the tubes in W/(m² K), without fouling. `mass_flow` in kg/s, `pressure_drop` in Pa. 0 when a
/// measure or property is missing.
Real QH1873(const Apparatus& apparatus, Real mass_flow, const FluidProperties& fluid, ShellFilm& film,
            Real& pressure_drop);
constexpr auto bundle_secondary_coefficient = QH1873;

/// The refrigerant's way through all passes.
struct RefrigerantPath {
  double tubes = 0;      // side by side
  double length = 0;     // m
  double section = 0;    // m², of one tube
  double diameter = 0;   // m
  double roughness = 0;  // m
};

/// Coefficient of a gas in these tubes in W/(m² K); `pressure_drop` over `path.length` in Pa. `mass_flow` in kg/s.
double QH1868(const RefrigerantPath& path, double mass_flow, const FluidProperties& gas, double& pressure_drop);
constexpr auto superheating_coefficient = QH1868;

/// Properties of a boiling refrigerant as `inner_boiling_coefficient` takes them.
struct BoilingGroups {
  double transfer = 0;    // of the film
  double friction = 0;    // of the two-phase flow
  double vaporizing = 0;  // of its acceleration
};

/// Coefficient of a refrigerant that takes up `heat` W while it boils in these tubes, W/(m² K). `temperature_change`:
/// fall of the saturation temperature in K.
double QH1870(const RefrigerantPath& path, double heat, const BoilingGroups& groups, double& temperature_change);
constexpr auto inner_boiling_coefficient = QH1870;

/// Straight fins that cover a share of a surface; height and thickness in m, conductivity in W/(m K).
struct FinnedSurface {
  Real fin_share, height, thickness, conductivity;
};
/// Share of the surface that works at this film coefficient behind this fouling, 0 to 1.
double QH1871(double coefficient, double fouling, const FinnedSurface& surface);
constexpr auto surface_efficiency = QH1871;

}  // namespace exchanger
