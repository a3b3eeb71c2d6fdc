/*
 * Computes the refrigerant states of a stage and turns each failure it detects into a message. The
 * cycle computation leaves its result in the global cycle state, from which the saturation
 * temperatures are copied into the stage. The discharge gas is handled apart: its volume is found
 * first, because the enthalpy is computed from it.
 */
#include "models/stage_states.h"

#include "records/cycle_state.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/vapour.h"

namespace models {

// The constant false lets a caller report and fail in one return statement.
bool raise_error(StageError error, std::initializer_list<Real> values) {
  records::stage_messages.raise(message_of(error), values);
  return false;
}

// The stage is written only after every check has passed, so a failure leaves its earlier
// saturation temperatures in place.
bool find_cycle_states(const CycleTemperatures& at, records::StageRecord& stage) {
  const Int medium = records::refrigerant_selection.code;
  Real limit = 0;
  Status status = 0;
  refrig::compute_cycle_properties(medium,
                                   {.mode = refrig::CycleMode::everything,
                                    .te = at.te,
                                    .tc = at.tc,
                                    .liquid = at.liquid,
                                    .suction = at.suction,
                                    .suction_line_superheat = at.line_superheat,
                                    .suction_line_drop = at.suction_loss,
                                    .discharge_line_rise = at.discharge_loss},
                                   limit, status);
  const auto& state = records::cycle_state.value;
  // A failed computation leaves the states of an earlier one.
  const bool upside_down = status == 0 ? state.condensing_bubble < state.evaporating_bubble ||
                                             !(state.discharge_pressure > state.suction_pressure)
                                       : at.tc < at.te;
  // This comes before the status checks, so that with `te` 5 and `tc` 0 a failed computation is
  // still reported as crossed temperatures.
  if (upside_down) return raise_error(StageError::temperatures_crossed);
  if (status == refrig::cycle_status::out_of_range) return raise_error(StageError::outside_validity, {limit});
  if (status == refrig::cycle_status::no_model) return raise_error(StageError::refrigerant_unknown, {Real(medium)});
  if (status != 0) return raise_error(StageError::refrigerant_failed, {limit});
  // The negated comparison also rejects a pressure that is not a number.
  if (!(state.suction_pressure > 0)) return raise_error(StageError::refrigerant_failed, {at.te});
  stage.evaporating_bubble = state.evaporating_bubble;
  stage.evaporating_dew = state.evaporating_dew;
  stage.condensing_bubble = state.condensing_bubble;
  stage.condensing_dew = state.condensing_dew;
  return true;
}

// When only the enthalpy fails, the new volume is already stored in the cycle.
bool find_discharge_state(records::StageCycleRecord& cycle) {
  const Int medium = records::refrigerant_selection.code;
  const Real pressure = cycle.discharge_pressure, celsius = cycle.discharge_temperature;
  Status status = 0, member_status = 0;
  Real volume = refrig::vapour_volume(medium, pressure, celsius, status, member_status);
  // The factor turns Pa into bar for the message: 1200000 Pa is shown as 12.
  if (status != 0) return raise_error(StageError::gas_volume_failed, {1e-5f * pressure, celsius});
  cycle.discharge_volume = volume;
  cycle.discharge_enthalpy =
      refrig::vapour_enthalpy_at_volume(medium, pressure, volume, celsius, status, member_status);
  return status == 0 || raise_error(StageError::gas_enthalpy_failed, {1e-5f * pressure, celsius});
}

}  // namespace models
