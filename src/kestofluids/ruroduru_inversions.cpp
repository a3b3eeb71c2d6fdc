#include "kestofluids/ruroduru_inversions.h"

#include <cmath>

#include "base/formatter.h"
#include "kestofluids/convergence.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_saturation.h"
#include "kestofluids/units.h"

namespace kestofluids {
namespace {

constexpr double fine = 0.0001;   // tolerance of one unknown, in its unit
constexpr double coarse = 0.001;  // of two unknowns, and of a pressure
constexpr double long_step = 2;   // °F

/// A value of the gas with its slopes by temperature and by volume.
struct Quantity {
  double GasPoint::*value, GasPoint::*by_t, GasPoint::*by_v;
};
constexpr Quantity pressure{&GasPoint::p, &GasPoint::dp_dt, &GasPoint::dp_dv};
constexpr Quantity enthalpy{&GasPoint::h, &GasPoint::dh_dt, &GasPoint::dh_dv};
constexpr Quantity entropy{&GasPoint::s, &GasPoint::ds_dt, &GasPoint::ds_dv};

void report_limit(const std::string& routine, const std::string& details = "") {
  show_switched_message("RurodUru Library (" + routine + ")", "Iteration exceeds: 15" + details);
}

double find_temperature(const char* routine, Quantity quantity, double wanted, double v, double t, double tolerance) {
  const auto newton_step = [&](double at) {
    const GasPoint gas = gas_point(v, at);
    return at - (gas.*quantity.value - wanted) / gas.*quantity.by_t;
  };
  if (!iterate(t, tolerance, newton_step)) report_limit(routine);
  return t;
}

double volume_step(Quantity quantity, double wanted, double v, double t) {
  const GasPoint gas = gas_point(v, t);
  return v - (gas.*quantity.value - wanted) / gas.*quantity.by_v;
}

std::optional<VolumeAndTemperature> find_on_isobar(const char* routine, double p, Quantity quantity, double wanted,
                                                   double t) {
  AITKEN2 monitor(coarse);
  for (double v = VPT(p, t);;) {
    const GasPoint gas = gas_point(v, t);
    const auto step = SOLVE2({gas.dp_dt, gas.dp_dv, p - gas.p},
                             {gas.*quantity.by_t, gas.*quantity.by_v, wanted - gas.*quantity.value});
    if (!step) return std::nullopt;
    AITKEN2::Point next{t + (*step)[0], v + (*step)[1]};
    const auto verdict = monitor.judge({t, v}, next);
    t = next[0];
    v = next[1];
    if (verdict == AITKEN2::Verdict::too_many_steps) report_limit(routine);
    if (verdict != AITKEN2::Verdict::go_on) return VolumeAndTemperature{v, t};
  }
}

/// The dew point, where there is one: from the hot side a step towards a cold gas overshoots into the wet region.
double start_on_isobar(double p) {
  return p * pressure_to_si > loaded.Pc ? fahrenheit(loaded.Tc + 50.0) : dew_temperature(p);
}

/// `p`, or the dew pressure at `t` when that is lower.
double pressure_of_dry_gas(double p, double t) {
  return kelvin(t) <= loaded.Tc ? std::min(p, dew_pressure(t)) : p;
}

/// Adds `step` to `x`, and takes back ever smaller halves of it while `x` lies below `lowest`. True when it had to.
bool step_not_below(double lowest, double& x, double step) {
  x += step;
  const bool too_far = x < lowest;
  while (x < lowest && step != 0) x += step = std::abs(step) / 2;
  return too_far;
}

}  // namespace

double VPT(double p, double t) {
  // Most of a rating's time is spent here: only the two terms that the step needs are taken, and in SI.
  const double T = kelvin(t), pascal = p / pressure_to_us;
  const auto newton_step = [&](double v) {
    const EquationTerms terms = equation_terms(loaded, loaded.group, v * volume_to_si, T);
    return v - (terms.p - pascal) / (terms.dp_dv * volume_to_si);
  };
  double v = VPTRK(p, t);
  if (!iterate(v, fine, newton_step))
    report_limit("VPT", "\rP = " + base::format_value(p, "F10.3") + "\rT =" + base::format_value(t, "F10.3") +
                            "\rV = " + base::format_value(v, "F10.3"));
  return v;
}

double TSV(double s, double v) {
  return find_temperature("TSV", entropy, s, v, ideal_temperature_of_entropy(s, v), fine);
}

double THV(double h, double v) {
  return find_temperature("THV", enthalpy, h, v, waals_temperature(h, v), fine);
}

double TPV(double p, double v) {
  return find_temperature("TPV", pressure, p, v, TPVRW(p, v), 0.01);
}

double VST(double s, double t) {
  double v = ideal_volume_of_entropy(s, t);
  if (!iterate(v, fine, [&](double at) { return volume_step(entropy, s, at, t); })) report_limit("VST");
  return v;
}

double VHT(double h, double t) {
  const double critical = loaded.vc * volume_to_us;
  double v = waals_volume(h, t);
  for (int restarts = 0; restarts <= most_steps; ++restarts) {
    bool left_the_gas = false;
    const bool converged = iterate(v, fine, [&](double at) {
      const double next = volume_step(enthalpy, h, at, t);
      left_the_gas = left_the_gas || !(next >= critical);
      return next;
    });
    if (!left_the_gas && converged) return v;
    if (!left_the_gas) break;
    v = critical + restarts;
  }
  report_limit("VHT");
  return v;
}

double PSTFN(double s, double t) {
  double p = pressure_of_dry_gas(ideal_pressure_of_entropy(s, t), t);
  for (int step = 0; step < most_steps; ++step) {
    const double before = p;
    const GasPoint gas = gas_at(p, t);
    step_not_below(0, p, (s - gas.s) / gas.ds_dp_isothermal());
    if (std::abs(p - before) < coarse) return p;
  }
  show_switched_message("Message from PST", "(PSTFN) Iteration exceeds: 15");
  return p;
}

std::optional<VolumeAndTemperature> VTPS(double p, double s) {
  // The entropy is nearly straight in ln T. From further off than these steps end, the monitor's extrapolation
  // misleads.
  double t = start_on_isobar(p);
  for (int step = 0; step < most_steps; ++step) {
    const GasPoint gas = gas_at(p, t);
    t = rankine(t) * std::exp((s - gas.s) / gas.cp()) - zero_fahrenheit;
    if (std::abs(t - gas.t) < long_step) break;
  }
  return find_on_isobar("VTPS", p, entropy, s, t);
}

std::optional<VolumeAndTemperature> VTPH(double p, double h) {
  return find_on_isobar("VTPH", p, enthalpy, h, THV(h, VPT(p, start_on_isobar(p))));
}

std::optional<PressureVolumeAndTemperature> PVTHS(double h, double s) {
  // A dense gas is much warmer than an ideal one of its enthalpy. The start and the first long steps would lie deep in
  // the wet region, where the equation has no gas.
  double t = ideal_temperature_of_enthalpy(h);
  const double ideal = ideal_pressure_of_entropy(s, t), dry = pressure_of_dry_gas(ideal, t);
  double p = dry < ideal ? dry : PSTFN(s, t);
  for (int count = 0; count < most_steps; ++count) {
    const GasPoint gas = gas_at(p, t);
    const auto step = SOLVE2({gas.cp(), gas.dh_dp_isothermal(), h - gas.h},
                             {gas.ds_dt_isobaric(), gas.ds_dp_isothermal(), s - gas.s});
    if (!step) return std::nullopt;
    const auto [dt, dp] = *step;
    if (step_not_below(0, p, dp))
      t = dew_temperature(p);
    else if (step_not_below(-zero_fahrenheit, t, dt))
      p = dew_pressure(t);
    else if (std::abs(dt) > long_step)
      p = pressure_of_dry_gas(p, t);
    else if (std::abs(dp) <= coarse && std::abs(dt) <= coarse)
      return PressureVolumeAndTemperature{p, VPT(p, t), t};
  }
  show_switched_message("Message from RurodUru library (PVTHS)", "(PVTHS) Iteration exceeds 15!");
  return PressureVolumeAndTemperature{p, VPT(p, t), t};
}

}  // namespace kestofluids
