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
  Int slot = 0;  // the medium slot that holds it, when it is a refrigerant that needs one
  bool heated = false;
  /// Of a brine its freezing temperature and concentration, whichever the job has stated; see `MediumProperties`.
  Real reference = 0, companion = 0;
  Int unknown = 0;       // what follows from the capacity
  Real flow = 0;         // kg/s
  Real volume_flow = 0;  // m³/s, when the job has stated that
  Real inlet = 0, outlet = 0;
  Real fouling = 0;       // m² K/W
  Real allowed_head = 0;  // m, 0 = any
  Real allowed_drop = 0;  // the same in kPa
  FluidProperties fluid;  // at the mean temperature

  Real mean_temperature() const { return (inlet + outlet) / 2; }
};

enum class PlateService { evaporator, condenser, two_liquids };

/// The places in `PlateDuty::side`: of the secondary medium, or of the two liquids.
namespace plate_side {
constexpr int secondary = 0, cooled = 0, heated = 1;
}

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
constexpr Status incomplete = 1, no_properties = 2;
}

/// Reads the duty of `position` from its records, which stay as they are: `two_liquids` from the single-phase record,
/// else from the two-phase one. Of two liquids without a capacity, the one with a given flow and inlet leaves 3 K from
/// the other's temperature. Status 1: more than one quantity is missing, 2: a medium without properties.
void find_plate_duty(Position position, bool two_liquids, PlateDuty& duty, Status& status);

/// Finds each side's unknown anew, for another capacity. Status as above.
Status balance_plate_duty(PlateDuty& duty, Real capacity);

/// The side's properties at another temperature. Status as `auxfluids::find_medium_properties`.
Status find_side_properties(const PlateSide& side, Real temperature, FluidProperties& fluid);

/// What a rating has found beside the duty itself.
struct PlatePerformance {
  static constexpr int refrigerant = 0, secondary = 1;

  Real coefficient = 0;        // W/(m² K)
  Real area = 0;               // m²
  Real margin = 0;             // %
  Real pressure_drop[2] = {};  // kPa: of the refrigerant and the secondary medium, or of the two liquids
  Real velocity[2] = {};       // m/s, likewise
};

/// Writes a rated duty with the properties of its media into the records of its position, per unit.
void store_plate_duty(const PlateDuty& duty, const PlatePerformance& performance);

}  // namespace exchanger
