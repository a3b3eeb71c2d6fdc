#pragma once
#include "base/types.h"
#include "records/unit_definition.h"

// Cascade exchangers: one refrigerant condenses in the tubes while the other boils around them.

namespace exchanger {

enum class CascadePlace : Int { evaporator = 1, condenser = 2, interstage = 3 };

/// Finds the saturation temperature that is not fixed, for the capacity in the place's `unit_definition.cascade` block,
/// and fills that block. The interstage cooler takes the high stage's capacity for all its units, the others rate one
/// unit. Messages go to slot 4, 6 or 15. Status 1: failed, 2: the exchanger is too small.
void QH0192(CascadePlace place, Status& status);
constexpr auto rate_cascade_exchanger = QH0192;

/// What the condensing side flows through, and its refrigerant.
struct CondensingTubes {
  Real mass_flow;  // kg/s
  Real length, inner_diameter;
  Int passes, tubes;
  Real vapour_density, liquid_density;      // kg/m³
  Real vapour_viscosity, liquid_viscosity;  // Pa s
};

/// Pressure drop of the condensing side in m of liquid; `velocity` is the vapour's at the inlet, m/s.
Real QH0265(const CondensingTubes& tubes, Real& velocity);
constexpr auto cascade_condensing_head = QH0265;

/// Fills the nozzle velocities of `duty`. Status 1: nozzle sizes missing, 2: refrigerant properties failed, 3: the
/// boiling side enters faster than 10 m/s.
void QH0302(CascadePlace place, records::CascadeDuty& duty, Status& status);
constexpr auto find_cascade_nozzle_velocities = QH0302;

}  // namespace exchanger
