#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "records/duty_codes.h"

namespace exchanger {

/// Flows through the nozzles of an exchanger; arrays by side. With a refrigerant that boils or condenses, this is
/// side 2.
struct NozzleFlows {
  Real flow_factor = 1;  // 1 outside 0.8 to 1.2
  Int tube_side = 1;     // side in the tubes when both keep their phase
  Int flow_kind[2] = {records::flow_kind::volume, records::flow_kind::volume};  // any other counts as mass
  Real flow[2] = {};
  Real density[2] = {};  // kg/m³
  // Refrigerant only
  Real vapour_temperature = 0;      // °C, entering a condenser
  Real saturation_temperature = 0;  // °C
  Real superheat = 0;               // K, leaving an evaporator
  Real liquid_temperature = 0;      // °C, ahead of the expansion valve of an evaporator
  Real subcooling = 0;              // K, leaving a condenser
};

enum class NozzleFinding : Int { none = 0, no_nozzle = 1, no_properties = 2, too_fast = 3, unknown_route = 4 };

/// Finds the four velocities of `apparatus.geometry`. Character 4 of the definition's class code (`designation`) says
/// whether both sides keep their phase ("4"), character 7 what the refrigerant does and where. `too_fast`: more than 10
/// m/s of a boiling refrigerant into a shell with built-in separators.
NozzleFinding find_nozzle_velocities(Apparatus& apparatus, const NozzleFlows& flows);
constexpr auto QH1135 = find_nozzle_velocities;

/// Whether the condenser gets the gas as hot as the high stage's compressor leaves it: no desuperheater is in between.
bool condenses_hot_gas();

/// Sets the warnings and the note of this finding in `message_slot` and clears the others.
void report_nozzle_finding(Int message_slot, NozzleFinding finding);

}  // namespace exchanger
