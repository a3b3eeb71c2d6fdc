#pragma once
#include <initializer_list>
#include <iterator>

namespace kesto {

/// The coefficients by rising power.
constexpr double polynomial(double x, std::initializer_list<double> coefficients) {
  double sum = 0;
  for (auto c = std::rbegin(coefficients); c != std::rend(coefficients); ++c) sum = sum * x + *c;
  return sum;
}

}  // namespace kesto
