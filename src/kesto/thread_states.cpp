/*
 * Finds the state of the gas in a closed thread at a port, first with no port flow and then with
 * side gas mixed in. Both searches subtract the oil's volume from the thread's, which fixes the
 * specific volume of the gas, and then halve an interval until the energies of gas and oil agree:
 * NoFlowPortState over pressure, MixtureState over temperature. MixtureState reads `side_no_flow`
 * and `side_internal` from the record and writes `side_mix`, so the first two have to be filled
 * before the call.
 */
#include "kesto/thread_states.h"

#include <algorithm>
#include <cmath>

#include "kesto/diagnostics.h"
#include "kesto/rating_states.h"
#include "kesto/us_units.h"
#include "kestofluids/ruroduru_files.h"

namespace kesto {
namespace {

using kestofluids::try_state;

constexpr std::string_view no_flow_title = "Error in NoFlowPortState", mixture_title = "Problem in MixtureState";

/// ft³/lbm
double oil_volume(const OilProperties& oil) {
  return 1 / (oil.density * gallons_per_ft3);
}

// True also for a negative volume, which arises when the oil alone takes more room than the thread
// has.
bool is_supercritical(Int refrigerant, double volume, std::string_view heading) {
  const double critical = kestofluids::critical_constants(refrigerant).v;
  if (volume >= critical) return false;
  show_values(mixture_title, heading,
              {{"Critical specific volume (ft3/lbm) = ", critical}, {"Calculated mixture volume (ft3/lbm) =", volume}});
  return true;
}

/// The oil in a thread.
struct OilCharge {
  double volume_flow = 0;    // ft³/min
  double heat_capacity = 0;  // Btu/(min °F)
  double heat = 0;           // Btu/min above 0 °F

  void add(const OilStream& stream) {
    if (stream.mass_flow <= 0) return;
    volume_flow += stream.mass_flow * oil_volume(stream.properties);
    heat_capacity += stream.mass_flow * stream.properties.cp;
    heat += stream.mass_flow * stream.properties.cp * stream.temperature;
  }
  // Positive when the oil is hotter than `t`. Streams of 10 Btu/(min °F) at 150 °F and 30 at 110
  // °F hold 4800 Btu/min, so at 100 °F they have given off 800.
  double heat_given_at(double t) const { return heat - heat_capacity * t; }
};

/// The suction gas brought to `volume` without oil.
struct DryCompression {
  State isentropic, adiabatic;
};

DryCompression compress_dry(const CompressorRatingRecord& c, double volume) {
  State isentropic = c.suction;
  // A thread that is larger than its gas does no work on it.
  if (volume < c.suction.v) {
    // The copy of the suction state already carries the entropy that the lookup needs.
    isentropic.v = volume;
    find_state(c.refrigerant, Given::gas_vs, isentropic, {no_flow_title, "ThermProp (SHgivenVS) returned error #"});
  }
  // The efficiency enlarges the enthalpy rise: from 100 to 112 Btu/lbm at 0.8 gives 115.
  State adiabatic{.v = volume, .h = c.suction.h + (isentropic.h - c.suction.h) / c.adiabatic.value};
  find_state(c.refrigerant, Given::gas_vh, adiabatic, {no_flow_title, "ThermProp (SHgivenVH )returned error #"});
  return {isentropic, adiabatic};
}

/// The energy balance of thread gas, side gas and oil, in Btu/min.
class MixingBalance {
 public:
  MixingBalance(const CompressorRatingRecord& c, double side_flow, double velocity)
      : oil_(c.oil), oil_flow_(c.oil_mass_flow), gas_flow_(c.suction_flow + side_flow) {
    constexpr double ft2_s2_per_btu_lbm_twice = 50079.4765625;
    const State& thread = c.side_no_flow;
    const OilProperties oil = caloric_oil_properties(oil_, thread.t);
    // The side gas flows in and so brings enthalpy and kinetic energy, 5.0 Btu/lbm at 500 ft/s.
    // The gas already enclosed counts with its internal energy.
    energy_ = side_flow * (c.side_internal.h + velocity * velocity / ft2_s2_per_btu_lbm_twice) +
              c.suction_flow * thread.u + oil.cp * oil_flow_ * (thread.t + rankine_at_0_f);
    oil_work_ = oil_volume(oil) * thread.p;
    // The side gas adds mass but no room, so both gas flows share what the oil leaves of the
    // thread.
    gas_volume_ = (thread_flow(c, c.geometry.ports.side()) - oil_flow_ * oil_volume(oil)) / gas_flow_;
  }

  double gas_volume() const { return gas_volume_; }

  /// The temperature that the oil is left with when the gas has this state.
  double oil_temperature(const State& gas) const {
    const double left = energy_ - gas_flow_ * gas.u;
    // Without oil the gas keeps what is left. Any heat capacity leads the search to where that is nothing.
    constexpr double usual_gas_cv = 0.2;
    if (oil_flow_ <= 0) return gas.t + left / (gas_flow_ * usual_gas_cv);
    constexpr double btu_per_psi_ft3 = 0.18502814;
    const OilProperties oil = caloric_oil_properties(oil_, gas.t);
    // cp times temperature stands for the oil's enthalpy while the balance is one of internal
    // energy, so the oil's change in pressure times volume since the no-flow state is added.
    const double work = (oil_volume(oil) * gas.p - oil_work_) * oil_flow_ * btu_per_psi_ft3;
    return (left + work) / (oil_flow_ * oil.cp) - rankine_at_0_f;
  }

