#pragma once
#include "base/types.h"
#include "records/stage_data.h"

namespace screw {

/// A second stream through the port in the casing of a compressor: vapour from an economizer, which cools the liquid on
/// its way to the evaporator, and from a side load, a second evaporator at the pressure of the port. Everything is for
/// one compressor. Temperatures in °C, pressures in Pa, enthalpies in kJ/kg, flows in kg/s, powers in kW.
struct EconomizerRating {
  // The compressor and its operating point, as its rating without the port left them
  Int type_code = 0;
  Text<4> family_code;
  Text<3> model_number;
  Text<1> length_letter;
  Real volume_ratio = 0;
  Int medium = 0;
  Real filling = 100, filling_min_load = 100;  // % of the gas that the lobes hold at full load
  Real te = 0, tc = 0;                         // at the flanges
  Real suction_temperature = 0;
  Real suction_pressure = 0, discharge_pressure = 0;
  Real evaporator_enthalpy = 0;  // gas that leaves the evaporator
  Real liquid_temperature = 0;   // in front of the economizer
  Real liquid_enthalpy = 0;
  Real mass_flow = 0, mass_flow_min_load = 0;
  Real shaft_power = 0, shaft_power_min_load = 0;
  Real lowest_temperature = 0;    // that the economizer can have
  bool below_high_stage = false;  // which takes what this compressor discharges

  // The economizer
  Int mode = records::economizer::none;
  Real approach = 0;   // K, of the liquid; comes back as it was used
  Real port_loss = 0;  // K, between vessel and port

  // The side load
  Real side_load = 0;  // kW wanted; comes back as the port can carry it
  Real side_load_superheat = 0;
  Real side_load_liquid_temperature = 0;
  Real side_load_line_loss = 0;  // K

  // The answer
  Real cooling_capacity = 0, cooling_capacity_min_load = 0;  // without the side load
  Real shaft_power_with_port = 0, shaft_power_with_port_min_load = 0;
  Real temperature = 0, pressure = 0;  // in the vessel
  Real vapour_enthalpy = 0;
  Real leaving_temperature = 0;  // of the liquid
  Real economizer_capacity = 0;
  Real port_flow = 0, port_flow_min_load = 0;  // from the economizer
  Real side_load_flow = 0;
  Real side_load_saturation = 0;  // °C, that the port needs for it
  Real side_load_cop = 0;         // side load per kW of additional shaft power
  Real cop_gain = 1;              // COP against that without economizer

  bool has_side_load() const { return side_load > 0.1f; }
};

/// The liquid leaves an open economizer boiling, and a closed one at least a little warmer. Sets the approach that is
/// not given.
inline void settle_approach(EconomizerRating& rating) {
  if (rating.mode == records::economizer::open) rating.approach = 0;
  if (rating.mode == records::economizer::closed && rating.approach <= 0) rating.approach = 5;
}

}  // namespace screw
