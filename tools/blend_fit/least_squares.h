#pragma once
#include <cmath>
#include <span>
#include <utility>
#include <vector>

/// A weighted least-squares problem whose rows touch a few of many unknowns, solved by its normal equations. The
/// unknowns belong to variables scaled to about -1 to 1, and the sums run in extended precision: that is accurate
/// enough for polynomials of the fourth degree in two variables.
class LeastSquares {
 public:
  using Entry = std::pair<int, double>;  // unknown, factor

  explicit LeastSquares(int unknowns) : n(unknowns), matrix(std::size_t(n) * n), right(std::size_t(n)) {}

  void add_row(std::span<const Entry> entries, double value, double weight) {
    const long double w = static_cast<long double>(weight) * weight;
    for (const auto& [i, a] : entries) {
      right[std::size_t(i)] += w * a * value;
      for (const auto& [j, b] : entries) at(i, j) += w * a * b;
    }
  }

  /// Unknowns that no row touches come out as 0.
  std::vector<double> solve() {
    for (int i = 0; i < n; ++i)
      if (at(i, i) == 0) at(i, i) = 1;
    for (int i = 0; i < n; ++i) {  // Cholesky: the lower triangle becomes the factor
      for (int j = 0; j <= i; ++j) {
        long double sum = at(i, j);
        for (int k = 0; k < j; ++k) sum -= at(i, k) * at(j, k);
        at(i, j) = i == j ? std::sqrt(sum) : sum / at(j, j);
      }
    }
    for (int i = 0; i < n; ++i) {
      for (int k = 0; k < i; ++k) right[std::size_t(i)] -= at(i, k) * right[std::size_t(k)];
      right[std::size_t(i)] /= at(i, i);
    }
    for (int i = n - 1; i >= 0; --i) {
      for (int k = i + 1; k < n; ++k) right[std::size_t(i)] -= at(k, i) * right[std::size_t(k)];
      right[std::size_t(i)] /= at(i, i);
    }
    return {right.begin(), right.end()};
  }

 private:
  long double& at(int i, int j) { return matrix[std::size_t(i) * n + j]; }

  int n;
  std::vector<long double> matrix, right;
};
