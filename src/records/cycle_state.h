#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Properties of the refrigerant around the cycle, and the status of each property call.

namespace records {

/// cycle_state.value
struct CycleValues {
  Real evaporating_pressure = 0;
  Real evaporating_vapour_volume = 0;
  Real evaporating_vapour_enthalpy = 0;
  Real suction_pressure = 0;
  Real suction_volume = 0;
  Real suction_enthalpy = 0;
  Real suction_heat_capacity = 0;
  Real suction_conductivity = 0;
  Real suction_viscosity = 0;
  Real discharge_pressure = 0;
  Real isentropic_temperature = 0;
  Real isentropic_volume = 0;
  Real isentropic_enthalpy = 0;
  Real suction_entropy = 0;
  Real discharge_heat_capacity = 0;
  Real discharge_conductivity = 0;
  Real discharge_viscosity = 0;
  Real condensing_pressure = 0;
  Real condensing_vapour_enthalpy = 0;
  Real condensing_pressure_copy = 0;
  Real condensing_liquid_enthalpy = 0;
  Real liquid_volume = 0;
  Real liquid_enthalpy = 0;
  Real liquid_heat_capacity = 0;
  Real liquid_conductivity = 0;
  Real liquid_viscosity = 0;
  Real mixture_value = 0;
  Real evaporating_bubble_copy = 0;
  Real evaporating_liquid_volume = 0;
  Real evaporating_liquid_enthalpy = 0;
  Real evaporating_liquid_heat_capacity = 0;
  Real evaporating_liquid_conductivity = 0;
  Real evaporating_liquid_viscosity = 0;
  Real refrigerating_effect = 0;
  Real latent_heat = 0;
  Real flash_fraction = 0;
  Real saturation_slope = 0;
  Real condensing_bubble = 0;
  Real condensing_dew = 0;
  Real evaporating_bubble = 0;
  Real evaporating_dew = 0;
  Real reserved_42[2] = {};
};
static_assert(std::is_trivially_copyable_v<CycleValues>);
static_assert(sizeof(CycleValues) == 172);
static_assert(offsetof(CycleValues, liquid_volume) == 84);
static_assert(offsetof(CycleValues, reserved_42) == 164);

/// cycle_state
struct CycleState {
  Int member_status[7][8] = {};  // status of every property call
  CycleValues value;
};
static_assert(std::is_trivially_copyable_v<CycleState>);

extern CycleState cycle_state;

}  // namespace records
