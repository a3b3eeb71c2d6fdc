#pragma once
#include "base/types.h"
#include "records/stage.h"

namespace unit {

/// A job may give saturation pressures and pressure drops (Pa) in place of temperatures. Turns those of the stage
/// records into evaporating and condensing temperatures and line losses in K.
/// Status 1: they could not be converted; error 9 of the unit says so.
void convert_line_losses(Status& status);
constexpr auto QH0446 = convert_line_losses;

enum class Line : Int { discharge, suction, compound_suction };

/// What happened to the loss of a line that is computed from its geometry.
enum class LineChange { settled, moved, failed };

/// Computes one line of the stage from its geometry and corrects the loss in the stage record. `last`
/// is the loss of the call before, in K, which the record holds. Errors 44 and 45 of the current message slot.
LineChange find_line_loss(Line line, records::Stage stage, Real& last);
constexpr auto QH0469 = find_line_loss;

}  // namespace unit
