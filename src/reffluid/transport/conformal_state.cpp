/*
 * Searches for the temperature and density at which one fluid has a wanted residual Helmholtz
 * energy and compressibility factor. A Newton iteration on both unknowns comes first. If it fails,
 * a minimiser varies the density alone, solves for the temperature that matches the Helmholtz
 * energy at each trial density, and judges the pair by the squared misfit of both targets. The
 * start values decide how far the fallback may look, and they are restored when it fails too.
 */
#include "reffluid/transport/conformal_state.h"

#include <algorithm>
#include <cmath>

#include "reffluid/common/message_text.h"
#include "reffluid/common/search_bracket.h"
#include "reffluid/equations/model_dispatch.h"

// Constants with many digits are short decimals in single precision.
#include "reffluid/common/golden_section.h"

namespace reffluid {
namespace {

/// `value` within `share` of `centre`, which is positive.
double keep_near(double value, double centre, double share, double measured_share) {
  // A value outside the share is replaced by the nearer edge: 150 around a centre of 100 with
  // share 0.2 becomes 120. A value that is no number fails both comparisons and becomes the lower
  // edge, 80.
  const double change = value / centre - 1;
  if (std::abs(change) < measured_share) return value;
  return change >= 0 ? (1 + share) * centre : (1 - share) * centre;
}

/// How far the slot's Helmholtz energy and compressibility at a state are from the wanted ones, squared.
class Misfit {
 public:
  Misfit(int slot, double helmholtz, double compressibility)
      : slot_(slot), helmholtz_(helmholtz), compressibility_(compressibility), reducing_(slot_reducing_point(slot)) {}
  double at(double t, double d) const {
    const double delta = d / reducing_.d;
    const HelmholtzDerivatives phi = slot_residual_energy(slot_, reducing_.t / t, delta);
    // The compressibility factor is 1 + delta * d01, where the second digit of a derivative's name
    // counts the order in delta.
    const double a = helmholtz_ - phi.d00, z = compressibility_ - 1 - delta * phi.d01;
    return a * a + z * z;
  }

