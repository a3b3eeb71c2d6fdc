#include "reffluid/saturation/mixture_saturation.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "reffluid/common/search_bracket.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_line.h"
#include "reffluid/saturation/search_start.h"

namespace reffluid {
namespace {

constexpr int pass_limit = 20;
/// Phases whose densities differ by less than this part of the critical one count as one.
constexpr double least_density_gap = 0.05;
/// No vapour is denser than this part of the critical density, which for a mixture is an estimate.
constexpr double densest_vapour = 1.05;

void normalise(Composition& x) {
  double sum = 0;
  for (const double share : x) sum += share;
  for (double& share : x) share /= sum;
}

/// `last` when `x` has gone from `first` to `last`, continued along a straight line of the logarithm.
double extrapolate(double first, double last, double distance) {
  return last * std::pow(last / first, distance);
}

/// How fast the natural logarithm of the estimated vapour pressure falls with 1/T.
double estimated_vapour_pressure_slope(int component) {
  const Fluid& fluid = fluid_state.fluid[component];
  return std::numbers::ln10 * 7.0 / 3 * (1 + fluid.acentric) * fluid.t_crit;
}

/// How a substitution changed the incipient composition: the sum before normalising (1 at equilibrium) and the change.
struct Substitution {
  double sum = 0, change = 0;
};

/// Moves the incipient composition `y` towards equal fugacities. Components without a fugacity keep their share.
Substitution substitute(const Composition& parent_fugacity, const Composition& fugacity, Composition& y) {
  Substitution result;
  Composition next{};
  const auto n = std::size_t(fluid_state.ncomp);
  for (std::size_t i = 0; i < n; ++i) {
    next[i] = fugacity[i] > 0 ? y[i] * parent_fugacity[i] / fugacity[i] : y[i];
    result.sum += next[i];
  }
  for (std::size_t i = 0; i < n; ++i) {
    next[i] /= result.sum;
    result.change += std::abs(y[i] - next[i]);
  }
  y = next;
  return result;
}

}  // namespace

/// Which of the two, pressure or temperature, a search changes, and how far.
struct MixtureSaturation::Sought {
  double MixtureSaturation::*value;
  double highest;
  double first_step;  // relative change for a composition that adds up to 2
  double retreat;     // factor that leads towards more liquid
};

MixtureSaturation::MixtureSaturation(const Composition& x, bool bubble, const CriticalPoint& critical)
    : x_(loaded_part(x)), bubble_(bubble), critical_(critical) {}

void MixtureSaturation::give_phases(SaturationState& state) const {
  state.t = t;
  state.p = p;
  state.d_liquid = bubble_ ? d_parent : d_incipient;
  state.d_vapour = bubble_ ? d_incipient : d_parent;
  state.x_liquid = bubble_ ? x_ : incipient;
  state.x_vapour = bubble_ ? incipient : x_;
}

bool MixtureSaturation::search_pressure() {
  return search({&MixtureSaturation::p, critical_.p, 1, 1.05});
}

bool MixtureSaturation::find_pressure(double at) {
  t = at;
  p = raoult().pressure;
  return search_pressure() || (start_from_colder_states() && search_pressure()) || follow_line();
}

bool MixtureSaturation::find_temperature(double at) {
  p = at;
  // Newton's steps on Raoult's law: the logarithm of its pressure is nearly a straight line over 1/T.
  t = 0.8 * critical_.t;
  for (int i = 0; i < 10; ++i) {
    const auto [pressure, slope] = raoult();
    const double gap = std::log(pressure / p);
    t = 1 / std::max(1 / t + gap / slope, 1 / critical_.t);
    if (std::abs(gap) < 1.0e-6) break;
  }
  const double estimate = t = std::min(t, 0.998 * critical_.t);
  return search({&MixtureSaturation::t, critical_.t, -0.1, 0.995}) || find_temperature_by_pressure(estimate, at);
}

/// Sets the incipient composition by Raoult's law at `t`.
MixtureSaturation::Raoult MixtureSaturation::raoult() {
  double total = 0, slope = 0;
  for (int i = 0; i < fluid_state.ncomp; ++i) {
    const auto c = std::size_t(i);
    const double vapour_pressure = estimated_vapour_pressure(i + 1, t);
    incipient[c] = bubble_ ? x_[c] * vapour_pressure : x_[c] / vapour_pressure;
    total += incipient[c];
    slope += incipient[c] * estimated_vapour_pressure_slope(i + 1);
  }
  normalise(incipient);
  return {bubble_ ? total : 1 / total, slope / total};
}

/// Close to the critical point Raoult's law misses the narrow range in which both phases exist. Two colder states lead
/// there: the logarithms of the pressure and of the composition are nearly straight lines over 1/T.
bool MixtureSaturation::start_from_colder_states() {
  if (t < 0.9 * critical_.t) return false;
  MixtureSaturation cold(x_, bubble_, critical_), warm(x_, bubble_, critical_);
  for (auto [state, part] : {std::pair(&cold, 0.93), std::pair(&warm, 0.97)}) {
    state->t = part * t;
    state->p = state->raoult().pressure;
    if (!state->search_pressure()) return false;
  }
  const double distance = (1 / t - 1 / warm.t) / (1 / warm.t - 1 / cold.t);
  p = extrapolate(cold.p, warm.p, distance);
  for (std::size_t i = 0; i < x_.size(); ++i) {
    incipient[i] = x_[i] > 0 ? extrapolate(cold.incipient[i], warm.incipient[i], distance) : 0;
  }
  normalise(incipient);
  return true;
}

/// The last resort near the critical point: along the saturation line from a colder state.
bool MixtureSaturation::follow_line() {
  if (t < 0.9 * critical_.t) return false;
  MixtureSaturation cold(x_, bubble_, critical_);
  cold.t = 0.93 * t;
  cold.p = cold.raoult().pressure;
  if (!cold.search_pressure()) return false;
  LinePoint point{cold.t, cold.d_parent, cold.d_incipient, cold.incipient};
  if (!follow_saturation_line(x_, t, least_density_gap * critical_.d, point)) return false;
  d_parent = point.d_parent;
  d_incipient = point.d_incipient;
  incipient = point.incipient;
  p = phase_pressure(t, d_parent, x_);
  return true;
}

/// The temperature by way of the pressure at trial temperatures, which is found closer to the critical point.
bool MixtureSaturation::find_temperature_by_pressure(double estimate, double wanted) {
  t = estimate;
  double next = estimate, slope = raoult().slope;
  SearchBracket::Trial last;
  for (int pass = 0, failures = 0; pass < pass_limit; ++pass) {
    if (!find_pressure(next)) {
      if (++failures > 3) return false;
      next = last.set ? (next + last.at) / 2 : 0.99 * next;
      continue;
    }
    const double gap = std::log(p / wanted);
    if (std::abs(gap) < 1.0e-7) return true;
    if (last.set) slope = (last.residual - gap) / (1 / t - 1 / last.at);
    last = {true, t, gap};
    next = std::min(1 / (1 / t + gap / slope), 0.99999 * critical_.t);
  }
  return false;
}

bool MixtureSaturation::search(const Sought& sought) {
  double& value = this->*sought.value;
  SearchBracket bracket;
  SearchBracket::Trial last;
  // Near the critical point both phases exist in a narrow range only, which long steps would jump over.
  double retreat = sought.retreat;
  Trial last_missing = Trial::settled;
  start_ = 0;
  if (value > sought.highest) value = 0.99 * sought.highest;
  for (int pass = 0; pass < pass_limit; ++pass) {
    const Trial trial = balance();
    if (trial == Trial::no_parent || trial == Trial::no_incipient) {
      if (last_missing != Trial::settled && last_missing != trial) retreat = std::sqrt(retreat);
      last_missing = trial;
      const bool no_liquid = (trial == Trial::no_parent) == bubble_;
      value = no_liquid ? value * retreat : value / retreat;
      continue;
    }
    const double at = value, residual = 1 - sum;
    if (trial == Trial::settled) {
      // Two phases of the same density are one: equal fugacities then mean nothing.
      if (std::abs(d_parent - d_incipient) < least_density_gap * critical_.d) return false;
      if (!bubble_ && d_parent > densest_vapour * critical_.d) return false;
      if (std::abs(residual) < 1.0e-6) return true;
      bracket.record(at, residual);
    }
    const double change = residual - last.residual;
    if (!last.set) {
      const double factor = 1 + sought.first_step * (sum - 1);
      value = bubble_ ? at * factor : at / factor;
    } else if (std::abs(change) > 1.0e-10) {
      value = bracket.keep_inside(at - (at - last.at) * residual / change);
    }
    if (value > sought.highest) value = (sought.highest + at) / 2;
    last = {true, at, residual};
    start_ = 1;
  }
  return false;
}

/// Densities and incipient composition at `t` and `p`.
MixtureSaturation::Trial MixtureSaturation::balance() {
  if (!find_density(bubble_, x_, d_parent)) return Trial::no_parent;
  const Composition parent_fugacity = fugacities(t, d_parent, x_);
  for (int pass = 0; pass < pass_limit; ++pass) {
    if (!find_density(!bubble_, incipient, d_incipient)) return Trial::no_incipient;
    const Substitution result = substitute(parent_fugacity, fugacities(t, d_incipient, incipient), incipient);
    sum = result.sum;
    change = result.change;
    if (change < 1.0e-6) return Trial::settled;
  }
  return Trial::moving;
}

bool MixtureSaturation::find_density(bool liquid, const Composition& composition, double& d) const {
  ErrorReport report;
  find_phase_density(t, p, composition, liquid ? liquid_phase : vapour_phase, start_, d, report);
  // A bubble or drop below the triple point of its main component does no harm to the phase that was asked for.
  return report.number < 200;
}

}  // namespace reffluid
