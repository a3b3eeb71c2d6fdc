/*
 * Derives fugacities and virial coefficients from the residual Helmholtz energy of the loaded
 * fluids. For a mixture the energy is differentiated numerically by the amount of each component;
 * a pure fluid uses the exact density derivative instead. The number of components and the gas
 * constant come from the shared `fluid_state`, so fluids must be loaded first.
 */
#include "reffluid/fugacity.h"

#include <cmath>

#include "reffluid/model_dispatch.h"

namespace reffluid {
namespace {

constexpr double overflow = -9999970.0;
constexpr double thin = 1e-6;  // mol/L: where the virial coefficients are taken

double reduced_energy(double t, double d, const Composition& x) {
  const ReducingPoint reducing = REDX(x);
  return PHIX(0, 0, reducing.t / t, d / reducing.d, x);
}

/// n αr for one mole of mixture with `added` moles of component `i` more in the same volume.
double energy_with(double added, std::size_t i, double t, double d, const Composition& x) {
  // The volume stays fixed, so the density grows with the amount while the fractions still add up
  // to 1: 1e-4 mole added at density 10 gives 10.001.
  const double amount = 1 + added;
  Composition changed = x;
  for (double& fraction : changed) fraction /= amount;
  changed[i] = (x[i] + added) / amount;
  return amount * reduced_energy(t, amount * d, changed);
}

/// ∂(n αr)/∂n_i at constant temperature and volume, between two amounts that keep all fractions within 0 and 1.
double chemical_potential(std::size_t i, double t, double d, const Composition& x) {
  constexpr double step = 1e-4;
  double less = -step, more = step;
  if (x[i] < step) {
    less = -x[i];
    more = 2 * step - less;
  } else if (x[i] > 1 - step) {
    more = 1 - x[i];
    less = more - 2 * step;
  }
  // Dividing by the real distance allows for uneven steps near the ends: at fraction 0.99996 they
  // are -0.00016 and 0.00004.
  return (energy_with(more, i, t, d, x) - energy_with(less, i, t, d, x)) / (more - less);
}

}  // namespace

std::array<double, max_components> FGCTY(double t, double d, const Composition& x) {
  std::array<double, max_components> f{};
  // Written as a negation so that a NaN density also returns zeros.
  if (!(d >= 1e-20)) return f;
  const double rtd = fluid_state.gas_constant * t * d;
  const auto fugacity = [rtd](double fraction, double exponent) {
    // A NaN exponent fails the comparison too and gives `overflow` rather than spreading.
    return std::abs(exponent) < 500 ? fraction * rtd * std::exp(exponent) : overflow;
  };
  if (fluid_state.ncomp == 1) {
    const ReducingPoint reducing = REDK(1);
    const double delta = d / reducing.d;
    const HelmholtzDerivatives ar = slot_derivatives(1, reducing.t / t, delta);
    f[0] = fugacity(1, ar.d00 + delta * ar.d01);
    return f;
  }
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) {
    if (x[i] != 0) f[i] = fugacity(x[i], chemical_potential(i, t, d, x));
  }
  return f;
}

std::array<double, max_components> ACTVY(double, double, const Composition&) {
  std::array<double, max_components> a{};
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) a[i] = 1;
  return a;
}

double VIRB(double t, const Composition& x) {
  const ReducingPoint reducing = REDX(x);
  // Dividing by the reducing density turns a derivative by δ into one by density; VIRC needs this
  // twice, hence the square.
  return PHIX(0, 1, reducing.t / t, thin / reducing.d, x) / reducing.d;
}

double VIRC(double t, const Composition& x) {
  const ReducingPoint reducing = REDX(x);
  return PHIX(0, 2, reducing.t / t, thin / reducing.d, x) / (reducing.d * reducing.d);
}

}  // namespace reffluid
