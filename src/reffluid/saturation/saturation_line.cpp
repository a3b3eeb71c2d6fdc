#include "reffluid/saturation/saturation_line.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/linear_solver.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/state_properties.h"

namespace reffluid {
namespace {

/// Element 0 is the logarithm of the parent's density, element i that of component i's density in the incipient phase.
using Vector = std::array<double, max_components + 1>;

Vector unknowns_of(const LinePoint& point) {
  Vector u{std::log(point.d_parent)};
  for (std::size_t i = 0; i < point.incipient.size(); ++i) {
    if (point.incipient[i] > 0) u[i + 1] = std::log(point.d_incipient * point.incipient[i]);
  }
  return u;
}

LinePoint point_of(const Composition& x, double t, const Vector& u) {
  LinePoint point{t, std::exp(u[0]), 0, {}};
  for (std::size_t i = 0; i < x.size(); ++i) {
    if (x[i] > 0) point.d_incipient += point.incipient[i] = std::exp(u[i + 1]);
  }
  for (double& share : point.incipient) share /= point.d_incipient;
  return point;
}

/// How far the pressures and the fugacities of the phases differ. The unknown of an absent component is held at 0.
Vector imbalance(const Composition& x, double t, const Vector& u) {
  const LinePoint at = point_of(x, t, u);
  const Composition parent = fugacities(t, at.d_parent, x), incipient = fugacities(t, at.d_incipient, at.incipient);
  Vector gap{phase_pressure(t, at.d_incipient, at.incipient) / phase_pressure(t, at.d_parent, x) - 1};
  for (std::size_t i = 0; i < x.size(); ++i) gap[i + 1] = x[i] > 0 ? std::log(incipient[i] / parent[i]) : u[i + 1];
  return gap;
}

/// Newton's method from a good estimate; a long step shows that it was none.
bool settle(const Composition& x, double t, Vector& u) {
  constexpr int pass_limit = 12;
  constexpr double nudge = 1.0e-5, longest_step = 0.3, tolerance = 1.0e-6;
  const auto n = std::size_t(fluid_state.ncomp) + 1;
  for (int pass = 0; pass < pass_limit; ++pass) {
    const Vector gap = imbalance(x, t, u);
    std::array<double, Vector().size() * Vector().size()> slopes{};
    for (std::size_t k = 0; k < n; ++k) {
      Vector nudged = u;
      nudged[k] += nudge;
      const Vector changed = imbalance(x, t, nudged);
      for (std::size_t i = 0; i < n; ++i) slopes[k * u.size() + i] = (changed[i] - gap[i]) / nudge;
    }
    Vector step{};
    base::solve_linear_system(slopes.data(), gap.data(), step.data(), int(u.size()), int(n));
    double remaining = 0;
    for (std::size_t i = 0; i < n; ++i) {
      if (!(std::abs(step[i]) < longest_step)) return false;
      u[i] -= step[i];
      remaining += std::abs(step[i]) + std::abs(gap[i]);
    }
    if (remaining < tolerance) return true;
  }
  return false;
}

bool is_stable(const Composition& x, const LinePoint& point) {
  return dp_dd(point.t, point.d_parent, x) > 0 && dp_dd(point.t, point.d_incipient, point.incipient) > 0;
}

}  // namespace

bool follow_saturation_line(const Composition& x, double t, double least_gap, LinePoint& point) {
  constexpr double shortest_stride = 0.02;  // K
  const double side = point.d_parent > point.d_incipient ? 1 : -1;
  const auto gap = [side](const LinePoint& at) { return side * (at.d_parent - at.d_incipient); };
  double stride = 2;
  while (point.t < t) {
    const double next_t = std::min(point.t + stride, t);
    Vector u = unknowns_of(point);
    const bool settled = settle(x, next_t, u);
    const LinePoint next = point_of(x, next_t, u);
    // A gap that shrinks by leaps has left the line for another root, such as that where both phases are the same.
    if (settled && gap(next) > std::max(least_gap, 0.9 * gap(point)) && is_stable(x, next)) {
      point = next;
    } else if ((stride /= 2) < shortest_stride) {
      return false;
    }
  }
  return true;
}

}  // namespace reffluid
