#pragma once
#include "lpg/component_data.h"

// Sums over the components of the loaded mixture.

namespace lpg {

/// Enthalpy (K), entropy and heat capacity of an ideal gas over the gas constant, counted from 0 °C.
struct IdealGas {
  double enthalpy, entropy, heat_capacity;
};

/// `c`: heat capacity over the gas constant as a cubic in K.
void LPG007(double kelvin, const std::array<double, 4>& c, IdealGas& gas);
constexpr auto find_ideal_gas_properties = LPG007;

/// Mean molar mass in g/mol; unchanged when the fractions are all 0.
void LPG009(const Fractions& x, double& molar_mass);
constexpr auto find_mean_molar_mass = LPG009;

constexpr double LPG010(double atmospheres) {
  return atmospheres * 101325;
}
constexpr auto pressure_in_pascals = LPG010;

/// The cubic that `find_ideal_gas_properties` takes.
void LPG025(const Fractions& x, std::array<double, 4>& c);
constexpr auto find_heat_capacity_coefficients = LPG025;

}  // namespace lpg
