#include "reffluid/saturation_at_pressure.h"

#include <algorithm>
#include <cmath>

#include "reffluid/density.h"
#include "reffluid/fugacity.h"
#include "reffluid/incipient_phase.h"
#include "reffluid/message_text.h"
#include "reffluid/range_check.h"
#include "reffluid/search_bracket.h"
#include "reffluid/state_properties.h"

// Constants with many digits are short decimals in single precision, as the pass counts were tuned with them.

namespace reffluid {
namespace {

constexpr int pass_limit = 40;

/// Saturation temperature from the acentric factor.
double estimated_temperature(double p, double t_crit, double p_crit, double acentric) {
  return t_crit / (1 - 0.4285709857940674 * std::log10(p / p_crit) / (1 + acentric));
}

/// Newton iteration on the temperature at which both phases have the same Gibbs energy.
class PureSaturation {
 public:
  PureSaturation(double p, const Composition& x, const CriticalPoint& critical, double t_min, SaturationState& state,
                 ErrorReport& report)
      : p_(p), x_(x), critical_(critical), state_(state), report_(report) {
    const double acentric = fluid_state.fluid[1].acentric;
    // Below its range the equation of state has no liquid to start from, and the search would go on downwards.
    state_.t = std::max(estimated_temperature(p, critical.t, critical.p, acentric), t_min);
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
    double step = 0;
    ThermalState liquid, vapour;
    for (int pass = 1; pass <= pass_limit; ++pass) {
      if (!find_density(liquid_phase, state_.d_liquid) || state_.d_liquid < critical_.d) {
        state_.t /= 1.0002;
        continue;
      }
      if (!find_density(vapour_phase, state_.d_vapour) || state_.d_vapour > critical_.d) {
        state_.t *= 1.001;
        continue;
      }
      start_ = 1;
      liquid = THERM(state_.t, state_.d_liquid, x_);
      vapour = THERM(state_.t, state_.d_vapour, x_);
      step = (liquid.h - vapour.h) / (liquid.s - vapour.s) - state_.t;  // ΔG/Δs with G = h - T·s
      if (std::abs(step) < 1.0e-6) {
        state_.t += step;
        return finish(pass);
      }
      for (int i = 0; i < 100 && step > 0.5 * state_.t; ++i) step *= 0.25;
      state_.t += step;
    }
    const double g_liquid = liquid.h - state_.t * liquid.s, g_vapour = vapour.h - state_.t * vapour.s;
    report_.set(144, join({"[SATP error 144] iteration for saturation state did not converge; P =", scientific(p_),
                           " kPa; Gibbs-liq & vap =", scientific(g_liquid), scientific(g_vapour), " J/mol; deltaG =",
                           scientific(g_liquid - g_vapour), " J/mol; deltaT =", scientific(step), " K."}));
    settle_at_critical_point();
  }

 private:
  bool find_density(Int kph, double& d) {
    TPRHO(state_.t, p_, x_, kph, start_, d, density_report_);
    return density_report_.number <= 0;
  }

  /// Both densities at the final temperature, which must still lie on either side of the critical one.
  void finish(int pass) {
    const bool below_critical = state_.t <= critical_.t;
    if (!find_density(liquid_phase, state_.d_liquid) || state_.d_liquid < critical_.d || !below_critical) {
      return report_lost_phase(142, "liquid", pass, 142);
    }
    if (!find_density(vapour_phase, state_.d_vapour) || state_.d_vapour > critical_.d) {
      return report_lost_phase(143, "vapor", pass, 143);
    }
    report_.clear();
  }

  void report_lost_phase(Int number, std::string_view phase, int pass, int quoted_length) {
    report_.set(number, join({"[SATP error ", std::to_string(number), "] ", phase, " density iteration in ",
                              "saturation routine did not converge for temperature iteration", whole(pass, 3), "; ",
                              quoted(density_report_, quoted_length)}));
    settle_at_critical_point();
  }

  /// The iteration gave up within a hair of the critical point: that point is the answer.
  void settle_at_critical_point() {
    if (p_ <= 0.9998999834060669 * critical_.p) return;
    state_.t = critical_.t;
    state_.d_liquid = state_.d_vapour = critical_.d;
  }

  const double p_;
  const Composition& x_;
  const CriticalPoint& critical_;
  SaturationState& state_;
  ErrorReport& report_;
  ErrorReport density_report_;
  Int start_ = 0;
};

/// Up to four trial temperatures with their residuals; `k` is the current one.
struct TemperatureHistory {
  double t[4] = {}, residual[4] = {};
  int k = 0;

