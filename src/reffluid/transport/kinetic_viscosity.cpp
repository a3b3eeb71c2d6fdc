/*
 * Computes viscosities from molecular sizes, masses and interaction energies: for a dilute gas, a
 * dilute mixture and dense hard spheres. Both mixture calculations fill a matrix of pair
 * contributions, pass it to `solve` and sum the solution with weights. The dilute functions read
 * `corresponding_states_transport`, which must be filled first. Slots count from 1 while matrices
 * and compositions count from 0, hence the shifts by one.
 */
#include "reffluid/transport/kinetic_viscosity.h"

#include <algorithm>
#include <cmath>

#include "base/linear_solver.h"
#include "reffluid/common/transport_state.h"

namespace reffluid {
namespace {

constexpr double dilute_gas_factor = 0.026692;  // µPa·s with g/mol, K and nm
// Volume of a sphere of diameter 1; times number density and cubed diameter it gives the filled
// share of space.
constexpr double sixth_of_pi = 0.523598776;

using PairMatrix = std::array<std::array<double, max_components>, max_components>;

/// Solves Σ_k matrix[k][i]·y[k] = right[i] for `n` unknowns.
Composition solve(int n, const PairMatrix& matrix, const Composition& right) {
  Composition y{};
  // The stride is `max_components`, not `n`, because the unused tail of each row still lies in
  // memory. Entries of `y` beyond `n` stay zero.
  base::solve_linear_system(matrix[0].data(), right.data(), y.data(), max_components, n);
  return y;
}

/// Reduced collision integral: (1, 1) for diffusion, every other pair for viscosity.
double reduced_collision_integral(int l, int s, double t) {  // OMEGAS
  // `t` is the temperature divided by the pair's energy parameter. The exponentials matter at low
  // values and die out at high ones, leaving the power law; for viscosity, `t` = 1 gives about
  // 1.59.
  if (l == 1 && s == 1) {
    return 1.06036 / std::pow(t, 0.1561) + 0.193 * std::exp(-0.47635 * t) + 1.03587 * std::exp(-1.52996 * t) +
           1.76474 * std::exp(-3.89411 * t);
  }
  return 1.16145 / std::pow(t, 0.14874) + 0.52487 * std::exp(-0.7732 * t) + 2.16178 * std::exp(-2.43787 * t);
}

/// Reduced viscosity of `n` kinds of dense hard spheres: `packing` density, `d` pair diameters, `m` masses.
double hard_sphere_viscosity(int n, double packing, const PairMatrix& d, const Composition& m,
                             const Composition& x) {  // ENSKOG
  const auto size = std::size_t(n);
  const double a = sixth_of_pi * packing;
  double surface = 0, free_volume = 1;
  for (std::size_t i = 0; i < size; ++i) {
    surface += a * x[i] * d[i][i] * d[i][i];
    free_volume -= a * x[i] * d[i][i] * d[i][i] * d[i][i];
  }
  PairMatrix contact{}, share{}, friction{}, weight{};
  for (std::size_t i = 0; i < size; ++i) {
    for (std::size_t j = 0; j < size; ++j) {
      const double r = d[i][i] * d[j][j] / (d[i][i] + d[j][j]);
      const double b = 4 * sixth_of_pi * packing * d[i][j] * d[i][j] * d[i][j];
      // The pair's contact value already multiplied by `b`. It divides by the cube of the free
      // volume, so the spheres must leave some space unfilled.
      contact[i][j] = (free_volume * free_volume + 3 * r * surface * free_volume + 2 * r * r * surface * surface) * b /
                      (free_volume * free_volume * free_volume);
      share[i][j] = m[j] / (m[i] + m[j]);
      friction[i][j] = std::sqrt(2 * m[i] * m[j] / (m[i] + m[j])) * b / (d[i][j] * d[i][j]);
      // `contact` and `friction` both carry the factor `b`, so `packing` must be above zero for
      // this quotient to exist.
      weight[i][j] = contact[i][j] * x[j] * share[i][j] * share[i][j] / friction[i][j];
    }
  }
  Composition right{};
  double collisional = 0;
  for (std::size_t i = 0; i < size; ++i) {
    double sum = 0;
    for (std::size_t j = 0; j < size; ++j) {
      sum += share[i][j] * x[j] * contact[i][j];
      collisional += x[i] * friction[i][j] * x[j] * contact[i][j];
    }
    right[i] = (0.8 * sum + 1) * x[i];
  }
  PairMatrix matrix{};
  for (std::size_t i = 0; i < size; ++i) {
    for (std::size_t k = 0; k < size; ++k) {
      const double w = m[i] / (3 * m[k]);
      // For k = i both lines hit the same element: `w` is 1/3, and 8/3 - 2/3 leaves 4·x·weight on
      // the diagonal.
      matrix[i][i] += 2 * x[i] * weight[i][k] * (1 + 5 * w);
      matrix[k][i] -= 2 * x[i] * weight[i][k] * 2 * w;
    }
  }
  const Composition y = solve(n, matrix, right);
  double result = 8 * collisional / 13.089969400000001;  // 25 times a sixth of pi
  // `right` serves twice, as right-hand side and as weight of the solution. For one kind of mass
  // and diameter 1 the total tends to 1 as the packing goes to zero.
  for (std::size_t i = 0; i < size; ++i) result += y[i] * right[i];
  return result;
}

}  // namespace

// With molar mass 40, sigma 0.34 and `lj_epsk` 150 at 300 K, the reduced temperature is 2, the
// integral about 1.18 and the result about 21.5 µPa·s.
double kinetic_viscosity(int slot, double t) {
  const CorrespondingStatesTransport& gas = corresponding_states_transport[slot];
  return dilute_gas_factor * std::sqrt(fluid_state.fluid[slot].molar_mass * t) /
         (gas.lj_sigma * gas.lj_sigma * reduced_collision_integral(2, 2, t / gas.lj_epsk));
}

double kinetic_mixture_viscosity(double t, const Composition& x) {
  const int n = fluid_state.ncomp;
  const auto mass = [](int i) { return fluid_state.fluid[i].molar_mass; };
  PairMatrix reduced_mass{}, viscosity{}, diffusion{};
  for (int i = 1; i <= n; ++i) {
    for (int k = 1; k <= n; ++k) {
      const auto& a = corresponding_states_transport[i];
      const auto& b = corresponding_states_transport[k];
      const auto row = std::size_t(i - 1), column = std::size_t(k - 1);
      // Unlike pairs take the arithmetic mean of the sizes and the geometric mean of the energies.
      // For i = k this mass is the component's own, so the diagonal of `viscosity` equals
      // `kinetic_viscosity`.
      const double m = 2 * mass(i) * mass(k) / (mass(i) + mass(k));
      const double sigma = (a.lj_sigma + b.lj_sigma) / 2;
      const double t_reduced = t / std::sqrt(a.lj_epsk * b.lj_epsk);
      const double q = std::sqrt(m * t) / (sigma * sigma);
      reduced_mass[row][column] = m;
      viscosity[row][column] = dilute_gas_factor * q / reduced_collision_integral(2, 2, t_reduced);
      diffusion[row][column] = 0.3203 * q / reduced_collision_integral(1, 1, t_reduced);
    }
  }
  PairMatrix matrix{};
  for (int i = 0; i < n; ++i) {
    for (int j = 0; j < n; ++j) {
      double sum = 0;
      for (int k = 0; k < n; ++k) {
        const auto row = std::size_t(i), column = std::size_t(k);
        const double m = reduced_mass[row][column];
        sum += x[column] * m * m *
               (((i == j) + (j == k)) / (2 * viscosity[row][column]) +
                ((i == j) - (j == k)) * mass(j + 1) / (mass(k + 1) * diffusion[row][column]));
      }
      // Stored with the unknown first and the equation second, as `solve` expects. With a single
      // component the sum is m²/viscosity, the element 1/viscosity, and the result is that
      // component's own viscosity.
      matrix[std::size_t(j)][std::size_t(i)] = sum / (mass(i + 1) * mass(j + 1));
    }
  }
  // Five ones serve up to five components; a larger `max_components` would need more of them.
  const Composition y = solve(n, matrix, {1, 1, 1, 1, 1});
  double result = 0;
  for (std::size_t i = 0; i < std::size_t(n); ++i) result += x[i] * y[i];
  return result;
}

// Evaluates the hard-sphere formula twice, for the real set of spheres and for one averaged kind,
// and returns the difference, so that only the effect of unequal sizes and masses remains.
double hard_sphere_excess_viscosity(double t, double density, const Composition& x, const Composition& h) {
  const auto n = std::size_t(fluid_state.ncomp);
  const auto mass = [](std::size_t i) { return fluid_state.fluid[int(i) + 1].molar_mass; };
  // The last component is the measure of masses and diameters.
  const double reference_mass = mass(n - 1);
  const auto diameter = [&](std::size_t i) { return std::cbrt(200 * h[i] / 1.8418333999999998); };
  const double reference_diameter = diameter(n - 1);
  Composition m{}, shares{};
  PairMatrix d{};
  for (std::size_t i = 0; i < n; ++i) {
    m[i] = mass(i) / reference_mass;
    // An absent component would multiply its whole equation by zero and make the matrix singular,
    // so it keeps a trace.
    shares[i] = x[i] <= 0 ? 1.0e-8 : x[i];
    for (std::size_t j = 0; j < n; ++j) d[i][j] = (diameter(i) + diameter(j)) / reference_diameter / 2;
  }

  // One kind of sphere that fills the same volume and drags as much.
  double volume = 0, drag = 0;
  for (std::size_t i = 0; i < n; ++i) {
    for (std::size_t j = 0; j < n; ++j) {
      const double cube = shares[i] * shares[j] * d[i][j] * d[i][j] * d[i][j];
      volume += cube;
      drag += cube * d[i][j] * std::sqrt(m[i] * m[j] / (m[i] + m[j]));
    }
  }
  const double size = std::cbrt(volume), ratio = drag / (volume * size);
  // For identical spheres `volume` is 1 and `drag` is the root of 1/2, so the reference mass comes
  // back and the excess is zero.
  const double equivalent_mass = 2 * reference_mass * ratio * ratio;
  const double equivalent_diameter = reference_diameter * size;

  const auto viscosity = [&](double mass, double diameter, int kinds, const PairMatrix& d, const Composition& m,
                             const Composition& x) {
    const double packing = 0.0006023 * density * diameter * diameter * diameter;
    return dilute_gas_factor * std::sqrt(mass * t) / (diameter * diameter) *
           hard_sphere_viscosity(kinds, packing, d, m, x);
  };
  const double mixture = viscosity(reference_mass, reference_diameter, int(n), d, m, shares);
  // Being its own measure, the single kind has reduced diameter, mass and share 1.
  const double equivalent = viscosity(equivalent_mass, equivalent_diameter, 1, {{{1}}}, {1}, {1});
  return std::max(mixture - equivalent, 0.0);
}

}  // namespace reffluid
