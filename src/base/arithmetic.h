#pragma once
#include <initializer_list>
#include <iterator>

namespace base {

constexpr double square(double x) {
  return x * x;
}

/// Sum of c[i]·x^i: the coefficients begin with the constant term. They may be an array, a span or a list in braces.
template <class Coefficients = std::initializer_list<double>>
constexpr double polynomial(const Coefficients& c, double x) {
  double sum = 0;
  for (auto term = std::rbegin(c); term != std::rend(c); ++term) sum = sum * x + *term;
  return sum;
}

}  // namespace base
