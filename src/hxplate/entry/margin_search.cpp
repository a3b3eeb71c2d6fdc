#include "hxplate/entry/margin_search.h"

#include <algorithm>

#include "hxplate/types/numeric_helpers.h"

namespace hxplate {

namespace {

constexpr int most_trials = 250;
constexpr float widest_span = 100, narrowest_span = 3;  // K

struct Bounds {
  float low, high;

  float clamped(float celsius) const { return std::max(std::min(celsius, high), low); }
  float middle() const { return (low + high) / 2; }
};

Bounds bounds_of(const SearchRange& range, float span) {
  if (!range.condenser) return {range.reference - span, range.highest};
  const float far_end = range.reference + span;
  return {range.lowest, given(range.highest) ? std::min(range.highest, far_end) : far_end};
}

/// Above 0: the temperature sought lies higher.
float upward(const SearchRange& range, float error) {
  return range.condenser ? -error : error;
}

/// Damped steps in proportion to the error, from the first temperature that can be rated. A step onto one that cannot
/// is halved. None when that does not help.
std::optional<float> relax(const SearchRange& range, const MarginError& margin_error) {
  constexpr float kelvin_per_point = 0.02f, longest_stretch = 10, shortest_step = 0.01f;
  // An end that cannot be rated gives way: finely near the secondary's temperatures, coarsely at the open end.
  const float low_retreat = range.condenser ? 0.1f : 10, high_retreat = range.condenser ? 10 : 0.1f;
  Bounds bounds = bounds_of(range, widest_span);
  float trial = bounds.clamped(range.start), previous = not_given, relaxation = 0;
  float away = range.condenser ? 0.1f : -0.1f;  // from the secondary's temperatures, while nothing has been rated

  for (int count = 0; count < most_trials; ++count) {
    if (const std::optional<float> error = margin_error(trial)) {
      if (std::abs(*error) < 0.2f || std::abs(previous - trial) < 0.001f) return trial;
      float next = bounds.clamped(trial + upward(range, *error) * kelvin_per_point);
      if (!AdaptiveStep(relaxation, longest_stretch, previous, trial, next)) previous = trial;
      trial = bounds.clamped(next);
    } else if (trial == bounds.low && trial + low_retreat <= bounds.high) {
      trial = bounds.low += low_retreat;
    } else if (trial == bounds.high && trial - high_retreat >= bounds.low) {
      trial = bounds.high -= high_retreat;
    } else if (!given(previous) && trial + away > bounds.low && trial + away < bounds.high) {
      trial += away;
      away *= 2;
    } else if (given(previous) && std::abs(trial - previous) > shortest_step) {
      trial = (trial + previous) / 2;
    } else {
      break;
    }
  }
  return std::nullopt;
}

/// Tries both ends, then halves. An ample pack cannot be rated close to the secondary's temperatures, so that end gives
/// way while all that was rated had margin to spare. None when another temperature between the ends cannot be rated, or
/// when the pack is too small at all that can.
std::optional<float> bisect(const SearchRange& range, float span, const MarginError& margin_error) {
  Bounds bounds = bounds_of(range, span);
  if (bounds.low >= bounds.high) return std::nullopt;
  enum class At { low_end, high_end, middle } at = At::low_end;
  bool seen_ample = false, seen_short = false;
  for (int count = 0; count < most_trials; ++count) {
    const float trial = at == At::low_end ? bounds.low : at == At::high_end ? bounds.high : bounds.middle();
    const std::optional<float> error = margin_error(trial);
    const bool lies_higher = error && upward(range, *error) > 0, lies_lower = error && !lies_higher;
    if (error) (*error > 0 ? seen_ample : seen_short) = true;
    if (error && bounds.high - bounds.low < 0.1f) return seen_ample ? std::optional(trial) : std::nullopt;

    if (at == At::low_end) {
      if (lies_lower && range.condenser) {
        if (trial == range.lowest) return trial;
        bounds = {trial - 1, trial};  // the last step may have passed over it
        at = At::middle;
      } else if (lies_lower) {
        bounds.low -= 10;
      } else if (!error && range.condenser && bounds.low + 1 <= bounds.high) {
        bounds.low += 1;
      } else {
        at = At::high_end;
      }
    } else if (at == At::high_end) {
      if (error && upward(range, *error) >= 0) {
        // A pack that is too small at the end of a shorter span may do behind it.
        if (range.condenser && span < widest_span) break;
        return trial;
      }
      at = At::middle;
    } else if (error) {
      (lies_higher ? bounds.low : bounds.high) = trial;
    } else if (seen_ample && !seen_short) {
      (range.condenser ? bounds.low : bounds.high) = trial;
    } else {
      break;
    }
  }
  return std::nullopt;
}

}  // namespace

std::optional<float> find_zero_margin_error(const SearchRange& range, const MarginError& margin_error) {
  if (const auto found = relax(range, margin_error)) return found;
  for (float span = widest_span; span > narrowest_span; span /= 2)
    if (const auto found = bisect(range, span, margin_error)) return found;
  return std::nullopt;
}

}  // namespace hxplate
