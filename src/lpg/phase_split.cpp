/*
 * Decides whether a feed splits, and solves the split for given ratios y/x. test_stability tries a
 * vapour-like and a liquid-like phase against the feed and derives first ratios from the one that
 * wins; split_phases turns ratios into the vapour fraction and both compositions. It takes the
 * ratios as they are and doesn't correct them by fugacities, which is left to its caller. Both
 * work on the components of LPG_MODEL_WORK, so a mixture must be loaded.
 */
#include "lpg/phase_split.h"

#include <algorithm>
#include <cmath>

#include "lpg/cubic_equation.h"

namespace lpg {
namespace {

constexpr int most_steps = 200;

/// Vapour fraction between 0 and 1 at which the compositions of both phases have the same sum.
double solve_mass_balance(const Fractions& z, const Fractions& ratio, double start) {
  double fraction = start > 0 && start < 1 ? start : 0.5;
  for (int step = 0; step < most_steps; ++step) {
    double value = 0, slope = 0;
    for (int i = 0; i < LPG_MODEL_WORK.count; ++i) {
      const double excess = ratio[i] - 1, share = excess / (1 + fraction * excess);
      value += z[i] * share;
      slope -= z[i] * share * share;
    }
    // Newton's step. The slope is minus a sum of squares, so the value only falls and has at most
    // one root between 0 and 1. A step that leaves this range goes halfway to the end it crossed
    // instead: from 0.5 to 0.25 or 0.75.
    double next = fraction - value / slope;
    if (next <= 0) next = fraction / 2;
    if (next >= 1) next = (fraction + 1) / 2;
    const double change = std::abs(next - fraction);
    fraction = next;
    // The negated comparison also ends the loop on NaN.
    if (!(change > 1e-8)) break;
  }
  return fraction;
}

/// Composition (not normalised) of a new phase of the kind `type` that would be in balance with the feed, or its own
/// composition when there is none. `potential`: ln(z·φ) of the feed.
struct Trial {
  Fractions log_amount;
  double sum = 0;  // above 1 the feed is unstable
};
Trial find_trial_phase(PhaseType type, const Fractions& z, const Fractions& potential, const Fractions& start,
                       double kelvin, double atmospheres) {
  const int n = LPG_MODEL_WORK.count;
  Trial trial{start};
  CubicPhase phase;
  Fractions amount{};
  for (int step = 0; step < most_steps; ++step) {
    for (int i = 0; i < n; ++i) amount[i] = std::exp(trial.log_amount[i]);
    solve_phase_by_mode(PhaseMode::fugacity, type, kelvin, atmospheres, amount, phase);
    double change = 0;
    for (int i = 0; i < n; ++i) {
      // Successive substitution: the new amounts are those whose fugacities, at the coefficients
      // just found, equal those of the feed.
      const double next = potential[i] - phase.log_fugacity[i];
      change += std::abs(next - trial.log_amount[i]);
      trial.log_amount[i] = next;
    }
    if (!(change >= 1e-9)) break;
  }
  double distance = 0;
  for (int i = 0; i < n; ++i) {
    const double difference = trial.log_amount[i] - std::log(z[i]);
    distance += difference * difference;
    trial.sum += std::exp(trial.log_amount[i]);
  }
  // The feed always satisfies the balance, with a sum of 1 that says nothing about stability. The
  // 0 takes such a trial out of the choice, and a NaN distance ends here as well.
  if (!(distance >= 1e-6)) trial.sum = 0;  // it has become the feed itself
  return trial;
}

}  // namespace

void split_phases(const Fractions& z, Fractions& log_ratio, TwoPhases& phases) {
  const int n = LPG_MODEL_WORK.count;
  Fractions ratio;
  double vapour_sum = 0, liquid_sum = 0;
  for (int i = 0; i < n; ++i) {
    // exp overflows just above 709; the lower cap on the ratio itself leaves room for the products
    // that follow.
    log_ratio[i] = std::min(log_ratio[i], 709.0);
    ratio[i] = std::min(std::exp(log_ratio[i]), 1e100);
    vapour_sum += z[i] * ratio[i];
    liquid_sum += z[i] / ratio[i];
  }
  double& fraction = phases.vapour_fraction;
  // Both sums above 1 mean that the balance is positive at fraction 0 and negative at 1, so a root
  // lies between. For a feed of 0.5 and 0.5 with ratios 2 and 0.5 both are 1.25, and the root is
  // 0.5.
  if (vapour_sum > 1 && liquid_sum > 1)
    fraction = solve_mass_balance(z, ratio, fraction);
  else
    fraction = vapour_sum > 1 ? 1 : 0;
  // In the example the liquid becomes 0.333 and 0.667, the vapour the reverse. With a fraction of
  // 0 or 1 the existing phase equals the feed, and the other one's amounts need not add up to 1.
  for (int i = 0; i < n; ++i) {
    phases.liquid[i] = z[i] / (1 + fraction * (ratio[i] - 1));
    phases.vapour[i] = ratio[i] * phases.liquid[i];
  }
}

bool test_stability(const Fractions& z, double kelvin, double atmospheres, Fractions& log_ratio) {
  const auto& model = LPG_MODEL_WORK;
  const int n = model.count;
  CubicPhase feed;
  solve_phase_by_mode(PhaseMode::fugacity, stable_root, kelvin, atmospheres, z, feed);
  Fractions potential, as_vapour, as_liquid;
  for (int i = 0; i < n; ++i) {
    const double log_z = std::log(z[i]);
    // Estimate of ln(y/x) from the critical data alone, in the manner of Wilson; it is 0 for a
    // component at its own critical point.
    const double ideal =
        std::log(model.critical_pressure[i] / atmospheres) + 5.42 * (1 - model.critical_temperature[i] / kelvin);
    potential[i] = log_z + feed.log_fugacity[i];
    as_vapour[i] = log_z + ideal;
    as_liquid[i] = log_z - ideal;
  }
  const Trial vapour = find_trial_phase(vapour_root, z, potential, as_vapour, kelvin, atmospheres);
  const Trial liquid = find_trial_phase(liquid_root, z, potential, as_liquid, kelvin, atmospheres);
  const bool take_vapour = vapour.sum >= liquid.sum;
  const Trial& found = take_vapour ? vapour : liquid;
  // The margin keeps rounding from passing as a split. On false, log_ratio stays as the caller
  // left it.
  if (!(found.sum > 1 + 1e-7)) return false;
  for (int i = 0; i < n; ++i) {
    const double difference = found.log_amount[i] - std::log(z[i]);
    // The feed stands in for the phase that was not tried. A liquid trial gives ln(x/z), hence the
    // change of sign.
    log_ratio[i] = take_vapour ? difference : -difference;
  }
  return true;
}

}  // namespace lpg
