/*
 * Evaluates the power and exponential terms with as few powers as possible. The constructor
 * gathers terms of equal d and l into groups that share one density factor. `take_temperature`
 * then sums each group over its τ powers, and `take_density` combines these sums with the δ powers
 * and dampings, so a change of density alone leaves the τ sums valid. The temperature has to be
 * taken first.
 */
#include "reffluid/equations/helmholtz_sum.h"

#include <algorithm>

namespace reffluid {

HelmholtzSum::HelmholtzSum(std::vector<HelmholtzTerm> terms) {
  // This runs before the sorting, so the first term in the given order with a certain l supplies
  // the gamma for that l.
  for (const HelmholtzTerm& term : terms) damping_of(term);

  // Small exponents first: the larger ones are then products of them.
  std::sort(terms.begin(), terms.end(), [](const HelmholtzTerm& a, const HelmholtzTerm& b) {
    return std::pair(std::abs(a.t), a.t) < std::pair(std::abs(b.t), b.t);
  });
  for (const HelmholtzTerm& term : terms) tau_powers_.place_of(term.t);
  // Terms of equal d and l now stand side by side, as the grouping below needs; being stable, the
  // sort keeps the order by t within a group.
  std::stable_sort(terms.begin(), terms.end(), [](const HelmholtzTerm& a, const HelmholtzTerm& b) {
    return std::pair(a.d, a.l) < std::pair(b.d, b.l);
  });
  delta_powers_.place_of(1);
  for (Damping& damping : dampings_) damping.power = delta_powers_.place_of(damping.l);

  for (const auto& [a, t, d, l, gamma] : terms) {
    if (groups_.empty() || groups_.back().d != d || dampings_[groups_.back().damping].l != l) {
      const double order = l;
      Group group;
      group.power = delta_powers_.place_of(d);
      group.damping = damping_of({a, t, d, l, gamma});
      group.d = d;
      group.b0 = d * (d - 1);
      // Coefficients of the polynomials in x = l γ δ^l that give δ²f″/f and δ³f‴/f for f = δ^d
      // exp(-γ δ^l). For d = 1 and l = 2 they yield -3x + x² and -3x + 6x² - x³.
      group.b1 = 2 * d - 1 + order;
      group.c0 = d * (d - 1) * (d - 2);
      group.c1 = 3 * d * d + 3 * d * order - 6 * d + order * order - 3 * order + 2;
      group.c2 = 3 * d + 3 * order - 3;
      groups_.push_back(group);
    }
    terms_.push_back({a, a * t, a * t * (t - 1), tau_powers_.place_of(t)});
    // One past the group's last term; the next group starts there.
    groups_.back().last_term = terms_.size();
  }
}

std::size_t HelmholtzSum::damping_of(const HelmholtzTerm& term) {
  std::size_t i = 0;
  while (i < dampings_.size() && dampings_[i].l != term.l) ++i;
  if (i == dampings_.size()) dampings_.push_back({term.l, term.gamma, 0});
  return i;
}

void HelmholtzSum::take_temperature(double tau) {
  std::array<double, max_terms> power;
  tau_powers_.evaluate(tau, power);
  std::size_t i = 0;
  for (Group& group : groups_) {
    double sum = 0, sum_t = 0, sum_tt = 0;
    // `i` is not reset between groups, since their terms follow one another without a gap.
    for (; i < group.last_term; ++i) {
      const Term& term = terms_[i];
      const double value = power[term.power];
      sum += term.a * value;
      sum_t += term.at * value;
      sum_tt += term.att * value;
    }
    group.sum = sum;
    group.sum_t = sum_t / tau;
    group.sum_tt = sum_tt / (tau * tau);
  }
  tau_ = tau;
  // The group sums have changed, so the result for the former density no longer holds.
  delta_ = no_state;
}

void HelmholtzSum::take_density(double delta) {
  std::array<double, 2 * max_terms + 1> power;
  delta_powers_.evaluate(delta, power);
  std::array<double, max_terms> exponent, factor;  // l γ δ^l and exp(-γ δ^l)
  for (std::size_t i = 0; i < dampings_.size(); ++i) {
    const Damping& damping = dampings_[i];
    const double e = damping.l == 0 ? 0 : damping.gamma * power[damping.power];
    exponent[i] = damping.l * e;
    // The cap keeps the factor above zero: exp(-500) is about 7e-218.
    factor[i] = damping.l == 0 ? 1 : std::exp(-std::min(e, 500.0));
  }

  HelmholtzDerivatives sum;
  for (const Group& group : groups_) {
    const double x = exponent[group.damping];
    const double value = power[group.power] * factor[group.damping];
    const double first = group.d - x;
    const double second = group.b0 - x * (group.b1 - x);
    const double third = group.c0 - x * (group.c1 - x * (group.c2 - x));
    const double at_tau = group.sum * value, slope = group.sum_t * value;
    sum.d00 += at_tau;
    sum.d01 += at_tau * first;
    sum.d02 += at_tau * second;
    sum.d03 += at_tau * third;
    sum.d10 += slope;
    sum.d11 += slope * first;
    sum.d20 += group.sum_tt * value;
  }
  // The sums hold δ^n times the n-th density derivative, so the powers of δ are divided out once
  // here instead of in every group.
  const double inverse = 1 / delta;
  sum.d01 *= inverse;
  sum.d11 *= inverse;
  sum.d02 *= inverse * inverse;
  sum.d03 *= inverse * inverse * inverse;
  result_ = sum;
  delta_ = delta;
}

}  // namespace reffluid
