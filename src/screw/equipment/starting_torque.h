#pragma once
#include <span>

#include "base/types.h"
#include "records/component_definitions.h"
#include "records/stage.h"

// Whether a screw compressor starts with its motor.

namespace screw {

namespace start_status {
constexpr Status no_compressor_torque = 1;
constexpr Status no_motor_data = 2;
constexpr Status no_motor_curve = 3;
constexpr Status cannot_start = 4;
}  // namespace start_status

/// Runs the stage's compressor up with its motor. The stage gets the equalisation
/// temperature at which it just starts (when that is to be computed) and the run-up time, or a warning or note that
/// says why not. `status` is 0 or a `start_status`.
void check_starting_torque(records::Stage stage, Status& status);
constexpr auto QH0136 = check_starting_torque;

enum class TorqueSpeeds : Int { given = 1, whole_run_up = 2 };

namespace torque_status {
constexpr Status wrong_speeds = 1;    // their number, or the first one
constexpr Status no_refrigerant = 2;  // no curve for it
constexpr Status unknown_compressor = 3;
}  // namespace torque_status

/// Torque in N m that the compressor takes at `speeds` (% of full speed) when the refrigerant in it has equalised at
/// the saturation temperature `celsius`. `whole_run_up` fills `speeds` evenly from 0 to 100. Answers 0 or a
/// `torque_status`.
Status find_compressor_torque(TorqueSpeeds mode, const records::CompressorDefinition& compressor, Int medium,
                              Real celsius, std::span<Real> speeds, std::span<Real> torques);
constexpr auto QH0058 = find_compressor_torque;

}  // namespace screw
