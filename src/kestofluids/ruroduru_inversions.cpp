#include "kestofluids/ruroduru_inversions.h"

#include <cmath>
#include <limits>

#include "kestofluids/units.h"

namespace kestofluids {
namespace {

constexpr double infinite = std::numeric_limits<double>::infinity();

// A last step of Newton's leaves the square of its length.
constexpr double fine_temperature = 0.01, long_step = 50;  // °F
constexpr double fine_share = 0.0001;                      // of a volume or a pressure

struct Search {
  double start;
  double lowest;     // nothing is looked for below
  double tolerance;  // of the last step
  double stride;     // upwards, out of a place without gas
};

/// The place where a rising quantity has the wanted value, by Newton's steps between bounds that close in. `step_from`
/// answers the step that the slope tells, or no number where there is no gas: that lies below the place. No number when
/// there is no such place.
template <class Step>
double find_place(const Search& search, Step step_from) {
  double x = search.start, low = search.lowest, high = infinite, last_step = infinite;
  for (int count = 0; count < 60; ++count) {
    const double step = step_from(x), next = x + step;
    if (std::abs(step) <= search.tolerance) return next;
    (step < 0 ? high : low) = x;
    if (high - low <= 0.01 * search.tolerance) break;
    // Where the slope misleads, the steps don't shrink.
    const bool closes_in = high == infinite || std::abs(step) < 0.7 * std::abs(last_step);
    last_step = step;
    if (closes_in && low < next && next < high)
      x = next;
    else
      x = high == infinite ? x + search.stride : (low + high) / 2;
  }
  return NAN;
}

template <class Step>
double find_temperature(double start, Step step_from) {
  return find_place({start, -zero_fahrenheit, fine_temperature, long_step}, step_from);
}

/// At the temperature `t`.
template <class Step>
double find_volume(double t, double start, Step step_from) {
  const double lowest = lowest_volume(t);
  start = std::max(start, lowest);
  return find_place({start, lowest, fine_share * start, start}, step_from);
}

/// The step to where a value that is nearly straight in the density is less by `surplus`.
double volume_step(double v, double surplus, double slope) {
  const double stretch = 1 + surplus / (v * slope);
  return stretch > 0 ? v / stretch - v : NAN;
}

/// The step in °F to the gas of the same volume that has this enthalpy.
auto to_enthalpy(double h) {
  return [h](const GasPoint& gas) { return (h - gas.h) / gas.dh_dt; };
}
/// The same for an entropy, which is nearly straight in ln T.
auto to_entropy(double s) {
  return [s](const GasPoint& gas) { return rankine(gas.t) * std::expm1((s - gas.s) / (gas.ds_dt * rankine(gas.t))); };
}

/// Lets the gas expand while `keep` holds its enthalpy or entropy, which makes it colder, so that it never comes back
/// to a pressure that it has had. `step_from` answers how far it has to go on, in ln v.
template <class Keep, class Step>
std::optional<VolumeAndTemperature> expand(Keep keep, VolumeAndTemperature gas, Step step_from) {
  const auto move_to = [&](double ln_v) {
    gas.v = std::exp(ln_v);
    const double t = find_temperature(gas.t, [&](double at) { return keep(gas_point(gas.v, at)); });
    if (!std::isnan(t)) gas.t = t;
    return !std::isnan(t);
  };
  const double lowest = std::log(lowest_volume(fahrenheit(loaded.Tc)));
  const double place = find_place({std::max(std::log(gas.v), lowest), lowest, fine_share, 0.5}, [&](double ln_v) {
    return move_to(ln_v) ? step_from(gas_point(gas.v, gas.t)) : NAN;
  });
  return !std::isnan(place) && move_to(place) ? std::optional(gas) : std::nullopt;
}

/// By the volume, while the temperature changes by `dt_dv`.
double pressure_slope(const GasPoint& gas, double dt_dv) {
  return gas.dp_dv + gas.dp_dt * dt_dv;
}

/// In ln v; the pressure falls by nearly the same share for each share of the volume.
double step_to_pressure(double p, const GasPoint& gas, double slope) {
  return slope < 0 ? std::log(p / gas.p) * gas.p / (gas.v * slope) : NAN;
}

/// A dense gas is much warmer than an ideal one of its enthalpy.
double first_temperature(double h) {
  return std::max(ideal_temperature_of_enthalpy(h), fahrenheit(0.7 * loaded.Tc));
}

}  // namespace

double lowest_volume(double t) {
  constexpr double highest_reduced_density = 1.1;
  return (kelvin(t) < loaded.Tc ? loaded.vc : loaded.vc / highest_reduced_density) * volume_to_us;
}

double volume_of_pt(double p, double t) {
  // Most of a rating's time is spent here: only the two terms that the step needs are taken, and in SI.
  const double T = kelvin(t), pascal = p / pressure_to_us;
  return find_volume(t, redlich_kwong_volume(p, t), [&](double v) {
    const EquationTerms terms = equation_terms(loaded, loaded.group, v * volume_to_si, T);
    return terms.dp_dv < 0 ? volume_step(v, terms.p - pascal, terms.dp_dv * volume_to_si) : NAN;
  });
}

double temperature_of_sv(double s, double v) {
  return find_temperature(ideal_temperature_of_entropy(s, v), [&](double t) { return to_entropy(s)(gas_point(v, t)); });
}

double temperature_of_hv(double h, double v) {
  return find_temperature(waals_temperature(h, v), [&](double t) { return to_enthalpy(h)(gas_point(v, t)); });
}

double temperature_of_pv(double p, double v) {
  return find_temperature(redlich_kwong_temperature(p, v), [&](double t) {
    const EquationTerms terms = equation_terms(loaded, loaded.group, v * volume_to_si, kelvin(t));
    return (p / pressure_to_us - terms.p) / terms.dp_dT * 1.8;
  });
}

double volume_of_st(double s, double t) {
  return find_volume(t, ideal_volume_of_entropy(s, t), [&](double v) {
    const GasPoint gas = gas_point(v, t);
    return v * std::expm1((s - gas.s) / (v * gas.ds_dv));
  });
}

double volume_of_ht(double h, double t) {
  return find_volume(t, waals_volume(h, t), [&](double v) {
    const GasPoint gas = gas_point(v, t);
    return gas.dh_dv > 0 ? volume_step(v, gas.h - h, gas.dh_dv) : NAN;
  });
}

double pressure_of_st(double s, double t) {
  return pressure_of_vt(volume_of_st(s, t), t);
}

std::optional<VolumeAndTemperature> state_of_ps(double p, double s) {
  const double v = loaded.R * loaded.Tc / (p * pressure_to_si) * volume_to_us;
  return expand(to_entropy(s), {v, ideal_temperature_of_entropy(s, v)}, [p](const GasPoint& gas) {
    return step_to_pressure(p, gas, pressure_slope(gas, gas.dt_dv_isentropic()));
  });
}

std::optional<VolumeAndTemperature> state_of_ph(double p, double h) {
  const double t = first_temperature(h);
  return expand(to_enthalpy(h), {redlich_kwong_volume(p, t), t}, [p](const GasPoint& gas) {
    return step_to_pressure(p, gas, pressure_slope(gas, -gas.dh_dv / gas.dh_dt));
  });
}

std::optional<PressureVolumeAndTemperature> state_of_hs(double h, double s) {
  const double v = ideal_volume_of_entropy(s, first_temperature(h));
  const auto gas = expand(to_entropy(s), {v, ideal_temperature_of_entropy(s, v)}, [h](const GasPoint& at) {
    const double work = at.v * at.v * pressure_slope(at, at.dt_dv_isentropic()) * btu_per_psia_ft3;
    return work < 0 ? (h - at.h) / work : NAN;
  });
  if (!gas) return std::nullopt;
  return PressureVolumeAndTemperature{pressure_of_vt(gas->v, gas->t), gas->v, gas->t};
}

}  // namespace kestofluids
