#pragma once

namespace batch {

/// The values that an input may have, and what replaces any other.
template <class Number>
struct Range {
  Number lowest, highest, fallback;

  Number admit(Number value) const { return value >= lowest && value <= highest ? value : fallback; }
};

template <class Number>
void keep_within(Number& value, Range<Number> range) {
  value = range.admit(value);
}

}  // namespace batch
