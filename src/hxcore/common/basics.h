#pragma once
#include <algorithm>
#include <array>
#include <cmath>

#include "base/arithmetic.h"
#include "base/temperature.h"

// The few words that every part of the channel model uses. Units: °C, bar, kg, m, s, W, J, Pa s; gradients in Pa/m.

namespace hxcore {

/// Side 1 (as a rule the hot one) and side 2 as indexes.
inline constexpr int side1 = 0, side2 = 1;
inline constexpr std::array both_sides = {side1, side2};
constexpr int other_side(int side) {
  return 1 - side;
}

template <class T>
using BySide = std::array<T, 2>;

using base::zero_celsius;
inline constexpr double gravity = 9.81;  // m/s², as the correlations were fitted
inline constexpr double bar_per_pascal = 1e-5, bar_per_kilopascal = 0.01, kilo = 1000;

using base::square;

constexpr double mean(double a, double b) {
  return (a + b) / 2;
}
constexpr double limited_quality(double quality) {
  return std::clamp(quality, 0.0, 1.0);
}
constexpr bool is_wet(double quality) {
  return quality > 0 && quality < 1;
}

/// The whole part of a value from a file, which may lie beyond all whole numbers.
inline int whole(double value) {
  return std::isnan(value) ? 0 : int(std::clamp(value, -1e9, 1e9));
}

}  // namespace hxcore
