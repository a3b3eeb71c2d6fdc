#pragma once
#include <initializer_list>

#include "records/stage_data.h"

// What the ratings of all compressors have in common: the refrigerant states of a stage, and their errors.

namespace models {

/// The numbers of the messages that a failed rating leaves in the stage's slot.
enum class StageError : Int {
  compressor_unknown = 3,
  no_reference = 4,  // efficiencies of the reference compressor
  temperatures_crossed = 5,
  outside_validity = 6,  // of the refrigerant's data
  refrigerant_unknown = 7,
  refrigerant_failed = 8,
  no_efficiencies = 9,
  gas_temperature_failed = 10,
  gas_volume_failed = 11,
  gas_enthalpy_failed = 12,
  no_convergence = 18,
  oil_cooler_failed = 31,
  oil_not_converged = 32,
  discharge_failed = 33,
  oil_data_failed = 34,
  no_power = 35,
  conversion_failed = 36,
  internal_loss_failed = 37,
  speed_invalid = 38,
  wrong_refrigerant = 39,  // not for this compressor
  no_compression = 48,
  load_not_reached = 49,
  injection_refused = 54,
  program_missing = 55,

  // Economizer
  no_oil = 19,
  economizer_failed = 21,
  liquid_too_warm = 23,
  port_flow_failed = 24,
  port_loss_failed = 25,
  lobe_pressure_failed = 26,
  too_much_gas = 27,
  largest_flow_failed = 28,
  minimum_load_failed = 29,
  load_failed = 30,

  // Two stages in one machine
  low_half_failed = 13,
  high_half_failed = 14,
  compound_failed = 15,
  intermediate_failed = 16,
  interstage_failed = 17,
};

/// Raises the error in the current slot. Always false.
bool raise_error(StageError error, std::initializer_list<Real> values = {});

/// Between what a stage works. Temperatures in °C, superheat and losses in K.
struct CycleTemperatures {
  Real te = 0, tc = 0;
  Real liquid = 0;
  Real suction = 0;  // gas at the compressor
  Real line_superheat = 0;
  Real suction_loss = 0, discharge_loss = 0;
};

/// Finds the states of the plant's refrigerant: `records::cycle_state` and the saturation temperatures of the stage.
/// False when there are none, with the reason as an error.
bool find_cycle_states(const CycleTemperatures& at, records::StageRecord& stage);

/// Finds volume and enthalpy of the gas at the discharge pressure and temperature of the cycle; false as above.
bool find_discharge_state(records::StageCycleRecord& cycle);

}  // namespace models
