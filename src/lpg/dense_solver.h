#pragma once
#include <array>

// Small dense linear systems in storage of fixed size. Rows and columns count from 0.

namespace lpg {

/// A square matrix that lies somewhere else, column by column.
struct MatrixView {
  double* cells;
  int width;  // rows that a column takes in storage
  double& operator()(int row, int column) const { return cells[column * width + row]; }
};

template <int N>
struct SquareMatrix {
  std::array<double, N * N> cells{};
  double& operator()(int row, int column) { return cells[column * N + row]; }
  double operator()(int row, int column) const { return cells[column * N + row]; }
  operator MatrixView() { return {cells.data(), N}; }
};

/// Replaces the leading n × n block of `a` by its factors, exchanging rows for the largest pivot. `pivots` gets n row
/// numbers. A singular matrix gives values that are not finite.
void factorise_matrix(int n, MatrixView a, int* pivots);
constexpr auto LPG057 = factorise_matrix;

/// Replaces `b` by the solution of a·x = b, with `a` and `pivots` as `factorise_matrix` left them.
void solve_factorised(int n, MatrixView a, const int* pivots, double* b);
constexpr auto LPG058 = solve_factorised;

enum class SymmetricOperation { factorise = 1, solve = 2 };

/// Symmetric system of which only the upper triangle is given; the lower one keeps the factors. No exchange of rows.
void solve_symmetric(int n, MatrixView a, double* b, SymmetricOperation operation);
constexpr auto LPG008 = solve_symmetric;

/// exp of `value` held within ±60.
double bounded_exponential(double value);
constexpr auto LPG068 = bounded_exponential;

/// `value` held within ±`bound`.
double bounded_value(double value, double bound);
constexpr auto LPG069 = bounded_value;

}  // namespace lpg
