/*
 * Completes a thermodynamic state from two known values, or from one on a saturation line. A
 * request runs through `try_state`, which selects the refrigerant, checks the given values,
 * refuses certain gases below the dew line, solves on a copy and derives the internal energy. The
 * curves and equations read the shared `loaded` refrigerant, so the selection has to come first.
 * An impossible gas state travels as a temperature that is not a number, until the final check
 * turns it into a status. The metric entry converts to US units and back around the same path.
 */
#include "kestofluids/ruroduru_states.h"

#include <cmath>

#include "base/formatter.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_files.h"
#include "kestofluids/ruroduru_inversions.h"
#include "kestofluids/ruroduru_saturation.h"
#include "kestofluids/units.h"

namespace kestofluids {
namespace {

using State = RurodUruState;

bool are_numbers(std::initializer_list<double> values) {
  return std::ranges::all_of(values, [](double value) { return std::isfinite(value); });
}

/// Refuses an unknown type, and given values that no state has.
Status check_given(Given given, const State& state) {
  // Temperature must lie above absolute zero, pressure and volume above zero. Enthalpy and entropy
  // may be negative, because their zero is a matter of convention.
  const bool t = std::isfinite(state.t) && rankine(state.t) > 0, p = std::isfinite(state.p) && state.p > 0;
  const bool v = std::isfinite(state.v) && state.v > 0, h = std::isfinite(state.h), s = std::isfinite(state.s);
  const auto needs = [](bool usable) { return usable ? 0 : state_status::not_a_number; };
  // clang-format off
  switch (given) {
    case Given::dew_t:  case Given::bubble_t:   return needs(t);
    case Given::dew_p:  case Given::bubble_p:   return needs(p);
    case Given::gas_ph: case Given::mixture_ph: return needs(p && h);
    case Given::gas_tp: return needs(t && p);
    case Given::gas_pv: return needs(p && v);
    case Given::gas_ps: return needs(p && s);
    case Given::gas_hs: return needs(h && s);
    case Given::gas_vh: return needs(v && h);
    case Given::gas_tv: return needs(t && v);
    case Given::gas_vs: return needs(v && s);
    // A volume of zero or less passes here and is refused in `DPgivenV`, as one below the critical
    // volume.
    case Given::dew_v:  return needs(std::isfinite(state.v));
  }
  // clang-format on
  return state_status::unknown_type;
}

/// By more than a little: a state that was computed on the dew line must pass.
bool lies_below_dew_line(Given given, const State& state) {
  // The range test relies on the four types from `gas_tp` to `gas_ps` having consecutive numbers.
  // Above the critical pressure there is no dew line to compare with.
  if (given < Given::gas_tp || given > Given::gas_ps || state.p * pressure_to_si > loaded.Pc) return false;
  const double t = dew_temperature(state.p);
  // With a dew point of 40 °F, 39.96 °F still passes and 39.94 °F is refused.
  if (given == Given::gas_tp) return state.t + 0.05 < t;
  constexpr double margin = 1.01;
  const GasPoint dew = gas_at(state.p, t);
  // A gas denser than the dew state lies below the line. At a dew volume of 1.0, a given 0.995
  // passes (1.005 after the margin) and 0.98 does not (0.99).
  if (given == Given::gas_pv) return state.v * margin < dew.v;
  return given == Given::gas_ph ? state.h * margin < dew.h : state.s * margin < dew.s;
}

State gas_state_of_volume(double v, double t) {
  const GasPoint gas = gas_point(v, t);
  // Elsewhere the equation gives numbers too, but there is no gas.
  const bool exists = v >= lowest_volume(t) && gas.dp_dv < 0 && gas.p > 0;
  // The temperature alone carries the mark of an impossible state. `calculate` must therefore
  // never write a given temperature over the result; the pairs that it puts back contain none.
  return {.t = exists ? t : NAN, .p = gas.p, .v = v, .h = gas.h, .s = gas.s, .x = 1};
}

State gas_state(double p, double t) {
  State gas = gas_state_of_volume(volume_of_pt(p, t), t);
  // The equation evaluated at the volume found may miss the requested pressure slightly, so the
  // given one is put back.
  gas.p = p;
  return gas;
}

// The temperature alone fixes volume, enthalpy and entropy; `p` is just carried along, so the
// caller has to pass the bubble pressure that belongs to `t`.
State liquid_state(double p, double t) {
  const Saturation phases = saturation_at(t);
  return {.t = t, .p = p, .v = phases.vf, .h = phases.hf, .s = phases.sf, .x = 0};
}

State mixture_state(double p, double h) {
  const State vapour = gas_state(p, dew_temperature(p)), liquid = liquid_state(p, bubble_temperature(p));
  // Lever rule on enthalpy: liquid at 30, vapour at 110 and a given 50 make x = 20 / 80 = 0.25.
  // The same share then weights the temperature, since the dew and bubble temperatures of a blend
  // differ at one pressure.
  const double x = (h - liquid.h) / (vapour.h - liquid.h);
  const auto mix = [&](double State::*value) { return (1 - x) * liquid.*value + x * vapour.*value; };
  return {.t = mix(&State::t), .p = p, .v = mix(&State::v), .h = h, .s = mix(&State::s), .x = x};
}

Status DPgivenV(State& state) {
  const CriticalConstants critical = critical_constants(loaded.index);
  if (state.v <= critical.v) {
    show_switched_message("RurProp (DPgivenV)",
                          "Given specific volume is less than critical.\rCritical specific volume (ft3/lbm) = " +
                              base::format_value(critical.v, "F14.7") +
                              "\rRequested specific volume (ft3/lbm) =" + base::format_value(state.v, "F14.7"));
    return state_status::volume_below_critical;
  }
  // Bisection on pressure, because the dew volume shrinks as the pressure rises: a volume that is
  // too large lifts `low`, otherwise `high` comes down. With a critical pressure of 600 psia the
  // first trial is 300.005, and after too large a volume the next is 450.0025. The result carries
  // the volume of the dew point found, which is within 0.1 % of the given one.
  double low = 0.01, high = critical.p;
  for (int step = 0; step < 50; ++step) {
    const double p = (low + high) / 2, t = dew_temperature(p), v = volume_of_pt(p, t);
    if (std::abs(v - state.v) <= 0.001 * state.v) {
      state = gas_state(p, t);
      return 0;
    }
    (v > state.v ? low : high) = p;
  }
  show_switched_message("ThermoProps (DPgivenV)", "Iterations exceed 50!");
  return state_status::dew_point_not_found;
}

/// The state of a type. The given values stay exactly as they are.
Status calculate(Given given, State& state) {
  const State in = state;
  // Puts the two given values back over the solved ones, which would otherwise return with the
  // small error of the inversion.
  const auto keep = [&](State found, double State::*first, double State::*second) {
    found.*first = in.*first;
    found.*second = in.*second;
    state = found;
    return 0;
  };
  const auto keep_found = [&](const auto& found, double State::*first, double State::*second) {
    return found ? keep(gas_state_of_volume(found->v, found->t), first, second) : state_status::not_a_number;
  };
  // clang-format off
  switch (given) {
    case Given::dew_t:      state = gas_state(dew_pressure(in.t), in.t); break;
    case Given::dew_p:      state = gas_state(in.p, dew_temperature(in.p)); break;
    case Given::bubble_t:   state = liquid_state(bubble_pressure(in.t), in.t); break;
    case Given::bubble_p:   state = liquid_state(in.p, bubble_temperature(in.p)); break;
    case Given::gas_tp:     state = gas_state(in.p, in.t); break;
    case Given::gas_tv:     state = gas_state_of_volume(in.v, in.t); break;
    case Given::mixture_ph: state = mixture_state(in.p, in.h); break;
    case Given::gas_pv:     return keep(gas_state_of_volume(in.v, temperature_of_pv(in.p, in.v)), &State::p, &State::v);
    case Given::gas_vh:     return keep(gas_state_of_volume(in.v, temperature_of_hv(in.h, in.v)), &State::v, &State::h);
    case Given::gas_vs:     return keep(gas_state_of_volume(in.v, temperature_of_sv(in.s, in.v)), &State::v, &State::s);
    case Given::gas_ph:     return keep_found(state_of_ph(in.p, in.h), &State::p, &State::h);
    case Given::gas_ps:     return keep_found(state_of_ps(in.p, in.s), &State::p, &State::s);
    case Given::gas_hs:     return keep_found(state_of_hs(in.h, in.s), &State::h, &State::s);
    case Given::dew_v:      return DPgivenV(state);
  }
  // clang-format on
  return 0;
}

/// The saturation curves end at the critical point, but answer a little beyond it, and 0 further up.
bool lies_on_no_curve(Given given, const State& state) {
  constexpr double nearly = 1 - 1e-6;  // the critical pressure itself comes back from a caller with a rounding error
  const bool saturated = given <= Given::bubble_p || given >= Given::dew_v;
  // Written as a negated "below both limits", so that a pressure or temperature that is not a
  // number also counts as off the curve. For a critical pressure of 4,000,000 Pa the limit is
  // 3,999,996 Pa.
  return saturated && !(state.p * pressure_to_si < nearly * loaded.Pc && kelvin(state.t) < nearly * loaded.Tc);
}

void report_failure(Status status, Int refrigerant, Given given, const State& state) {
  const auto whole = [](Int value) { return base::format_value(value, "I8"); };
  const auto real = [](double value) { return base::format_value(value, "F10.4"); };
  show_switched_message("Error in RurProp_L", "Error #" + whole(status) + "\rRefrigIndex = " + whole(refrigerant) +
                                                  "\rCalcType   = " + whole(Int(given)) + "\rT = " + real(state.t) +
                                                  "\rP = " + real(state.p) + "\rV = " + real(state.v) +
                                                  "\rH = " + real(state.h) + "\rS = " + real(state.s));
}

}  // namespace

Status try_state(Int refrigerant, Given given, RurodUruState& state) {
  if (const Status status = select_refrigerant(refrigerant)) return status;
  if (const Status status = check_given(given, state)) return status;
  if (lies_below_dew_line(given, state)) return state_status::not_superheated;
  State found = state;
  if (const Status status = calculate(given, found)) return status;
  constexpr double foot_pounds_per_btu = 778.26;
  // u = h - p v, with p v brought to Btu/lbm: 100 psia and 0.5 ft³/lbm take off 100 * 0.5 * 144 /
  // 778.26 = 9.25.
  found.u = found.h - found.p * found.v * square_inches_per_foot / foot_pounds_per_btu;
  // Pressure, volume and enthalpy need no test of their own: if one of them is not finite, neither
  // is `u`.
  if (!are_numbers({found.t, found.u, found.s, found.x}) || lies_on_no_curve(given, found))
    return state_status::not_a_number;
  state = found;
  return 0;
}

Status complete_state(Int refrigerant, Given given, RurodUruState& state) {
  const Status status = try_state(refrigerant, given, state);
  // `try_state` has not touched `state` on failure, so the box shows the values as they were
  // given.
  if (status != 0) report_failure(status, refrigerant, given, state);
  return status;
}

Status complete_metric_state(Int refrigerant, Given given, RurodUruState& state) {
  // Each factor is the metric size of one US unit: divide on the way in, multiply on the way out.
  // 10 bar become 10 / 0.06894757 = 145.04 psia. The box of a failure therefore shows US units.
  constexpr double bar = 0.06894757, volume = 0.06242797, energy = 2.324444, entropy = 4.184;  // of one US unit
  State us{state.t * 1.8 + 32, state.p / bar,     state.v / volume, state.h / energy,
           state.u / energy,   state.s / entropy, state.x};
  if (const Status status = complete_state(refrigerant, given, us)) return status;
  state = {(us.t - 32) / 1.8, us.p * bar, us.v * volume, us.h * energy, us.u * energy, us.s * entropy, us.x};
  return 0;
}

}  // namespace kestofluids
