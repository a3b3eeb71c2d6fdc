/*
 * Finds the temperature and the phase densities at which liquid and vapour balance at a given
 * pressure. `SATP` resets the state, finds the critical point, checks the range and answers at or
 * above the critical pressure directly; below it a pure fluid goes to `PureSaturation` and a
 * mixture to `MixtureSaturation`. `PureSaturation` estimates a start in its constructor, iterates
 * by Newton's method, and falls back first on interval halving and then, very close to the
 * critical point, on that point itself. Its steps work on the caller's state in place, so each
 * density solve can begin from the one before.
 */
#include "reffluid/saturation_at_pressure.h"

#include <algorithm>
#include <cmath>

#include "reffluid/density.h"
#include "reffluid/message_text.h"
#include "reffluid/mixture_saturation.h"
#include "reffluid/phase_balance.h"
#include "reffluid/range_check.h"
#include "reffluid/search_start.h"
#include "reffluid/state_properties.h"

// Constants with many digits are short decimals in single precision, as the pass counts were tuned with them.

namespace reffluid {
namespace {

// Passes that only shift the temperature because a phase was missing count as well.
constexpr int pass_limit = 40;
/// A state colder than the equation of state goes is none; the triple point itself must pass (K).
constexpr double range_margin = 0.001;

/// Saturation temperature from the acentric factor.
double estimated_temperature(double p, double t_crit, double p_crit, double acentric) {
  // For an acentric factor of 0 and a tenth of the critical pressure the logarithm is -1, which
  // gives t_crit / 1.42857, or 0.7 t_crit.
  return t_crit / (1 - 0.4285709857940674 * std::log10(p / p_crit) / (1 + acentric));
}

/// Newton iteration on the temperature at which both phases have the same Gibbs energy.
class PureSaturation {
 public:
  PureSaturation(double p, const Composition& x, const CriticalPoint& critical, double t_min, SaturationState& state,
                 ErrorReport& report)
      : p_(p), x_(x), critical_(critical), t_min_(t_min), state_(state), report_(report) {
    const double acentric = fluid_state.fluid[1].acentric;
    // Below its range the equation of state has no liquid to start from, and the search would go on downwards.
    state_.t = std::max(estimated_temperature(p, critical.t, critical.p, acentric), t_min);
    // Close to the critical point the densities need a start too, or both solves may find the same
    // root. At 0.99 p_crit and an acentric factor of 0, `gap` is 0.01 and `b` about 0.646, which
    // gives 0.998 t_crit and densities of about 0.81 and 1.20 times the critical one.
    if (p > 0.9800000190734863 * critical.p) {
      const double gap = 1 - p / critical.p;
      const double a = (1.6 - acentric) * gap, b = (acentric + 3) * std::cbrt(gap);
      state_.t = critical.t * (1 - 0.103947 * a - 0.04108265 * a * a);
      state_.d_vapour = critical.d * (1 - 0.290039 * b - 0.007120197 * b * b);
      state_.d_liquid = critical.d * (1 + 0.298544 * b + 0.01870808 * b * b);
      start_ = 1;
    }
  }

  void solve() {
    if (iterate()) return;
    const SaturationState last = state_;
    // Runs only after Newton has failed, and its success clears that error. If it fails too, the
    // error stays in the report, even when the critical point is then given as the answer.
    if (halve_saturation_temperature(x_, critical_, t_min_, state_)) return report_.clear();
    state_ = last;
    settle_at_critical_point();
  }

 private:
  /// False when the iteration failed; `report_` then says how.
  bool iterate() {
    for (int pass = 1; pass <= pass_limit; ++pass) {
      // A root on the wrong side of the critical density belongs to the other phase and counts as
      // lost. Cooling brings the liquid back, warming the vapour; as the two factors differ, one
      // nudge does not simply undo the other.
      if (!find_density(liquid_phase, state_.d_liquid) || state_.d_liquid < critical_.d) {
        state_.t /= 1.0002;
        continue;
      }
      if (!find_density(vapour_phase, state_.d_vapour) || state_.d_vapour > critical_.d) {
        state_.t *= 1.001;
        continue;
      }
      start_ = 1;
      const ThermalState liquid = THERM(state_.t, state_.d_liquid, x_), vapour = THERM(state_.t, state_.d_vapour, x_);
      g_liquid_ = liquid.h - state_.t * liquid.s;
      g_vapour_ = vapour.h - state_.t * vapour.s;
      // The Gibbs energy falls with temperature at the rate of the entropy, so the gap divided by
      // the entropy difference is the Newton step. A gap of 50 J/mol and entropies that differ by
      // -100 J/(mol K) give -0.5 K: the liquid has the higher energy, so the trial was too warm.
      step_ = (g_liquid_ - g_vapour_) / (liquid.s - vapour.s);
      if (std::abs(step_) < 1.0e-6) {
        state_.t += step_;
        return finish(pass);
      }
      // Tames a large warming step: at 200 K a step of 900 K becomes 225 K and then 56.25 K, which
      // is under half the temperature.
      for (int i = 0; i < 100 && step_ > 0.5 * state_.t; ++i) step_ *= 0.25;
      state_.t += step_;
    }
    return report_not_converged();
  }

