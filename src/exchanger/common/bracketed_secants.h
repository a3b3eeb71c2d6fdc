#pragma once
#include <cmath>

namespace exchanger {

/// A root search by secants that stay between a point where the function is negative (`near`) and one where it is
/// positive or cannot be computed (`far`). Evaluate at `x`, hand the value over, and go on at the new `x`.
class BracketedSecants {
 public:
  BracketedSecants(double near, double far, double start) : x(start), near_(near), far_(far) {}

  /// Moves `x` on from the value found there.
  void take(double value) {
    (value < 0 ? near_ : far_) = x;
    const double slope = has_last_ ? (value - last_value_) / (x - last_x_) : 0;
    const double next = slope != 0 ? x - value / slope : x + (far_ - near_) / 8 * (value < 0 ? 1 : -1);
    last_x_ = x;
    last_value_ = value;
    has_last_ = true;
    const bool between = (next - near_) * (next - far_) < 0;
    x = between ? next : (near_ + far_) / 2;
  }
  /// Nothing could be computed at `x`: the root lies nearer.
  void retreat() {
    far_ = x;
    x = (near_ + far_) / 2;
  }
  /// Nothing could be computed at `x`, but the root lies farther.
  void advance() {
    near_ = x;
    x = (near_ + far_) / 2;
  }
  /// Goes on at `guess`, if it lies between both ends.
  void suggest(double guess) {
    if ((guess - near_) * (guess - far_) < 0) x = guess;
  }
  double width() const { return std::abs(far_ - near_); }

  double x;

 private:
  double near_, far_;
  double last_x_ = 0, last_value_ = 0;
  bool has_last_ = false;
};

}  // namespace exchanger
