#include "reffluid/saturation/saturation_at_pressure.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/equations/range_check.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/mixture_saturation.h"
#include "reffluid/saturation/phase_balance.h"
#include "reffluid/saturation/pure_search.h"
#include "reffluid/saturation/search_start.h"

// Constants with many digits are short decimals in single precision, as the pass counts were tuned with them.

namespace reffluid {
namespace {

constexpr int pass_limit = 40;
/// A state colder than the equation of state goes is none; the triple point itself must pass (K).
constexpr double range_margin = 0.001;

/// Saturation temperature from the acentric factor.
double estimated_temperature(double p, double t_crit, double p_crit, double acentric) {
  return t_crit / (1 - 0.4285709857940674 * std::log10(p / p_crit) / (1 + acentric));
}

void estimate_start(PureSearch& search, double t_min) {
  const CriticalPoint& critical = search.critical;
  SaturationState& state = search.state;
  const double acentric = fluid_state.fluid[1].acentric;
  // Below its range the equation of state has no liquid to start from, and the search would go on downwards.
  state.t = std::max(estimated_temperature(state.p, critical.t, critical.p, acentric), t_min);
  if (state.p <= 0.9800000190734863 * critical.p) return;
  const double gap = 1 - state.p / critical.p;
  const double a = (1.6 - acentric) * gap, b = (acentric + 3) * std::cbrt(gap);
  state.t = critical.t * (1 - 0.103947 * a - 0.04108265 * a * a);
  state.d_vapour = critical.d * (1 - 0.290039 * b - 0.007120197 * b * b);
  state.d_liquid = critical.d * (1 + 0.298544 * b + 0.01870808 * b * b);
  search.start = 1;
}

/// Newton iteration on the temperature at which both phases have the same Gibbs energy. False when it failed, as the
/// report says.
bool iterate(PureSearch& search, double t_min) {
  const CriticalPoint& critical = search.critical;
  SaturationState& state = search.state;
  double g_liquid = 0, g_vapour = 0, step = 0;
  for (int pass = 1; pass <= pass_limit; ++pass) {
    if (!search.find_density(liquid_phase) || state.d_liquid < critical.d) {
      state.t /= 1.0002;
      continue;
    }
    if (!search.find_density(vapour_phase) || state.d_vapour > critical.d) {
      state.t *= 1.001;
      continue;
    }
    search.start = 1;
    const ThermalState liquid = thermal_state(state.t, state.d_liquid, search.x);
    const ThermalState vapour = thermal_state(state.t, state.d_vapour, search.x);
    g_liquid = liquid.h - state.t * liquid.s;
    g_vapour = vapour.h - state.t * vapour.s;
    step = (g_liquid - g_vapour) / (liquid.s - vapour.s);
    if (std::abs(step) < 1.0e-6) {
      state.t += step;
      if (state.t < t_min - range_margin) break;
      return search.finish(pass);
    }
    for (int i = 0; i < 100 && step > 0.5 * state.t; ++i) step *= 0.25;
    state.t += step;
  }
  search.report.set(
      144, join({"[SATP error 144] iteration for saturation state did not converge; P =", scientific(state.p),
                 " kPa; Gibbs-liq & vap =", scientific(g_liquid), scientific(g_vapour),
                 " J/mol; deltaG =", scientific(g_liquid - g_vapour), " J/mol; deltaT =", scientific(step), " K."}));
  return false;
}

void solve_pure_fluid(const Composition& x, const CriticalPoint& critical, double t_min, SaturationState& state,
                      ErrorReport& report) {
  PureSearch search{"SATP", 140, "temperature", x, critical, state, report};
  estimate_start(search, t_min);
  if (iterate(search, t_min)) return;
  const SaturationState last = state;
  if (halve_saturation_temperature(x, critical, t_min, state)) return report.clear();
  state = last;
  // Within a hair of the critical point that point is the best answer.
  if (state.p <= 0.9998999834060669 * critical.p) return;
  state.t = critical.t;
  state.d_liquid = state.d_vapour = critical.d;
}

}  // namespace

void find_saturation_at_pressure(double p, const Composition& x, Int kph, SaturationState& state, ErrorReport& report) {
  report.clear();
  state = {.t = 300, .p = p, .x_liquid = loaded_part(x), .x_vapour = loaded_part(x)};

  ErrorReport check;
  CriticalPoint critical;
  find_critical_point(x, critical, check);
  if (check.number != 0) return report.set(140, join({"[SATP error 140] ", check.message()}));
  const Limits limits = check_range("EOS", 0.8 * critical.t, 0, p, x, check);
  if (check.number >= 2) {
    state.t = 0.8 * critical.t;
    return report.set(check.number, join({"[SATP error", whole(check.number, 3), "] ", check.message()}));
  }

  const bool is_mixture = fluid_state.ncomp > 1;
  MixtureSaturation mixture(x, kph == liquid_phase, critical);
  // The critical pressure of a mixture is an estimate: its line may end a little above.
  if (is_mixture && p < 1.02 * critical.p && mixture.find_temperature(p) && mixture.t > limits.t_min - range_margin) {
    mixture.give_phases(state);
    state.p = p;
    return;
  }
  if (p / critical.p >= 0.999999) {
    state.t = critical.t;
    state.d_liquid = state.d_vapour = critical.d;
    if (p / critical.p > 1.000001) {
      report.set(141, join({"[SATP error 141] pressure input to saturation routine is greater than critical ",
                            "pressure; P =", scientific(p), " kPa, Pcrit =", scientific(critical.p), " kPa."}));
    }
    return;
  }
  if (!is_mixture) return solve_pure_fluid(x, critical, limits.t_min, state, report);
  mixture.give_phases(state);
  state.p = p;
  report.set(148, join({"[SATP error 148] iteration for saturation state did not converge; P =", scientific(p),
                        " kPa; deltaX (inner & outer loops) =", scientific(mixture.change), scientific(1 - mixture.sum),
                        " mol frac; "}));
}

}  // namespace reffluid
