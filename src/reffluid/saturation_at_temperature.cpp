#include "reffluid/saturation_at_temperature.h"

#include <cmath>

#include "reffluid/density.h"
#include "reffluid/fugacity.h"
#include "reffluid/incipient_phase.h"
#include "reffluid/message_text.h"
#include "reffluid/range_check.h"
#include "reffluid/search_bracket.h"
#include "reffluid/state_properties.h"

namespace reffluid {
namespace {

constexpr int pass_limit = 20;

/// Densities close to the critical point, where a search from far away finds only one of them.
void estimate_near_critical(double t, const CriticalPoint& critical, SaturationState& state) {
  const double a = (fluid_state.fluid[1].acentric + 1.5) * std::cbrt(1 - t / critical.t);
  state.d_liquid = critical.d * (1 + 1.113614 * a + 0.0804 * a * a);
  state.d_vapour = critical.d * (1 - 1.078683 * a + 0.05014057 * a * a);
}

/// The pressure iteration gave up within a hair of the critical point: that point is the answer.
void settle_at_critical_point(double t, const CriticalPoint& critical, SaturationState& state) {
  if (t <= 0.9999750256538391 * critical.t) return;
  state.p = critical.p;
  state.d_liquid = state.d_vapour = critical.d;
}

/// Newton iteration on the pressure at which both phases have the same Gibbs energy.
class PureSaturation {
 public:
  PureSaturation(double t, const Composition& x, const CriticalPoint& critical, SaturationState& state,
                 ErrorReport& report)
      : t_(t), x_(x), critical_(critical), state_(state), report_(report) {}

  void solve() {
    state_.p = estimated_pressure();
    if (t_ > 0.99 * critical_.t) start_near_critical();
    if (iterate() == Outcome::roots_equal) {
      if (t_ > 0.95 * critical_.t) {
        start_near_critical();
        if (iterate() != Outcome::roots_equal) return;
      }
      report_.set(124, "[SATT error 124] density roots equal");
    }
  }

 private:
  enum class Outcome { finished, roots_equal };

  double estimated_pressure() const {
    return critical_.p *
           std::pow(10.0, -2.3333330154418945 * (1 + fluid_state.fluid[1].acentric) * (critical_.t / t_ - 1));
  }

  bool find_density(Int kph, double& d) {
    TPRHO(t_, state_.p, x_, kph, start_, d, density_report_);
    return density_report_.number <= 0;
  }

  void start_near_critical() {
    estimate_near_critical(t_, critical_, state_);
    state_.p = (PRESS(t_, state_.d_liquid, x_) + PRESS(t_, state_.d_vapour, x_)) / 2;
    start_ = 1;
    find_density(liquid_phase, state_.d_liquid);
    find_density(vapour_phase, state_.d_vapour);
    if (std::abs(state_.d_liquid - state_.d_vapour) < 1.0e-6) {
      state_.p = estimated_pressure();
      estimate_near_critical(t_, critical_, state_);
    }
  }

  Outcome iterate() {
    double previous_step = 0, step = 0, gap = 0;
    for (int pass = 1; pass <= pass_limit; ++pass) {
      if (!find_density(liquid_phase, state_.d_liquid)) {
        state_.p *= 1.005;
        continue;
      }
      if (!find_density(vapour_phase, state_.d_vapour)) {
        state_.p *= 0.95;
        continue;
      }
      start_ = 1;
      // The ideal-gas part is the same in both phases.
      gap = GIBBS(t_, state_.d_liquid, x_).g - GIBBS(t_, state_.d_vapour, x_).g;
      if (std::abs(state_.d_liquid - state_.d_vapour) < 1.0e-8) return Outcome::roots_equal;
      step = gap / (1 / state_.d_liquid - 1 / state_.d_vapour);
      if (std::abs(step - previous_step) < 1.0e-11 || std::abs(step / state_.p) < 1.0e-6) {
        state_.p -= step;
        finish(pass);
        return Outcome::finished;
      }
      previous_step = step;
      for (int i = 0; i < 10 && std::abs(step) > 0.4 * state_.p; ++i) step /= 2;
      state_.p -= step;
    }
    report_.set(124, join({"[SATT error 124] iteration for saturation state did not converge; T =", scientific(t_),
                           " K; Gibbs-liq & vap =", scientific(AG(t_, state_.d_liquid, x_).g),
                           scientific(AG(t_, state_.d_vapour, x_).g), " J/mol; deltaG =", scientific(gap),
                           " J/mol; deltaP =", scientific(step), " kPa."}));
    settle_at_critical_point(t_, critical_, state_);
    return Outcome::finished;
  }

  /// Both densities at the final pressure, which must still lie on either side of the critical one.
  void finish(int pass) {
    const bool below_critical = state_.p <= critical_.p;
    if (!find_density(liquid_phase, state_.d_liquid) || state_.d_liquid < critical_.d || !below_critical) {
      return report_lost_phase(122, "liquid", pass, 146);
    }
    if (!find_density(vapour_phase, state_.d_vapour) || state_.d_vapour > critical_.d) {
      return report_lost_phase(123, "vapor", pass, 147);
    }
    report_.clear();
  }

