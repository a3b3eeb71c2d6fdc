/*
 * Evaluates polynomials by Horner's rule, from the highest power down.
 */
#pragma once
#include <initializer_list>
#include <span>

namespace hxplate {

/// The coefficients begin with the constant term.
constexpr double polynomial(std::span<const double> coefficients, double x) {
  // For {1, 2, 3} at x = 2 the sum runs 3, 8, 17. Without coefficients it stays 0.
  double sum = 0;
  for (auto coefficient = coefficients.rbegin(); coefficient != coefficients.rend(); ++coefficient)
    sum = sum * x + *coefficient;
  return sum;
}

constexpr double polynomial(std::initializer_list<double> coefficients, double x) {
  return polynomial(std::span(coefficients.begin(), coefficients.size()), x);
}

}  // namespace hxplate
