#pragma once
#include "base/types.h"
#include "records/cycle_state.h"

// Oil that a refrigerant other than ammonia carries into a flooded evaporator stays there. The oil rectifier boils a
// small flow of its liquid with warm liquid from the condenser and hands the oil back to the compressor.

namespace exchanger {

struct RectifierDuty {
  Int refrigerant = 0;          // medium code; its fluid is in the current medium slot
  Real capacity = 0;            // kW of the evaporator
  Real oil_content = 0;         // ppm behind the oil separator
  Real oil_concentration = 0;   // % in the evaporator
  Real liquid_temperature = 0;  // °C of the liquid that heats the rectifier
};

/// Heat that the rectifier needs, kW. With it the plant's rectifier record gets the refrigerant flow and the kelvins by
/// which the liquid cools. `states` are the evaporator's. Status 1: no refrigerant or capacity, 2: oil data or
/// properties; the record then keeps its temperatures.
Real find_oil_rectifier_load(const RectifierDuty& duty, const records::CycleValues& states, Status& status);
constexpr auto QH1138 = find_oil_rectifier_load;

/// The places of a unit that can have an oil rectifier.
enum class RectifierCase : Int { evaporator = 1, condenser = 2, cascade_evaporator = 3, interstage_cooler = 4 };

/// Chooses the oil rectifier of `which` and writes its designation into the unit. In a resumable run each call rates
/// one model; `unit_run_flags.exchanger_route_done` tells when the choice has ended. Status 0: chosen or not needed, 1:
/// no refrigerant, 2: geometry data, 4: none fits, 5: refrigerant properties, 6: chosen, but its gas is slow.
void select_oil_rectifier(RectifierCase which, Status& status);
constexpr auto QH1137 = select_oil_rectifier;

/// Drops a selection that a resumable run has left unfinished.
void forget_rectifier_selection();

}  // namespace exchanger
