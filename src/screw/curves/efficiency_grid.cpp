/*
 * Finds both efficiencies by linear interpolation between neighbouring condensing temperatures,
 * after holding the evaporating temperature in the range where the curves are valid.
 */
#include "screw/curves/efficiency_grid.h"

#include <algorithm>

#include "screw/common/polynomial.h"

namespace screw {
namespace {

/// Value at `tc` from the values at the grid's points.
template <class Value>
double on_grid(double first_tc, std::size_t points, double tc, Value value) {
  constexpr double step = 5, gap_end = 20;
  double position = (tc - first_tc) / step;
  if (tc > 0) {
    // The points at 0 and 20 °C are neighbours.
    const double at_zero = -first_tc / step;
    // With a first point at -30 °C, 0 °C is position 6, so 10 °C gives 6.5, 20 °C gives 7 and 25
    // °C gives 8.
    position = tc < gap_end ? at_zero + tc / gap_end : at_zero + 1 + (tc - gap_end) / step;
  }
  // Only the index is limited, not the position, so outer points extrapolate. A grid needs at
  // least two points, or `points - 2` wraps around.
  const auto below = std::size_t(std::clamp(position, 0.0, double(points - 2)));
  const double lower = value(below), upper = value(below + 1);
  return std::clamp(lower + (position - double(below)) * (upper - lower), 0.1, 1.0);
}

}  // namespace

double EvaporatingRange::held(double te, double tc) const {
  // The upper limits come second and win where the two conflict.
  te = std::max({te, lowest, tc - largest_lift});
  return std::min({te, highest, tc, hottest_condensing});
}

Efficiencies EfficiencyGrid::at(double te, double tc, double pressure_ratio) const {
  const double held_te = range.held(te, tc);
  // A pressure ratio below 1 counts as 1.
  const double excess = std::max(pressure_ratio - 1, 0.0);
  return {.volumetric = on_grid(first_tc, volumetric.size(), tc,
                                [&](std::size_t i) { return volumetric[i][0] - volumetric[i][1] * excess; }),
          .isentropic = on_grid(first_tc, isentropic.size(), std::min(tc, range.hottest_condensing),
                                [&](std::size_t i) { return polynomial(isentropic[i], held_te); })};
}

}  // namespace screw
