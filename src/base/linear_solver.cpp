#include "base/linear_solver.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace base {
namespace {

constexpr Double smallest_pivot = 1e-12;
constexpr int most_unknowns_on_stack = 40;

Status eliminate(Double* work, Double* x, int n) {
  const auto at = [&](int row, int column) -> Double& { return work[row + column * n]; };
  for (int k = 0; k < n; ++k) {
    int pivot = k;
    for (int row = k + 1; row < n; ++row) {
      if (std::abs(at(row, k)) > std::abs(at(pivot, k))) pivot = row;
    }
    // Written so that a matrix with an element that is not a number is refused too.
    if (!(std::abs(at(pivot, k)) >= smallest_pivot)) return 1;
    if (pivot != k) {
      for (int column = 0; column < n; ++column) std::swap(at(pivot, column), at(k, column));
      std::swap(x[pivot], x[k]);
    }
    for (int row = 0; row < n; ++row) {
      if (row == k) continue;
      const Double factor = -at(row, k) / at(k, k);
      for (int column = 0; column < n; ++column) at(row, column) += factor * at(k, column);
      x[row] += factor * x[k];
    }
  }
  for (int row = 0; row < n; ++row) x[row] /= at(row, row);
  return 0;
}

}  // namespace

Status solve_linear_system(const Double* a, const Double* b, Double* x, int rows, int n) {
  // Room on the stack for the systems that occur, so that a rating loop takes no memory; larger ones take it.
  Double room[most_unknowns_on_stack * most_unknowns_on_stack];
  std::vector<Double> larger_room;
  Double* work = room;
  if (n > most_unknowns_on_stack) {
    larger_room.resize(std::size_t(n) * std::size_t(n));
    work = larger_room.data();
  }
  for (int column = 0; column < n; ++column) std::copy_n(a + column * rows, n, work + column * n);
  std::copy_n(b, n, x);
  return eliminate(work, x, n);
}

}  // namespace base
