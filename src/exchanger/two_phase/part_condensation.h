#pragma once
#include "base/types.h"
#include "exchanger/single_phase/single_phase_engine.h"
#include "records/unit_equipment.h"

// Desuperheaters in which the gas may begin to condense.

namespace exchanger {

/// Where the surface is split between cooling the gas and condensing it; kept from one rating to the next.
struct SurfaceSplit {
  Real gas_share = 0;           // of the surface, 0 = no rating yet
  Real zone_temperature = 0;    // °C, secondary medium between both zones
  bool inlet_at_limit = false;  // the medium would have to enter colder than it can be, and is rated at its coldest
};

/// Rates the unit's desuperheater: side 1 of `duty` is the plant refrigerant, one quantity of side 2 is 0 and is found.
/// Status 1: input, 3: saturation pressure failed, 6: no convergence, else the status of the engine that gave up.
void rate_with_part_condensation(records::SinglePhaseDuty& duty, SurfaceSplit& split, bool trace,
                                 SideVerdict (&verdict)[2], Status& status);
constexpr auto QH0856 = rate_with_part_condensation;

enum class ZoneUnknown : Int { inlet = 1, outlet = 2, flow = 3 };

/// Finds the secondary quantity for which the two-phase engine condenses at the saturation temperature of `duty`.
/// Status 1: unknown is none of these, 5: no convergence, 7: even the coldest inlet takes too little heat; the duty is
/// that at this inlet. Else that of the two-phase engine.
void solve_condensing_zone(ZoneUnknown unknown, records::TwoPhaseDuty& duty, Real& lowest_temperature, Status& status);
constexpr auto QH0074 = solve_condensing_zone;

}  // namespace exchanger
