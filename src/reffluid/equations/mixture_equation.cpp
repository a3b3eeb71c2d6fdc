/*
 * Builds a mixture from its components: a reducing point from the composition, then the residual
 * energy at reduced variables as the fraction-weighted sum of the pure equations plus a departure
 * for each pair. Components come from `fluid_state` and pair data from `mixture_parameters`, so
 * both must be loaded first. A binary mixture with model "TR1" takes formulas of its own at each
 * of these steps. The critical point is estimated apart from them, and only its pressure goes back
 * to the equation of state.
 */
#include "reffluid/equations/mixture_equation.h"

#include <cmath>

#include "reffluid/equations/mixture_parameters.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/equations/state_properties.h"

namespace reffluid {
namespace {

// Components count from 1, the composition from 0.
double fraction(const Composition& x, int component) {
  return x[std::size_t(component - 1)];
}

/// x^exponent; nearly every pair has 1.
double power(double x, double exponent) {
  return exponent == 1 ? x : std::pow(x, exponent);
}

// Scaling the derivatives like the value is right only while `weight` is free of τ and δ; here it
// depends on composition.
void add_weighted(HelmholtzDerivatives& sum, double weight, const HelmholtzDerivatives& of) {
  sum.d00 += weight * of.d00;
  sum.d01 += weight * of.d01;
  sum.d02 += weight * of.d02;
  sum.d03 += weight * of.d03;
  sum.d10 += weight * of.d10;
  sum.d11 += weight * of.d11;
  sum.d20 += weight * of.d20;
}

bool ammonia_water() {
  return fluid_state.ncomp == 2 && is(mixture_parameters.pair(1, 2).pair_model, "TR1");
}
// The component number of ammonia, 1 or 2; 3 minus it is water.
int ammonia() {
  return mixture_parameters.tr1_water_first ? 2 : 1;
}

/// The departure of ammonia and water stands in front of x (1 - x^γ), x the fraction of ammonia.
HelmholtzDerivatives ammonia_water_departure(double tau, double delta, const Composition& x) {
  const PairParameters& pair = mixture_parameters.pair(1, 2);
  const double part = fraction(x, ammonia());
  HelmholtzDerivatives sum;
  // Without ammonia the result is zero, and the power below never sees a negative base. Pure
  // ammonia gives zero as well, since 1 - 1^γ is 0.
  if (!pair.departure || part <= 0) return sum;
  const double weight = part * (1 - std::pow(part, pair.fij[4]));
  add_weighted(sum, weight, pair.departure->main.at(tau, delta));
  add_weighted(sum, weight * part, pair.departure->by_ammonia.at(tau, delta));
  add_weighted(sum, weight * part * part, pair.departure->by_ammonia_squared.at(tau, delta));
  return sum;
}

/// Adds the departure of a pair with its weight x_i x_j F. Linear pairs have none.
void add_departure(const PairParameters& pair, double xi, double xj, double tau, double delta,
                   HelmholtzDerivatives& sum) {  // PHIMIX
  // A weight of 0, as estimated pairs have, spares the evaluation of the departure function.
  const double weight = xi * xj * pair.fij[2];
  if (pair.general() && pair.departure && weight != 0) add_weighted(sum, weight, pair.departure->main.at(tau, delta));
}

ReducingPoint reduce_ammonia_water(const Composition& x) {
  // Here the volume parameter comes first and the temperature parameter second, the reverse of the
  // order used by the other models.
  const auto [k_v, k_t, alpha, beta, gamma, unused] = mixture_parameters.pair(1, 2).fij;
  const Fluid &a = fluid_state.fluid[ammonia()], &w = fluid_state.fluid[3 - ammonia()];
  const double part = fraction(x, ammonia()), rest = 1 - part;
  // The last product vanishes for either pure component, so the ends give exactly the critical
  // temperature of water or ammonia; the volume below is built alike.
  const double t = w.t_crit * rest * rest + a.t_crit * part * part +
                   part * (1 - std::pow(part, alpha)) * k_t * (a.t_crit + w.t_crit);
  const double v = rest * rest / w.d_crit + part * part / a.d_crit +
                   part * (1 - std::pow(part, beta)) * k_v * (1 / a.d_crit + 1 / w.d_crit);
  return {t, 1 / v};
}

CriticalPoint ammonia_water_critical_point(const Composition& x) {
  // The first three coefficients serve the temperature, the next three the pressure; those in
  // `vc_coef` serve the density.
  const auto& a = mixture_parameters.pair(1, 2).tc_coef;
  const auto& b = mixture_parameters.pair(1, 2).vc_coef;
  const Fluid &first = fluid_state.fluid[1], &second = fluid_state.fluid[2];
  const double r = fluid_state.gas_constant, x1 = x[0], x2 = x[1], u = 1 - 2 * x2;
  const double t = 1 / (x1 / first.t_crit + x2 / second.t_crit + r * x1 * x2 * (a[0] + a[1] * u + a[2] * u * u));
  // Places the temperature between the components on a 1/T scale: 1 at the first one's critical
  // temperature, 0 at the second's. Pressure and density are interpolated with it, so both pure
  // ends are met. The two critical temperatures must differ.
  const double theta = (1 / second.t_crit - 1 / t) / (1 / second.t_crit - 1 / first.t_crit);
  const double v = 1 - 2 * theta, w = theta * (1 - theta);
  const double p = r * t *
                   (theta * first.p_crit / (r * first.t_crit) + (1 - theta) * second.p_crit / (r * second.t_crit) +
                    w * (a[3] + a[4] * v + a[5] * v * v));
  return {t, p, theta * first.d_crit + (1 - theta) * second.d_crit + w * (b[0] + b[1] * v + b[2] * v * v)};
}

/// What a pair's critical line adds to the linear value, z_i and z_j the fractions within the pair.
double critical_excess(const std::array<double, 11>& coefficient, double zi, double zj) {
  // Places 1 to 5 go with powers of z_i and 6 to 10 with powers of z_j. With only [0] = 10 and [1]
  // = 4, z_i = z_j = 0.5 gives 0.25 · (10 + 2) = 3.
  double sum = coefficient[0], power_i = 1, power_j = 1;
  for (std::size_t n = 1; n <= 5; ++n) {
    power_i *= zi;
    power_j *= zj;
    sum += coefficient[n] * power_i + coefficient[n + 5] * power_j;
  }
  return zi * zj * sum;
}

}  // namespace

ReducingPoint mixture_reducing_point(const Composition& x) {
  if (ammonia_water()) return reduce_ammonia_water(x);
  std::array<ReducingPoint, max_components + 1> pure;
  // Volumes are added, not densities; the sum is inverted at the end.
  double t = 0, v = 0;
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    pure[std::size_t(i)] = slot_reducing_point(i);
    t += fraction(x, i) * pure[std::size_t(i)].t;
    v += fraction(x, i) / pure[std::size_t(i)].d;
  }
  for (int i = 1; i < fluid_state.ncomp; ++i) {
    for (int j = i + 1; j <= fluid_state.ncomp; ++j) {
      const PairParameters& pair = mixture_parameters.pair(i, j);
      const auto [k_t, k_v, weight, ei, ej, unused] = pair.fij;
      const double xi = fraction(x, i), xj = fraction(x, j);
      const ReducingPoint &a = pure[std::size_t(i)], &b = pure[std::size_t(j)];
      if (is(pair.pair_model, "LIN")) {
        // A factor of 1 means no excess. Components at 300 and 500 with equal fractions start from
        // 400; k_t = 1.02 adds 400 · 0.25 · 0.02 = 2.
        t += (a.t + b.t) / 2 * xi * xj * (k_t - 1);
        v += (1 / a.d + 1 / b.d) / 2 * xi * xj * (k_v - 1);
      } else if (pair.pair_model.characters(1, 2) == "LM" && xi > 1e-10 && xj > 1e-10) {
        t += (a.t + b.t) / 2 * power(xi, ei) * power(xj, ej) * (k_t - 1);
        v += (1 / a.d + 1 / b.d) / 2 * xi * xj * (k_v - 1);
      } else if (pair.pair_model.characters(1, 2) == "LJ" && xi > 1e-12 && xj > 1e-12) {
        // In this model the parameters are the excess temperature and volume themselves, so 0 is
        // neutral, not 1. The exponents act on temperature alone.
        t += k_t * power(xi, ei) * power(xj, ej);
        v += k_v * xi * xj;
      }
    }
  }
  return {t, 1 / v};
}

