#include "hxcore/march/ratio_search.h"

#include <cmath>

namespace hxcore {

void RatioSearch::note(double value, double surplus) {
  auto& hit = surplus < 0 ? too_small_ : too_large_;
  auto& other = surplus < 0 ? too_large_ : too_small_;
  if (other && (surplus < 0) == (last_surplus_ < 0)) other->surplus /= 2;
  hit = Trial{std::log(value), surplus};
  last_surplus_ = surplus;
}

double RatioSearch::next() const {
  if (!too_large_) return 2 * std::exp(too_small_->logarithm);
  if (!too_small_) return std::exp(too_large_->logarithm) / 2;
  const double share = too_small_->surplus / (too_small_->surplus - too_large_->surplus);
  return std::exp(std::lerp(too_small_->logarithm, too_large_->logarithm, share));
}

bool RatioSearch::is_at_jump() const {
  return too_small_ && too_large_ && std::abs(too_large_->logarithm - too_small_->logarithm) < 0.001 &&
         std::abs(last_surplus_) < 0.01;
}

}  // namespace hxcore