 private:
  const int slot_;
  const double helmholtz_, compressibility_;
  const ReducingPoint reducing_;
};

/// Newton iteration on both targets. False when it does not converge; `t` and `d` are then as before.
bool solve_both(int slot, double helmholtz, double compressibility, double& t, double& d) {
  constexpr int pass_limit = 26;
  const ReducingPoint reducing = slot_reducing_point(slot);
  const double d_crit = fluid_state.fluid[slot].d_crit;
  double tau = reducing.t / t, delta = d / reducing.d;
  // `t` and `d` are written here and nowhere else, which is what keeps the caller's values intact
  // when the iteration fails.
  const auto accept = [&] {
    t = reducing.t / tau;
    d = delta * reducing.d;
    return true;
  };
  // With a step of at most 5 % of the value, tau and delta stay positive whatever the Newton
  // equations ask for.
  const auto limited = [](double step, double value) {
    return std::copysign(std::min(std::abs(step), 0.05 * value), step);
  };
  for (int pass = 0; pass < pass_limit; ++pass) {
    const HelmholtzDerivatives phi = slot_residual_energy(slot, tau, delta);
    // The left side is proportional to the slope of pressure against density. Where it is
    // negative, the state is moved out instead of iterated: a vapour-like one to a higher
    // temperature (smaller tau), a dense one to a higher density. Such passes count towards the
    // limit.
    if (1 + delta * (2 * phi.d01 + delta * phi.d02) < 0) {  // unstable: between the phases
      if (delta * reducing.d <= d_crit) {
        tau *= 0.96;
      } else {
        delta *= 1.04;
      }
      continue;
    }
    const double f1 = helmholtz - phi.d00, f2 = compressibility - 1 - delta * phi.d01;
    if (std::abs(f1) + std::abs(f2) < 1.0e-7) return accept();
    // The Jacobian of the two targets: a and b are the slopes of the Helmholtz energy in tau and
    // delta, c and e those of the compressibility. The steps below solve the 2 by 2 system by
    // Cramer's rule; a nearly singular one keeps the fixed 5 % steps.
    const double a = phi.d10, b = phi.d01, c = delta * phi.d11, e = delta * phi.d02 + phi.d01;
    const double determinant = a * e - c * b;
    double tau_step = 0.05 * tau, delta_step = -0.05 * delta;
    if (std::abs(determinant) >= 1.0e-16) {
      tau_step = (e * f1 - b * f2) / determinant;
      delta_step = (a * f2 - c * f1) / determinant;
    }
    tau += limited(tau_step, tau);
    delta += limited(delta_step, delta);
    if (std::abs(tau_step) + std::abs(delta_step) < 1.0e-12) return accept();
  }
  return false;
}

/// The temperature that gives the Helmholtz energy at a fixed density; the latest estimate when it does not converge.
void find_conformal_temperature(int slot, double helmholtz, double d, double& t) {  // CONFT
  constexpr int pass_limit = 20;
  const ReducingPoint reducing = slot_reducing_point(slot);
  const double delta = d / reducing.d;
  double trial[2] = {t, 0}, gap[2] = {0, 0};
  SearchBracket bracket;
  for (int pass = 0; pass < pass_limit; ++pass) {
    const int k = pass == 0 ? 0 : 1;
    t = trial[k];
    gap[k] = helmholtz - slot_residual_energy(slot, reducing.t / t, delta).d00;
    if (std::abs(gap[k]) < 1.0e-7) return;
    bracket.record(t, gap[k]);
    if (k == 0) {
      trial[1] = 1.0049999952316284 * t;
      continue;
    }
    const double change = gap[1] - gap[0];
    // A secant step shortened to 0.8 of its length; two gaps that hardly differ would blow it up,
    // so the midpoint of both trials is taken then. The result is further held within 60 % of the
    // present temperature and handed to the bracket.
    double next = std::abs(change) >= 1.0e-12 ? t - 0.8 * gap[1] * (t - trial[0]) / change : (trial[0] + trial[1]) / 2;
    trial[0] = t;
    gap[0] = gap[1];
    trial[1] = bracket.keep_inside(keep_near(next, t, 0.6, 0.6000000238418579));
  }
  t = trial[1];
}

/// The best fit within 20 % of the start density. -58: not converged, `d` is the last trial.
void fit_conformal_state(int slot, double helmholtz, double compressibility, double& t, double& d,
                         ErrorReport& report) {  // CONFD
  constexpr int pass_limit = 50;
  const Misfit misfit(slot, helmholtz, compressibility);
  const double t_start = t;
  double low = 0.8 * d, high = 1.2 * d;
  report.clear();

  struct Trial {
    double d, misfit;
  };
  find_conformal_temperature(slot, helmholtz, d, t);
  t = keep_near(t, t_start, 0.2, 0.20000000298023224);
  Trial best{d, misfit.at(t, d)}, second = best, third = best;
  double step = 0, last_step = 0;
  for (int pass = 0; pass < pass_limit; ++pass) {
    const double middle = (low + high) / 2;
    const double tolerance = 1.0000000116860974e-07 * std::abs(best.d) + 9.999999682655225e-21;
    // The search ends once the bracket around the best density has shrunk to about twice the
    // tolerance on either side.
    if (std::abs(best.d - middle) <= 2 * tolerance - (high - low) / 2) {
      d = best.d;
      return;
    }
    bool parabolic = false;
    if (std::abs(last_step) > tolerance) {  // the minimum of the parabola through the three best trials
      const double r = (best.d - second.d) * (best.misfit - third.misfit);
      double q = (best.d - third.d) * (best.misfit - second.misfit);
      double p = (best.d - third.d) * q - (best.d - second.d) * r;
      q = 2 * (q - r);
      if (q > 0) p = -p;
      q = std::abs(q);
      const double before_last = last_step;
      last_step = step;
      // The parabola's step has to stay inside the bracket and be shorter than half the step
      // before last. Otherwise the steps might not shrink, and the golden section takes over.
      parabolic = p < q * (high - best.d) && p > q * (low - best.d) && std::abs(p) < std::abs(q * before_last / 2);
      if (parabolic) {
        step = p / q;
        const double at = best.d + step;
        if (at - low < 2 * tolerance || high - at < 2 * tolerance) step = middle >= best.d ? tolerance : -tolerance;
      }
    }
    if (!parabolic) {
      // Steps into the larger part of the bracket. From a start of 10 mol/L the bracket is 8 to
      // 12, its middle is 10, and the first step goes towards 8.
      last_step = best.d >= middle ? low - best.d : high - best.d;
      step = golden_section * last_step;
    }
    // A trial closer than the tolerance would differ from the best one by little more than
    // rounding, so the step is widened to it.
    d = best.d + (std::abs(step) >= tolerance ? step : std::copysign(tolerance, step));
    find_conformal_temperature(slot, helmholtz, d, t);
    const Trial trial{d, misfit.at(t, d)};
    if (trial.misfit <= best.misfit) {
      (trial.d >= best.d ? low : high) = best.d;
      third = second;
      second = best;
      best = trial;
      continue;
    }
    (trial.d < best.d ? low : high) = trial.d;
    if (trial.misfit <= second.misfit || std::abs(second.d - best.d) < 1.0e-12) {
      third = second;
      second = trial;
    } else if (trial.misfit <= third.misfit || std::abs(third.d - best.d) < 1.0e-12 ||
               std::abs(third.d - second.d) < 1.0e-12) {
      third = trial;
    }
  }
  report.set(-58, "[CONFD error 58] ECS-transport routines did not converge");
}

}  // namespace

void find_conformal_state(int slot, double helmholtz, double compressibility, double& t, double& d,
                          ErrorReport& report) {
  if (solve_both(slot, helmholtz, compressibility, t, d)) return;
  // This message remains in `report` when the fit below converges, telling the caller that the
  // result is a best fit and not an exact match.
  report.set(-58, join({"[TRNECS warning 58] 2-D Newton-Raphson method for conformal temperature and density did not ",
                        "converge for component", whole(slot, 3)}));
  const double t_start = t, d_start = d;
  ErrorReport minimum;
  fit_conformal_state(slot, helmholtz, compressibility, t, d, minimum);
  if (minimum.number == 0) return;
  report = minimum;
  t = t_start;
  d = d_start;
}

}  // namespace reffluid
