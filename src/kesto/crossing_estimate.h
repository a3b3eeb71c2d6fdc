#pragma once
#include <optional>

// Where supply and demand meet: the crossing of two curves, each known by its last two points.

namespace kesto {

struct Point {
  double x = 0, y = 0;
};

/// Of the line through the first two points with that through the other two; none when they are parallel.
std::optional<Point> IntersectLines(Point a1, Point a2, Point b1, Point b2);

class CrossingHistory {
 public:
  void add(Point on_a, Point on_b);

  /// The x of the crossing. The middle of the bounds when it lies outside them or is not known yet; equal bounds do not
  /// limit it.
  double CrossingEstimate(double low, double high) const;
  /// The same for its y.
  double CrossingEstimateY(double low, double high) const;

 private:
  double estimate(double Point::*coordinate, double low, double high) const;

  Point previous_a_, previous_b_, a_, b_;
  int points_ = 0;
};

}  // namespace kesto
