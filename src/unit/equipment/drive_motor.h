#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace unit {

/// Checks the drive motor of a computed stage against its shaft power, or chooses the smallest standard
/// motor that has the margin. Completes its electrical data, which go to the stage's motor records, and adds its line
/// power to the unit's. Messages of the stage say what was changed. `compressor_number` is not needed.
/// Status 1: no motor fits, or speeds or compressors missing; 2: a motor is to be kept, but none is given.
void choose_drive_motor(records::Stage stage, Int compressor_number, Status& status);
constexpr auto QH0676 = choose_drive_motor;

}  // namespace unit
