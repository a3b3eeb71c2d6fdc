#pragma once
#include <algorithm>

namespace reffluid {

/// The latest trial on each side of a root. Secant steps converge fast but can run away; one that leaves the interval
/// between the two trials is replaced by false position.
struct SearchBracket {
  struct Trial {
    bool set = false;
    double at = 0, residual = 0;
  };
  Trial above, below;  // residual >= 0, residual < 0

  void record(double at, double residual) { (residual >= 0 ? above : below) = {true, at, residual}; }
  bool complete() const { return above.set && below.set; }
  /// `step` itself, or the false position when both trials are known and `step` lies outside them.
  double keep_inside(double step) const {
    if (!complete() || (step >= std::min(above.at, below.at) && step <= std::max(above.at, below.at))) return step;
    return above.at - (above.at - below.at) * above.residual / (above.residual - below.residual);
  }
  double middle() const { return (above.at + below.at) / 2; }
};

}  // namespace reffluid
