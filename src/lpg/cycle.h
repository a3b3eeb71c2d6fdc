#pragma once
#include "base/types.h"

namespace lpg {

/// A refrigeration cycle, temperatures in °C, differences in K. In a transfer computation (`cycle_transfer`) the
/// evaporating and condensing values are pressures in Pa.
struct CycleInput {
  Int mode = 0;  // -1 common part only, 0 everything, 1 suction, 2 compression, 3 condensing, 4 evaporating
  Int medium = 0;
  Real evaporating = 0, condensing = 0, liquid = 0, suction = 0;
  Real suction_superheat = 0;  // picked up in the suction line
  Real suction_drop = 0;       // loss of the suction line as a temperature difference
  Real discharge_rise = 0;     // the same of the discharge line
};

/// Fills `cycle_state` for the slot's mixture. Status 1 mixture cannot be loaded, 2 temperature out of range (the
/// broken limit comes back) or no slope, 4 code outside 30 to 59, 5 no saturation point at the suction, 10 a property
/// failed, see `member_status`.
Status QH0915(const CycleInput& cycle, Real& limit_temperature);
constexpr auto compute_cycle = QH0915;

}  // namespace lpg
