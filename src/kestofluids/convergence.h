#pragma once
#include <array>
#include <cmath>
#include <optional>

// What the inversions of the equation of state share.

namespace kestofluids {

constexpr int most_steps = 15;

/// Watches an iteration in N unknowns and speeds it up by Aitken's extrapolation. One monitor serves one iteration.
template <std::size_t N>
class AitkenMonitor {
 public:
  using Point = std::array<double, N>;
  enum class Verdict { go_on, converged, too_many_steps };

  explicit AitkenMonitor(double tolerance, int limit = most_steps) : tolerance_(tolerance), limit_(limit) {}

  /// Judges the step from `before` to `x`. When the iteration is to go on, `x` is where from.
  Verdict judge(const Point& before, Point& x) {
    if (++count_ > limit_) return Verdict::too_many_steps;
    if (count_ == 1) {
      older_ = before;
      newer_ = raw_ = x;
      return Verdict::go_on;
    }
    Point estimate;
    bool close = true;
    for (std::size_t i = 0; i < N; ++i) {
      if (newer_[i] == older_[i]) return Verdict::converged;
      const double q = (x[i] - raw_[i]) / (newer_[i] - older_[i]), w = q / (q - 1);
      estimate[i] = w * newer_[i] + (1 - w) * x[i];
      close = close && std::abs(estimate[i] - x[i]) <= tolerance_;
    }
    if (close) return Verdict::converged;
    raw_ = x;
    older_ = newer_;
    newer_ = x = estimate;
    return Verdict::go_on;
  }

 private:
  double tolerance_;
  int limit_, count_ = 0;
  Point older_{}, newer_{}, raw_{};  // the last two extrapolated iterates and the last plain one
};
using AITKEN1 = AitkenMonitor<1>;
using AITKEN2 = AitkenMonitor<2>;

/// Repeats x = next(x) under a monitor. False when the limit ended it; `x` is then the last iterate.
template <class Step>
bool iterate(double& x, double tolerance, Step next, int limit = most_steps) {
  AITKEN1 monitor(tolerance, limit);
  for (;;) {
    AITKEN1::Point stepped{next(x)};
    const auto verdict = monitor.judge({x}, stepped);
    x = stepped[0];
    if (verdict != AITKEN1::Verdict::go_on) return verdict == AITKEN1::Verdict::converged;
  }
}

/// a·first + b·second = right
struct LinearRow {
  double a, b, right;
};
/// The two unknowns; nothing when the rows don't settle them.
inline std::optional<std::array<double, 2>> SOLVE2(LinearRow pivot, LinearRow other) {
  for (LinearRow* row : {&pivot, &other}) {
    const double size = std::max(std::abs(row->a), std::abs(row->b));
    if (size == 0) return std::nullopt;
    *row = {row->a / size, row->b / size, row->right / size};
  }
  if (std::abs(other.a) > std::abs(pivot.a)) std::swap(pivot, other);
  if (pivot.a == 0) return std::nullopt;
  const double factor = other.a / pivot.a, rest = other.b - factor * pivot.b;
  if (rest == 0) return std::nullopt;
  const double second = (other.right - factor * pivot.right) / rest;
  return std::array{(pivot.right - pivot.b * second) / pivot.a, second};
}

}  // namespace kestofluids
