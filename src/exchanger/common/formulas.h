#pragma once
#include <numbers>

#include "base/arithmetic.h"
#include "exchanger/common/apparatus.h"

// Small formulas and constants that the correlations share.

namespace exchanger {

/// m/s². Correlations that were fitted with a rounded value keep theirs.
constexpr double gravity = 9.80665;

using base::square;

/// Section in m² of a round pipe or vessel.
constexpr double circle_area(double diameter) {
  return std::numbers::pi / 4 * diameter * diameter;
}

template <class... Values>
constexpr bool all_positive(Values... values) {
  return ((values > 0) && ...);
}

/// Reynolds number of a mass flux in kg/(m² s); 0 for a viscosity that can't be.
constexpr double reynolds_number(double mass_flux, double diameter, double viscosity) {
  return viscosity > 0 ? mass_flux * diameter / viscosity : 0;
}
constexpr auto QH1645 = reynolds_number;

constexpr double prandtl_of(const FluidProperties& fluid) {
  return 1000.0 * fluid.viscosity * fluid.heat_capacity / fluid.conductivity;
}

}  // namespace exchanger
