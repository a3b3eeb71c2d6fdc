#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"
#include "records/stage.h"

// State that the unit loops keep between their steps.

namespace records {

/// Equipment is chosen for each stage, or for what the unit has once.
enum class EquipmentRound : char { high = 'H', low = 'L', unit = 'X' };

/// The stage whose records a round uses.
constexpr Stage stage_of(EquipmentRound round) {
  return round == EquipmentRound::high ? Stage::high : Stage::low;
}

/// unit_loop_state
struct UnitLoopState {
  EquipmentRound equipment_round = EquipmentRound::high;
  Int cycle_status = 0;
  Real cycle_elapsed = 0;             // s
  Real cycle_start_time = 0;          // s
  Text<1> saved_selection_letter[2];  // evaporator, condenser
  Logical full_load;
  Real saved_reference_temperature[2] = {};  // °C, evaporator, condenser
  Real saved_companion_value[2] = {};        // %
  Text<128> chiller_lines[32];
  Text<24> candidate_name;
  Text<64> remark;
};
static_assert(std::is_trivially_copyable_v<UnitLoopState>);

extern UnitLoopState unit_loop_state;

}  // namespace records
