/*
 * Holds the calculations that turn a stage's temperatures into refrigerant states, flow, power and
 * discharge gas. `point_temperatures` comes first, because it leaves the suction gas temperature
 * in the cycle record for `find_cycle_states`. `rate_all_cylinders` builds on the pressures and
 * enthalpies found there and ends in `store_discharge`. Some states are read from the shared
 * `records::cycle_state`, so the states must have been computed for the same point.
 */
#include "piston/rating/rating_steps.h"

#include <algorithm>
#include <cmath>

#include "piston/rating/machines.h"
#include "records/cycle_points.h"
#include "records/cycle_state.h"
#include "records/refrigerant_selection.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

namespace piston {

Status refuse_compressor() {
  models::raise_error(StageError::compressor_unknown);
  return unknown_compressor;
}

Status fail_point(StageError error, std::initializer_list<Real> values) {
  models::raise_error(error, values);
  return not_computed;
}

PointTemperatures point_temperatures(Real line_drop, const records::StageRecord& stage,
                                     records::StageCycleRecord& cycle) {
  PointTemperatures at;
  // Evaporating at -10 °C with 1 K each of line drop and suction line loss gives -11 for `te` and
  // -12 for `te_compressor`; 10 K of superheat then make the suction gas -2 °C.
  at.te = stage.evaporating_temperature - line_drop;
  at.te_compressor = at.te - stage.suction_line_loss;
  at.tc_compressor = stage.condensing_temperature + stage.discharge_line_loss;
  at.liquid = stage.condensing_temperature - stage.liquid_subcooling;
  cycle.suction_temperature = at.te_compressor + stage.suction_superheat;
  return at;
}

Status find_cycle_states(const PointTemperatures& at, records::StageRecord& stage, records::StageCycleRecord& cycle) {
  // The line losses go in as values of their own. With `te_compressor` in place of `te`, the
  // suction loss would be handed over twice.
  const models::CycleTemperatures temperatures = {.te = at.te,
                                                  .tc = stage.condensing_temperature,
                                                  .liquid = at.liquid,
                                                  .suction = cycle.suction_temperature,
                                                  .line_superheat = stage.suction_line_superheat,
                                                  .suction_loss = stage.suction_line_loss,
                                                  .discharge_loss = stage.discharge_line_loss};
  if (!models::find_cycle_states(temperatures, stage)) return not_computed;
  const auto& state = records::cycle_state.value;
  cycle.suction_pressure = state.suction_pressure;
  cycle.suction_enthalpy = state.suction_enthalpy;
  cycle.suction_volume = state.suction_volume;
  cycle.discharge_pressure = state.discharge_pressure;
  cycle.isentropic_enthalpy = state.isentropic_enthalpy;
  cycle.liquid_enthalpy = state.liquid_enthalpy;
  cycle.liquid_volume = state.liquid_volume;
  // The compression of a gas between two pressures has no refrigerating effect.
  cycle.refrigerating_effect = std::max(state.refrigerating_effect, 0.0f);
  cycle.pressure_ratio = cycle.discharge_pressure / cycle.suction_pressure;
  return 0;
}

double cooled_discharge(double raw, Real te_compressor, Real cooling_pressure) {
  if (records::refrigerant_selection.code == medium::r717) {
    // With -10 °C at the compressor and 130 °C raw, the excess is 130 - 30 = 100 and the gas
    // leaves at about 111.9 °C. A negative excess must not reach `std::pow`, which would answer
    // NaN.
    const double excess = raw - 2 * (te_compressor + 25.0);
    return excess > 0 ? raw - (0.011 - 0.00004 * te_compressor) * std::pow(excess, 1.6) : raw;
  }
  // 100 °C raw at 3 bar loses 0.12 / 3 · 80 = 3.2 K.
  return raw > 20 ? raw - 0.12 / (1e-5 * cooling_pressure) * (raw - 20) : raw;
}

Status store_discharge(StagePart part, Real celsius, records::StageRecord& stage, records::StageCycleRecord& cycle) {
  // The temperature has to be in the record before the discharge state is computed from it, and
  // the duty below needs the enthalpy of that state.
  cycle.discharge_temperature = celsius;
  if (!models::find_discharge_state(cycle)) return not_computed;
  stage.condenser_duty = (cycle.discharge_enthalpy - cycle.liquid_enthalpy) * cycle.mass_flow;
  cycle.total_flow = cycle.mass_flow;
  cycle.mass_flow_min_load = 0;
  records::store_cycle_points(stage_of(part), cycle);
  return 0;
}

Status rate_all_cylinders(StagePart part, const PointTemperatures& at, double swept_volume, double volumetric,
                          double isentropic, records::StageRecord& stage, records::StageCycleRecord& cycle) {
  const double work = double(cycle.isentropic_enthalpy) - cycle.suction_enthalpy;
  // 0.1 m³/s at 0.2 m³/kg and an efficiency of 0.8 give 0.4 kg/s. This is the flow of one
  // compressor; `swept_volume_flow` counts them all.
  const double flow = swept_volume / cycle.suction_volume * volumetric;
  cycle.volumetric_efficiency = Real(volumetric);
  cycle.isentropic_efficiency = Real(isentropic);
  cycle.swept_volume_flow = Real(swept_volume * stage.number_of_compressors);
  cycle.mass_flow = Real(flow);
  cycle.adiabatic_enthalpy = Real(cycle.suction_enthalpy + work / isentropic);
  stage.cooling_capacity = Real(flow * cycle.refrigerating_effect);
  stage.shaft_power = Real(flow * work / isentropic);
  stage.shaft_power_min_load = 0;
  stage.cop_min_load = 0;

  Status status = 0, member_status = 0;
  const Real raw = refrig::temperature_from_enthalpy(records::refrigerant_selection.code, cycle.discharge_pressure,
                                                     cycle.adiabatic_enthalpy, status, member_status);
  if (status != 0) return fail_point(StageError::gas_temperature_failed, {1e-5f * cycle.discharge_pressure});
  const auto& state = records::cycle_state.value;
  const Real cooled = Real(cooled_discharge(raw, at.te_compressor, state.evaporating_pressure));
  // The cooling formula could take the gas below the isentropic temperature, which is the lower
  // limit here.
  status = store_discharge(part, std::max(cooled, state.isentropic_temperature), stage, cycle);
  cycle.discharge_temperature_min_load = cycle.discharge_temperature;
  return status;
}

}  // namespace piston
