#pragma once
#include "refrig/common/state_phase.h"

// Complete refrigerant states for the exchanger calculations. Units as in refrig/properties/saturation.h, densities in
// kg/m³. Both work on the current medium slot, which must hold the fluid of the code, and store its surface tension
// there.

namespace refrig {

struct BothPhases {
  Real vapour_entropy = 0, liquid_entropy = 0;
  Real vapour_enthalpy = 0, liquid_enthalpy = 0;
  Real vapour_density = 0, liquid_density = 0;
  Real vapour_heat_capacity = 0, liquid_heat_capacity = 0;
  Real vapour_viscosity = 0, liquid_viscosity = 0;
  Real vapour_conductivity = 0, liquid_conductivity = 0;
};

/// Saturated vapour and liquid of one refrigerant. Give exactly one of these four values and leave the others 0.
struct SaturatedState : BothPhases {
  Real dew_temperature = 0, bubble_temperature = 0;
  Real dew_pressure = 0, bubble_pressure = 0;
};

/// What the two saturated states of a blend share.
enum class SaturationKind : Int { one_temperature = 0, one_pressure = 1 };

/// Completes `state` from the value given in it.
/// Status 1: no medium slot or no model for this code, 2: a property failed, 3: too close to the critical point.
void find_saturated_state(Int medium, SaturationKind kind, SaturatedState& state, Status& status);
constexpr auto QH1017 = find_saturated_state;

/// A state at `pressure` and one of temperature, enthalpy or entropy (the first of them that is not 0). A phase that
/// the state doesn't have comes back as the saturated one at this pressure.
struct StatePoint : BothPhases {
  Real pressure = 0;
  Real temperature = 0, enthalpy = 0, entropy = 0;
  Real molar_vapour_fraction = 0, mass_vapour_fraction = 0;
  Int phase = 0;  // a `StatePhase`
};

/// Completes `point`. Status 1: no medium slot, pressure not above 0 or no model for this code, 2: a property failed.
void find_state_point(Int medium, StatePoint& point, Status& status);
constexpr auto QH1018 = find_state_point;

}  // namespace refrig
