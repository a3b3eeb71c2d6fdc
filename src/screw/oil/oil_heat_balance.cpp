/*
 * Balances the heat around a screw compressor to find how warm the gas leaves and how much heat
 * the oil cooler must take. What suction gas, port gas and shaft bring in has to leave with the
 * gas and the warmed oil. `find_discharge_temperature` sets up one `HeatBalance` for the load and
 * one for minimum load, and hands back the oil temperature of the first. Enthalpies and pressures
 * come from `records::cycle_state`, which must be filled beforehand.
 */
#include "screw/oil/oil_heat_balance.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "models/stage_states.h"
#include "records/cycle_state.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

namespace screw {
namespace {

using models::StageError;

/// In a transfer computation the caller goes on without an oil cooler, and says so itself.
void raise(StageError error, std::initializer_list<Real> values = {}) {
  // Only the message is dropped: the failing step still returns false, so the status stays 1.
  if (!records::unit_results.switches.cycle_transfer) models::raise_error(error, values);
}

class HeatBalance {
 public:
  // The shaft power goes entirely into gas and oil; no loss to the surroundings is counted. Since
  // kg/s times kJ/kg gives kW, the terms add up without a factor.
  HeatBalance(const CompressorFlows& flows, Real port_enthalpy, const OilStream& oil)
      : oil_(oil),
        mass_flow_(double(flows.mass_flow) + flows.port_flow),
        heat_in_(double(flows.mass_flow) * records::cycle_state.value.suction_enthalpy +
                 double(flows.port_flow) * port_enthalpy + flows.shaft_power),
        heat_flow_(double(oil.flow) * oil.density * oil.heat_capacity) {}

  /// Fills `discharge` and the temperature at which the oil comes back. False on failure.
  bool find(Real tc, DischargePoint& discharge, Real& oil_inlet) {
    // Below its dew point the gas of a blend is wet.
    const auto& state = records::cycle_state.value;
    // With a glide of 5 K, 40 °C becomes 45 °C; the `max` keeps a negative difference from
    // lowering `tc`.
    tc += std::max(state.condensing_dew - state.condensing_bubble, 0.0f);
    return oil_.cooling == OilCooling::injection ? find_with_injection(tc, discharge, oil_inlet)
                                                 : find_with_cooler(tc, discharge, oil_inlet);
  }

 private:
  /// Liquid is injected until the gas leaves as warm as the oil is wanted.
  bool find_with_injection(Real tc, DischargePoint& discharge, Real& oil_inlet) {
    // The gas stays at least 1 K above `tc`: oil wanted at 35 °C with `tc` at 40 °C comes back at
    // 41 °C.
    oil_inlet = std::max(oil_.inlet_temperature, tc + 1);
    const auto leaving = enthalpy_at(oil_inlet);
    if (!leaving) return false;
    discharge = {oil_inlet, Real(heat_in_ - *leaving * mass_flow_)};
    return discharge.oil_cooler_duty > 0 || leaves_uncooled(discharge);
  }

  /// Gas and oil leave at one temperature. The oil takes the rest of the heat to its cooler.
  bool find_with_cooler(Real tc, DischargePoint& discharge, Real& oil_inlet) {
    constexpr int most_steps = 50;
    constexpr double tolerance = 0.0005;
    double t = tc + 1;
    auto enthalpy = enthalpy_at(t);
    if (!enthalpy) return false;
    // The second value is the oil temperature at which the balance closes exactly at `t`; cooler
    // oil would pull the discharge below it. With `t` at 41 °C, 60 kW left over and 3 kW/K, oil
    // wanted at 15 °C comes back at 21 °C.
    const double oil_return =
        std::max<double>(oil_.inlet_temperature, t - (heat_in_ - mass_flow_ * *enthalpy) / heat_flow_);
    oil_inlet = Real(oil_return);
    const auto heat_out = [&](double celsius, double h) {
      return mass_flow_ * h + heat_flow_ * (celsius - oil_return);
    };
    for (int step = 0;; ++step) {
      const double missing = heat_in_ - heat_out(t, *enthalpy);
      if (step > 0 && std::fabs(missing) <= tolerance * std::fabs(heat_in_)) break;
      if (step == most_steps) return raise(StageError::no_convergence), false;
      const auto above = enthalpy_at(t + 1);
      if (!above) return false;
      // Newton's step, with the slope taken over 1 K.
      t += missing / (heat_out(t + 1, *above) - heat_out(t, *enthalpy));
      enthalpy = enthalpy_at(t);
      if (!enthalpy) return false;
    }
    // Oil that returns warmer than the gas leaves can't take up heat, so the gas is computed
    // without it.
    if (t <= oil_return) return leaves_uncooled(discharge);
    // The duty then also covers cooling the gas down to the oil's return temperature; the reported
    // discharge temperature stays `t`.
    if (oil_.cooling == OilCooling::low_stage_injection) enthalpy = enthalpy_at(oil_return);
    if (!enthalpy) return false;
    discharge = {Real(t), Real(heat_in_ - *enthalpy * mass_flow_)};
    return true;
  }

  // All heat stays in the gas, so its enthalpy fixes the temperature and the duty is 0.
  bool leaves_uncooled(DischargePoint& discharge) const {
    const Real pressure = records::cycle_state.value.discharge_pressure, enthalpy = Real(heat_in_ / mass_flow_);
    Status status = 0, member_status = 0;
    discharge = {refrig::temperature_from_enthalpy(medium_, pressure, enthalpy, status, member_status), 0};
    if (status != 0) raise(StageError::discharge_failed, {1e-5f * pressure, enthalpy});
    return status == 0;
  }

  std::optional<double> enthalpy_at(double celsius) const {
    const Real pressure = records::cycle_state.value.discharge_pressure, t = Real(celsius);
    Status status = 0, member_status = 0;
    Real volume = refrig::vapour_volume(medium_, pressure, t, status, member_status);
    if (status != 0) return raise(StageError::gas_volume_failed, {1e-5f * pressure, t}), std::nullopt;
    const Real enthalpy = refrig::vapour_enthalpy_at_volume(medium_, pressure, volume, t, status, member_status);
    if (status != 0) return raise(StageError::gas_enthalpy_failed, {1e-5f * pressure, t}), std::nullopt;
    return enthalpy;
  }

  const Int medium_ = records::refrigerant_selection.code;
  const OilStream& oil_;
  const double mass_flow_;  // kg/s
  const double heat_in_;    // kW
  const double heat_flow_;  // kW/K, of the oil
};

}  // namespace

void find_discharge_temperature(Real tc, Real port_enthalpy, const CompressorFlows& at_load,
                                const CompressorFlows& at_minimum_load, OilStream& oil, DischargePoint& discharge,
                                DischargePoint& discharge_at_minimum_load, Status& status) {
  status = 1;
  if (!(oil.flow * oil.density * oil.heat_capacity > 0)) return raise(StageError::no_oil);
  Real oil_inlet = oil.inlet_temperature, unused = 0;
  // Both balances refer to `oil`, so its wanted temperature must stay unchanged until the second
  // one is done.
  const bool found = HeatBalance(at_load, port_enthalpy, oil).find(tc, discharge, oil_inlet) &&
                     HeatBalance(at_minimum_load, port_enthalpy, oil).find(tc, discharge_at_minimum_load, unused);
  oil.inlet_temperature = oil_inlet;
  status = found ? 0 : 1;
}

}  // namespace screw
