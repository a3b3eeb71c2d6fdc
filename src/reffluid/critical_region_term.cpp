/*
 * Adds one term of the reduced residual Helmholtz energy, with its derivatives, to a running sum.
 * `read` loads the coefficients, `add` picks one of two forms by the size of one of them, and
 * `bell` or `cusp` returns the exponents and the factor f with their derivatives in a `Shape`. The
 * product rule is then applied in `add` for both forms alike, so a form has only to fill its
 * `Shape`.
 */
#include "reffluid/critical_region_term.h"

#include <cmath>

namespace reffluid {
namespace {

/// factor · distance^l with its first two derivatives.
struct DistancePower {
  double value = 0, slope = 0, curvature = 0;

  DistancePower() = default;
  DistancePower(double factor, double distance, Int l) {
    if (l == 2) {  // nearly every equation
      value = factor * distance * distance;
      slope = 2 * factor * distance;
      curvature = 2 * factor;
      return;
    }
    // For l = 0 or 1 a derivative asks for a negative exponent. Its factor l or l - 1 is 0 there,
    // but pow would be infinite at distance 0 and the product NaN.
    const auto power = [&](Int exponent) { return exponent < 0 ? 0 : std::pow(distance, exponent); };
    value = factor * power(l);
    slope = factor * l * power(l - 1);
    curvature = factor * l * (l - 1) * power(l - 2);
  }
};

}  // namespace

/// The term is a τ^t δ^d exp(x(δ) + y(τ)) f(τ, δ).
struct CriticalRegionTerm::Shape {
  DistancePower x, y;
  double f = 1, f_d = 0, f_t = 0, f_dd = 0, f_tt = 0, f_dt = 0;
};

void CriticalRegionTerm::read(FluidFile& file) {
  // What the seven `q_` mean depends on the form: `cusp` unpacks all of them, `bell` uses the
  // first four.
  file.read(a_, t_, d_, l_, q_[0], q_[1], q_[2], q_[3], q_[4], q_[5], q_[6]);
}

CriticalRegionTerm::Shape CriticalRegionTerm::bell(double tau, double delta) const {
  Shape shape;
  shape.x = {q_[0], delta - q_[3], l_};
  shape.y = {q_[1], tau - q_[2], l_};
  return shape;
}

CriticalRegionTerm::Shape CriticalRegionTerm::cusp(double tau, double delta) const {
  const auto [b, beta, big_a, c, d, big_b, small_a] = q_;
  // Powers of u and big_delta below can have negative exponents, which would be infinite at δ = 1
  // or τ = 1; a distance of 1e-10 keeps the base off zero.
  const auto away_from_zero = [](double e) { return std::abs(e) >= 1e-10 ? e : e < 0 ? -1e-10 : 1e-10; };
  const double e1 = away_from_zero(delta - 1), e2 = away_from_zero(1 - tau);
  const double u = std::abs(e1), sign = e1 < 0 ? -1 : 1;
  const double theta = e2 + big_a * std::pow(u, 1 / beta);
  const double big_delta = theta * theta + big_b * std::pow(u, 2 * small_a);

  const double by_d = sign * (2 * big_a * theta / beta * std::pow(u, 1 / beta - 1) +
                              2 * small_a * big_b * std::pow(u, 2 * small_a - 1));
  const double by_dd = 2 * (big_a / beta) * (big_a / beta) * std::pow(u, 2 / beta - 2) +
                       2 * big_a * theta / beta * (1 / beta - 1) * std::pow(u, 1 / beta - 2) +
                       2 * small_a * big_b * (2 * small_a - 1) * std::pow(u, 2 * small_a - 2);
  const double by_t = -2 * theta;
  const double by_dt = -2 * big_a / beta * sign * std::pow(u, 1 / beta - 1);

  const double p1 = b * std::pow(big_delta, b - 1), p2 = b * (b - 1) * std::pow(big_delta, b - 2);
  Shape shape;
  shape.x = {-c, e1, l_};
  shape.y = {-d, e2, l_};
  shape.y.slope = -shape.y.slope;  // e2 falls as τ rises
  shape.f = std::pow(big_delta, b);
  shape.f_d = p1 * by_d;
  shape.f_t = p1 * by_t;
  // Chain rule on big_delta^b. The second derivative of big_delta by τ is the constant 2, hence
  // the 2 * p1 in f_tt.
  shape.f_dd = p1 * by_dd + p2 * by_d * by_d;
  shape.f_tt = 2 * p1 + p2 * by_t * by_t;
  shape.f_dt = p1 * by_dt + p2 * by_t * by_d;
  return shape;
}

void CriticalRegionTerm::add(double tau, double delta, HelmholtzDerivatives& sum) const {
  // q_[1] is β in the cusp and the factor of the τ exponent in the bell: 0.3 selects the cusp,
  // -150 the bell.
  const Shape s = std::abs(q_[1]) > 1 ? bell(tau, delta) : cusp(tau, delta);
  // Logarithmic derivatives of everything in front of f. τ and δ must be positive, as their
  // logarithms are taken next.
  const double ld = d_ / delta + s.x.slope, lt = t_ / tau + s.y.slope;
  const double value = a_ * std::exp(t_ * std::log(tau) + d_ * std::log(delta) + s.x.value + s.y.value);

  const double by_delta = value * (ld * s.f + s.f_d);
  sum.d00 += value * s.f;
  sum.d01 += by_delta;
  sum.d02 += value * ((ld * ld + s.x.curvature - d_ / (delta * delta)) * s.f + 2 * ld * s.f_d + s.f_dd);
  sum.d10 += value * (lt * s.f + s.f_t);
  sum.d20 += value * ((lt * lt + s.y.curvature - t_ / (tau * tau)) * s.f + 2 * lt * s.f_t + s.f_tt);
  sum.d11 += value * (ld * s.f_t + s.f_dt) + lt * by_delta;
}

}  // namespace reffluid
