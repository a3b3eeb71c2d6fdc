#pragma once
#include <algorithm>
#include <cstddef>

// Forms of the efficiency and torque curves.

namespace screw {

/// Sum of c[i]·x^i.
template <class Coefficient, std::size_t N>
constexpr double polynomial(const Coefficient (&c)[N], double x) {
  double sum = 0;
  for (std::size_t i = N; i-- > 0;) sum = sum * x + c[i];
  return sum;
}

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
