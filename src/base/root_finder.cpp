#include "base/root_finder.h"

#include <algorithm>
#include <cmath>

namespace base {
namespace {

/// Makes the current point the previous one and `next` the one to evaluate.
void move_on(SecantSearch& search, Real next) {
  search.x_prev = search.x_curr;
  search.f_prev = search.f_curr;
  search.x_curr = next;
  search.started = 1;
}

constexpr Real nothing_left = 0.02f;  // of the range of a search: no step is worth it

}  // namespace

Real take_secant_step(SecantSearch& search) {
  constexpr double smallest = 1e-6;  // a step or slope below it counts as none
  search.status = 0;
  const Real current = search.x_curr;
  const bool at_root = std::abs(search.f_curr) <= search.f_tol;

  double distance = double(search.x_curr) - search.x_prev;
  if (std::abs(distance) <= smallest) distance = smallest;
  const double slope = (double(search.f_curr) - search.f_prev) / distance;
  if (std::abs(slope) <= smallest) {
    if (at_root) {
      search.status = 2;
      return current;
    }
    const bool far_off = std::abs(search.f_curr) > 10.0 * search.f_tol;
    move_on(search, Real(current + (far_off ? 0.5 : 0.01)));
    search.status = 1;
    return current;
  }

  double estimate = search.x_prev - search.f_prev / slope;
  if (std::abs(estimate - current) <= search.x_tol) {
    if (at_root) {
      search.status = 2;
      return Real(estimate);
    }
  } else {
    if (estimate > search.x_high) estimate = search.x_high;
    if (estimate < search.x_low) estimate = search.x_low;
  }
  move_on(search, Real(estimate));
  return current;
}

Real Agreement::next(Real assumed, Real answered) {
  constexpr Real longest_step = 10, nothing_left = 0.05f;
  const Real change = assumed - assumed_, gap = answered - assumed;
  if (started_ && std::fabs(change) > 0.01f) {
    // The line through both answers meets "as assumed" after this share of the way.
    const Real slope = (answered - answered_) / change;
    share_ = slope < 0 ? std::max(1 / (1 - slope), 0.05f) : 1.0f;
  }
  on_one_side_ = started_ && (gap > 0) == (answered_ > assumed_) ? on_one_side_ + 1 : 0;
  started_ = true;
  assumed_ = assumed;
  answered_ = answered;

  (gap > 0 ? lower_ : upper_) = assumed;
  if (lower_ >= upper_) (gap > 0 ? upper_ : lower_) = gap > 0 ? open : -open;  // something else has changed
  const Real wanted = assumed + std::clamp(share_ * gap, -longest_step, longest_step);
  if (!is_enclosed()) return wanted;
  const Real middle = (lower_ + upper_) / 2;
  if (upper_ - lower_ < nothing_left) {
    // Only a second time shows that it was no change elsewhere.
    if (++closings_ > 1) return middle;
    lower_ = -open;
    upper_ = open;
    return wanted;
  }
  const bool creeps = on_one_side_ > 1;
  return creeps || wanted <= lower_ || wanted >= upper_ ? middle : wanted;
}

Real Agreement::retreat(Real assumed, Real step) {
  (step > 0 ? lower_ : upper_) = assumed;
  return is_enclosed() && lower_ < upper_ ? (lower_ + upper_) / 2 : assumed + step;
}

void Agreement::settle() {
  lower_ = -open;
  upper_ = open;
  on_one_side_ = 0;
  closings_ = std::min(closings_, 1);
}

std::optional<Real> RangeSearch::retreat(Real x) {
  constexpr int most_blind_trials = 15;
  if (!last_) {
    // There is nowhere to go back to: the whole range is tried, in ever finer steps.
    if (++blind_trials_ > most_blind_trials) return std::nullopt;
    Real share = 0, step = 0.5f;
    for (int bits = blind_trials_; bits > 0; bits /= 2, step /= 2) share += Real(bits % 2) * step;
    return floor_.at + share * (ceiling_.at - floor_.at);
  }
  // What has held at the very end of the range, and holds no more, still does a little inside it.
  constexpr Real inside = 0.2f;
  if (closed_ && negative_ && x >= *negative_ && x + inside < ceiling_.at) return negative_ = x + inside;
  if (x == *last_) return std::nullopt;
  (x > *last_ ? ceiling_ : floor_) = (x > *last_ ? high_ : low_) = {x, true};
  return std::fabs(x - *last_) < nothing_left ? *last_ : (x + *last_) / 2;
}

void RangeSearch::begin(Real low, Real high) {
  *this = RangeSearch(slope_);
  floor_ = low_ = {low};
  ceiling_ = high_ = {std::max(low, high)};
}

Real RangeSearch::next(Real x, Real f) {
  if (last_ && std::fabs(x - *last_) >= nothing_left) {
    const Real slope = (f - last_f_) / (x - *last_);
    if (slope < 0) slope_ = slope;
  }
  on_one_side_ = last_ && (f > 0) == (last_f_ > 0) ? on_one_side_ + 1 : 0;
  last_ = x;
  last_f_ = f;
  (f > 0 ? low_ : high_) = {x, true};
  if (f <= 0 && (!negative_ || x < *negative_)) negative_ = x;

  if (high_.at - low_.at < nothing_left) {
    // Only a second time shows that it was no change elsewhere. At an end of the range there is nothing to look for.
    const bool at_end = x < floor_.at + nothing_left || x > ceiling_.at - nothing_left;
    if (at_end || ++closings_ > 1) {
      closed_ = true;
      return x;
    }
    low_ = floor_;
    high_ = ceiling_;
  }
  return step_towards(x - f / slope_);
}

Real RangeSearch::step_towards(Real wanted) const {
  const Real middle = (low_.at + high_.at) / 2;
  const bool creeps = on_one_side_ > 2 && low_.done && high_.done;
  if (creeps) return middle;
  if (wanted <= low_.at) return low_.done ? middle : low_.at;
  if (wanted >= high_.at) return high_.done ? middle : high_.at;
  return wanted;
}

Status march_then_bisect_in_bracket(Bisection& bracket, Real& x, Real step, Real f, Real f_ref, Real tolerance) {
  if (std::abs(f) < tolerance) return 1;
  const bool crossed = f / f_ref < 0;
  if (bracket.mode != 1 && !crossed) {
    bracket.near_end = x;
    x += step;
    return 0;
  }
  bracket.mode = 1;
  (crossed ? bracket.far_end : bracket.near_end) = x;
  x = (bracket.near_end + bracket.far_end) * 0.5f;
  return 0;
}

Status march_then_bisect(Int& mode, Real& x, Real step, Real f, Real f_ref, Real tolerance) {
  // The search goes on over several calls; its mode is the caller's, its bracket is kept here.
  static Bisection bracket;
  bracket.mode = mode;
  const Status status = march_then_bisect_in_bracket(bracket, x, step, f, f_ref, tolerance);
  mode = bracket.mode;
  return status;
}

void keep_value_pair(PairOperation operation, Real& a, Real& b, Real (&store)[2]) {
  if (operation == PairOperation::keep) {
    store[0] = a;
    store[1] = b;
  } else {
    a = store[0];
    b = store[1];
  }
}

}  // namespace base