  bool find_density(Int kph, double& d) {
    TPRHO(state_.t, p_, x_, kph, start_, d, density_report_);
    return density_report_.number <= 0;
  }

  /// Both densities at the final temperature, which must still lie on either side of the critical one.
  bool finish(int pass) {
    // Tested before the densities, as a converged temperature below the range is no answer. It
    // gives error 144, and `solve` goes on to the halving.
    if (state_.t < t_min_ - range_margin) return report_not_converged();
    // The pressure needs no such test, because `SATP` lets only pressures below the critical one
    // get here.
    const bool below_critical = state_.t <= critical_.t;
    if (!find_density(liquid_phase, state_.d_liquid) || state_.d_liquid < critical_.d || !below_critical) {
      return report_lost_phase(142, "liquid", pass);
    }
    if (!find_density(vapour_phase, state_.d_vapour) || state_.d_vapour > critical_.d) {
      return report_lost_phase(143, "vapor", pass);
    }
    return true;
  }

  bool report_not_converged() {
    report_.set(144, join({"[SATP error 144] iteration for saturation state did not converge; P =", scientific(p_),
                           " kPa; Gibbs-liq & vap =", scientific(g_liquid_), scientific(g_vapour_), " J/mol; deltaG =",
                           scientific(g_liquid_ - g_vapour_), " J/mol; deltaT =", scientific(step_), " K."}));
    return false;
  }

  bool report_lost_phase(Int number, std::string_view phase, int pass) {
    report_.set(number, join({"[SATP error ", std::to_string(number), "] ", phase, " density iteration in ",
                              "saturation routine did not converge for temperature iteration", whole(pass, 3), "; ",
                              density_report_.message()}));
    return false;
  }

  /// Within a hair of the critical point that point is the best answer.
  void settle_at_critical_point() {
    // With a critical pressure of 4000 kPa this takes in pressures above about 3999.6 kPa.
    if (p_ <= 0.9998999834060669 * critical_.p) return;
    state_.t = critical_.t;
    state_.d_liquid = state_.d_vapour = critical_.d;
  }

  const double p_;
  // The references point to objects of the running `SATP` call, so an instance must not outlive
  // it.
  const Composition& x_;
  const CriticalPoint& critical_;
  const double t_min_;
  SaturationState& state_;
  ErrorReport& report_;
  ErrorReport density_report_;
  // Kept outside the loop because `report_not_converged` quotes them when called from `finish`
  // too.
  double g_liquid_ = 0, g_vapour_ = 0, step_ = 0;
  Int start_ = 0;
};

}  // namespace

void SATP(double p, const Composition& x, Int kph, SaturationState& state, ErrorReport& report) {
  report.clear();
  // If `CRITP` fails, the caller gets just these values: 300 K, the given pressure and densities
  // of 0.
  state = {.t = 300, .p = p, .x_liquid = loaded_part(x), .x_vapour = loaded_part(x)};

  ErrorReport check;
  CriticalPoint critical;
  CRITP(x, critical, check);
  if (check.number != 0) return report.set(140, join({"[SATP error 140] ", check.message()}));
  // The saturation temperature is not known yet, so the check is made at 0.8 of the critical one.
  // It also supplies `t_min`, the lower bound of the search; a number of 1 does not stop the
  // calculation.
  const Limits limits = LIMITX("EOS", 0.8 * critical.t, 0, p, x, check);
  if (check.number >= 2) {
    state.t = 0.8 * critical.t;
    return report.set(check.number, join({"[SATP error", whole(check.number, 3), "] ", check.message()}));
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
  if (fluid_state.ncomp == 1) {
    PureSaturation(p, x, critical, limits.t_min, state, report).solve();
  } else {
    MixtureSaturation mixture(x, kph == liquid_phase, critical);
    // A solution colder than the equation of state goes counts as not found and gives error 148,
    // though its phases are still handed over.
    const bool found = mixture.find_temperature(p) && mixture.t > limits.t_min - range_margin;
    mixture.give_phases(state);
    state.p = p;
    if (found) return;
    report.set(148, join({"[SATP error 148] iteration for saturation state did not converge; P =", scientific(p),
                          " kPa; deltaX (inner & outer loops) =", scientific(mixture.change),
                          scientific(1 - mixture.sum), " mol frac; "}));
  }
}

}  // namespace reffluid
