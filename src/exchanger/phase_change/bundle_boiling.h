#pragma once
#include "base/types.h"
#include "exchanger/convection/film_coefficients.h"
#include "exchanger/phase_change/pool_boiling.h"

// Boiling in the bundle of a flooded evaporator. The vapour that rises between the tubes draws liquid from the sides of
// the shell through the bundle, and this flow helps the heat transfer.

namespace exchanger {

struct FloodedBundle {
  Real tubes = 0;
  Real diameter = 0;       // m, of the bundle
  Real tube_diameter = 0;  // m
  Real pitch = 0;          // m
  Int pattern = tube_pattern::staggered;
  Real length = 0;            // m
  Real shell_diameter = 0;    // m
  Real tube_conductance = 0;  // W/(m² K) from the secondary medium to the outer surface of the tubes
};

/// The bundle of `apparatus` as the circulation through it sees it.
FloodedBundle flooded_bundle(const Apparatus& apparatus, Real tube_conductance);

struct BundleBoiling {
  Real coefficient = 0;       // W/(m² K)
  Real pool_coefficient = 0;  // W/(m² K), the share of the bubbles
  Real exit_quality = 0;      // at the top of the bundle
};

/// Finds the circulation through the bundle for the heat of `boiling`. `driving_difference` in K lies between the
/// secondary medium and the boiling temperature; `mean_difference` is that of the exchanger, 0 unknown. Status 1: a
/// measure out of range or a mixture, 2: no circulation, 3: no solution, 4: refrigerant properties, 5: pool boiling
/// failed.
void find_bundle_boiling(const FloodedBundle& bundle, const PoolBoiling& boiling, Real driving_difference,
                         Real mean_difference, BundleBoiling& result, Status& status);
constexpr auto QH1216 = find_bundle_boiling;

/// Coefficient in W/(m² K) of a liquid that flows across plain tubes, `section` in m² without the tubes. Status 1: an
/// input missing.
Real bundle_film_coefficient(Real mass_flow, Real section, const FloodedBundle& bundle, const FluidProperties& fluid,
                             Real wall_viscosity, Status& status);
constexpr auto QH1217 = bundle_film_coefficient;

/// A bracket around a root.
struct RootBracket {
  double a = 0, value_a = 0;
  double b = 0, value_b = 0;
};
/// Replaces the end of the bracket that lies on the side of `x`. True when the value at `x` is below `tolerance`.
bool narrow_bracket(RootBracket& bracket, double x, double value, double tolerance);
constexpr auto QH0284 = narrow_bracket;

}  // namespace exchanger
