/*
 * Resets `MOTOR_NOISE_WORK` to its initial values, so no stage's copy remains.
 */
#include "drives/run_state.h"

#include "drives/motors.h"

namespace drives {

void forget_run_state() {
  MOTOR_NOISE_WORK = {};
}

}  // namespace drives
