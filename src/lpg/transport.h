#pragma once
#include "lpg/component_data.h"
#include "lpg/methane.h"

// Viscosity and conductivity of the loaded mixture by corresponding states with methane.

namespace lpg {

/// Viscosity in mPa s and conductivity in mW/(m K) of a phase with mole fractions `x`.
void find_transport_properties(const Fractions& x, double kelvin, double atmospheres, Side side, double& viscosity,
                               double& conductivity);
constexpr auto LPG017 = find_transport_properties;

/// How a mixture is mapped onto methane.
struct CorrespondingState {
  double temperature_ratio = 1, pressure_ratio = 1;  // of the critical values, mixture over methane
  double molar_mass = methane_molar_mass;            // g/mol
  double correction = 1;                             // of the viscosity
};

/// Viscosity in µP.
double corresponding_viscosity(double atmospheres, double kelvin, const CorrespondingState& state, Side side);
constexpr auto LPG021 = corresponding_viscosity;

/// How much the density changes the conductivity that comes from the molecules' inner energy.
constexpr double internal_conductivity_factor(double reduced_density) {
  return 1 + reduced_density * (0.053432 + reduced_density * (-0.030182 - reduced_density * 0.029725));
}
constexpr auto LPG035 = internal_conductivity_factor;

}  // namespace lpg
