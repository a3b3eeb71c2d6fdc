#pragma once
#include <cstddef>

// Polynomials of the efficiency and torque curves.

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

}  // namespace screw
