#pragma once
#include "base/types.h"
#include "records/line_definitions.h"

namespace piston {

/// The gas or liquid that flows through a refrigerant line of a stage.
struct LineFlow {
  Int medium = 0;
  Real cooling_capacity = 0;  // kW of the stage, which its flow goes with
  Real evaporating_temperature = 0, condensing_temperature = 0;
  Real suction_superheat = 0, suction_line_superheat = 0, liquid_subcooling = 0;  // K
  Real inlet_temperature = 0, saturation_temperature = 0;                         // °C, at the inlet of the line
};

/// Pressure drop of the line and the drop of saturation temperature that belongs to it, part by part.
/// Status 1, also in `result`: failed.
void QH0887(const records::LineDefinition& line, const LineFlow& flow, records::LineResult& result, Status& status);
constexpr auto find_line_losses = QH0887;

}  // namespace piston
