#include "reffluid/equations/fugacity.h"

#include <cmath>

#include "reffluid/equations/model_dispatch.h"

namespace reffluid {
namespace {

constexpr double overflow = -9999970.0;
constexpr double thin = 1e-6;  // mol/L: where the virial coefficients are taken

/// One mole of `x` with `added` moles of component `i` more.
Composition with_more(const Composition& x, std::size_t i, double added) {
  Composition changed = x;
  changed[i] += added;
  for (double& fraction : changed) fraction /= 1 + added;
  return changed;
}

/// A homogeneous phase, ready for the derivatives of its energy by the amounts of the components.
class Phase {
 public:
  Phase(double t, double d, const Composition& x)
      : x_(x),
        reducing_(reducing_point(x)),
        tau_(reducing_.t / t),
        delta_(d / reducing_.d),
        ar_(residual_energy(tau_, delta_, x)) {}

  /// ∂(n αr)/∂n_i at constant temperature and volume. The composition acts on αr directly and by moving the reducing
  /// point; both are differences between two compositions at the same τ and δ, where the components' equations need
  /// no new evaluation.
  double chemical_potential(std::size_t i) const {
    if (fluid_state.ncomp == 1) return ar_.d00 + delta_ * ar_.d01;
    constexpr double step = 1e-4;
    double less = -step, more = step;
    if (x_[i] < step) {
      less = -x_[i];
      more = 2 * step - less;
    } else if (x_[i] > 1 - step) {
      more = 1 - x_[i];
      less = more - 2 * step;
    }
    const Composition x_less = with_more(x_, i, less), x_more = with_more(x_, i, more);
    const ReducingPoint r_less = reducing_point(x_less), r_more = reducing_point(x_more);
    const double width = more - less;
    const double direct =
        (residual_energy(tau_, delta_, x_more).d00 - residual_energy(tau_, delta_, x_less).d00) / width;
    const double by_tau = ar_.d10 * tau_ * (r_more.t - r_less.t) / (width * reducing_.t);
    const double by_delta = ar_.d01 * delta_ * (1 - (r_more.d - r_less.d) / (width * reducing_.d));
    return ar_.d00 + direct + by_tau + by_delta;
  }

 private:
  const Composition& x_;
  ReducingPoint reducing_;
  double tau_, delta_;
  HelmholtzDerivatives ar_;
};

}  // namespace

std::array<double, max_components> fugacities(double t, double d, const Composition& x) {
  std::array<double, max_components> f{};
  if (!(d >= 1e-20)) return f;
  const Phase phase(t, d, x);
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) {
    const double fraction = fluid_state.ncomp == 1 ? 1 : x[i];
    if (fraction == 0) continue;
    const double exponent = phase.chemical_potential(i);
    f[i] = std::abs(exponent) < 500 ? fraction * fluid_state.gas_constant * t * d * std::exp(exponent) : overflow;
  }
  return f;
}

std::array<double, max_components> activity_coefficients(double, double, const Composition&) {
  std::array<double, max_components> a{};
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) a[i] = 1;
  return a;
}

double second_virial_coefficient(double t, const Composition& x) {
  const ReducingPoint reducing = reducing_point(x);
  return residual_energy(reducing.t / t, thin / reducing.d, x).d01 / reducing.d;
}

double third_virial_coefficient(double t, const Composition& x) {
  const ReducingPoint reducing = reducing_point(x);
  return residual_energy(reducing.t / t, thin / reducing.d, x).d02 / (reducing.d * reducing.d);
}

}  // namespace reffluid
