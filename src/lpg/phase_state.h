#pragma once
#include "base/temperature.h"
#include "lpg/methane.h"
#include "lpg/mixture_setup.h"

// Properties of one phase of the loaded mixture.

namespace lpg {

/// Units kJ/kg, kJ/(kg K), W/(m K), Pa s, m³/kg.
struct LpgState {
  double enthalpy = 0, entropy = 0, heat_capacity = 0, isochoric_heat_capacity = 0;
  double conductivity = 0, viscosity = 0, volume = 0;
  bool liquid = false;    // what kind of phase `stable_root` has found
  bool is_other = false;  // the phase that was asked for doesn't exist: these are the other one's values
};

/// State of the phase with mole fractions `x` at `kelvin` and `atmospheres`. The mixture must be loaded.
LpgState lpg_state(PhaseType phase, double kelvin, double atmospheres, const Fractions& x);

/// The same without conductivity and viscosity, in a quarter of the time.
LpgState thermal_state(PhaseType phase, double kelvin, double atmospheres, const Fractions& x);

using base::zero_celsius;
inline constexpr double pascals_per_atmosphere = 101325;

/// Properties of the slot's mixture as `find_phase_state` answers them, units as in `LpgState`.
struct PhaseProperties {
  Real enthalpy = 0, volume = 0, heat_capacity = 0, conductivity = 0, viscosity = 0;
};

/// Single-phase state of the slot's mixture at °C and Pa. Status 1: bad input or mixture, or only the other phase
/// exists there.
Status find_phase_state(Side phase, Real celsius, Real pressure, PhaseProperties& state);
constexpr auto QH0918 = find_phase_state;

/// Vapour enthalpy in kJ/kg of the slot's mixture at Pa and °C. Status as above.
Real vapour_enthalpy(Real pressure, Real celsius, Status& status);
constexpr auto QH0969 = vapour_enthalpy;

/// Liquid viscosity in Pa s of the slot's mixture at Pa and °C. Status as above.
Real liquid_viscosity(Real pressure, Real celsius, Status& status);
constexpr auto QH0972 = liquid_viscosity;

/// cp/cv at `kelvin` and `pressure` (Pa). 1.0 when there is none.
void find_isentropic_exponent(const Feed& feed, Side phase, double kelvin, double pressure, double& exponent);
constexpr auto LPG072 = find_isentropic_exponent;

}  // namespace lpg
