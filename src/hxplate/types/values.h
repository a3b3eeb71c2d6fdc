#pragma once
#include <array>
#include <cmath>
#include <stdexcept>
#include <string>

#include "base/temperature.h"

// Numbers that may be missing, and the few things that every part of the plate library counts by.
// Units: °C, K, Pa, kg/s, W, m, m², kg/m³, J/(kg K), W/(m K), mPa s, J/kg; fouling in m² K/W.

namespace hxplate {

using base::zero_celsius;

/// The marks of a missing value, as they stand in the transfer files.
inline constexpr float not_given = -1e35f;
inline constexpr int no_count = -32767;

using FloatValue = float;  ///< may be `not_given`
using ShortValue = int;    ///< may be `no_count`

/// An exact test, never a range: -9.9e34 is given.
constexpr bool given(float value) {
  return value != not_given;
}
constexpr bool given(double value) {
  return static_cast<float>(value) != not_given;
}
constexpr bool given(int count) {
  return count != no_count;
}

/// A value that the user may have fixed. What is not fixed may be overwritten by any default or computation.
struct QualifiedValue {
  FloatValue value = not_given;
  bool given = false;  ///< fixed by the user

  /// There is a value, fixed or computed.
  constexpr bool known() const { return value != not_given; }
  constexpr void Clear() { *this = {}; }
  /// Takes the user's value; `not_given` frees the holder.
  constexpr void Fix(FloatValue stated) { *this = {stated, stated != not_given}; }
  /// Takes a computed value, unless the user has fixed one.
  constexpr void Default(FloatValue computed) {
    if (!given) value = computed;
  }
};

/// Subscripts of everything that exists once per side.
inline constexpr int hot = 0, cold = 1;
inline constexpr int both_sides[] = {hot, cold};
constexpr int other_side(int side) {
  return 1 - side;
}

/// Subscripts of everything that exists once per end of a stream.
inline constexpr int inlet = 0, outlet = 1;
inline constexpr int both_ends[] = {inlet, outlet};

/// The vapour qualities that mark a single-phase state.
inline constexpr float subcooled_quality = -1.0f, superheated_quality = 2.0f;

/// A profile has eleven points; point 0 is the side's own inlet.
inline constexpr int point_count = 11, last_point = point_count - 1;
constexpr int end_point(int end) {
  return end == inlet ? 0 : last_point;
}
using Points = std::array<FloatValue, point_count>;

constexpr Points filled_points(float value) {
  Points points{};
  points.fill(value);
  return points;
}
inline constexpr Points no_points = filled_points(not_given);

/// What a check has found: 0 and no text when it passes. The codes only tell the checks of one step apart.
struct Finding {
  int code = 0;
  std::string text;

  explicit operator bool() const { return code != 0; }
};

/// An overflow or a division by zero. It ends a solve or a rating, and never leaves the library.
struct NumericError : std::runtime_error {
  NumericError() : std::runtime_error("numeric error") {}
};

/// Throws `NumericError` unless the value is a finite number.
inline void CheckFinite(double value) {
  if (!std::isfinite(value)) throw NumericError();
}

}  // namespace hxplate
