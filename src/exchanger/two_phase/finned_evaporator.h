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
void rate_finned_evaporator(records::TwoPhaseDuty& duty, Status& status);
constexpr auto QH1872 = rate_finned_evaporator;

/// Coefficient around the tubes in W/(m² K), without fouling. `mass_flow` in kg/s, `pressure_drop` in Pa. 0 when a
/// measure or property is missing.
Real bundle_secondary_coefficient(const Apparatus& apparatus, Real mass_flow, const FluidProperties& fluid,
                                  ShellFilm& film, Real& pressure_drop);
constexpr auto QH1873 = bundle_secondary_coefficient;

/// The refrigerant's way through all passes.
struct RefrigerantPath {
  double tubes = 0;      // side by side
  double length = 0;     // m
  double section = 0;    // m², of one tube
  double diameter = 0;   // m
  double roughness = 0;  // m
};

/// Coefficient of a gas in these tubes in W/(m² K); `pressure_drop` over `path.length` in Pa. `mass_flow` in kg/s.
double superheating_coefficient(const RefrigerantPath& path, double mass_flow, const FluidProperties& gas,
                                double& pressure_drop);
constexpr auto QH1868 = superheating_coefficient;

/// Properties of a boiling refrigerant as `inner_boiling_coefficient` takes them.
struct BoilingGroups {
  double transfer = 0;    // of the film
  double friction = 0;    // of the two-phase flow
  double vaporizing = 0;  // of its acceleration
};

/// Coefficient of a refrigerant that takes up `heat` W while it boils in these tubes, W/(m² K). `temperature_change`:
/// fall of the saturation temperature in K.
double inner_boiling_coefficient(const RefrigerantPath& path, double heat, const BoilingGroups& groups,
                                 double& temperature_change);
constexpr auto QH1870 = inner_boiling_coefficient;

/// Straight fins that cover a share of a surface; height and thickness in m, conductivity in W/(m K).
struct FinnedSurface {
  Real fin_share, height, thickness, conductivity;
};
/// Share of the surface that works at this film coefficient behind this fouling, 0 to 1.
double surface_efficiency(double coefficient, double fouling, const FinnedSurface& surface);
constexpr auto QH1871 = surface_efficiency;

}  // namespace exchanger