  double current() const { return t[k]; }
  double secant() const {
    const double change = residual[1] - residual[0];
    return std::abs(change) > 1.0e-10 ? t[1] - (t[1] - t[0]) * residual[1] / change : (t[0] + t[1]) / 2;
  }
  /// Inverse quadratic interpolation through the three trials.
  double parabola() const {
    const double a = residual[2] / residual[1], b = residual[2] / residual[0], c = residual[0] / residual[1];
    return t[2] + b * ((a - c) * c * (t[1] - t[2]) - (1 - a) * (t[2] - t[0])) / ((b - 1) * (c - 1) * (a - 1));
  }
  void push(double next) {
    for (int i = 0; i < k; ++i) {
      t[i] = t[i + 1];
      residual[i] = residual[i + 1];
    }
    t[k] = next;
  }
};

/// The first bubble or drop of a mixture at a given pressure.
class MixtureSaturation {
 public:
  MixtureSaturation(double p, const Composition& x, bool bubble, const CriticalPoint& critical, double d_max,
                    SaturationState& state, ErrorReport& report)
      : p_(p), x_(x), bubble_(bubble), critical_(critical), d_max_(d_max), state_(state), report_(report) {}

  void solve() {
    find_raoult_temperature();
    find_two_densities();
    const bool found = iterate();
    state_.t = trial_.current();
    state_.d_liquid = bubble_ ? d_parent_ : d_incipient_;
    state_.d_vapour = bubble_ ? d_incipient_ : d_parent_;
    (bubble_ ? state_.x_vapour : state_.x_liquid) = y_;
    if (found) return;
    report_.set(148, join({"[SATP error 148] iteration for saturation state did not converge; P =", scientific(p_),
                           " kPa; deltaX (inner & outer loops) =", scientific(substitution_.change),
                           scientific(trial_.residual[trial_.k]), " mol frac; "}));
  }

 private:
  /// The temperature at which Raoult's law gives the pressure, and the incipient composition there.
  void find_raoult_temperature() {
    const int n = fluid_state.ncomp;
    double acentric = 0, average = 0;
    for (int i = 0; i < n; ++i) {
      const Fluid& fluid = fluid_state.fluid[i + 1];
      average += x_[std::size_t(i)] * estimated_temperature(p_, fluid.t_crit, fluid.p_crit, fluid.acentric);
      acentric += x_[std::size_t(i)] * fluid.acentric;
    }
    trial_.t[0] = average;
    SearchBracket bracket;
    bool found = false;
    for (int pass = 1; pass <= pass_limit && !found; ++pass) {
      double sum = 0;
      for (int i = 0; i < n; ++i) {
        const double ratio = estimated_vapour_pressure(i + 1, trial_.current()) / p_;
        y_[std::size_t(i)] = bubble_ ? x_[std::size_t(i)] * ratio : x_[std::size_t(i)] / ratio;
        sum += y_[std::size_t(i)];
      }
      for (int i = 0; i < n; ++i) y_[std::size_t(i)] /= sum;
      const double residual = bubble_ ? 1 - 1 / sum : 1 - sum;
      trial_.residual[trial_.k] = residual;
      found = std::abs(residual) < (bubble_ ? 1.0e-6 : 1.0e-3);
      if (found) break;
      bracket.record(trial_.current(), residual);
      take_raoult_step(pass, 0.4285700023174286 * std::log10(sum) / (acentric + 1), bracket);
    }
    const int k = trial_.k;
    if (!found && std::abs(trial_.residual[k]) >= 0.01 && std::abs(trial_.t[k] - trial_.t[k - 1]) >= 1) {
      trial_.t[k] = average;
    }
    trial_.t[k] = std::min(trial_.t[k], 0.998 * critical_.t);
  }

  void take_raoult_step(int pass, double first_step, const SearchBracket& bracket) {
    if (pass == 1) {
      trial_.t[1] = bubble_ ? trial_.t[0] * (1 - first_step) : trial_.t[0] / (1 - first_step);
      trial_.k = 1;
    } else if (bracket.complete() && pass >= (bubble_ ? 13 : 14)) {
      trial_.residual[0] = trial_.residual[trial_.k];
      trial_.k = 1;
      trial_.t[0] = trial_.t[1] = bracket.middle();
    } else if (bubble_) {
      trial_.push(bracket.keep_inside(trial_.secant()));
    } else if (pass == 2) {
      trial_.t[2] = bracket.keep_inside(trial_.secant());
      trial_.k = 2;
    } else {
      trial_.push(bracket.keep_inside(trial_.parabola()));
    }
  }

