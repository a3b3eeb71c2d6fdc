#include "reffluid/equations/critical_region_term.h"

#include <cmath>

namespace reffluid {
namespace {

/// A function of one variable with its first three derivatives.
struct Curve {
  double value = 0, d1 = 0, d2 = 0, d3 = 0;

  /// Adds factor · distance^exponent, for a distance that grows with the variable (`sign` 1) or against it (-1).
  void add_power(double factor, double distance, double exponent, double sign = 1) {
    const double term = factor * std::pow(distance, exponent);
    value += term;
    d1 += sign * term * exponent / distance;
    d2 += term * exponent * (exponent - 1) / (distance * distance);
    d3 += sign * term * exponent * (exponent - 1) * (exponent - 2) / (distance * distance * distance);
  }
};

/// factor · distance^l. Nearly every equation has the square, which has no trouble at distance 0.
Curve whole_power(double factor, double distance, Int l) {
  if (l == 2) return {factor * distance * distance, 2 * factor * distance, 2 * factor};
  Curve curve;
  if (std::abs(distance) >= 1e-10) curve.add_power(factor, distance, l);
  return curve;
}

}  // namespace

/// The term is a τ^t δ^d exp(x(δ) + y(τ)) f(τ, δ).
struct CriticalRegionTerm::Shape {
  Curve x, y;
  double f = 1, f_d = 0, f_dd = 0, f_ddd = 0, f_t = 0, f_tt = 0, f_dt = 0;
};

void CriticalRegionTerm::read(FluidFile& file) {
  file.read(a_, t_, d_, l_, q_[0], q_[1], q_[2], q_[3], q_[4], q_[5], q_[6]);
}

CriticalRegionTerm::Shape CriticalRegionTerm::bell(double tau, double delta) const {
  Shape shape;
  shape.x = whole_power(q_[0], delta - q_[3], l_);
  shape.y = whole_power(q_[1], tau - q_[2], l_);
  return shape;
}

CriticalRegionTerm::Shape CriticalRegionTerm::cusp(double tau, double delta) const {
  const auto [b, beta, big_a, c, d, big_b, small_a] = q_;
  const auto away_from_zero = [](double e) { return std::abs(e) >= 1e-10 ? e : e < 0 ? -1e-10 : 1e-10; };
  const double e1 = away_from_zero(delta - 1), e2 = away_from_zero(1 - tau);
  const double u = std::abs(e1), sign = e1 < 0 ? -1 : 1, p = 1 / beta;

  // Δ = (e2 + A u^p)² + B u^(2a), multiplied out
  Curve distance = {e2 * e2};
  distance.add_power(2 * e2 * big_a, u, p, sign);
  distance.add_power(big_a * big_a, u, 2 * p, sign);
  distance.add_power(big_b, u, 2 * small_a, sign);
  const double by_t = -2 * (e2 + big_a * std::pow(u, p));
  const double by_dt = -2 * big_a * p * sign * std::pow(u, p - 1);

  // f = Δ^b and what its derivatives by Δ are
  const double f = std::pow(distance.value, b), f1 = b * f / distance.value;
  const double f2 = (b - 1) * f1 / distance.value, f3 = (b - 2) * f2 / distance.value;
  Shape shape;
  shape.x = whole_power(-c, e1, l_);
  shape.y = whole_power(-d, e2, l_);
  shape.y.d1 = -shape.y.d1;  // e2 falls as τ rises
  shape.f = f;
  shape.f_d = f1 * distance.d1;
  shape.f_dd = f1 * distance.d2 + f2 * distance.d1 * distance.d1;
  shape.f_ddd = f1 * distance.d3 + 3 * f2 * distance.d1 * distance.d2 + f3 * distance.d1 * distance.d1 * distance.d1;
  shape.f_t = f1 * by_t;
  shape.f_tt = 2 * f1 + f2 * by_t * by_t;
  shape.f_dt = f1 * by_dt + f2 * by_t * distance.d1;
  return shape;
}

void CriticalRegionTerm::add(double tau, double delta, HelmholtzDerivatives& sum) const {
  const Shape s = std::abs(q_[1]) > 1 ? bell(tau, delta) : cusp(tau, delta);
  const double value = a_ * std::exp(t_ * std::log(tau) + d_ * std::log(delta) + s.x.value + s.y.value);
  // δ^d exp(x) and τ^t exp(y) with their derivatives, by their own value
  const double ld = d_ / delta + s.x.d1, ld1 = s.x.d2 - d_ / (delta * delta);
  const double ld2 = s.x.d3 + 2 * d_ / (delta * delta * delta);
  const double g1 = ld, g2 = ld * ld + ld1, g3 = ld * ld * ld + 3 * ld * ld1 + ld2;
  const double h1 = t_ / tau + s.y.d1, h2 = h1 * h1 + s.y.d2 - t_ / (tau * tau);

  sum.d00 += value * s.f;
  sum.d01 += value * (g1 * s.f + s.f_d);
  sum.d02 += value * (g2 * s.f + 2 * g1 * s.f_d + s.f_dd);
  sum.d03 += value * (g3 * s.f + 3 * g2 * s.f_d + 3 * g1 * s.f_dd + s.f_ddd);
  sum.d10 += value * (h1 * s.f + s.f_t);
  sum.d20 += value * (h2 * s.f + 2 * h1 * s.f_t + s.f_tt);
  sum.d11 += value * (h1 * (g1 * s.f + s.f_d) + g1 * s.f_t + s.f_dt);
}

}  // namespace reffluid
