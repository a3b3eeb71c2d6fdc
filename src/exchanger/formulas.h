#pragma once
#include <numbers>

#include "exchanger/apparatus.h"

// Small formulas and constants that the correlations share.

namespace exchanger {

/// m/s². Correlations that were fitted with a rounded value keep theirs.
constexpr double gravity = 9.80665;

constexpr double square(double x) {
  return x * x;
}

/// Section in m² of a round pipe or vessel.
constexpr double circle_area(double diameter) {
  return std::numbers::pi / 4 * diameter * diameter;
}

template <class... Values>
constexpr bool all_positive(Values... values) {
  return ((values > 0) && ...);
}

constexpr double prandtl_of(const FluidProperties& fluid) {
  return 1000.0 * fluid.viscosity * fluid.heat_capacity / fluid.conductivity;
}

}  // namespace exchanger