HelmholtzDerivatives mixture_residual_energy(double tau, double delta, const Composition& x) {
  HelmholtzDerivatives sum;
  // So thin a gas has no residual part, and the term sums below need δ above 0.
  if (delta <= ideal_gas_delta) return sum;
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    const double xi = fraction(x, i);
    // Rounding may leave a fraction just below 0, which is let through. A lower one drops the
    // component along with its pairs with later ones.
    if (xi <= -1e-12) continue;
    if (xi != 0) add_weighted(sum, xi, slot_residual_energy(i, tau, delta));
    for (int j = i + 1; j <= fluid_state.ncomp; ++j) {
      add_departure(mixture_parameters.pair(i, j), xi, fraction(x, j), tau, delta, sum);
    }
  }
  if (ammonia_water()) add_weighted(sum, 1, ammonia_water_departure(tau, delta, x));
  return sum;
}

void estimate_critical_point(const Composition& x, CriticalPoint& critical, ErrorReport& report) {
  report.clear();
  double sum = 0, t = 0, v = 0;
  for (int i = 1; i < fluid_state.ncomp; ++i) {
    for (int j = i + 1; j <= fluid_state.ncomp; ++j) {
      const PairParameters& pair = mixture_parameters.pair(i, j);
      const Fluid &a = fluid_state.fluid[i], &b = fluid_state.fluid[j];
      const double xi = fraction(x, i), xj = fraction(x, j), weight = xi * xj;
      // Shares the rest of the mixture equally between the two: fractions 0.5, 0.3 and 0.2 give
      // the first pair 0.6 and 0.4. In a binary mixture these are the fractions themselves.
      const double zi = (1 + xi - xj) / 2, zj = 1 - zi;
      sum += weight;
      t += weight * (zi * a.t_crit + zj * b.t_crit);
      v += weight * (zi / a.d_crit + zj / b.d_crit);
      if (is(pair.tc_model, "TC1")) {
        t += weight * critical_excess(pair.tc_coef, zi, zj);
      } else {
        report.set(1, " error from CRTHMX, Tcrit model not found");
      }
      if (is(pair.vc_model, "VC1")) {
        v += weight * critical_excess(pair.vc_coef, zi, zj);
      } else {
        report.set(1, " error from CRTHMX, Vcrit model not found");
      }
    }
  }
  if (ammonia_water()) {
    critical = ammonia_water_critical_point(x);
    return;
  }
  if (sum > 1e-10) {
    // Dividing by the sum of x_i x_j makes this the weighted mean of the pair values; for a binary
    // mixture it is the pair's own critical line.
    critical.t = t / sum;
    critical.d = sum / v;
  } else {
    // As good as pure: the component that is nearly all of it.
    const int most = int(std::max_element(x.begin(), x.begin() + fluid_state.ncomp) - x.begin()) + 1;
    critical.t = fluid_state.fluid[most].t_crit;
    critical.d = fluid_state.fluid[most].d_crit;
  }
  // Needs the final temperature and density, so it comes last for either case above.
  critical.p = phase_pressure(critical.t, critical.d, x);
}

}  // namespace reffluid
