#pragma once
#include <span>

#include "base/types.h"
#include "records/component_definitions.h"

// Whether a screw compressor starts with its motor.

namespace screw {

/// Runs the stage's compressor ("L" low stage, else high) up with its motor. The stage gets the equalisation
/// temperature at which it just starts (when that is to be computed) and the run-up time, or a warning or note that
/// says why not. Status 1: torque of the compressor not known, 2: no motor data, 3: no motor curve, 4: the compressor
/// can't start.
void QH0136(char stage_letter, Status& status);
constexpr auto check_starting_torque = QH0136;

enum class TorqueSpeeds : Int { given = 1, whole_run_up = 2 };

/// Torque in N m that the compressor takes at `speeds` (% of full speed) when the refrigerant in it has equalised at
/// the saturation temperature `celsius`. `whole_run_up` fills `speeds` evenly from 0 to 100. Status 1: number of points
/// or first speed, 2: no curve for this refrigerant, 3: unknown compressor.
Status QH0058(TorqueSpeeds mode, const records::CompressorDefinition& compressor, Int medium, Real celsius,
              std::span<Real> speeds, std::span<Real> torques);
constexpr auto find_compressor_torque = QH0058;

}  // namespace screw
