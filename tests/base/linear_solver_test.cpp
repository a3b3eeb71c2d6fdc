/*
 * Checks a solver for linear systems that returns 0 with the solution or 1 when no usable pivot is
 * left. Matrices are stored column by column, element (i, j) at `i + j * n`.
 */
#include "base/linear_solver.h"

#include <gtest/gtest.h>

#include <vector>

TEST(LinearSolver, solves_and_refuses) {
  // The zeros on the diagonal force an exchange of rows before the first division.
  const Double exchange[] = {0, 1, 1, 0}, b[] = {2, 3};
  Double x[2];
  EXPECT_EQ(base::solve_linear_system(exchange, b, x, 2, 2), 0);
  EXPECT_EQ(x[0], 3);
  EXPECT_EQ(x[1], 2);
  const Double zero_column[] = {1, 2, 0, 0}, tiny[] = {1e-13, 0, 0, 1e-13};
  EXPECT_EQ(base::solve_linear_system(zero_column, b, x, 2, 2), 1);
  EXPECT_EQ(base::solve_linear_system(tiny, b, x, 2, 2), 1) << "the limit of a pivot is absolute";
}

TEST(LinearSolver, leaves_the_matrix_and_takes_any_size) {
  for (const int n : {6, 60}) {
    // A chain of coolers: each unknown depends on its neighbours.
    std::vector<Double> a(std::size_t(n * n)), b(std::size_t(n), 1), x(std::size_t(n), 0);
    for (int i = 0; i < n; ++i) {
      // The diagonal of 2.5 outweighs its neighbours' sum of 2, so the system has a solution at
      // any size.
      for (int j = 0; j < n; ++j) a[std::size_t(i + j * n)] = i == j ? 2.5 : (i - j == 1 || j - i == 1 ? -1 : 0);
    }
    const auto before = a;
    ASSERT_EQ(base::solve_linear_system(a.data(), b.data(), x.data(), n, n), 0);
    EXPECT_EQ(a, before);
    for (int i = 0; i < n; ++i) {
      Double sum = 0;
      for (int j = 0; j < n; ++j) sum += a[std::size_t(i + j * n)] * x[std::size_t(j)];
      EXPECT_NEAR(sum, 1, 1e-12);
    }
  }
}
