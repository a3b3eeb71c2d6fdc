#pragma once
#include <cmath>

#include "reffluid/common/fluid_state.h"

// What the searches for saturation states and flashes start from.

namespace reffluid {

/// Vapour pressure of a component from its acentric factor: good enough to start a search.
inline double estimated_vapour_pressure(int component, double t) {
  const Fluid& fluid = fluid_state.fluid[component];
  return fluid.p_crit * std::pow(10.0, -7.0 / 3 * (1 + fluid.acentric) * (fluid.t_crit / t - 1));
}

struct SaturatedDensities {
  double liquid, vapour;
};
/// Both densities of a pure fluid close to its critical point: within 2 % down to 0.98 of its temperature.
inline SaturatedDensities estimated_saturated_densities(double t, double t_crit, double d_crit, double acentric) {
  const double a = (acentric + 1.5) * std::cbrt(1 - t / t_crit);
  return {d_crit * (1 + 1.113614 * a + 0.0804 * a * a), d_crit * (1 - 1.078683 * a + 0.05014057 * a * a)};
}

/// The elements of loaded components; the others 0.
inline Composition loaded_part(const Composition& x) {
  Composition result{};
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) result[i] = x[i];
  return result;
}

}  // namespace reffluid
