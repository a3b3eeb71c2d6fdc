#pragma once
#include <vector>

#include "reffluid/common/helmholtz_derivatives.h"
#include "reffluid/common/power_set.h"

namespace reffluid {

/// a τ^t δ^d exp(-γ δ^l); without the exponential when l is 0.
struct HelmholtzTerm {
  double a = 0, t = 0, d = 0;
  int l = 0;
  double gamma = 1;
};

/// A sum of such terms with its derivatives. Terms that depend on density in the same way are one group: for a given
/// temperature a group is a single term. The last state is kept, so a call at the same temperature is cheap and one at
/// the same state costs nothing.
class HelmholtzSum {
 public:
  static constexpr std::size_t max_terms = 56;

  HelmholtzSum() = default;
  /// Terms of equal l share the factor γ of the first of them.
  explicit HelmholtzSum(std::vector<HelmholtzTerm> terms);

  /// For δ above 0.
  const HelmholtzDerivatives& at(double tau, double delta) {
    if (tau != tau_) take_temperature(tau);
    if (delta != delta_) take_density(delta);
    return result_;
  }

 private:
  struct Group {
    std::size_t power = 0, damping = 0;
    double d = 0;
    double b0 = 0, b1 = 0, c0 = 0, c1 = 0, c2 = 0;  // for the second and third density derivative
    std::size_t last_term = 0;                      // one behind
    double sum = 0, sum_t = 0, sum_tt = 0;          // temperature part with its τ-derivatives
  };
  /// exp(-γ δ^l), one for each distinct l.
  struct Damping {
    int l = 0;
    double gamma = 1;
    std::size_t power = 0;
  };
  /// What the temperature part needs of a term: a, a t, a t (t - 1) and the place of τ^t.
  struct Term {
    double a = 0, at = 0, att = 0;
    std::size_t power = 0;
  };

  std::size_t damping_of(const HelmholtzTerm& term);
  void take_temperature(double tau);
  void take_density(double delta);

  std::vector<Group> groups_;
  std::vector<Damping> dampings_;
  std::vector<Term> terms_;
  PowerSet<max_terms> tau_powers_;
  PowerSet<2 * max_terms + 1> delta_powers_;

  double tau_ = no_state, delta_ = no_state;
  HelmholtzDerivatives result_;
};

}  // namespace reffluid
