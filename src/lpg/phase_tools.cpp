/*
 * Helpers for calculations with two phases and for iterations over compositions: they sort the
 * phases by density, correct the cubic's volume, speed up a converging sequence and correct a
 * symmetric matrix. They don't call each other. Except for order_phases they take the number of
 * components from LPG_MODEL_WORK, so the model must match the arrays passed in.
 */
#include "lpg/phase_tools.h"

#include <cmath>
#include <utility>

namespace lpg {

void order_phases(TwoPhases& phases, PhaseWeights& weights) {
  // At equal temperature and pressure the density is proportional to molar mass over
  // compressibility, so this ratio is enough. With 44 / 0.9 = 49 for the liquid and 50 / 0.1 = 500
  // for the vapour the two change places, and a vapour fraction of 0.3 becomes 0.7.
  const double liquid = weights.liquid_molar_mass / weights.liquid_compressibility;
  const double vapour = weights.vapour_molar_mass / weights.vapour_compressibility;
  if (!(liquid < vapour)) return;
  phases.vapour_fraction = 1 - phases.vapour_fraction;
  std::swap(phases.liquid, phases.vapour);
  std::swap(weights.liquid_compressibility, weights.vapour_compressibility);
  std::swap(weights.liquid_molar_mass, weights.vapour_molar_mass);
}

void translate_volume(double atmospheres, double kelvin, const Fractions& x, double& volume, double& compressibility) {
  constexpr double gas_constant = 82.06;  // cm³ atm/(mol K)
  const auto& model = LPG_MODEL_WORK;
  for (int i = 0; i < model.count; ++i) {
    // Volume shift after Péneloux with an estimated Rackett factor. An acentric factor of 0.15
    // gives 0.2774 and a bracket of 0.0069; at 370 K and 42 atm critical that takes 5 cm³/mol off
    // the volume.
    const double rackett = 0.29056 - 0.08775 * model.acentric_factor[i];
    volume -=
        x[i] * (0.12 - 0.40768 * rackett) * gas_constant * model.critical_temperature[i] / model.critical_pressure[i];
  }
  compressibility = atmospheres * volume / (gas_constant * kelvin);
}

void extrapolate_iterates(std::span<Fractions> iterates, const Fractions& weights) {
  constexpr int most_differences = 6;
  // Three iterates give two differences and one unknown, the least that can be extrapolated. Other
  // counts outside 3 to 7 leave the iterates untouched.
  const int n = LPG_MODEL_WORK.count, differences = int(iterates.size()) - 1, unknowns = differences - 1;
  if (unknowns < 1 || differences > most_differences) return;

  // The combination of the differences that is smallest marks the limit.
  SquareMatrix<most_differences> products;
  for (int j = 0; j < differences; ++j)
    for (int k = j; k < differences; ++k)
      for (int i = 0; i < n; ++i)
        products(j, k) += weights[i] * (iterates[j + 1][i] - iterates[j][i]) * (iterates[k + 1][i] - iterates[k][i]);
  // The last difference has the fixed share 1, which is why the sum starts at 1; the others are
  // solved for by least squares.
  double shares[most_differences], sum = 1;
  for (int j = 0; j < unknowns; ++j) shares[j] = -products(j, unknowns);
  solve_symmetric(unknowns, products, shares, SymmetricOperation::factorise);
  solve_symmetric(unknowns, products, shares, SymmetricOperation::solve);
  for (int j = 0; j < unknowns; ++j) sum += shares[j];
  // Without a usable sum there is no limit, and the last iterate stays as it is.
  if (sum == 0 || !std::isfinite(sum)) return;

  Fractions& last = iterates.back();
  for (int i = 0; i < n; ++i) {
    // For one component with the iterates 0, 1 and 1.5 the share is -0.5 and the sum 0.5, so (1.5
    // - 0.5) / 0.5 = 2, the limit of that series.
    for (int j = 0; j < unknowns; ++j) last[i] += shares[j] * iterates[j + 1][i];
    last[i] /= sum;
  }
}

void project_rank_two(MatrixView m, const Fractions& b, const Fractions& c, const Fractions& d, Fractions& e,
                      ProjectionMode mode) {
  const int n = LPG_MODEL_WORK.count;
  const auto product = [n](const Fractions& u, const Fractions& v) {
    double sum = 0;
    for (int i = 0; i < n; ++i) sum += u[i] * v[i];
    return sum;
  };
  const auto times_matrix = [&](const Fractions& v, int row) {
    double sum = 0;
    for (int j = 0; j < n; ++j) sum += m(row, j) * v[j];
    return sum;
  };

  // For a vector the matrix counts as the identity, so b is its own image and m isn't read.
  Fractions image = b;
  if (mode == ProjectionMode::of_matrix)
    for (int i = 0; i < n; ++i) image[i] = times_matrix(b, i);
  // The product of c and b must not be 0. With half chosen this way the corrected matrix maps b
  // exactly onto c: for one component with m = 2, b = 1 and c = 3, e becomes -1/6 and m becomes 2
  // + 0.5 + 0.5 = 3.
  const double scale = product(c, b), half = (product(image, b) / scale + 1) / 2;
  // This overwrites e while c and d are still needed, so e must be a different array from both.
  for (int i = 0; i < n; ++i) e[i] = (image[i] - half * c[i]) / scale;

  if (mode == ProjectionMode::of_vector) {
    // Both products are taken before the loop, which replaces e element by element.
    const double along_e = product(e, d), along_c = product(c, d);
    for (int i = 0; i < n; ++i) e[i] = d[i] - along_e * c[i] - along_c * e[i];
    return;
  }
  // Starts at j = i and writes both halves at once; running over all j would correct each pair
  // twice.
  for (int i = 0; i < n; ++i)
    for (int j = i; j < n; ++j) m(i, j) = m(j, i) = m(i, j) - c[j] * e[i] - c[i] * e[j];
  for (int i = 0; i < n; ++i) e[i] = times_matrix(d, i);
}

}  // namespace lpg
