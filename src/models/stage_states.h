#pragma once
#include <initializer_list>

#include "records/messages.h"
#include "records/stage_data.h"

// What the ratings of all compressors have in common: the refrigerant states of a stage, and their errors.

namespace models {

/// The numbers of the messages that a failed rating leaves in the stage's slot.
enum class StageError : Int {
  compressor_unknown = records::message::stage::compressor_unknown.number,
  no_reference = records::message::stage::no_reference.number,  // efficiencies of the reference compressor
  temperatures_crossed = records::message::stage::temperatures_crossed.number,
  outside_validity = records::message::stage::outside_validity.number,  // of the refrigerant's data
  refrigerant_unknown = records::message::stage::refrigerant_unknown.number,
  refrigerant_failed = records::message::stage::refrigerant_failed.number,
  no_efficiencies = records::message::stage::no_efficiencies.number,
  gas_temperature_failed = records::message::stage::gas_temperature_failed.number,
  gas_volume_failed = records::message::stage::gas_volume_failed.number,
  gas_enthalpy_failed = records::message::stage::gas_enthalpy_failed.number,
  no_convergence = records::message::stage::no_convergence.number,
  oil_cooler_failed = records::message::stage::oil_cooler_failed.number,
  oil_not_converged = records::message::stage::oil_not_converged.number,
  discharge_failed = records::message::stage::discharge_failed.number,
  oil_data_failed = records::message::stage::oil_data_failed.number,
  no_power = records::message::stage::no_power.number,
  conversion_failed = records::message::stage::conversion_failed.number,
  internal_loss_failed = records::message::stage::internal_loss_failed.number,
  speed_invalid = records::message::stage::speed_invalid.number,
  wrong_refrigerant = records::message::stage::wrong_refrigerant.number,  // not for this compressor
  no_compression = records::message::stage::no_compression.number,
  load_not_reached = records::message::stage::load_not_reached.number,
  injection_refused = records::message::stage::injection_refused.number,
  program_missing = records::message::stage::program_missing.number,

  // Economizer
  no_oil = records::message::stage::no_oil.number,
  economizer_failed = records::message::stage::economizer_failed.number,
  liquid_too_warm = records::message::stage::liquid_too_warm.number,
  port_flow_failed = records::message::stage::port_flow_failed.number,
  port_loss_failed = records::message::stage::port_loss_failed.number,
  lobe_pressure_failed = records::message::stage::lobe_pressure_failed.number,
  too_much_gas = records::message::stage::too_much_gas.number,
  largest_flow_failed = records::message::stage::largest_flow_failed.number,
  minimum_load_failed = records::message::stage::minimum_load_failed.number,
  load_failed = records::message::stage::load_failed.number,

  // Two stages in one machine
  low_half_failed = records::message::stage::low_half_failed.number,
  high_half_failed = records::message::stage::high_half_failed.number,
  compound_failed = records::message::stage::compound_failed.number,
  intermediate_failed = records::message::stage::intermediate_failed.number,
  interstage_failed = records::message::stage::interstage_failed.number,
};
constexpr records::Message message_of(StageError error) {
  return {records::MessageKind::error, Int(error)};
}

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
