#pragma once
#include "base/types.h"
#include "records/line_definitions.h"

// Pressure drop of a refrigerant line with its bends, tees and valves.

namespace lines {

/// The gas or liquid that flows through a refrigerant line of a stage.
struct LineFlow {
  Int medium = 0;
  Real cooling_capacity = 0;  // kW of the stage, which its flow goes with
  Real evaporating_temperature = 0, condensing_temperature = 0;
  Real suction_superheat = 0, suction_line_superheat = 0, liquid_subcooling = 0;  // K
  Real inlet_temperature = 0, saturation_temperature = 0;                         // °C, at the inlet of the line
  bool discharge_line = false;  // its last stop valve stands at the end, a control valve at the beginning
};

/// Pressure drop of the line and the drop of saturation temperature that belongs to it, part by part.
/// Status 1, also in `result`: failed, the reason is an error of the current message slot.
void find_line_losses(const records::LineDefinition& line, const LineFlow& flow, records::LineResult& result,
                      Status& status);
constexpr auto QH0887 = find_line_losses;

// Loss coefficients, referred to the velocity in a line of `diameter` m.

/// Bend. Status 1: Reynolds number below 50.
void find_bend_loss(Real reynolds, Real diameter, Real& coefficient, Status& status);
constexpr auto QH1628 = find_bend_loss;

/// Stop valve, and its flow coefficient Kv in m³/s. Status 1: line below 6 mm, 2: above 500 mm.
void find_stop_valve_loss(Real diameter, Real& coefficient, Real& kv, Status& status);
constexpr auto QH0889 = find_stop_valve_loss;

/// Valve with the flow coefficient `kv` in m³/s. Status 1: line of 1 mm or less, 2: `kv` not above 0.
Real valve_loss_coefficient(Real diameter, Real kv, Status& status);
constexpr auto QH0928 = valve_loss_coefficient;

enum class TeePassage : Int { straight = 1, branch = 2 };

/// Tee. `branch_share` of the flow: 0 to 1. Status 1: no such passage, 2: share out of range.
Real tee_loss_coefficient(TeePassage passage, Real branch_share, Status& status);
constexpr auto QH0951 = tee_loss_coefficient;

}  // namespace lines
