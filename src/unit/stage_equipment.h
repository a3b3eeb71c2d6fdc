#pragma once
#include "base/types.h"

namespace unit {

/// One step of choosing what belongs to a rated stage: economizer, oil cooler, motor, oil separator and more. `letter`
/// is "H" or "L" for a stage, "X" for what the unit has once; `compressor_number` counts stored compressors from 1, 0
/// is a stage of equal ones. Call again while `unit_run_flags.stage_pass_done` is not set. On a non-zero `status` the
/// messages say what failed.
void QH0482(char letter, Int compressor_number, Status& status);
constexpr auto take_equipment_step = QH0482;

}  // namespace unit
