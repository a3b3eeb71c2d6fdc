/*
 * Finds the temperature at which refrigerant and oil leave together, once at the discharge
 * pressure and once at the volume inside the opening thread. Each search first works out the state
 * without cooling, then bisects between the dew point and the hottest inflow until the enthalpy
 * left by the energy balance agrees with the one from the equation of state. If it fails, the
 * uncooled state is stored in the record and the caller gets a status after two boxes.
 */
#include "kesto/discharge_state.h"

#include <algorithm>
#include <cmath>

#include "kesto/diagnostics.h"
#include "kesto/rating_states.h"
#include "kesto/us_units.h"
#include "kestofluids/refrigerant_index.h"

namespace kesto {
namespace {

using kestofluids::try_state;

// °F. At the lowest load the gas alone would become twice as hot, where no equation of state holds.
constexpr double hottest_gas = 600;

/// Btu/min that the gas and the shaft bring in.
double gas_energy(const CompressorRatingRecord& c, double suction_flow, double power) {
  return suction_flow * c.suction.h + c.side_flow * c.side_flange.h + power * btu_per_min_per_hp;
}

/// The enthalpy that is left for the refrigerant when the oil leaves at `t`.
double balanced_enthalpy(const CompressorRatingRecord& c, double t) {
  // Energy brought in by gas, shaft, injected liquid and three oil streams, less what all the oil
  // carries away at `t`, spread over the total flow. The hotter the oil leaves, the less remains
  // for the refrigerant; the bisections rely on this falling while the gas enthalpy rises.
  double energy = gas_energy(c, c.suction_flow, c.power) + c.injection_flow * c.liquid.h;
  for (const OilStream* stream : {&c.main_oil, &c.bearing_oil, &c.suction_oil})
    energy += stream->mass_flow * stream->properties.enthalpy;
  return (energy - c.oil_mass_flow * caloric_oil_properties(c.oil, t).enthalpy) / c.total_flow;
}

double highest_temperature(const CompressorRatingRecord& c, const State& uncooled) {
  return std::max({c.main_oil.temperature, c.bearing_oil.temperature, uncooled.t});
}

State CalcIntDiscState_NoOil(const CompressorRatingRecord& c, double volume) {
  double flow = c.suction_flow, power = c.power;
  if (c.refrigerant == kestofluids::refrigerant::r717) {  // as at full load
    // Undoes the part load factors: with a volumetric factor of 0.5 and an adiabatic one of 0.8
    // the flow doubles and the power grows by 0.8 / 0.5 = 1.6. The side flow stays as it is.
    flow /= c.volumetric.part_load;
    power *= c.adiabatic.part_load / c.volumetric.part_load;
  }
  State state{.v = volume, .h = gas_energy(c, flow, power) / (flow + c.side_flow)};
  State hottest{.t = hottest_gas, .v = volume};
  // The limit is tested by enthalpy before the state is solved for, so the equations are not asked
  // for a gas hotter than `hottest_gas`.
  if (try_state(c.refrigerant, Given::gas_tv, hottest) == 0 && state.h > hottest.h) return hottest;
  // A failure is only shown in a box; the caller still receives the state and no status.
  if (const Status status = try_state(c.refrigerant, Given::gas_vh, state))
    show_values("CalcIntDiscState_NoOil", "FluidDynProp (SHgivenVH) returned error #" + std::to_string(status),
                {{"V = ", state.v}, {"H = ", state.h}});
  return state;
}

Status report_no_balance(std::string_view title, double low, double high) {
  show_message(title,
               "Iterations exceeded 50!\rCalculation of discharge temperature is invalid!\r"
               "Returning adiabatic discharge state.");
  show_message(title, "Tlow,Thigh = " + number_text(low) + " " + number_text(high));
  return rating_status::discharge_state_not_found;
}

}  // namespace

State CalcDiscState_NoOil(const CompressorRatingRecord& c) {
  State state{.p = c.discharge.p, .h = gas_energy(c, c.suction_flow, c.power) / (c.suction_flow + c.side_flow)};
  State hottest{.t = hottest_gas, .p = state.p};
  if (try_state(c.refrigerant, Given::gas_tp, hottest) == 0 && state.h > hottest.h) return hottest;
  Status status = try_state(c.refrigerant, Given::gas_ph, state);
  // An enthalpy below that of saturated vapour has no superheated state, so the dew point at the
  // same pressure takes its place and only other errors reach the box.
  if (status == kestofluids::state_status::not_superheated) status = try_state(c.refrigerant, Given::dew_p, state);
  if (status != 0)
    show_values("CalcDiscState_NoOil", "FluidDynProp (SHgivenPH) returned error #" + std::to_string(status),
                {{"P = ", state.p}, {"H = ", state.h}});
  return state;
}

Status CalcDischargeState(CompressorRatingRecord& c) {
  const State uncooled = uncooled_discharge(c);
  State dew{.p = c.discharge.p};
  try_state(c.refrigerant, Given::dew_p, dew);
  // Kept apart from `high`, which moves: the widening test below needs the original bound.
  const double first_bound = highest_temperature(c, uncooled);
  double low = dew.t, high = first_bound;
  int widenings_left = 3;
  for (int pass = 1; pass <= 50; ++pass) {
    const double t = c.discharge.t = (low + high) / 2;
    if (try_state(c.refrigerant, Given::gas_tp, c.discharge) != 0) break;
    // Positive when the balance leaves the refrigerant more enthalpy than it has at `t`: the
    // answer is then hotter, and `t` becomes the lower bound.
    const double surplus = balanced_enthalpy(c, t) - c.discharge.h;
    if (std::abs(surplus) <= 0.01) return 0;
    // Still pressing against the first bound after 40 passes means that the answer lies above it.
    // With bounds 100 and 200, `t` has crept up to about 200; `high` becomes 400 and the next
    // trial is near 300. The count of widenings keeps the restarts from going on forever.
    if (pass > 40 && std::abs((t - first_bound) / t) < 0.005 && widenings_left-- > 0) {
      high *= 2;
      // The loop's increment makes this 1, so the wider interval gets its full 50 passes.
      pass = 0;
    } else {
      (surplus < 0 ? high : low) = t;
    }
  }
  // The trials were written straight into the record, so the last one has to be overwritten.
  c.discharge = uncooled;
  return report_no_balance("Message from CalcDischargeState", low, high);
}

Status CalcInternalDiscState(CompressorRatingRecord& c) {
  // The volume drawn in, reduced by the volume ratio and divided by the mass flow, is the specific
  // volume. A swept flow of 1000, an efficiency of 0.9, a ratio of 3 and a total flow of 100 give
  // 3.
  const double volume = c.swept_flow() * c.volumetric.value / c.volume_ratio / c.total_flow;
  const State uncooled = CalcIntDiscState_NoOil(c, volume);
  State dew{.v = volume};
  try_state(c.refrigerant, Given::dew_v, dew);
  double low = dew.t, high = highest_temperature(c, uncooled);
  State& state = c.internal_discharge;
  for (int pass = 1; pass <= 50; ++pass) {
    // Each trial starts from a fresh state with just temperature and volume, so no property of the
    // previous trial is left in it.
    state = {.t = (low + high) / 2, .v = volume};
    if (try_state(c.refrigerant, Given::gas_tv, state) != 0) break;
    const double balanced = balanced_enthalpy(c, state.t);
    // The tolerance is relative here: at a balanced enthalpy of 200 a difference of 1 is accepted.
    if (std::abs((balanced - state.h) / balanced) <= 0.005) return 0;
    (balanced < state.h ? high : low) = state.t;
  }
  state = uncooled;
  return report_no_balance("Message from CalcInternalDiscState", low, high);
}

}  // namespace kesto
