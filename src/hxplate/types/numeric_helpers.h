#pragma once
#include "hxplate/types/values.h"

// Relaxation, tolerances and rounding, aware of values that are not given.

namespace hxplate {

/// One damped step of a fixed-point iteration. Start with `factor` 0 and keep `factor`, `older` and `last` between
/// the passes. `next` comes in as the proposal and leaves as the value to use; `limit` is the largest stretch of a
/// step. False when the last two changes cancel: the history is then not shifted.
bool AdaptiveStep(float& factor, float limit, float& older, float& last, float& next);

/// Whether `a` is close to `b`: by `absolute` while |b| is below `switch_over`, else by `relative`.
/// Two values that are not given are close; one is not.
bool WithinTolerance(FloatValue a, FloatValue b, float relative, float switch_over, float absolute);

/// low <= value <= high. What is not given fails the test, or with `lenient` is not tested.
bool InRange(FloatValue value, FloatValue low, FloatValue high, bool lenient);

enum class Rounding : char { down = 'D', up = 'U', nearest = 'N' };

/// A multiple of `step`. Quotients are cut toward zero, and a value within 0.00001 steps of a multiple counts as it.
float RoundToStep(float value, float step, Rounding mode);

constexpr FloatValue FloatOrDefault(FloatValue value, FloatValue otherwise) {
  return given(value) ? value : otherwise;
}

/// The one that is fixed hands its value to the other, which becomes free; `first` wins when both are.
void ShareGivenValue(QualifiedValue& first, QualifiedValue& second);

constexpr bool EitherSet(QualifiedValue a, QualifiedValue b) {
  return a.given || b.given;
}
constexpr bool NeitherSet(QualifiedValue a, QualifiedValue b) {
  return !EitherSet(a, b);
}

}  // namespace hxplate
