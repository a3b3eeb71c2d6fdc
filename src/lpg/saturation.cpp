#include "lpg/saturation.h"

#include <cmath>

#include "lpg/saturation_line.h"

namespace lpg {
namespace {

constexpr double bubble = 0, dew = 1;  // vapour fractions

/// Moves `point`, a bubble or dew point, along the saturation line to where the given value is `target`. Close to the
/// critical point the phases are so much alike that only a neighbour is a good enough start.
bool climb(Sought sought, const Fractions& x, double target, TwoPhases& point) {
  constexpr int most_steps = 60, most_iterations = 15;
  const bool pressure_sought = sought == Sought::pressure;
  double TwoPhases::*const given = pressure_sought ? &TwoPhases::kelvin : &TwoPhases::atmospheres;
  double TwoPhases::*const found = pressure_sought ? &TwoPhases::atmospheres : &TwoPhases::kelvin;
  // The logarithm of the pressure is nearly a straight line over 1/T.
  const double per_kelvin = 7 / point.kelvin;
  double slope = pressure_sought ? per_kelvin * point.atmospheres : 1 / (per_kelvin * point.atmospheres);
  double step = (target - point.*given) / 4;
  double spread = 2;  // by which the slope may change in a step. A larger one leads to the other side of the region
  for (int i = 0; i < most_steps; ++i) {
    const bool last = std::abs(step) > 0.99 * std::abs(target - point.*given);
    TwoPhases next = point;
    next.*given = last ? target : point.*given + step;
    const double change = next.*given - point.*given;
    next.*found += slope * change;
    double residual = 0;
    const Status status = refine_saturation_point(sought, x, most_iterations, next, residual);
    const double new_slope = (next.*found - point.*found) / change;
    if (status != 0 || !(new_slope > slope / spread && new_slope < slope * spread)) {
      if (std::abs(step) < 1e-4 * target) return false;
      step /= 2;
      continue;
    }
    slope = new_slope;
    spread = 1.1;
    point = next;
    if (last) return true;
  }
  return false;
}

/// From far off the search may end where both phases are one. Somewhat colder it does not.
bool approach_from_colder(Sought sought, const Fractions& x, const TwoPhases& given, double vapour_fraction,
                          TwoPhases& point) {
  const bool pressure_sought = sought == Sought::pressure;
  for (const double part : {0.98, 0.95}) {
    point = given;
    point.vapour_fraction = vapour_fraction;
    (pressure_sought ? point.kelvin : point.atmospheres) *= pressure_sought ? part : std::pow(part, 7);
    if (find_saturation_point(sought, x, point) == 0)
      return climb(sought, x, pressure_sought ? given.kelvin : given.atmospheres, point);
  }
  return false;
}

/// One saturation value of the slot's mixture, in K and atm. Status as the entries answer it.
double slot_value(Sought sought, double vapour_fraction, double given, Status& status) {
  Fractions x;
  status = 1;
  if (!(given > 0) || load_mixture(SetupOption::load) != 0 || !mole_fractions(slot_feed(), x)) return 0;
  TwoPhases point;
  (sought == Sought::pressure ? point.kelvin : point.atmospheres) = given;
  status = find_phase_boundary(sought, x, vapour_fraction, point) ? 0 : 202;
  return sought == Sought::pressure ? point.atmospheres : point.kelvin;
}

Real slot_pressure(double vapour_fraction, Real celsius, Status& status) {
  const double found = slot_value(Sought::pressure, vapour_fraction, celsius + zero_celsius, status);
  return status == 0 ? Real(found * pascals_per_atmosphere) : 0;
}

Real slot_temperature(double vapour_fraction, Real pressure, Status& status) {
  const double found = slot_value(Sought::temperature, vapour_fraction, pressure / pascals_per_atmosphere, status);
  return status == 0 ? Real(found - zero_celsius) : 0;
}

}  // namespace

bool find_phase_boundary(Sought sought, const Fractions& x, double vapour_fraction, TwoPhases& point) {
  constexpr Int message_channel = 31;
  const TwoPhases given = point;
  point.vapour_fraction = vapour_fraction;
  Status status = find_saturation_point(sought, x, point);
  constexpr Status phases_became_one = 3;
  if (status == phases_became_one && approach_from_colder(sought, x, given, vapour_fraction, point)) status = 0;
  if (status != 0) {
    point = given;
    point.vapour_fraction = vapour_fraction;
    status = follow_saturation_line(sought, x, point, message_channel);
  }
  return status == 0 && std::isfinite(point.kelvin) && point.atmospheres > 0;
}

Real bubble_pressure(Real celsius, Status& status) {
  return slot_pressure(bubble, celsius, status);
}
Real dew_pressure(Real celsius, Status& status) {
  return slot_pressure(dew, celsius, status);
}
Real bubble_temperature(Real pressure, Status& status) {
  return slot_temperature(bubble, pressure, status);
}
Real dew_temperature(Real pressure, Status& status) {
  return slot_temperature(dew, pressure, status);
}

Status find_saturation(const Feed& feed, SaturationMode mode, SaturationPoints& points, LpgPhases& phases) {
  if (mode < SaturationMode::dew_pressure || mode > SaturationMode::both_temperatures) return 1;
  const Sought sought = mode <= SaturationMode::both_pressures ? Sought::pressure : Sought::temperature;
  const bool both = mode == SaturationMode::both_pressures || mode == SaturationMode::both_temperatures;
  const bool with_dew = both || mode == SaturationMode::dew_pressure || mode == SaturationMode::dew_temperature;
  const bool with_bubble = both || !with_dew;
  const double given = sought == Sought::pressure ? points.temperature : points.pressure / pascals_per_atmosphere;
  Fractions x;
  if (!(given > 0) || load_mixture(SetupOption::load) != 0 || !mole_fractions(feed, x)) return 1;

  TwoPhases at_dew, at_bubble;
  (sought == Sought::pressure ? at_dew.kelvin : at_dew.atmospheres) = given;
  at_bubble = at_dew;
  if (with_dew && !find_phase_boundary(sought, x, dew, at_dew)) return 2;
  if (with_bubble && !find_phase_boundary(sought, x, bubble, at_bubble)) return 2;
  if (!with_dew) at_dew = at_bubble;
  if (!with_bubble) at_bubble = at_dew;

  if (sought == Sought::pressure) {
    if (with_dew) points.dew_pressure = at_dew.atmospheres * pascals_per_atmosphere;
    if (with_bubble) points.bubble_pressure = at_bubble.atmospheres * pascals_per_atmosphere;
    if (!both) points.pressure = at_dew.atmospheres * pascals_per_atmosphere;
  } else {
    if (with_dew) points.dew_temperature = at_dew.kelvin;
    if (with_bubble) points.bubble_temperature = at_bubble.kelvin;
    if (!both) points.temperature = at_dew.kelvin;
  }
  // The phase that just appears has its own composition; beside it stands the feed.
  phases.vapour_mole = at_bubble.vapour;
  phases.liquid_mole = at_dew.liquid;
  phases.vapour_mass = mass_fractions(phases.vapour_mole);
  phases.liquid_mass = mass_fractions(phases.liquid_mole);
  phases.vapour = lpg_state(vapour_root, at_dew.kelvin, at_dew.atmospheres, both ? x : phases.vapour_mole);
  phases.liquid = lpg_state(liquid_root, at_bubble.kelvin, at_bubble.atmospheres, both ? x : phases.liquid_mole);
  return 0;
}

}  // namespace lpg
