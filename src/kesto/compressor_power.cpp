/*
 * Makes shaft power from enthalpy differences along isentropic paths, separately for the suction
 * gas and the side gas. The chosen model decides where each path starts and ends; the work per
 * pound is then multiplied by the flow and turned into hp. The states in the record must have been
 * found before, those of the side port too when side gas flows.
 */
#include "kesto/compressor_power.h"

#include <algorithm>
#include <limits>

#include "kesto/rating_states.h"
#include "kesto/side_port.h"
#include "kesto/us_units.h"
#include "kestofluids/refrigerant_index.h"

namespace kesto {
namespace {

constexpr std::string_view suction_title = "CalcCompPower Error", side_title = "ScrewCompRate Error";

/// An enthalpy that is not found is no number, so that no power is made of it.
double enthalpy_at(const CompressorRatingRecord& c, double pressure, double entropy, std::string_view title) {
  State state{.p = pressure, .s = entropy};
  const Status status =
      find_isentropic_state(c.refrigerant, state, {title, "FluidDynProp (SHgivenPS) returned error #"});
  return status == 0 ? state.h : std::numeric_limits<double>::quiet_NaN();
}

/// Btu/lbm, isentropic.
double suction_gas_work(const CompressorRatingRecord& c, SuctionGasModel model) {
  if (model == SuctionGasModel::none) return 0;
  if (model == SuctionGasModel::undisturbed) return c.isentropic_discharge.h - c.suction.h;
  const auto h = [&](double pressure, double entropy) { return enthalpy_at(c, pressure, entropy, suction_title); };
  const double port_pressure = c.side_no_flow.p;
  const double to_port = h(port_pressure, c.suction.s) - c.suction.h;
  if (model == SuctionGasModel::from_mixture)
    return to_port + h(std::max(c.discharge.p, c.internal_discharge.p), c.side_mix.s) - c.side_mix.h;

  State dew{.p = port_pressure};
  find_state(c.refrigerant, Given::dew_p, dew, {suction_title, "FluidDynProp (DPgivenP) returned error #"});
  // Mixing shifts the entropy by the difference between the thread with and without side gas. The
  // dew point is the lower bound, so that the second stage doesn't start wet: 0.40 + 0.39 - 0.41 =
  // 0.38 is raised to a dew value of 0.385.
  const double entropy = std::max(c.suction.s + c.side_mix.s - c.side_no_flow.s, dew.s);
  return to_port + h(c.discharge.p, entropy) - h(port_pressure, entropy);
}

double side_gas_efficiency(Int refrigerant) {
  if (refrigerant == kestofluids::refrigerant::r22) return 0.95;
  return refrigerant == kestofluids::refrigerant::r717 ? 0.85 : 0.8;
}

/// Btu/lbm at the shaft.
double side_gas_work(const CompressorRatingRecord& c, SideGasModel model) {
  if (model == SideGasModel::none) return 0;
  if (model == SideGasModel::from_mixture) {
    constexpr double efficiency = 0.9;
    return (enthalpy_at(c, c.discharge.p, c.side_mix.s, side_title) - c.side_mix.h) / efficiency;
  }
  // Throttling keeps the enthalpy, so only the pressure is replaced and the entropy follows from
  // the two.
  State throttled = c.side_internal;
  throttled.p = c.side_mix.p;
  find_state(c.refrigerant, Given::gas_ph, throttled, {side_title, "FluidDynProp (SHgivenPH) returned error #"});
  return (enthalpy_at(c, c.discharge.p, throttled.s, side_title) - throttled.h) / side_gas_efficiency(c.refrigerant);
}

}  // namespace

GasPowers CalcCompPower(const CompressorRatingRecord& c, double suction_flow, SuctionGasModel suction_model,
                        SideGasModel side_model) {
  // Without side gas there is no mixture to start from, so both models are overruled, even a
  // suction model of `none`.
  if (c.side_flow <= least_side_flow) {
    suction_model = SuctionGasModel::undisturbed;
    side_model = SideGasModel::none;
  }
  // Only the suction work is divided by the adiabatic efficiency here; the side work already
  // contains its own.
  return {.suction = suction_gas_work(c, suction_model) * suction_flow / (c.adiabatic.value * btu_per_min_per_hp),
          .side = side_gas_work(c, side_model) * c.side_flow / btu_per_min_per_hp};
}

}  // namespace kesto
