#pragma once
#include "lpg/dense_solver.h"
#include "lpg/phase_split.h"

// Bubble points, dew points and the points between them by iteration. Status 0 converged, 1 not converged, 3 the two
// phases became the same or the steps swing. `TwoPhases` enters with its vapour fraction and the given value.

namespace lpg {

/// What is looked for while the other one is given.
enum class Sought : Int { pressure = 1, temperature = 2 };

/// Point of the feed `z` that has `point.vapour_fraction`. Status as above, 999 no estimate.
Status find_saturation_point(Sought sought, const Fractions& z, TwoPhases& point);
constexpr auto LPG061 = find_saturation_point;

/// What `estimate_by_wilson` estimates. The first two give both points at once, the others one value for the vapour
/// fraction, from a start value.
enum class WilsonMode : Int { pressures = 1, temperatures = 3, pressure = 4, temperature = 5 };

struct WilsonEstimate {
  double bubble = 0, dew = 0;  // atm or K
  Fractions log_ratio{};       // ln(y/x) of the last two modes
};

/// Estimate from critical points and acentric factors alone. Status 1: a temperature is not positive, or no
/// convergence.
Status estimate_by_wilson(WilsonMode mode, const Fractions& z, TwoPhases& point, WilsonEstimate& estimate);
constexpr auto LPG062 = estimate_by_wilson;

/// ln(y/x) after the same correlation.
Fractions wilson_ratios(double kelvin, double atmospheres);

/// Iterates the ratios y/x and the sought value with the equation of state, from the compositions in `point`.
/// `residual`: size of the last step.
Status iterate_equilibrium_ratios(Sought sought, const Fractions& z, int most_iterations, TwoPhases& point,
                                  double& residual);
constexpr auto LPG063 = iterate_equilibrium_ratios;

/// The same with the full matrix of derivatives, for a point that is close.
Status refine_saturation_point(Sought sought, const Fractions& z, int most_iterations, TwoPhases& point,
                               double& residual);
constexpr auto LPG066 = refine_saturation_point;

/// Newton system of a two-phase state. Unknowns: ln(y/x) of the n components, temperature, pressure, vapour fraction.
struct EquilibriumSystem {
  static constexpr int most_unknowns = most_components + 3;
  SquareMatrix<most_unknowns> matrix;
  std::array<double, most_unknowns> right{};
  double distance = 0;  // of the two phases; below 0.01 they are the same
  double vapour_compressibility = 0;
};

/// Fills the rows of equal fugacities and of the mass balance; the two rows behind them are left 0 for the caller.
void build_equilibrium_system(const Fractions& z, const TwoPhases& point, const Fractions& log_ratio,
                              EquilibriumSystem& system);

}  // namespace lpg
