#pragma once
#include "base/types.h"

namespace base {

/// Solves A x = b for `n` unknowns. `a` is stored by columns, `rows` elements each, and stays unchanged.
/// Status 1: singular (a pivot below 1e-12), x is not valid.
Status solve_linear_system(const Double* a, const Double* b, Double* x, int rows, int n);
constexpr auto QH0468 = solve_linear_system;

}  // namespace base
