#pragma once
#include <optional>

namespace hxcore {

/// Finds the positive value (an area, a flow) at which a surplus vanishes that rises with it. The surplus may be flat
/// or jump far from the answer, so the value is doubled or halved until the answer is enclosed, and never leaves the
/// enclosure again: false position on its logarithm, with the end that stays put losing half its weight.
class RatioSearch {
 public:
  /// Takes the outcome of one trial.
  void note(double value, double surplus);
  /// The value to try next.
  double next() const;
  /// The enclosure has shrunk to 0.1 % around a small jump of the surplus.
  bool is_at_jump() const;

 private:
  struct Trial {
    double logarithm, surplus;
  };

  std::optional<Trial> too_small_, too_large_;
  double last_surplus_ = 0;
};

}  // namespace hxcore
