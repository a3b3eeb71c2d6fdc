/*
 * Keeps the latest trial on either side of the answer and derives the next value from them. note()
 * files a trial by the sign of its surplus, and next() strides outward while one side is empty,
 * then works between the two. A note() has to come before the first next().
 */
#include "hxcore/march/ratio_search.h"

#include <algorithm>
#include <cmath>

namespace hxcore {
namespace {

constexpr double small_jump = 0.02;

}  // namespace

void RatioSearch::note(double value, double surplus) {
  ++trials_;
  auto& hit = surplus < 0 ? too_small_ : too_large_;
  auto& other = surplus < 0 ? too_large_ : too_small_;
  // Two misses on one side in a row: halving the opposite weight moves the next value toward that
  // stale end.
  if (other && (surplus < 0) == (last_surplus_ < 0)) other->weight /= 2;
  hit = Trial{std::log(value), surplus};
  ends_at_jump_ = other && std::max(std::abs(surplus), std::abs(other->surplus)) < small_jump;
  last_surplus_ = surplus;
  // From 1.01 the stride grows to 1.0201, then 1.0406, up to 2.
  stride_ = std::min(stride_ * stride_, widest_stride);
  if (!has_closed()) return;
  at_jump_ = was_reopened_ && std::abs(surplus) < small_jump;
  if (at_jump_) return;
  was_reopened_ = true;
  other.reset();
  stride_ = std::min(1 + std::abs(surplus), widest_stride);
}

double RatioSearch::next() const {
  if (!too_large_) return stride_ * std::exp(too_small_->logarithm);
  if (!too_small_) return std::exp(too_large_->logarithm) / stride_;
  // Where the surplus is flat up to a kink beside the answer, false position creeps: then halves do better.
  constexpr int patience = 8;
  const double below = too_small_->weight * too_small_->surplus, above = too_large_->weight * too_large_->surplus;
  const double share = trials_ > patience ? 0.5 : below / (below - above);
  return std::exp(std::lerp(too_small_->logarithm, too_large_->logarithm, share));
}

bool RatioSearch::has_closed() const {
  return too_small_ && too_large_ && std::abs(too_large_->logarithm - too_small_->logarithm) < 0.0001;
}

}  // namespace hxcore
