#pragma once
#include "base/types.h"
#include "exchanger/common/apparatus.h"
#include "exchanger/common/positions.h"

// The duty of a plate exchanger as the programs that rate plates are told about it: per unit, with a complete heat
// balance.

namespace exchanger {

/// A fluid that keeps its phase.
struct PlateSide {
  Int medium = 0;
  bool heated = false;
  Real flow = 0;  // kg/s
  Real inlet = 0, outlet = 0;
  Real fouling = 0;       // m² K/W
  Real allowed_drop = 0;  // kPa, 0 = any
  FluidProperties fluid;  // at the mean temperature
};

enum class PlateService { evaporator, condenser, two_liquids };

struct PlateDuty {
  Position position = Position::evaporator;
  PlateService service = PlateService::evaporator;
  Real capacity = 0;  // kW
  // The refrigerant's side
  Real saturation_temperature = 0;
  Real superheat = 0, subcooling = 0;  // K
  Real gas_temperature = 0;            // °C, entering a condenser
  /// The secondary medium, or the two liquids: the cooled one first.
  PlateSide side[2];

  int sides() const { return service == PlateService::two_liquids ? 2 : 1; }
};

namespace plate_duty_status {
constexpr Status no_properties = 2;
}  // namespace plate_duty_status

/// Reads the duty of `position` from its records, which stay as they are: `two_liquids` from the single-phase record,
/// else from the two-phase one. Status 1: more than one quantity is missing, 2: a medium without properties.
void find_plate_duty(Position position, bool two_liquids, PlateDuty& duty, Status& status);

}  // namespace exchanger
