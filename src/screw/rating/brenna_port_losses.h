#pragma once
#include <string_view>

#include "base/types.h"

namespace screw {

/// The flow through a compressor of the type codes 21 to 24 between its flanges.
struct BrennaFlow {
  Real suction_volume = 0, discharge_volume = 0;           // m³/kg
  Real suction_flow = 0, discharge_flow = 0;               // kg/s
  Real te = 0, tc = 0;                                     // °C, at evaporator and condenser
  Real evaporating_pressure = 0, condensing_pressure = 0;  // Pa
};

/// What the flow loses in the compressor's own suction and discharge ports, in K (in a transfer computation of the
/// refrigerants from code 30 in Pa). 0 for sizes without data. Status 1: another type code, 2: a volume is 0, 3: no
/// saturation temperature.
void find_brenna_port_losses(std::string_view model_number, Int type_code, Int medium, const BrennaFlow& flow,
                             Real& suction_loss, Real& discharge_loss, Status& status);
constexpr auto QH1165 = find_brenna_port_losses;

}  // namespace screw
