#pragma once
#include <algorithm>
#include <cstddef>

#include "base/arithmetic.h"

// Forms of the efficiency and torque curves.

namespace screw {

using base::polynomial;

/// Sum of c[5 i + j]·x^i·y^j, i and j 0 to 4.
constexpr double polynomial_5x5(const float (&c)[25], double x, double y) {
  double sum = 0;
  for (int i = 4; i >= 0; --i) {
    double row = 0;
    for (int j = 4; j >= 0; --j) row = row * y + c[5 * i + j];
    sum = sum * x + row;
  }
  return sum;
}

/// Sum of c[i][j]·x^i·y^j, i and j 0 to 4.
constexpr double polynomial_5x5(const float (&c)[5][5], double x, double y) {
  double sum = 0;
  for (int i = 4; i >= 0; --i) sum = sum * x + polynomial(c[i], y);
  return sum;
}

/// A general cubic in x and y. Its terms by degree: 1, x, y, x², y², x·y, x³, y³, x·y², x²·y.
template <class Coefficient, std::size_t N>
constexpr double cubic(const Coefficient (&c)[N], double x, double y) {
  static_assert(N >= 10);
  return c[0] + x * (c[1] + x * (c[3] + x * c[6])) + y * (c[2] + y * (c[4] + y * c[7])) +
         x * y * (c[5] + c[8] * y + c[9] * x);
}

/// Volumetric efficiency {a, b}: a - b·(ratio - 1), from such lines at condensing temperatures `step` apart, `first`
/// the lowest. Linear between them and beyond.
template <std::size_t N>
constexpr double line_grid(const float (&lines)[N][2], double first, double step, double tc, double ratio) {
  const double position = (tc - first) / step;
  const auto below = std::size_t(std::clamp(position, 0.0, double(N - 2)));
  const double excess = std::max(ratio - 1, 0.0);
  const double lower = lines[below][0] - lines[below][1] * excess;
  const double upper = lines[below + 1][0] - lines[below + 1][1] * excess;
  return lower + (position - double(below)) * (upper - lower);
}

}  // namespace screw
