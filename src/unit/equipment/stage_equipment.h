#pragma once
#include "base/types.h"
#include "records/stage.h"
#include "records/unit_loop_state.h"

namespace unit {

/// One step of choosing what belongs to a rated stage: economizer, oil cooler, motor, oil separator and more.
/// `compressor_number` counts stored compressors from 1, 0 is a stage of equal ones. Call again while
/// `unit_run_flags.stage_pass_done` is not set; a run that is not resumable does all steps in one call. Status 1: the
/// log of a resumable run can't be opened, 2: no data of a stored compressor; the unit's messages say so. What a step
/// could not choose stands in the messages of its component.
void take_equipment_step(records::EquipmentRound round, Int compressor_number, Status& status);
constexpr auto QH0482 = take_equipment_step;

/// `unit_run_flags.resume_point` before the cycle, and before the first pass over the equipment.
constexpr Int fresh_cycle = -1;

/// The passes over the equipment in their order: each compressor of the high stage, then each of the low stage or what
/// the unit has once.
class EquipmentPasses {
 public:
  /// `take_equipment_step` of the current pass.
  Status take_step();
  /// Goes on when a pass is done. False behind the last one.
  bool begin_next();

 private:
  records::EquipmentRound round_ = records::EquipmentRound::high;
  Int number_ = 1;
};

/// Chooses the stage's motor. A program with a motor check for both stages at once hands in its own, which then does
/// its work for the unit's last stage.
extern void (*motor_step)(records::Stage stage, Int compressor_number, Status& status);

/// Drops what the pass over the equipment keeps between its calls.
void forget_equipment_pass();

}  // namespace unit
