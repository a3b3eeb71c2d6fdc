#pragma once
#include "lpg/component_data.h"
#include "lpg/methane.h"

// Viscosity and conductivity of the loaded mixture by corresponding states with methane.

namespace lpg {

/// Viscosity in mPa s and conductivity in mW/(m K) of a phase with mole fractions `x`.
void LPG017(const Fractions& x, double kelvin, double atmospheres, Side side, double& viscosity, double& conductivity);
constexpr auto find_transport_properties = LPG017;

/// How a mixture is mapped onto methane.
struct CorrespondingState {
  double temperature_ratio = 1, pressure_ratio = 1;  // of the critical values, mixture over methane
  double molar_mass = methane_molar_mass;            // g/mol
  double correction = 1;                             // of the viscosity
};

/// Viscosity in µP.
double LPG021(double atmospheres, double kelvin, const CorrespondingState& state, Side side);
constexpr auto corresponding_viscosity = LPG021;

/// How much the density changes the conductivity that comes from the molecules' inner energy.
constexpr double LPG035(double reduced_density) {
  return 1 + reduced_density * (0.053432 + reduced_density * (-0.030182 - reduced_density * 0.029725));
}
constexpr auto internal_conductivity_factor = LPG035;

}  // namespace lpg
