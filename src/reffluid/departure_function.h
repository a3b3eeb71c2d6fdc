#pragma once
#include <vector>

#include "reffluid/helmholtz_derivatives.h"
#include "reffluid/power_set.h"

namespace reffluid {

/// What the Helmholtz energy of a mixture has beyond that of its components: Σ n τ^t δ^d for one kind of pair. Pairs of
/// the same kind share it, each with a weight of its own.
class DepartureFunction {
 public:
  static constexpr std::size_t max_terms = 15;
  /// n τ^t δ^d, and for ammonia-water exp(-δ^l)
  struct Term {
    double n = 0, t = 0, d = 0;
    int l = 0;
  };

  DepartureFunction() = default;
  explicit DepartureFunction(std::vector<Term> terms);

  /// The sum without the exponentials, and its derivatives.
  HelmholtzDerivatives at(double tau, double delta) const;
  const std::vector<Term>& terms() const { return terms_; }

 private:
  std::vector<Term> terms_;
  std::array<std::size_t, max_terms> tau_place_{}, delta_place_{};
  PowerSet<max_terms> tau_powers_;
  PowerSet<max_terms + 1> delta_powers_;
};

}  // namespace reffluid
