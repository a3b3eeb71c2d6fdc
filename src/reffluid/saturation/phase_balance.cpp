/*
 * Finds a saturation state by bisection on which phase is stable, with the overall composition `x`
 * used for both phases. Each trial solves both densities afresh and compares free energies,
 * leaving its densities in the caller's `state`, even when the search fails.
 */
#include "reffluid/saturation/phase_balance.h"

#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/density.h"

namespace reffluid {
namespace {

/// Density of a phase at `state`; 0 when it can't exist there.
double phase_density(Int kph, const Composition& x, const CriticalPoint& critical, const SaturationState& state) {
  double d = 0;
  ErrorReport report;
  find_phase_density(state.t, state.p, x, kph, 0, d, report);
  // A root on the other phase's side of the critical density means the search slipped across, so
  // it counts as no phase.
  const bool on_its_side = kph == liquid_phase ? d > critical.d : d < critical.d;
  return report.number <= 0 && on_its_side ? d : 0;
}

bool liquid_is_stable(const Composition& x, const CriticalPoint& critical, SaturationState& state) {
  state.d_liquid = phase_density(liquid_phase, x, critical, state);
  state.d_vapour = phase_density(vapour_phase, x, critical, state);
  // A lone phase wins by default; with neither found the answer is liquid.
  if (state.d_liquid == 0 || state.d_vapour == 0) return state.d_vapour == 0;
  return residual_free_energies(state.t, state.d_liquid, x).g < residual_free_energies(state.t, state.d_vapour, x).g;
}

/// `value` is the pressure or temperature in `state` that is sought between `low` and `high`.
bool halve(double low, double high, bool liquid_above, double& value, const Composition& x,
           const CriticalPoint& critical, SaturationState& state) {
  constexpr int halvings = 55;
  const double lowest = low, highest = high;
  for (int i = 0; i < halvings; ++i) {
    // `value` refers into `state`, so this assignment sets the conditions for the next trial.
    value = (low + high) / 2;
    (liquid_is_stable(x, critical, state) == liquid_above ? high : low) = value;
  }
  // Both ends must have moved, or one phase was stable throughout and nothing was enclosed.
  return low > lowest && high < highest && state.d_vapour > 0 && state.d_liquid - state.d_vapour > 1.0e-6;
}

}  // namespace

bool halve_saturation_pressure(const Composition& x, const CriticalPoint& critical, SaturationState& state) {
  // Liquid is stable above the saturation pressure; `state.t` must be set beforehand.
  return halve(0, critical.p, true, state.p, x, critical, state);
}

bool halve_saturation_temperature(const Composition& x, const CriticalPoint& critical, double t_min,
                                  SaturationState& state) {
  // Here liquid lies below the sought value, and `state.p` is the fixed input.
  return halve(t_min, critical.t, false, state.t, x, critical, state);
}

}  // namespace reffluid
