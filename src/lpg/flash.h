#pragma once
#include "lpg/saturation.h"

namespace lpg {

enum class FlashMode : Int { pressure_temperature = 1, pressure_enthalpy = 2, pressure_entropy = 3 };

enum FlashPhase : Int { flash_vapour = 0, flash_liquid = 1, flash_two_phase = 2 };

/// Pressure and one more value enter, the others come back.
struct FlashState {
  double pressure = 0;     // Pa
  double temperature = 0;  // K
  double enthalpy = 0;     // kJ/kg
  double entropy = 0;      // kJ/(kg K)
  Int phase = flash_vapour;
  double vapour_fraction = 0;  // molar
  double vapour_mass_fraction = 0;
};

/// State of a mixture at a pressure and a temperature, enthalpy or entropy. Status 1 bad input, 2 no convergence.
Status flash_mixture(const Feed& feed, FlashMode mode, FlashState& state, LpgPhases& phases);
constexpr auto QH0917 = flash_mixture;

}  // namespace lpg
