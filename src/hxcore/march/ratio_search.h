#pragma once
#include <optional>

namespace hxcore {

/// Finds the positive value (an area, a flow) at which a surplus vanishes that rises with it. The surplus may be flat
/// or jump far from the answer, so the value is doubled or halved until the answer is enclosed; then follows false
/// position on its logarithm, with the end that stays put losing half its weight, and at last plain halving.
///
/// A pass inherits its port losses from the one before, so a trial that follows a wild one may lie on the wrong side.
/// An enclosure that closes beside the answer is therefore opened again, in small strides. When it closes once more on
/// a small surplus, that is a jump.
class RatioSearch {
 public:
  /// The first strides are `stride` wide: less than 2 when the answer must be near.
  explicit RatioSearch(double stride = widest_stride) : stride_(stride) {}

  /// Takes the outcome of one trial.
  void note(double value, double surplus);
  /// The value to try next.
  double next() const;
  /// The surplus jumps from one side to the other by so little that either value is an answer.
  bool is_at_jump() const { return at_jump_; }
  /// The same, as far as a search can tell that has to end before its enclosure has closed.
  bool ends_at_jump() const { return ends_at_jump_; }

 private:
  struct Trial {
    double logarithm, surplus;
    double weight = 1;  // the share of the surplus that counts for the next value
  };

  static constexpr double widest_stride = 2;

  bool has_closed() const;

  double stride_;  // factor on the value while the answer is not enclosed
  std::optional<Trial> too_small_, too_large_;
  double last_surplus_ = 0;
  int trials_ = 0;
  bool was_reopened_ = false, at_jump_ = false, ends_at_jump_ = false;
};

}  // namespace hxcore
