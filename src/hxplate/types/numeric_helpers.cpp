/*
 * Damps a fixed-point iteration, and compares, rounds and hands over numbers that may be missing.
 * AdaptiveStep keeps its whole state in the caller's variables, so one set of factor, older and
 * last belongs to one iterated quantity. The comparisons test given() before they calculate,
 * because the mark of a missing value is an ordinary float.
 */
#include "hxplate/types/numeric_helpers.h"

#include <algorithm>

namespace hxplate {

bool AdaptiveStep(float& factor, float limit, float& older, float& last, float& next) {
  if (factor < 1e-10f) {
    // Without a history the proposal is taken whole and only the weight is set: a limit of 0.8
    // gives 0.4.
    factor = std::min(0.5f * limit, 1.0f);
  } else {
    // The factor holds two numbers: its remainder by the limit is the weight of a step, and each whole limit in it
    // remembers a swing that grew, which slows every later change of the weight.
    const double weight = std::fmod(factor, limit);
    next = float(last + weight * (double(next) - last));
    const double back = double(last) - next, before = double(last) - older, sum = back + before;
    // Equal steps leave nothing to divide by below. By now next has already been weighted.
    if (sum == 0) return false;

    const double step = std::abs(back), last_step = std::abs(before), rate = weight / (double(limit) + factor);
    const bool swings = std::abs(double(next) - older) * 1.0001 < std::abs(sum);
    if (swings) {
      // Puts the value where the change would vanish between two opposite steps: older 0, last 4
      // and a weighted next of 2 give 4 - 2 * 4 / 6 = 2.67.
      next = float(last - step * last_step / sum);
      if (step + last_step > 1e-15) factor = float(factor * (1 - rate * step / (step + last_step)));
      if (step > last_step) factor += limit;
    } else if (step >= 2 * last_step) {
      factor = float(factor * (1 - rate * (1 - 2 * last_step / step)));
    } else {
      factor = float(factor + rate * (1 - 0.5 * step / last_step) * (limit - weight));
    }
  }
  older = last;
  last = next;
  return true;
}

bool WithinTolerance(FloatValue a, FloatValue b, float relative, float switch_over, float absolute) {
  if (!given(a) || !given(b)) return given(a) == given(b);
  const double difference = std::abs(double(a) - b);
  return std::abs(b) < switch_over ? difference < absolute : difference / std::abs(b) < relative;
}

bool InRange(FloatValue value, FloatValue low, FloatValue high, bool lenient) {
  if (!given(value)) return lenient;
  return (given(low) ? low <= value : lenient) && (given(high) ? value <= high : lenient);
}

float RoundToStep(float value, float step, Rounding mode) {
  constexpr double slack = 0.00001;
  // With a step of 2, 7.3 is 3.65 steps: down gives 6, up and nearest give 8. An exact 6 stays 6
  // even for up, thanks to the slack. Half a step goes toward zero, so nearest makes 4 of 5.
  const double steps = double(value) / step;
  switch (mode) {
    case Rounding::down:
      return float(step * std::trunc(steps + slack));
    case Rounding::up:
      return float(step * (std::trunc(steps - slack) + 1));
    case Rounding::nearest:
      return float(step * (std::trunc(steps) + (steps - std::trunc(steps) > 0.5 ? 1 : 0)));
  }
  return value;
}

void ShareGivenValue(QualifiedValue& first, QualifiedValue& second) {
  if (first.given) {
    second = {first.value, false};
  } else if (second.given) {
    first = {second.value, false};
  }
}

}  // namespace hxplate
