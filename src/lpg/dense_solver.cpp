/*
 * Solves small dense systems in place in two stages, first factors and then substitution, so that
 * one factorisation can serve several right-hand sides; two helpers keep numbers within bounds.
 */
#include "lpg/dense_solver.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace lpg {

void factorise_matrix(int n, MatrixView a, int* pivots) {
  for (int k = 0; k < n - 1; ++k) {
    int pivot = k;
    for (int row = k + 1; row < n; ++row)
      if (std::abs(a(row, k)) > std::abs(a(pivot, k))) pivot = row;
    pivots[k] = pivot;
    if (pivot != k)
      for (int column = k; column < n; ++column) std::swap(a(k, column), a(pivot, column));
    for (int row = k + 1; row < n; ++row) a(row, k) /= -a(k, k);
    for (int column = k + 1; column < n; ++column)
      for (int row = k + 1; row < n; ++row) a(row, column) += a(row, k) * a(k, column);
  }
  pivots[n - 1] = n - 1;
}

void solve_factorised(int n, MatrixView a, const int* pivots, double* b) {
  for (int k = 0; k < n - 1; ++k) {
    // Each exchange must directly precede its elimination step: factorise_matrix swaps from column
    // k onwards and leaves earlier multipliers where they were. The multipliers are stored
    // negated, hence the addition below.
    std::swap(b[k], b[pivots[k]]);
    for (int row = k + 1; row < n; ++row) b[row] += a(row, k) * b[k];
  }
  for (int k = n - 1; k >= 0; --k) {
    for (int column = k + 1; column < n; ++column) b[k] -= a(k, column) * b[column];
    b[k] /= a(k, k);
  }
}

void solve_symmetric(int n, MatrixView a, double* b, SymmetricOperation operation) {
  if (operation == SymmetricOperation::factorise) {
    for (int k = 0; k < n; ++k)
      for (int row = k + 1; row < n; ++row) {
        a(row, k) = a(k, row) / a(k, k);
        for (int column = row; column < n; ++column) a(row, column) -= a(row, k) * a(k, column);
      }
    return;
  }
  for (int k = 0; k < n; ++k)
    for (int row = k + 1; row < n; ++row) b[row] -= a(row, k) * b[k];
  // The lower triangle holds multipliers already divided by the pivot, so b[k] is divided first
  // and then corrected with column k read as a row.
  for (int k = n - 1; k >= 0; --k) {
    b[k] /= a(k, k);
    for (int column = k + 1; column < n; ++column) b[k] -= a(column, k) * b[column];
  }
}

double bounded_exponential(double value) {
  return std::exp(std::clamp(value, -60.0, 60.0));
}

double bounded_value(double value, double bound) {
  return value > bound ? bound : value < -bound ? -bound : value;
}

}  // namespace lpg
