#pragma once
#include "base/types.h"
#include "screw/common/family_rating.h"

namespace screw {

/// What flows through a screw compressor: refrigerant from the suction side and from the port in its casing, and oil.
struct CompressorFlows {
  Real mass_flow = 0;    // kg/s, suction
  Real port_flow = 0;    // kg/s
  Real shaft_power = 0;  // kW
};

/// The oil that takes up heat on its way through the compressor.
struct OilStream {
  OilCooling cooling = OilCooling::water;  // `refrigerant` counts as `water`
  Real flow = 0;                           // m³/s
  Real inlet_temperature = 0;              // °C; comes back higher when the gas leaves with warmer oil
  Real density = 0;                        // kg/m³
  Real heat_capacity = 0;                  // kJ/(kg K)
};

struct DischargePoint {
  Real temperature = 0;      // °C
  Real oil_cooler_duty = 0;  // kW
};

/// Discharge temperature and oil cooler duty of a compressor that takes in gas of `records::cycle_state` and port gas
/// of `port_enthalpy` (kJ/kg), at the load and at minimum load. `tc` in °C at its flange. Status 1: no oil or no such
/// state, with its error in the current slot (none in a transfer computation).
void find_discharge_temperature(Real tc, Real port_enthalpy, const CompressorFlows& at_load,
                                const CompressorFlows& at_minimum_load, OilStream& oil, DischargePoint& discharge,
                                DischargePoint& discharge_at_minimum_load, Status& status);
constexpr auto QH0726 = find_discharge_temperature;

}  // namespace screw
