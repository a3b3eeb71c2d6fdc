#pragma once
#include "lpg/component_data.h"

// Sums over the components of the loaded mixture.

namespace lpg {

/// Enthalpy (K), entropy and heat capacity of an ideal gas over the gas constant, counted from 0 °C.
struct IdealGas {
  double enthalpy, entropy, heat_capacity;
};

/// `c`: heat capacity over the gas constant as a cubic in K.
void find_ideal_gas_properties(double kelvin, const std::array<double, 4>& c, IdealGas& gas);
constexpr auto LPG007 = find_ideal_gas_properties;

/// Mean molar mass in g/mol; unchanged when the fractions are all 0.
void find_mean_molar_mass(const Fractions& x, double& molar_mass);
constexpr auto LPG009 = find_mean_molar_mass;

constexpr double pressure_in_pascals(double atmospheres) {
  return atmospheres * 101325;
}
constexpr auto LPG010 = pressure_in_pascals;

/// The cubic that `find_ideal_gas_properties` takes.
void find_heat_capacity_coefficients(const Fractions& x, std::array<double, 4>& c);
constexpr auto LPG025 = find_heat_capacity_coefficients;

}  // namespace lpg
