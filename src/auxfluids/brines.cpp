/*
 * Computes density, heat capacity, conductivity and viscosity of a secondary fluid from its medium
 * code. `find_medium_properties` clears the answer and passes the one state record to the branch
 * for the medium, which reads the question from it and writes the answer back. Brines and plain
 * media share `compute_liquid`, where overloads pick the fit by data type. The two shift functions
 * stand apart: they estimate a liquid at another temperature from known values, without a medium
 * code.
 */
#include "auxfluids/brines.h"

#include <algorithm>
#include <cmath>

#include "auxfluids/brines_data.h"
#include "auxfluids/oil_solutions.h"
#include "auxfluids/refrigerant_media.h"
#include "base/temperature.h"
#include "records/medium_codes.h"

namespace auxfluids {
namespace {

namespace medium = records::medium;
using base::zero_celsius;

// There is no constant term, so x = 0 gives 0 °C, and the cap keeps the fit from rising above
// that.
double freezing_temperature(const BrineData& brine, double x) {
  const auto& f = brine.freezing;
  return std::min(0.0, x * (f[0] + x * (f[1] + x * (f[2] + x * f[3]))));
}

/// The lowest concentration that freezes at `celsius` only.
double concentration_for(const BrineData& brine, double celsius) {
  // Bisection, which needs a freezing temperature that falls with concentration. If even the
  // strongest mixture freezes above `celsius`, `strong` never moves and the highest concentration
  // comes back.
  double weak = 0, strong = brine.highest_concentration;
  for (int step = 0; step < 50; ++step) {
    const double middle = (weak + strong) / 2;
    (freezing_temperature(brine, middle) > celsius ? weak : strong) = middle;
  }
  return strong;
}

double quadratic(const double* c, double theta) {
  return c[0] + theta * (c[1] + theta * c[2]);
}

// Three quadratics in theta, weighing 1, x and x². The array length selects this or the overload
// with three coefficients.
double property(const double (&c)[9], double theta, double x) {
  return quadratic(c, theta) + x * (quadratic(c + 3, theta) + x * quadratic(c + 6, theta));
}

double property(const double (&c)[3], double theta, double /*x*/) {
  return quadratic(c, theta);
}

double log_viscosity(const BrineData& data, double t, double x) {
  return property(data.log_viscosity, 100 / (t + 130), x);
}

/// Colder than it was measured, the logarithm goes on in a straight line over 1/T.
double log_viscosity(const PlainMediumData& data, double t, double /*x*/) {
  const auto& c = data.log_viscosity;
  const double measured = std::max(t, data.coldest_viscosity), u = 100 / (measured + 130);
  // Drop of the logarithm per kelvin at `measured`, since u changes by -u²/100 per kelvin. From
  // the coldest measurement upwards the last bracket is 0 and the quadratic stands alone; below
  // it, the line sets out with the same value and slope.
  const double fall = (c[1] + 2 * c[2] * u) * u * u / 100;  // per K
  const double kelvin = measured + zero_celsius;
  return quadratic(c, u) + fall * kelvin * (kelvin / (t + zero_celsius) - 1);
}

/// The fitted properties at the state's temperature, held where the fits still make sense.
template <class Data>
void compute_liquid(const Data& data, double freezing, double x, MediumProperties& state) {
  // Only the local t is clamped, so the callers still judge the phase by the temperature asked
  // for. A brine that freezes at -20 °C is evaluated no colder than -25 °C.
  const double t = std::clamp<double>(state.temperature, freezing - 5, data.highest_temperature + 20);
  state.density = Real(property(data.density, t, x));
  state.heat_capacity = Real(property(data.heat_capacity, t, x));
  state.conductivity = Real(property(data.conductivity, t, x));
  state.viscosity = Real(0.001 * std::exp(log_viscosity(data, t, x)));
}

Status answer_plain_medium(const PlainMediumData& data, MediumProperties& state) {
  const double freezing = data.freezing_temperature;
  const bool water = data.medium == medium::water;
  state.reference = Real(freezing);
  if (water) state.companion = 0;
  state.lowest = Real(water ? freezing : freezing - 1);
  state.span = Real(data.highest_temperature - freezing);
  state.highest = Real(freezing);
  compute_liquid(data, freezing, 0, state);
  if (state.temperature > data.highest_temperature) state.phase = medium_gas;
  // Compared as Real because `reference` was rounded the same way: the returned freezing
  // temperature, passed back as the temperature, gives status 0.
  return state.temperature < Real(freezing) ? 1 : 0;
}

Status answer_brine(const BrineData& data, MediumProperties& state) {
  const double lowest_freezing = freezing_temperature(data, data.highest_concentration);
  double x;
  if (state.companion > 0) {
    x = std::min(state.companion / 100.0, data.highest_concentration);
    state.reference = Real(freezing_temperature(data, x));
  } else {
    // A reference of 0 counts as not given. At 20 °C the brine is chosen to freeze at -10 °C, at
    // -15 °C it is -25 °C, as far as the strongest mixture allows.
    if (state.reference == 0) state.reference = state.temperature < 0 ? state.temperature - 10 : -10;
    state.reference = std::clamp(state.reference, Real(lowest_freezing), 0.0f);
    x = concentration_for(data, state.reference);
    state.companion = Real(100 * x);
  }
  const double freezing = freezing_temperature(data, x);
  state.lowest = Real(lowest_freezing);
  state.span = Real(data.highest_temperature - freezing);
  state.highest = 0;
  compute_liquid(data, freezing, x, state);
  if (state.temperature > data.highest_temperature) state.phase = medium_gas;
  // The properties are filled in by now. Below the reference the status is 1 in either case, but
  // the phase becomes frozen only where a stronger mixture was possible.
  if (state.temperature >= state.reference) return 0;
  if (x < data.highest_concentration) state.phase = medium_frozen;
  return 1;
}

Status answer_oil(MediumProperties& state) {
  OilSolution oil;
  oil.refrigerant = medium::is_refrigerant(state.refrigerant) ? medium::own_code(state.refrigerant) : state.refrigerant;
  oil.oil = state.medium;
  oil.temperature = state.temperature;
  oil.saturation_temperature = state.reference;
  oil.oil_share = state.companion;
  const Status status = find_solution_properties(SolutionOperation::properties, oil);
  // Copied back before the status is tested, so the caller sees the share that was used, such as
  // 100 after a fallback to pure oil.
  state.reference = oil.saturation_temperature;
  state.companion = oil.oil_share;
  state.lowest = -60, state.span = 260, state.highest = 200;
  constexpr Status unknown_pair = 2;
  if (status != 0) return status == unknown_pair ? medium_status::no_oil_data : 1;
  state.density = oil.density;
  state.heat_capacity = oil.heat_capacity;
  state.conductivity = oil.conductivity;
  state.viscosity = oil.viscosity;
  return 0;
}

void answer_air(MediumProperties& state) {
  constexpr double gas_constant = 287.05;  // J/(kg K)
  const double t = state.temperature;
  // Less than 1000 Pa counts as not given. The standard pressure at 20 °C yields 101325 / (287.05
  // · 293.15), about 1.20 kg/m³.
  const double pressure = state.pressure >= 1000 ? state.pressure : 101325.0;
  state.density = Real(pressure / (gas_constant * (t + zero_celsius)));
  state.heat_capacity = Real(1.004 + t * (1e-5 + t * 5e-7));
  state.conductivity = Real(0.0243 + 7.15e-5 * t);
  state.viscosity = Real((0.0172 + t * (4.9e-5 - t * 3e-8)) / 1000);
  state.lowest = -100, state.span = 600, state.highest = 500;
}

}  // namespace

Status find_medium_properties(MediumProperties& state) {
  state.viscosity = state.conductivity = state.heat_capacity = state.density = 0;
  state.lowest = state.span = state.highest = 0;
  state.phase = medium_liquid;
  if (state.medium >= 1 && medium::is_refrigerant(state.medium)) return answer_refrigerant(state);
  for (const auto& brine : brine_data)
    if (brine.medium == state.medium) return answer_brine(brine, state);
  for (const auto& medium : plain_medium_data)
    if (medium.medium == state.medium) return answer_plain_medium(medium, state);
  if (medium::is_oil(state.medium)) return answer_oil(state);
  if (state.medium != medium::air) return 1;
  answer_air(state);
  return 0;
}

Real shifted_viscosity(Real viscosity, Real difference, Status& status) {
  status = 0;
  if (!(viscosity > 0)) {
    status = 1;
    return 1e30f;
  }
  // The slope of ln µ over temperature depends on the viscosity itself: a cubic fitted to the brines and oils.
  const double warmer = std::clamp<double>(difference, -100, 100);
  const double level = std::log(1000.0 * viscosity);
  // At 1 mPa s the logarithm is 0 and the slope -0.0204, so 10 K more give exp(-0.204), about 0.82
  // mPa s.
  const double slope = -0.0204 + level * (-0.0098 + level * (0.0021 - level * 0.00029));
  const double exponent = std::clamp(level + warmer * slope, -87.0, 88.0);
  const double shifted = std::exp(exponent) / 1000;
  // Below about 0.22 mPa s the cubic turns positive and would thicken a warmer liquid. These
  // limits keep the direction right, by at least 0.01 %.
  if (difference < 0) return Real(std::max(shifted, 1.0001 * viscosity));
  if (difference > 0) return Real(std::min(shifted, 0.9999 * viscosity));
  return Real(shifted);
}

Status shift_liquid_properties(Real difference, const LiquidProperties& known, LiquidProperties& shifted) {
  Status status;
  // Viscosity goes first because it alone can fail. The others are linear: 10 K more multiply
  // density by 0.996, heat capacity by 1.008 and conductivity by 1.026.
  shifted.viscosity = shifted_viscosity(known.viscosity, difference, status);
  if (status != 0) return 1;
  shifted.density = Real(known.density * (1 - 0.0004 * difference));
  shifted.heat_capacity = Real(known.heat_capacity * (1 + 0.0008 * difference));
  shifted.conductivity = Real(known.conductivity * (1 + 0.0026 * difference));
  return 0;
}

}  // namespace auxfluids
