#pragma once
#include <algorithm>

#include "records/cycle_state.h"
#include "records/screw_package_options.h"
#include "records/stage_data.h"

namespace records {

/// Keeps the corners of a rated stage's cycle in the pressure-enthalpy diagram: enthalpy, then pressure of each.
inline void store_cycle_points(Stage stage, const StageCycleRecord& cycle) {
  const auto& state = cycle_state.value;
  const Double points[] = {state.evaporating_vapour_enthalpy,
                           state.evaporating_pressure,
                           cycle.suction_enthalpy,
                           cycle.suction_pressure,
                           cycle.isentropic_enthalpy,
                           cycle.adiabatic_enthalpy,
                           cycle.discharge_enthalpy,
                           cycle.discharge_pressure,
                           state.condensing_vapour_enthalpy,
                           state.condensing_pressure,
                           state.condensing_liquid_enthalpy,
                           state.condensing_pressure_copy,
                           cycle.liquid_enthalpy,
                           state.condensing_pressure_copy,
                           state.evaporating_liquid_enthalpy,
                           cycle.liquid_enthalpy,
                           state.evaporating_pressure};
  std::ranges::copy(points, screw_package_options.cycle_state_points[stage]);
}

}  // namespace records