 private:
  Int oil_;
  double oil_flow_, gas_flow_;
  double energy_, oil_work_, gas_volume_;
};

void report_unsettled_mixture(const CompressorRatingRecord& c, double side_flow) {
  const auto line = [](std::string text, const State& state) {
    for (const double value : {state.t, state.p, state.v, state.h, state.u, state.s}) text += " " + number_text(value);
    return "\r" + text;
  };
  show_message(mixture_title, "Iterations exceed 50!\rSide Mass Flow   " + number_text(side_flow) +
                                  "\rThread Mass Flow " + number_text(c.suction_flow) + "\rOil Mass Flow    " +
                                  number_text(c.oil_mass_flow) + line("Thrd  ", c.side_no_flow) +
                                  line("Side  ", c.side_internal) + line("Mix   ", c.side_mix));
}

}  // namespace

// A ratio of 1.5 becomes 1.2 at 80 % load and 1 at 50 %. A ratio of 1 or less is not changed by
// the load.
double SidePortVolumeRatio(double port_ratio, double load) {
  return port_ratio <= 1 ? port_ratio : std::max(1.0, port_ratio * load / 100);
}

double thread_flow(const CompressorRatingRecord& c, double port_ratio) {
  // While the corrected ratio is above 1 the load cancels out: with 400 ft³/min swept and a ratio
  // of 2, 80 % load gives 320 / 1.6 = 200, as full load does. At 40 % the ratio is held at 1 and
  // the flow is 160.
  return c.load / 100 * c.swept_flow() / SidePortVolumeRatio(port_ratio, c.load);
}

std::optional<State> NoFlowPortState(const CompressorRatingRecord& c, double port_ratio, bool with_main_oil) {
  OilCharge oil;
  if (with_main_oil) oil.add(c.main_oil);
  oil.add(c.bearing_oil);
  oil.add(c.suction_oil);
  const double volume = (thread_flow(c, port_ratio) - oil.volume_flow) / c.suction_flow;
  if (is_supercritical(c.refrigerant, volume, "Calculated specific volume is super-critical")) return std::nullopt;

  const auto [isentropic, adiabatic] = compress_dry(c, volume);
  State dew{.v = volume};
  find_state(c.refrigerant, Given::dew_v, dew, {no_flow_title, "ThermProp (DPgivenV) returned error #"});
  State hottest{.t = std::max({c.main_oil.temperature, c.bearing_oil.temperature, adiabatic.t}), .v = volume};
  find_state(c.refrigerant, Given::gas_tv, hottest, {no_flow_title, "ThermProp (SHgivenTV) returned error #"});

  double low = dew.p, high = hottest.p, balanced = 0;
  State state = adiabatic;
  state.p = (std::max(dew.p, c.suction.p) + adiabatic.p) / 2;
  if (const Status status = try_state(c.refrigerant, Given::gas_pv, state))
    show_values(no_flow_title,
                "ThermProp SHgivenPV returned error #" + std::to_string(status) +
                    "\rWhen calculating no flow from adiabatic state",
                {{"Volume = ", volume}, {"Adiabatic pressure ", adiabatic.p}, {"Saturated pressure ", dew.p}});
  for (int pass = 1; pass <= 50; ++pass) {
    // With a dry enthalpy of 115 Btu/lbm and 800 Btu/min from the oil to 200 lbm/min of gas, the
    // balance asks for 119. A hotter trial raises `state.h` and lowers this value, so a trial
    // below it moves `low` up.
    balanced = adiabatic.h + oil.heat_given_at(state.t) / c.suction_flow;
    if (std::abs(state.h - balanced) <= 0.005) return state;
    (state.h < balanced ? low : high) = state.p;
    state.p = (low + high) / 2;
    find_state(c.refrigerant, Given::gas_pv, state,
               {no_flow_title, "When iterating to find no-flow port press,\rThermProp (SHgivenPV) returned error #"});
  }
  show_values(no_flow_title, "Iterations exceed 50!",
              {{"P_low  = ", low},
               {"P_high = ", high},
               {"Current P = ", state.p},
               {"H at current P = ", state.h},
               {"Calculated H = ", balanced},
               {"Adiabatic H = ", adiabatic.h},
               {"Adiabatic T = ", adiabatic.t},
               {"Thread volume =", volume},
               {"Isentropic P = ", isentropic.p}});
  // The last trial is returned like a settled state; only the box tells them apart.
  return state;
}

Mixing MixtureState(CompressorRatingRecord& c, double side_flow, double velocity) {
  const MixingBalance balance(c, side_flow, velocity);
  const double volume = balance.gas_volume();
  if (is_supercritical(c.refrigerant, volume, "Calculated specific volume is supercritical!")) return Mixing::too_dense;
  State dew{.v = volume};
  find_state(c.refrigerant, Given::dew_v, dew, {"Error in MixtureState", "ThermProp (DPgivenV) returned error #"});

  double low = dew.t, high = 1000, oil_t = 0;
  double t = (low + high) * 0.25;
  for (int pass = 1; pass <= 50; ++pass) {
    c.side_mix = {.t = t, .v = volume};
    find_state(c.refrigerant, Given::gas_tv, c.side_mix, {"MixtureState", "ThermProp (SHgivenTV) Error #"});
    // Hotter gas keeps more energy and leaves the oil colder, so the solution lies where the two
    // temperatures meet.
    oil_t = balance.oil_temperature(c.side_mix);
    // Near 0 °F a relative test could never be met.
    if (std::abs(t - oil_t) / std::max(std::abs(t), 50.0) < 0.001) return Mixing::found;
    (t < oil_t ? low : high) = t;
    t = (low + high) / 2;
  }
  // The oil would be colder than the dew point, so the gas cannot be that cold at this volume.
  // This exit shows no box, unlike the volume test above, and leaves the last trial in `side_mix`.
  if (oil_t < dew.t) return Mixing::too_dense;
  report_unsettled_mixture(c, side_flow);
  return Mixing::not_settled;
}

}  // namespace kesto
