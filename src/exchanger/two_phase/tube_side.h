#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "records/cycle_state.h"
#include "records/unit_equipment.h"

// Inside the tubes of an exchanger in which a refrigerant boils or condenses: there flows the refrigerant itself or the
// secondary medium. The tube-side model of the definition (`construction_code`) says which, and how it is computed.

namespace exchanger {

/// Where the engine stands when it comes to the tubes.
struct TubeSidePass {
  Int refrigerant = 0;              // medium code
  Real saturation_temperature = 0;  // °C
  records::CycleValues states;      // suction and evaporating group at that temperature, refrigerating effect
  Real volume_flow = 0;             // m³/s, secondary medium
  WallProperties wall;              // secondary medium at the tube wall
  bool gas = false;                 // the secondary medium is one
  bool first = false;               // pass of this rating; later ones start from the coefficients of the one before
  Int message_slot = 0;
};

/// What resists the heat beside the film in the tubes, m² K/W.
struct TubeSideResistance {
  Real fouling = 0;   // on the inner surface
  Real oil_film = 0;  // on the outer surface
};

namespace tube_side_status {
constexpr Status no_film_difference = 1;      // no temperature difference across the film fits
constexpr Status unsupported = 2;             // the model does not know this tube or lacks an input
constexpr Status out_of_range = 3;            // the tube's data
constexpr Status too_little_refrigerant = 4;  // for its heat
constexpr Status no_refrigerant_data = 5;
}  // namespace tube_side_status

/// Rates the tubes for the capacity, flow and properties in `duty` and writes into it the tube coefficient and the
/// refrigerant's loss in K, for a secondary medium in the tubes its velocity, Reynolds number and pressure drop too.
/// `status` is 0 or a `tube_side_status`.
void rate_tube_side(const TubeSidePass& pass, const Apparatus& apparatus, records::TwoPhaseDuty& duty,
                    TubeSideResistance& resistance, Status& status);
constexpr auto QH0394 = rate_tube_side;

/// A liquid in tubes that were measured as a whole (tube-side model 6): writes coefficient, velocity, Reynolds number
/// and pressure drop into `duty`. Status 2: an input missing.
void rate_liquid_in_tubes(const Apparatus& apparatus, Real volume_flow, records::TwoPhaseDuty& duty, Status& status);
constexpr auto QH1640 = rate_liquid_in_tubes;

}  // namespace exchanger
