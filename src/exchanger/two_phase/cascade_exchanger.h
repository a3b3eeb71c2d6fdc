#pragma once
#include "base/types.h"
#include "records/unit_definition.h"

// Cascade exchangers: one refrigerant condenses in the tubes while the other boils around them.

namespace exchanger {

enum class CascadePlace : Int { evaporator = 1, condenser = 2, interstage = 3 };

namespace cascade_status {
constexpr Status failed = 1;
constexpr Status too_small = 2;
}  // namespace cascade_status

/// Finds the saturation temperature that is not fixed, for the capacity in the place's `unit_definition.cascade` block,
/// and fills that block. The interstage cooler takes the high stage's capacity for all its units, the others rate one
/// unit. Messages go to the slot of the place. `status` is 0 or a `cascade_status`.
void rate_cascade_exchanger(CascadePlace place, Status& status);
constexpr auto QH0192 = rate_cascade_exchanger;

/// What the condensing side flows through, and its refrigerant.
struct CondensingTubes {
  Real mass_flow;  // kg/s
  Real length, inner_diameter;
  Int passes, tubes;
  Real vapour_density, liquid_density;      // kg/m³
  Real vapour_viscosity, liquid_viscosity;  // Pa s
};

/// Pressure drop of the condensing side in m of liquid; `velocity` is the vapour's at the inlet, m/s.
Real cascade_condensing_head(const CondensingTubes& tubes, Real& velocity);
constexpr auto QH0265 = cascade_condensing_head;

namespace cascade_nozzle_status {
constexpr Status no_sizes = 1;
constexpr Status no_properties = 2;
constexpr Status too_fast = 3;  // the boiling side enters faster than 10 m/s
}  // namespace cascade_nozzle_status

/// Fills the nozzle velocities of `duty`. `status` is 0 or a `cascade_nozzle_status`.
void find_cascade_nozzle_velocities(CascadePlace place, records::CascadeDuty& duty, Status& status);
constexpr auto QH0302 = find_cascade_nozzle_velocities;

}  // namespace exchanger
