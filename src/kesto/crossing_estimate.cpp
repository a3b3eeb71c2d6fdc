/*
 * Keeps the last two points of two curves and extends the straight line through each pair to where
 * the lines meet. Each add() shifts the current points into the previous ones, so two calls are
 * needed before there are lines to cross.
 */
#include "kesto/crossing_estimate.h"

#include <utility>

namespace kesto {
namespace {

struct Line {
  Line(Point p, Point q) : slope((q.y - p.y) / (q.x - p.x)), intercept(p.y - slope * p.x) {}
  Point at(double x) const { return {x, slope * x + intercept}; }
  double slope, intercept;
};

}  // namespace

std::optional<Point> IntersectLines(Point a1, Point a2, Point b1, Point b2) {
  // Line divides by the difference in x, so a vertical line is never built: its x is put into the
  // other line instead. Two points with the same x, even equal ones, count as vertical.
  const bool a_vertical = a1.x == a2.x, b_vertical = b1.x == b2.x;
  if (a_vertical && b_vertical) return std::nullopt;
  if (a_vertical) return Line(b1, b2).at(a1.x);
  if (b_vertical) return Line(a1, a2).at(b1.x);
  const Line a(a1, a2), b(b1, b2);
  if (a.slope == b.slope) return std::nullopt;
  return a.at((b.intercept - a.intercept) / (a.slope - b.slope));
}

void CrossingHistory::add(Point on_a, Point on_b) {
  previous_a_ = std::exchange(a_, on_a);
  previous_b_ = std::exchange(b_, on_b);
  ++points_;
}

double CrossingHistory::CrossingEstimate(double low, double high) const {
  return estimate(&Point::x, low, high);
}

double CrossingHistory::CrossingEstimateY(double low, double high) const {
  return estimate(&Point::y, low, high);
}

double CrossingHistory::estimate(double Point::*coordinate, double low, double high) const {
  const double middle = (low + high) / 2;
  if (points_ < 2) return middle;
  const auto crossing = IntersectLines(previous_a_, a_, previous_b_, b_);
  if (!crossing) return middle;
  const double value = *crossing.*coordinate;
  // Bounds 0 and 10 turn a crossing at 12 into 5, while bounds 10 and 10 let the 12 through.
  return low == high || (low <= value && value <= high) ? value : middle;
}

}  // namespace kesto
