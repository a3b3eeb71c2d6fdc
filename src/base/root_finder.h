#pragma once
#include <optional>

#include "base/types.h"

// One-dimensional iterations. None of the steps evaluates the function: the caller does, and limits the passes.

namespace base {

/// A root search by secants. Start it with two points, the bounds and the tolerances:
///   base::SecantSearch search{.x_prev = guess, .x_curr = guess / 0.9f, .x_high = 90, .x_low = -70,
///                             .x_tol = 0.01f, .f_tol = 0.1f};
struct SecantSearch {
  Int started = 0;  // 0 until the first step: f_prev has to be computed too
  Real f_prev = 0;
  Real f_curr = 0;
  Real x_prev = 0;
  Real x_curr = 0;  // the point to evaluate next
  Real x_high = 0;  // bounds of a step; the lower one wins when they cross
  Real x_low = 0;
  Real x_tol = 0;
  Real f_tol = 0;
  Status status = 0;  // of the last step: 2 converged, 0 secant step, 1 flat slope and a small step upwards

  bool converged() const { return status == 2; }
};

/// Takes the next step from f_prev and f_curr. On status 2 the result is the root; else x_curr is the next point and
/// the result the one that was current.
Real take_secant_step(SecantSearch& search);
constexpr auto QH0140 = take_secant_step;

/// A temperature on which two calculations have to agree: one assumes it, the other answers with its own, which falls
/// when the first one rises. A first step goes half the way; from then on the answers themselves tell how far.
class Agreement {
 public:
  /// What to assume next.
  Real next(Real assumed, Real answered);
  /// The same when there was no answer because the assumption was too high (`step` < 0) or too low.
  Real retreat(Real assumed, Real step);
  /// The answer jumps over the assumption: closer than here they never come.
  bool is_at_jump() const { return closings_ > 1; }
  /// Both agree. What has been found still tells how far to go when something else changes.
  void settle();

 private:
  static constexpr Real open = 1e6f;

  bool is_enclosed() const { return lower_ > -open && upper_ < open; }

  bool started_ = false;
  Real assumed_ = 0, answered_ = 0, share_ = 0.5f;
  Real lower_ = -open, upper_ = open;  // the agreement lies between them
  int on_one_side_ = 0;                // answers in a row
  int closings_ = 0;                   // how often nothing was left between them
};

/// Looks by secants for the temperature at which a falling function is 0, in a range where some points may have no
/// value. Such a point becomes an end of the range, and the search goes back halfway to the last good one. Its steps
/// suit kelvins only.
class RangeSearch {
 public:
  /// `slope`: a guess for the first step. Later searches begin with that of the last one.
  explicit RangeSearch(Real slope) : slope_(slope) {}

  /// Starts anew between two ends, which may themselves be the root.
  void begin(Real low, Real high);
  /// The next point to try, after `f` was found at `x`.
  Real next(Real x, Real f);
  /// The next one after `x` had no value; none when nothing is left of the range. A closed search that stands at its
  /// lowest negative point moves up from there.
  std::optional<Real> retreat(Real x);

  /// No step is left. There is no root then: the function jumps, or it would lie beyond an end.
  bool is_closed() const { return closed_; }
  /// The lowest point so far at which the function was negative.
  std::optional<Real> lowest_negative() const { return negative_; }

 private:
  struct End {
    Real at = 0;
    bool done = false;  // nothing to be tried there: it has been, or has no value
  };

  Real step_towards(Real wanted) const;

  Real slope_;
  End floor_, ceiling_;  // of the whole range
  End low_, high_;       // the root lies between them
  std::optional<Real> last_, negative_;
  Real last_f_ = 0;
  int blind_trials_ = 0;  // before the first good point
  int on_one_side_ = 0;   // values in a row
  int closings_ = 0;
  bool closed_ = false;
};

/// Where a march towards a root, followed by bisection, stands. Start it with zeros.
struct Bisection {
  Int mode = 0;       // 1 once the root has been passed
  Real near_end = 0;  // last point on the starting side of the root
  Real far_end = 0;   // last point beyond it
};

/// Moves `x` by `step` until the function value `f` at x has another sign than `f_ref` (not 0), then halves the
/// bracket. Answers 1 when |f| is below `tolerance`, else 0: evaluate at the new x and call again.
Status march_then_bisect_in_bracket(Bisection& bracket, Real& x, Real step, Real f, Real f_ref, Real tolerance);
constexpr auto QH1214 = march_then_bisect_in_bracket;

/// The same with one bracket for the whole program, so only one such search may be in progress. `mode` starts at 0.
Status march_then_bisect(Int& mode, Real& x, Real step, Real f, Real f_ref, Real tolerance);
constexpr auto QH0182 = march_then_bisect;

enum class PairOperation { keep = 1, restore = 2 };

/// Keeps two values of an iteration in `store`, or puts them back.
void keep_value_pair(PairOperation operation, Real& a, Real& b, Real (&store)[2]);
constexpr auto QH1110 = keep_value_pair;

}  // namespace base
