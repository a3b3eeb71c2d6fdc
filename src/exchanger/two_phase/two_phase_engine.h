#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"
#include "records/unit_equipment.h"

// Rating of shell-and-tube exchangers in which a refrigerant boils or condenses on one side.

namespace exchanger {

/// Temperatures that the secondary medium allows, all 0 when nothing limits it.
struct MediumLimits {
  Real lowest = 0;   // °C
  Real span = 0;     // K; after a rating the refrigerant's loss in the tubes, m
  Real highest = 0;  // °C; after a rating the secondary pressure drop, m
};

namespace engine_status {
constexpr Status medium_limits = 3;
constexpr Status refrigerant_range = 4;
constexpr Status failed = 99;
}  // namespace engine_status

/// Rates the exchanger at `position` for one unit: exactly one of capacity, flow, inlet and outlet temperature of
/// `duty` is 0 and is found (a stated 0 °C is 1e-10), and with it the saturation temperature at which the surface
/// transfers the capacity. `offset` (K) lies between the refrigerant's temperature here and at the caller. All result
/// fields of `duty` and the position's results are filled; messages go to the position's slot. Status 3: limits of the
/// secondary medium, 4: refrigerant outside its range, 99: any other failure.
void rate_two_phase_exchanger(Position position, records::TwoPhaseDuty& duty, Real offset, MediumLimits& limits,
                              Status& status);
constexpr auto QH0211 = rate_two_phase_exchanger;

}  // namespace exchanger
