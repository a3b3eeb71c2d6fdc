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
void QH0136(records::Stage stage, Status& status);
constexpr auto check_starting_torque = QH0136;

enum class TorqueSpeeds : Int { given = 1, whole_run_up = 2 };

namespace torque_status {
constexpr Status wrong_speeds = 1;    // their number, or the first one
constexpr Status no_refrigerant = 2;  // no curve for it
constexpr Status unknown_compressor = 3;
}  // namespace torque_status

/// Torque in N m that the compressor takes at `speeds` (% of full speed) when the refrigerant in it has equalised at
/// the saturation temperature `celsius`. `whole_run_up` fills `speeds` evenly from 0 to 100. Answers 0 or a
/// `torque_status`.
Status QH0058(TorqueSpeeds mode, const records::CompressorDefinition& compressor, Int medium, Real celsius,
              std::span<Real> speeds, std::span<Real> torques);
constexpr auto find_compressor_torque = QH0058;

}  // namespace screw
