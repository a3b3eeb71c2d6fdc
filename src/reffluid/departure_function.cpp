/*
 * Evaluates a sum of power terms in τ and δ with its derivatives. The constructor registers each
 * exponent in a `PowerSet` and keeps its place, so that `at` forms shared powers once per state
 * and looks them up term by term.
 */
#include "reffluid/departure_function.h"

namespace reffluid {

DepartureFunction::DepartureFunction(std::vector<Term> terms) : terms_(std::move(terms)) {
  // With exponent 1 in first place, 2 and then 3 become products instead of exponentials. It may
  // be no term's own, hence the extra place in `delta_powers_`.
  delta_powers_.place_of(1);
  for (std::size_t i = 0; i < terms_.size(); ++i) {
    tau_place_[i] = tau_powers_.place_of(terms_[i].t);
    delta_place_[i] = delta_powers_.place_of(terms_[i].d);
  }
}

HelmholtzDerivatives DepartureFunction::at(double tau, double delta) const {
  std::array<double, max_terms> tau_power;
  std::array<double, max_terms + 1> delta_power;
  tau_powers_.evaluate(tau, tau_power);
  delta_powers_.evaluate(delta, delta_power);
  HelmholtzDerivatives sum;
  for (std::size_t i = 0; i < terms_.size(); ++i) {
    const auto [n, t, d, l] = terms_[i];
    const double value = n * tau_power[tau_place_[i]] * delta_power[delta_place_[i]];
    const double by_delta = value * d, twice = by_delta * (d - 1);
    sum.d00 += value;
    sum.d01 += by_delta;
    sum.d02 += twice;
    sum.d03 += twice * (d - 2);
    sum.d10 += value * t;
    sum.d11 += by_delta * t;
    sum.d20 += value * t * (t - 1);
  }
  // The loop leaves out the lowered exponents; one division for each sum makes up for it. τ and δ
  // must not be 0.
  sum.d01 /= delta;
  sum.d02 /= delta * delta;
  sum.d03 /= delta * delta * delta;
  sum.d10 /= tau;
  sum.d11 /= tau * delta;
  sum.d20 /= tau * tau;
  return sum;
}

}  // namespace reffluid
