#pragma once
#include <limits>

namespace reffluid {

/// The reduced residual Helmholtz energy αr = ar/(R T) and its partial derivatives at one state: `d10` is ∂αr/∂τ,
/// `d02` is ∂²αr/∂δ² with τ = T_red/T and δ = D/D_red, not multiplied by powers of τ or δ.
struct HelmholtzDerivatives {
  double d00 = 0, d01 = 0, d02 = 0, d03 = 0;
  double d10 = 0, d11 = 0, d20 = 0;
};

/// Below this reduced density a fluid counts as an ideal gas: all residual values are 0.
constexpr double ideal_gas_delta = 1e-10;

/// What a slot without a known equation of state answers: values that nobody takes for a result.
constexpr HelmholtzDerivatives unknown_equation = {-9.99e99, -9.99e99, -9.99e99, -9.99e99,
                                                   -9.99e99, -9.99e99, -9.99e99};

/// Equals no temperature or density: nothing has been evaluated yet.
constexpr double no_state = std::numeric_limits<double>::quiet_NaN();

struct ReducingPoint {
  double t = 0, d = 0;
};

struct CriticalPoint {
  double t = 0, p = 0, d = 0;
};

}  // namespace reffluid
