/*
 * Finds the pressure and the phase densities at which liquid and vapour balance at a given
 * temperature. The entry function resets the state, checks the range, finds the critical point and
 * answers at or above it directly; below it a pure fluid goes through a Newton search and a
 * mixture through `MixtureSaturation`. The pure search shares one `SaturationState` among its
 * steps: the start estimate fills it, each pass refines it, and interval halving takes over when
 * Newton fails.
 */
#include "reffluid/saturation/saturation_at_temperature.h"

#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/mixture_saturation.h"
#include "reffluid/saturation/phase_balance.h"
#include "reffluid/saturation/pure_search.h"
#include "reffluid/saturation/search_start.h"

namespace reffluid {
namespace {

constexpr int pass_limit = 20;

/// Densities close to the critical point, where a search from far away finds only one of them.
void estimate_near_critical(double t, const CriticalPoint& critical, SaturationState& state) {
  const auto [liquid, vapour] = estimated_saturated_densities(t, critical.t, critical.d, fluid_state.fluid[1].acentric);
  state.d_liquid = liquid;
  state.d_vapour = vapour;
}

void estimate_start(PureSearch& search) {
  SaturationState& state = search.state;
  const double t = state.t, estimated = estimated_vapour_pressure(1, t);
  state.p = estimated;
  // Further down, the pressure estimate alone is enough and `start` stays 0, so the first density
  // solves get no guess from the state.
  if (t <= 0.99 * search.critical.t) return;
  estimate_near_critical(t, search.critical, state);
  // The two estimated densities do not give exactly the same pressure, so the mean of both serves
  // as the trial value.
  state.p = (phase_pressure(t, state.d_liquid, search.x) + phase_pressure(t, state.d_vapour, search.x)) / 2;
  search.start = 1;
  search.find_density(liquid_phase);
  search.find_density(vapour_phase);
  // Both solves ended on one root, which is useless as a guess for two phases. The estimates are
  // put back, and `start` remains 1 so that they are used.
  if (std::abs(state.d_liquid - state.d_vapour) < 1.0e-6) {
    state.p = estimated;
    estimate_near_critical(t, search.critical, state);
  }
}

/// Newton iteration on the pressure at which both phases have the same Gibbs energy. False when it failed, as the
/// report says.
bool iterate(PureSearch& search) {
  SaturationState& state = search.state;
  const double t = state.t;
  double previous_step = 0, step = 0, gap = 0;
  for (int pass = 1; pass <= pass_limit; ++pass) {
    // Liquid exists towards higher pressures and vapour towards lower ones, so a missing phase
    // moves the trial pressure its way. Such a pass counts towards `pass_limit` too.
    if (!search.find_density(liquid_phase)) {
      state.p *= 1.005;
      continue;
    }
    if (!search.find_density(vapour_phase)) {
      state.p *= 0.95;
      continue;
    }
    search.start = 1;
    // The ideal-gas part is the same in both phases.
    gap = residual_free_energies(t, state.d_liquid, search.x).g - residual_free_energies(t, state.d_vapour, search.x).g;
    // Has to come before the division below, whose divisor vanishes when the densities are equal.
    if (std::abs(state.d_liquid - state.d_vapour) < 1.0e-8) {
      search.report.set(124, "[SATT error 124] density roots equal");
      return false;
    }
    // At constant temperature the Gibbs energy changes with pressure by the molar volume, so the
    // slope of the gap is the difference of the volumes. With densities 10 and 0.1 mol/L and a gap
    // of 99 J/mol the step is 99 / (0.1 - 10) = -10 kPa, and subtracting it raises the pressure.
    step = gap / (1 / state.d_liquid - 1 / state.d_vapour);
    if (std::abs(step - previous_step) < 1.0e-11 || std::abs(step / state.p) < 1.0e-6) {
      state.p -= step;
      return search.finish(pass);
    }
    previous_step = step;
    // Keeps a wild step from driving the pressure below zero: a step of 3 p is halved three times,
    // to 0.375 p.
    for (int i = 0; i < 10 && std::abs(step) > 0.4 * state.p; ++i) step /= 2;
    state.p -= step;
  }
  search.report.set(124, join({"[SATT error 124] iteration for saturation state did not converge; T =", scientific(t),
                               " K; Gibbs-liq & vap =", scientific(free_energies(t, state.d_liquid, search.x).g),
                               scientific(free_energies(t, state.d_vapour, search.x).g),
                               " J/mol; deltaG =", scientific(gap), " J/mol; deltaP =", scientific(step), " kPa."}));
  return false;
}

void solve_pure_fluid(const Composition& x, const CriticalPoint& critical, SaturationState& state,
                      ErrorReport& report) {
  PureSearch search{"SATT", 120, "pressure", x, critical, state, report};
  estimate_start(search);
  if (iterate(search)) return;
  const SaturationState last = state;
  // The halving overrules the Newton error when it succeeds. Otherwise the report stands and the
  // last Newton state is restored.
  if (halve_saturation_pressure(x, critical, state)) return report.clear();
  state = last;
  // Within a hair of the critical point that point is the best answer.
  if (state.t <= 0.9999750256538391 * critical.t) return;
  state.p = critical.p;
  state.d_liquid = state.d_vapour = critical.d;
}

}  // namespace

void find_saturation_at_temperature(double t, const Composition& x, Int kph, SaturationState& state,
                                    ErrorReport& report) {
  report.clear();
  state = {.t = t, .x_liquid = loaded_part(x), .x_vapour = loaded_part(x)};

  ErrorReport check;
  check_range("EOS", t, 0, 0, x, check);
  if (check.number > 0) {
    return report.set(check.number, join({"[SATT error", whole(check.number, 3), "] ", check.message()}));
  }
  CriticalPoint critical;
  find_critical_point(x, critical, check);
  if (check.number != 0) return report.set(120, join({"[SATT error 120] ", check.message()}));

  // Taken out before the solvers, as the two phases merge here. Within 1e-8 K of the critical
  // temperature the answer carries no error.
  if (t > critical.t - 1.0e-8) {
    state.p = critical.p;
    state.d_liquid = state.d_vapour = critical.d;
    if (t > critical.t + 1.0e-8) {
      report.set(121, join({"[SATT error 121] temperature input to saturation routine is greater than critical ",
                            "temperature; T =", scientific(t), " K, Tcrit =", scientific(critical.t), " K."}));
    }
    return;
  }
  if (fluid_state.ncomp == 1) {
    solve_pure_fluid(x, critical, state, report);
  } else {
    MixtureSaturation mixture(x, kph == liquid_phase, critical);
    const bool found = mixture.find_pressure(t);
    // Handed over on failure as well, so error 128 comes with the last iterate.
    mixture.give_phases(state);
    if (found) return;
    report.set(128, join({"[SATT error 128] iteration for saturation state did not converge; T =", scientific(t),
                          " K; deltaX (inner & outer loops) =", scientific(mixture.change), scientific(1 - mixture.sum),
                          " mol frac; "}));
  }
}

}  // namespace reffluid
