#pragma once
#include "base/types.h"

namespace batch {

namespace motor_status {
constexpr Status no_motor = 1;         // for at least one stage
constexpr Status nothing_to_keep = 2;  // a motor that is to be kept is not defined; the check ends at that stage
}  // namespace motor_status

/// Checks the motor of each stage against its shaft power, takes the next standard motor for one that is too small and
/// need not be kept, and finds the frame size. Findings go to the stage's messages.
Status check_motors();
constexpr auto QH0676 = check_motors;

}  // namespace batch
