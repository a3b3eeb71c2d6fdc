#pragma once
#include <cmath>

// How the start values settle.

namespace kestofluids {

constexpr int most_steps = 15;

/// Watches an iteration and speeds it up by Aitken's extrapolation. One monitor serves one iteration.
class ConvergenceMonitor {  // AITKEN1
 public:
  enum class Verdict { go_on, converged, too_many_steps };

  explicit ConvergenceMonitor(double tolerance, int limit = most_steps) : tolerance_(tolerance), limit_(limit) {}

  /// Judges the step from `before` to `x`. When the iteration is to go on, `x` is where from.
  Verdict judge(double before, double& x) {
    if (++count_ > limit_) return Verdict::too_many_steps;
    if (count_ == 1) {
      older_ = before;
      newer_ = raw_ = x;
      return Verdict::go_on;
    }
    if (newer_ == older_) return Verdict::converged;
    const double q = (x - raw_) / (newer_ - older_), w = q / (q - 1), estimate = w * newer_ + (1 - w) * x;
    if (std::abs(estimate - x) <= tolerance_) return Verdict::converged;
    raw_ = x;
    older_ = newer_;
    newer_ = x = estimate;
    return Verdict::go_on;
  }

 private:
  double tolerance_;
  int limit_, count_ = 0;
  double older_ = 0, newer_ = 0, raw_ = 0;  // the last two extrapolated iterates and the last plain one
};

/// Repeats x = next(x) under a monitor. False when the limit ended it; `x` is then the last iterate.
template <class Step>
bool iterate(double& x, double tolerance, Step next, int limit = most_steps) {
  ConvergenceMonitor monitor(tolerance, limit);
  for (;;) {
    double stepped = next(x);
    const auto verdict = monitor.judge(x, stepped);
    x = stepped;
    if (verdict != ConvergenceMonitor::Verdict::go_on) return verdict == ConvergenceMonitor::Verdict::converged;
  }
}

}  // namespace kestofluids