  bool find_density(Int kph, const Composition& x, double& d) {
    TPRHO(trial_.current(), p_, x, kph, start_, d, report_);
    return report_.number <= 0;
  }

  /// Moves the start temperature to where both phases have a density.
  void find_two_densities() {
    for (int pass = 0; pass < pass_limit; ++pass) {
      Int missing = 0;
      if (!find_density(parent_, x_, d_parent_)) {
        missing = parent_;
      } else if (!find_density(incipient_, y_, d_incipient_)) {
        missing = incipient_;
      }
      if (missing == 0) return;
      double& t = trial_.t[trial_.k];
      const bool too_warm = missing == liquid_phase && t > 0.800000011920929 * critical_.t;
      t *= too_warm ? 0.9950000047683716 : 1.0049999952316284;
    }
  }

  /// Equal fugacities at each trial temperature give the incipient composition; the temperature is right when it adds
  /// up to 1. What goes wrong on the way shows only in a search that ends without a result.
  bool iterate() {
    const double retreat = bubble_ ? 0.995 : 1.005;  // to where the parent phase exists
    trial_ = {.t = {trial_.current()}};
    SearchBracket bracket;
    for (int pass = 1; pass <= pass_limit; ++pass) {
      double& t = trial_.t[trial_.k];
      if (!find_density(parent_, x_, d_parent_)) {
        t *= retreat;
        continue;
      }
      if (d_parent_ > 1.1 * d_max_) d_parent_ = d_max_;
      bool settled = false;
      if (!find_incipient_composition(pass, settled)) {
        t /= retreat;
        continue;
      }
      trial_.residual[trial_.k] = 1 - substitution_.sum;
      if (std::abs(trial_.residual[trial_.k]) < 1.0e-6) return true;
      if (settled) bracket.record(t, trial_.residual[trial_.k]);
      if (trial_.k == 0) {
        const double factor = 1 + 0.1 * (substitution_.sum - 1);
        trial_.t[1] = bubble_ ? t / factor : t * factor;
        trial_.k = 1;
        start_ = 1;
      } else {
        trial_.push(bracket.keep_inside(trial_.secant()));
      }
    }
    return false;
  }

  /// False when the incipient phase has no density. `settled` tells whether the composition came to rest.
  bool find_incipient_composition(int outer_pass, bool& settled) {
    const Composition parent_fugacity = FGCTY(trial_.current(), d_parent_, x_);
    for (int pass = 0; pass < pass_limit && !settled; ++pass) {
      if (!find_density(incipient_, y_, d_incipient_)) return false;
      if (d_incipient_ > 1.2000000476837158 * d_max_) {
        d_incipient_ = d_max_;
        report_.set(-146, join({"[SATP advisory -146] density iteration in saturation routine did not converge for ",
                                "composition iteration", whole(outer_pass, 3), "; "}));
      }
      substitution_ = substitute(parent_fugacity, FGCTY(trial_.current(), d_incipient_, y_), 1.0e-20, y_);
      settled = substitution_.change < 1.0e-6;
    }
    return true;
  }

  const double p_;
  const Composition& x_;
  const bool bubble_;
  const CriticalPoint& critical_;
  const double d_max_;
  SaturationState& state_;
  ErrorReport& report_;
  const Int parent_ = bubble_ ? liquid_phase : vapour_phase, incipient_ = bubble_ ? vapour_phase : liquid_phase;
  TemperatureHistory trial_;
  Composition y_{};
  Substitution substitution_;
  double d_parent_ = 0, d_incipient_ = 0;
  Int start_ = 0;
};

}  // namespace

void SATP(double p, const Composition& x, Int kph, SaturationState& state, ErrorReport& report) {
  report.clear();
  state = {.t = 300, .p = p, .x_liquid = loaded_part(x), .x_vapour = loaded_part(x)};

  ErrorReport check;
  CriticalPoint critical;
  CRITP(x, critical, check);
  if (check.number != 0) return report.set(140, join({"[SATP error 140] ", quoted(check, 237)}));
  const Limits limits = LIMITX("EOS", 0.8 * critical.t, 0, p, x, check);
  if (check.number >= 2) {
    state.t = 0.8 * critical.t;
    return report.set(check.number, join({"[SATP error", whole(check.number, 3), "] ", quoted(check, 238)}));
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
    MixtureSaturation(p, x, kph == liquid_phase, critical, limits.d_max, state, report).solve();
  }
}

}  // namespace reffluid
