#pragma once
#include <array>

#include "reffluid/common/fluid_file.h"
#include "reffluid/common/helmholtz_derivatives.h"

namespace reffluid {

/// A term of the Helmholtz energy that only matters near the critical point: a τ^t δ^d times a Gaussian bell (|q2| > 1)
/// or times the non-analytic form that water's equation introduced (|q2| ≤ 1).
class CriticalRegionTerm {
 public:
  void read(FluidFile& file);
  /// Adds the term and its derivatives to `sum`.
  void add(double tau, double delta, HelmholtzDerivatives& sum) const;

 private:
  struct Shape;
  Shape bell(double tau, double delta) const;
  Shape cusp(double tau, double delta) const;

  double a_ = 0, t_ = 0, d_ = 0;
  Int l_ = 0;
  std::array<double, 7> q_{};
};

}  // namespace reffluid
