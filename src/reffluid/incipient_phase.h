#pragma once
#include <cmath>
#include <numbers>

#include "reffluid/fluid_state.h"

// What both saturation searches know about the first bubble or drop of a mixture.

namespace reffluid {

/// Vapour pressure of a component from its acentric factor: good enough to start a search.
inline double estimated_vapour_pressure(int component, double t) {
  const Fluid& fluid = fluid_state.fluid[component];
  return fluid.p_crit * std::pow(10.0, -7.0 / 3 * (1 + fluid.acentric) * (fluid.t_crit / t - 1));
}
/// How fast its natural logarithm falls with 1/T.
inline double estimated_vapour_pressure_slope(int component) {
  const Fluid& fluid = fluid_state.fluid[component];
  return std::numbers::ln10 * 7.0 / 3 * (1 + fluid.acentric) * fluid.t_crit;
}

/// How a substitution changed the incipient composition: the sum before normalising (1 at equilibrium) and the change.
struct Substitution {
  double sum = 0, change = 0;
};

/// Moves the incipient composition `y` towards equal fugacities. Components whose own fugacity is not above `smallest`
/// keep their share.
inline Substitution substitute(const Composition& parent_fugacity, const Composition& fugacity, double smallest,
                               Composition& y) {
  Substitution result;
  Composition next{};
  const auto n = std::size_t(fluid_state.ncomp);
  for (std::size_t i = 0; i < n; ++i) {
    next[i] = fugacity[i] > smallest ? y[i] * parent_fugacity[i] / fugacity[i] : y[i];
    result.sum += next[i];
  }
  for (std::size_t i = 0; i < n; ++i) {
    next[i] /= result.sum;
    result.change += std::abs(y[i] - next[i]);
  }
  y = next;
  return result;
}

/// The elements of loaded components; the others 0.
inline Composition loaded_part(const Composition& x) {
  Composition result{};
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) result[i] = x[i];
  return result;
}

}  // namespace reffluid
