#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// State that the unit loops keep between their steps.

namespace records {

/// unit_loop_state
struct UnitLoopState {
  Text<1> loop_letter = "H";  // "H", "L", "X" = unit pass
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