  void report_lost_phase(Int number, std::string_view phase, int pass, int quoted_length) {
    report_.set(number, join({"[SATT error ", std::to_string(number), "] ", phase, " density iteration in ",
                              "saturation routine did not converge for pressure iteration", whole(pass, 3), "; ",
                              quoted(density_report_, quoted_length)}));
    settle_at_critical_point(t_, critical_, state_);
  }

  const double t_;
  const Composition& x_;
  const CriticalPoint& critical_;
  SaturationState& state_;
  ErrorReport& report_;
  ErrorReport density_report_;
  Int start_ = 0;
};

/// The first bubble or drop of a mixture. Its composition follows from equal fugacities at each trial pressure; the
/// pressure is right when the composition then adds up to 1.
void solve_mixture(double t, const Composition& x, Int kph, const CriticalPoint& critical, SaturationState& state,
                   ErrorReport& report) {
  const auto n = std::size_t(fluid_state.ncomp);
  const bool bubble = kph == liquid_phase;
  const Int parent = bubble ? liquid_phase : vapour_phase, incipient = bubble ? vapour_phase : liquid_phase;
  const double retreat = bubble ? 1.05 : 0.95;  // to where the parent phase exists
  double d_parent = 0, d_incipient = 0;

  // Raoult's law gives the start.
  Composition y{};
  double sum = 0;
  for (std::size_t i = 0; i < n; ++i) {
    const double vapour_pressure = estimated_vapour_pressure(int(i) + 1, t);
    y[i] = bubble ? x[i] * vapour_pressure : x[i] / vapour_pressure;
    sum += y[i];
  }
  for (std::size_t i = 0; i < n; ++i) y[i] /= sum;
  double p[2] = {bubble ? sum : 1 / sum, 0}, residual[2] = {0, 0};
  if (p[0] > critical.p) p[0] = 0.99 * critical.p;

  SearchBracket bracket;
  Substitution substitution;
  Int start = 0;
  int k = 0;
  bool found = false;
  for (int pass = 1; pass <= pass_limit && !found; ++pass) {
    state.p = p[k];
    TPRHO(t, state.p, x, parent, start, d_parent, report);
    if (report.number > 0) {
      p[k] *= retreat;
      continue;
    }
    const Composition parent_fugacity = FGCTY(t, d_parent, x);
    bool settled = false;
    for (int i = 0; i < pass_limit && !settled; ++i) {
      TPRHO(t, state.p, y, incipient, start, d_incipient, report);
      if (report.number > 0) break;
      substitution = substitute(parent_fugacity, FGCTY(t, d_incipient, y), 0, y);
      settled = substitution.change < 1.0e-6;
    }
    if (report.number > 0) {
      p[k] /= retreat;
      continue;
    }
    residual[k] = 1 - substitution.sum;
    found = std::abs(residual[k]) < 1.0e-6;
    if (found) break;
    if (settled) bracket.record(p[k], residual[k]);
    if (k == 0) {
      k = 1;
      start = 1;
      p[1] = bubble ? substitution.sum * p[0] : p[0] / substitution.sum;
      continue;
    }
    double next = bracket.keep_inside(p[1] - (p[1] - p[0]) * residual[1] / (residual[1] - residual[0]));
    if (next > critical.p) next = (critical.p + p[1]) / 2;
    p[0] = p[1];
    p[1] = next;
    residual[0] = residual[1];
  }

  state.d_liquid = bubble ? d_parent : d_incipient;
  state.d_vapour = bubble ? d_incipient : d_parent;
  (bubble ? state.x_vapour : state.x_liquid) = y;
  if (found) return report.clear();
  report.set(128, join({"[SATT error 128] iteration for saturation state did not converge; T =", scientific(t),
                        " K; deltaX (inner & outer loops) =", scientific(substitution.change), scientific(residual[k]),
                        " mol frac; "}));
}

}  // namespace

void SATT(double t, const Composition& x, Int kph, SaturationState& state, ErrorReport& report) {
  report.clear();
  state = {.t = t, .x_liquid = loaded_part(x), .x_vapour = loaded_part(x)};

  ErrorReport check;
  LIMITX("EOS", t, 0, 0, x, check);
  if (check.number > 0) {
    return report.set(check.number, join({"[SATT error", whole(check.number, 3), "] ", quoted(check, 238)}));
  }
  CriticalPoint critical;
  CRITP(x, critical, check);
  if (check.number != 0) return report.set(120, join({"[SATT error 120] ", quoted(check, 237)}));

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
    PureSaturation(t, x, critical, state, report).solve();
  } else {
    solve_mixture(t, x, kph, critical, state, report);
  }
}

}  // namespace reffluid
