#pragma once
#include <array>

#include "base/types.h"

// The components that hydrocarbon mixtures are made of, and the mixture that is loaded.

namespace lpg {

inline constexpr int most_components = 15;

using Fractions = std::array<double, most_components>;

/// Which root of the equation of state a phase takes; the stable one has the lower Gibbs energy.
enum PhaseType : Int { vapour_root = -1, stable_root = 0, liquid_root = 1 };

/// One component of the data base; its entry number is its place, from 1.
struct Component {
  const char* name;             // up to 20 characters
  const char* formula;          // up to 8 characters
  double molar_mass;            // g/mol
  double critical_temperature;  // K
  double critical_pressure;     // bar
  double acentric_factor;
  double surface_tension;    // constant of the surface tension formula
  double conductivity;       // correction of the conductivity, 0 = none known
  double heat_capacity[4];   // ideal gas, J/(mol K): c1 + c2·T + c3·T² + c4·T³, T in K
  double enthalpy, entropy;  // of the ideal gas at 0 °C, kJ/kg and kJ/(kg K): liquid at 0 °C has 200 and 1
};

extern const std::array<Component, 35> LPG_COMPONENTS;

/// Entry numbers of those that other folders ask for.
namespace component {
constexpr Int nitrogen = 2, carbon_dioxide = 3, ammonia = 5, carbon_monoxide = 6, sulphur_dioxide = 7, methane = 8;
}

/// The loaded mixture. `load_mixture` writes it; the two levels are set in front of every call of `solve_phase`.
/// Temperatures in K, pressures in atm; volumes and attractions are divided by the gas constant.
struct ModelWork {
  int count = 0;
  double family = 0, delta1 = 0, delta2 = 1;  // (v + δ1·b)(v + δ2·b) of the cubic equation
  Fractions covolume{};                       // b, K/atm
  Fractions root_attraction{};                // √a at the critical point
  Fractions slope{};                          // of √a with √(T/Tc)
  Fractions inverse_root_temperature{};       // 1/√Tc
  Fractions critical_temperature{};           // K
  Fractions critical_pressure{};              // atm
  Fractions acentric_factor{};
  Fractions molar_mass{};    // g/mol
  Fractions conductivity{};  // correction of the conductivity
  // Interaction of each pair: upper triangle in row order with the diagonal.
  std::array<double, most_components*(most_components + 1) / 2> interaction{};
  std::array<std::array<double, 4>, most_components> heat_capacity{};
  Fractions enthalpy{}, entropy{};
  int fugacity_level = 0;    // 0 none, 1 ln φ, 2 with composition derivatives
  int derivative_level = 0;  // -2 pressure from volume, 0 none, 1 first, 2 second temperature derivatives
};
extern ModelWork LPG_MODEL_WORK;

}  // namespace lpg
