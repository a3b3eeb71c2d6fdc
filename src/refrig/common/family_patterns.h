#pragma once
#include <cmath>

#include "base/root_finder.h"
#include "base/temperature.h"
#include "base/types.h"

// What all formula families share: the reasons of a refusal, the range tests, the inversions and the differences.
// A family's members take and return °C, Pa, m³/kg, kJ/kg, kJ/(kg K), W/(m K) and Pa s.

namespace refrig {

/// Why a member of a formula family could not answer. The members of the blends have their own meanings, see
/// blend_fits.h.
namespace member {
enum : Status {
  good = 0,
  bad_temperature = 1,
  bad_volume = 2,
  bad_pressure = 3,
  unknown_code = 4,
  bad_enthalpy = 5,
  bad_entropy = 6,
  no_convergence = 7,
  bad_saturation = 8,    // the saturation temperature is out of range
  below_saturation = 9,  // the vapour would be colder than its saturation temperature
  failed_call = 10,      // another member that this one needs failed
};
}

using base::absolute_zero;

/// Range tests that also refuse a value that is not a number.
constexpr bool outside(double value, double lowest, double highest) {
  return !(value >= lowest && value <= highest);
}
constexpr bool not_positive(double value) {
  return !(value > 0);
}

/// Answer of a member that refuses.
inline Real refuse(Status reason, Status& status) {
  status = reason;
  return 0;
}

/// An inversion: two start values, bounds for the steps between them, and when it counts as converged.
struct Search {
  double first, second;
  double lowest, highest;
  double step_tolerance, residual_tolerance;  // their signs don't count: some come from temperatures below 0 °C
  bool widening = false;                      // the step tolerance grows tenfold at the 10th and 20th pass
};

/// The x at which `residual(x, status)` is 0. Status `no_convergence` after 50 passes, `failed_call` when the residual
/// cannot be computed.
template <class Residual>
Real solve(const Search& search, Status& status, Residual residual) {
  base::SecantSearch step;
  step.x_prev = Real(search.first), step.x_curr = Real(search.second);
  step.x_high = Real(search.highest), step.x_low = Real(search.lowest);
  step.x_tol = Real(std::abs(search.step_tolerance)), step.f_tol = Real(std::abs(search.residual_tolerance));
  Status failed = 0;
  for (int pass = 1; pass <= 50; ++pass) {
    if (search.widening && (pass == 10 || pass == 20)) step.x_tol *= 10;
    if (!step.started) step.f_prev = Real(residual(step.x_prev, failed));
    if (!failed) step.f_curr = Real(residual(step.x_curr, failed));
    if (failed) return refuse(member::failed_call, status);
    const Real x = base::take_secant_step(step);
    if (step.status == 2) return x;
  }
  return refuse(member::no_convergence, status);
}

/// The same for a temperature by enthalpy, whose tolerance is wide: a search that is stuck at its upper bound has not
/// converged.
template <class Residual>
Real solve_below_bound(const Search& search, Status& status, Residual residual) {
  constexpr double at_bound = 0.5, met = 0.01;  // K, kJ/kg
  status = member::good;
  const Real x = solve(search, status, residual);
  Status failed = 0;
  const bool stuck = status == member::good && x > search.highest - at_bound && residual(search.highest, failed) > met;
  return stuck ? refuse(member::no_convergence, status) : x;
}

/// Pressure in Pa and both volumes in m³/kg at a saturation temperature.
struct SaturatedVolumes {
  double pressure = 0, liquid = 0, vapour = 0;
};

/// What the latent heat follows from, by the members of a family. Status `failed_call` when one of them has no answer.
/// `code` goes to the members of a family with several refrigerants.
template <auto saturation_pressure, auto liquid_volume, auto vapour_volume, class... Code>
SaturatedVolumes saturated_volumes(Real celsius, Status& status, Code... code) {
  Status failed[3] = {};
  SaturatedVolumes at;
  at.pressure = saturation_pressure(celsius, code..., failed[0]);
  at.liquid = liquid_volume(celsius, code..., failed[1]);
  at.vapour = vapour_volume(Real(at.pressure), celsius, code..., failed[2]);
  if (failed[0] || failed[1] || failed[2]) status = member::failed_call;
  return at;
}

/// Enthalpy of the saturated liquid: that of the vapour, `vapour_enthalpy(pressure, celsius, status)`, without the
/// latent heat.
template <auto saturation_pressure, auto latent_heat, class Enthalpy, class... Code>
Real condensed_enthalpy(Real celsius, Status& status, Enthalpy vapour_enthalpy, Code... code) {
  Status failed[3] = {};
  const double pressure = saturation_pressure(celsius, code..., failed[0]);
  const double vapour = vapour_enthalpy(pressure, celsius, failed[1]);
  const double latent = latent_heat(celsius, code..., failed[2]);
  if (failed[0] || failed[1] || failed[2]) return refuse(member::failed_call, status);
  return Real(vapour - latent);
}

/// Vapour heat capacity as the slope of `enthalpy(celsius, status)` at constant pressure, taken over `step` to both
/// sides or, near the saturation line, upwards only.
template <class Enthalpy>
Real heat_capacity_from_slope(double celsius, double saturation, double step, Status& status, Enthalpy enthalpy) {
  const bool one_sided = celsius <= saturation + step;
  Status failed = 0, failed_below = 0;
  const double above = enthalpy(celsius + step, failed);
  const double below = enthalpy(one_sided ? celsius : celsius - step, failed_below);
  if (failed || failed_below) return refuse(member::failed_call, status);
  return Real((above - below) / (one_sided ? step : 2 * step));
}

}  // namespace refrig
