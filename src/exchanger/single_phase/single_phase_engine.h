#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/stage_data.h"

// Rating of shell-and-tube exchangers whose two fluids keep their phase: oil coolers, subcoolers, superheaters. Side 1
// is cooled, side 2 is heated.

namespace exchanger {

/// What is unusual about a side's fluid; the same stands in the messages.
enum class SideVerdict : Int {
  fine = 0,
  outside_limits = 1,  // a liquid above its range
  vapour = 2,          // a refrigerant is vapour
  // Side 1, from its flow or that of side 2
  slow_in_finned_tubes = 3,
  slow_around_tubes = 4,
  viscous_in_tubes = 5,
  water_between_regimes = 6,
  // Side 2
  water_near_freezing = 3,
  changes_phase = 5,
};

namespace single_phase_status {
constexpr Status input = 1;
constexpr Status other_construction = 2;
constexpr Status first_outside_limits = 3;
constexpr Status second_outside_limits = 4;
constexpr Status wrong_tube_side = 5;
constexpr Status no_convergence = 6;
constexpr Status correlation_failed = 7;
constexpr Status first_without_oil_data = 11;
constexpr Status second_without_oil_data = 12;
constexpr Status no_design_velocity = 13;
constexpr Status solution_failed = 99;  // of refrigerant in oil
constexpr Status outside_limits(int side) {
  return first_outside_limits + side;
}
}  // namespace single_phase_status

/// Rates the exchanger at `position` (3 to 8). On each side of `duty` exactly one of flow, inlet and outlet temperature
/// is 0 and is found; a flow below 0 is taken from the design velocity, and a stated 0 °C is 1e-10. All result fields
/// of `duty` are filled; `rated_pressure_drop` of a refrigerant side becomes its loss in K. `verdict` is by side.
/// Messages go to the position's rating slot. `status` is 0 or a `single_phase_status`.
void rate_single_phase_exchanger(Position position, records::SinglePhaseDuty& duty, SideVerdict (&verdict)[2],
                                 Status& status);
constexpr auto QH1109 = rate_single_phase_exchanger;

/// Message slot in which the engine reports the exchanger at `position`; 0 when it does not rate it.
Int rating_slot(Position position);

/// One fluid as the effectiveness sees it.
struct HeatStream {
  Real volume_flow;    // m³/s
  Real density;        // kg/m³
  Real heat_capacity;  // kJ/(kg K)
};

/// Transferred heat as a share of what an endless exchanger would transfer. `overall_k` in W/(m² K), `area` in m²;
/// `smaller_rate` is the smaller of the two flow heat capacities, kW/K. Status 1: a flow or the passes missing.
Real exchanger_effectiveness(Int tube_side, Int passes, Real overall_k, Real area, const HeatStream (&stream)[2],
                             Real& smaller_rate, Status& status);
constexpr auto QH1111 = exchanger_effectiveness;

}  // namespace exchanger
