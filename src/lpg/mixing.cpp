/*
 * Sums the component data of LPG_MODEL_WORK over a composition, for the mean molar mass and the
 * heat capacity cubic, and integrates that cubic from 0 °C; the sums need a loaded model.
 */
#include "lpg/mixing.h"

#include <cmath>

#include "base/temperature.h"

namespace lpg {

void find_ideal_gas_properties(double kelvin, const std::array<double, 4>& c, IdealGas& gas) {
  constexpr double start = base::zero_celsius;
  const double t = kelvin;
  const auto enthalpy = [&](double at) { return at * (c[0] + at * (c[1] / 2 + at * (c[2] / 3 + at * c[3] / 4))); };
  // Integral of the cubic divided by T, without its c[0] term, which gives the logarithm below.
  const auto entropy = [&](double at) { return at * (c[1] + at * (c[2] / 2 + at * c[3] / 3)); };
  gas.heat_capacity = c[0] + t * (c[1] + t * (c[2] + t * c[3]));
  gas.enthalpy = enthalpy(t) - enthalpy(start);
  gas.entropy = c[0] * std::log(t / start) + entropy(t) - entropy(start);
}

void find_mean_molar_mass(const Fractions& x, double& molar_mass) {
  double sum = 0, mass = 0;
  for (int i = 0; i < LPG_MODEL_WORK.count; ++i) {
    sum += x[i];
    mass += x[i] * LPG_MODEL_WORK.molar_mass[i];
  }
  if (sum != 0) molar_mass = mass / sum;
}

void find_heat_capacity_coefficients(const Fractions& x, std::array<double, 4>& c) {
  constexpr double gas_constant = 8.314;
  c = {};
  // Nothing is divided by the total here, unlike the molar mass, so the fractions must already add
  // up to 1.
  for (int i = 0; i < LPG_MODEL_WORK.count; ++i)
    for (int k = 0; k < 4; ++k) c[k] += x[i] * LPG_MODEL_WORK.heat_capacity[i][k] / gas_constant;
}

}  // namespace lpg
