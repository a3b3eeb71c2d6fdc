/*
 * Judges a user's property tables and works out the temperatures between which the fluid may be
 * used. The checks build lists of rules, and the first broken rule becomes the finding.
 * `CheckAndDerive` lets only a record without a finding go on to `DeriveValues`, which builds a
 * `Fluid` from it and probes that fluid's property functions, pulling the ends of the range
 * inwards until the answers are plausible. The checks have to come first, because the range
 * functions rely on reference temperatures that are in order and without gaps.
 */
#include <cmath>

#include "hxplate/fluids/fluid.h"
#include "hxplate/fluids/fluid_data.h"

// What a user's property data must hold, and how far they reach.

namespace hxplate {
namespace {

// A condition that is already evaluated, with what to report when it holds. Codes are not unique:
// 16 stands for viscosity and for consistency index, so only the text tells such faults apart.
struct Rule {
  bool broken;
  int code;
  const char* text;
};

// The order of the list is the priority of the faults. When no rule is broken, the empty finding
// tests as false, on which the callers rely.
Finding first_broken(std::initializer_list<Rule> rules) {
  for (const Rule& rule : rules)
    if (rule.broken) return {rule.code, rule.text};
  return {};
}

// Looks at neighbours among the first `CountGiven(T)` places, so it presumes that the given values
// stand at the front; `leave_a_gap` covers the other case.
bool lie_too_close(const ThreePoints& T) {
  for (int i = 1; i < CountGiven(T); ++i)
    if (std::abs(T[i] - T[i - 1]) < 0.1) return true;
  return false;
}

// With 10, nothing, 30 the count is 2, but the first two places are not both given, so there is a
// gap. A single value may stand in any place.
bool leave_a_gap(const ThreePoints& T) {
  const int count = CountGiven(T);
  return count >= 2 && !std::all_of(T.begin(), T.begin() + count, [](float value) { return given(value); });
}

// The steps of 20, 60, 40 are 40 and -20, whose product is negative. Falling temperatures such as
// 60, 40, 20 pass, so later code must not take the first point for the coldest.
bool turn_back(const ThreePoints& T) {
  return CountGiven(T) == 3 && (T[1] - T[0]) * (T[2] - T[1]) < 0;
}

/// Three equal values count as well.
bool not_monotone(const ThreePoints& y) {
  // One pair of equal neighbours makes the product 0 and is refused too, as are steps so small
  // that their product stays below 1e-9. Fewer than three values always pass.
  return CountGiven(y) == 3 && double(y[1] - y[2]) * (y[0] - y[1]) < 1e-9;
}

bool touches_unity(const ThreePoints& index) {
  return std::ranges::any_of(index, [](float n) { return std::abs(n - 1) < 0.00001; });
}

// Values on both sides of 1 are refused: of 0.8, 0.9 and 1.1 one out of three lies above, while
// 1.1 and 1.2 alone are two out of two and pass.
bool passes_unity(const ThreePoints& index) {
  const auto above = std::ranges::count_if(index, [](float n) { return n > 1; });
  return above > 0 && above < CountGiven(index);
}

/// No built-in correlation stands in for a missing table.
bool needs_tables(const FluidData& data) {
  return !given(data.modelCode) || IsReferenceFluidCode(data.modelCode);
}

Finding values_without_temperature(const FluidData& data, int point) {
  if (given(data.temperatures[point])) return {};
  return first_broken({
      {given(data.density[point]), 13, "Density is given without Reference temperature!"},
      {given(data.specificHeat[point]), 14, "SpecificHeat is given without Reference temperature!"},
      {given(data.conductivity[point]), 15, "ThermalConductivity is given without Reference temperature!"},
      {given(data.viscosity[point]), 16, "Viscosity is given without Reference temperature!"},
      {given(data.consistencyIndex[point]), 16, "Consistency Index is given without Reference temperature!"},
      {given(data.flowIndex[point]), 17, "FlowBehaviour is given without Reference temperature!"},
  });
}

// ---- Limits

constexpr float coldest = -200, hottest = 600;  // °C

/// The span of the reference temperatures, widened by `margin` times itself on each side.
TemperatureLimits RangeFromPoints(const ThreePoints& temperatures, float margin) {
  // One point spans nothing that a margin could widen, so the widest range is the start and the
  // plausibility tests do the narrowing.
  if (CountGiven(temperatures) < 2) return {coldest, hottest};
  float low = hottest, high = coldest;
  for (const float T : temperatures) {
    if (!given(T)) continue;
    low = std::min(low, T);
    high = std::max(high, T);
  }
  // Points at 20, 60 and 100 with a margin of 0.25 span 80 K and give 0 to 120 °C.
  return {std::max(low - margin * (high - low), coldest), std::min(high + margin * (high - low), hottest)};
}

struct Plausible {
  double least, most;
  bool operator()(const PropertyFunction& property, float T) const {
    const float value = property(T);
    return value >= least && value <= most;
  }
};
constexpr Plausible plausible_density{1e-6, 30000}, plausible_specific_heat{0.1, 2e6},
    plausible_conductivity{0.0001, 1000}, plausible_viscosity{0.00001, 1e10};

// Moves each end inwards in steps of 1 K and tests only the ends, not what lies between. If
// nothing is plausible, `lower` ends above `upper`; the loops of later calls then do nothing, so
// an empty range stays empty.
void NarrowRange(TemperatureLimits& limits, const PropertyFunction& property, Plausible plausible) {
  while (limits.upper >= limits.lower && !plausible(property, limits.lower)) limits.lower += 1;
  while (limits.upper >= limits.lower && !plausible(property, limits.upper)) limits.upper -= 1;
}

/// A parabola may also leave the plausible values between its points.
void NarrowVapourRange(TemperatureLimits& limits, const ThreePoints& T, const PropertyFunction& property,
                       Plausible plausible) {
  if (CountGiven(T) == 3) {
    // The midpoints between neighbouring points, for rising or falling order: 20, 60 and 100 give
    // 40 and 80. They need T[1] to be the middle temperature, which `turn_back` ensures.
    const float cool = (std::min(T[0], T[2]) + T[1]) / 2, warm = (std::max(T[0], T[2]) + T[1]) / 2;
    // The limit lands on the implausible midpoint itself, and `NarrowRange` then moves it on to a
    // plausible temperature.
    if (!plausible(property, cool)) limits.lower = std::max(limits.lower, cool);
    if (!plausible(property, warm)) limits.upper = std::min(limits.upper, warm);
  }
  NarrowRange(limits, property, plausible);
}

// Lowers only the upper end, and stops once less than 7 K is left, so the value there may still
// exceed `most`. Ranges that are already shorter, or empty, stay as they are.
void LimitByValue(TemperatureLimits& limits, const PropertyFunction& property, float most) {
  constexpr float least_span = 7;  // K
  while (limits.upper >= limits.lower + least_span && property(limits.upper) > most) limits.upper -= 1;
}

TemperatureLimits liquid_limits(const FluidData& data, const Fluid& fluid) {
  const bool from_vapour = data.gasFlag && AnyGiven(data.vapour.specificHeat);
  // The share of the span by which the fits may be extrapolated on each side: for 80 K it is 8 K
  // if not Newtonian, 40 K for a gas and 20 K for other liquids.
  const float margin = !data.newtonian ? 0.1f : data.gasFlag ? 0.5f : 0.25f;
  TemperatureLimits limits = RangeFromPoints(from_vapour ? data.vapour.temperatures : data.temperatures, margin);
  // `Plausible` passes a temperature only, whereas a gas law for the density needs a pressure as
  // well.
  if (!data.gasFlag) NarrowRange(limits, fluid.density, plausible_density);
  NarrowRange(limits, fluid.specificHeat, plausible_specific_heat);
  NarrowRange(limits, fluid.conductivity, plausible_conductivity);
  NarrowRange(limits, fluid.viscosity, plausible_viscosity);
  return limits;
}

TemperatureLimits vapour_limits(const ThreePoints& temperatures, const Fluid& fluid) {
  TemperatureLimits limits = RangeFromPoints(temperatures, 0.5f);
  NarrowVapourRange(limits, temperatures, fluid.vapourConductivity, plausible_conductivity);
  if (!fluid.reference) NarrowVapourRange(limits, temperatures, fluid.vapourSpecificHeat, plausible_specific_heat);
  NarrowVapourRange(limits, temperatures, fluid.vapourViscosity, plausible_viscosity);
  LimitByValue(limits, fluid.vapourPressure, 5e6f);
  LimitByValue(limits, fluid.latentHeat, 3e6f);
  return limits;
}

}  // namespace

Finding CheckLiquidData(const FluidData& data) {
  const auto lacks = [&](const ThreePoints& table) { return needs_tables(data) && !AnyGiven(table); };
  const bool newtonian = data.newtonian;
  // Every condition is computed before the first is looked at, so each helper must cope with
  // tables that an earlier rule already refuses.
  Finding fault = first_broken({
      {lie_too_close(data.temperatures), 1, "Too small difference between two temperatures!"},
      {leave_a_gap(data.temperatures) || turn_back(data.temperatures), 1, "Temperatures have to be monotone!"},
      {lacks(data.density) && data.phaseMode != PhaseMode::gas, 2, "At least one density required!"},
      {lacks(data.specificHeat), 3, "At least one specific heat required!"},
      {lacks(data.conductivity), 4, "At least one thermal conductivity required!"},
      {newtonian && lacks(data.viscosity), 5, "At least one viscosity required!"},
      {!newtonian && lacks(data.consistencyIndex), 6, "At least one Consistency index required!"},
      {!newtonian && lacks(data.flowIndex), 6, "At least one flow behaviour required!"},
      {newtonian && not_monotone(data.viscosity), 7, "Viscosity has to be monotone!"},
      {!newtonian && not_monotone(data.consistencyIndex), 7, "Consistency index has to be monotone!"},
      {!newtonian && not_monotone(data.flowIndex), 9, "Flow Behaviour has to be monotone!"},
      {!newtonian && touches_unity(data.flowIndex), 10, "Flow Behaviour has not to be unity!"},
      {!newtonian && passes_unity(data.flowIndex), 11, "Flow Behaviour has not to pass unity!"},
      {!newtonian && data.gasFlag, 12, "A gas has to be Newtonian!"},
  });
  // A single value needs no temperature.
  for (int point = 1; point < 3 && !fault; ++point) fault = values_without_temperature(data, point);
  return fault;
}

Finding CheckVapourData(FluidData& data) {
  if (Finding fault = CheckLiquidData(data)) return fault;
  if (!given(data.molecularWeight)) return {101, "Molecular weight required!"};
  if (data.phaseMode == PhaseMode::gas) {
    // Has to be set before `DeriveValues`, where the flag selects the margin, skips the density
    // test and has the limits copied to the vapour part.
    data.gasFlag = true;
    return first_broken({{!given(data.criticalPressure), 101, "Critical pressure required!"},
                         {!given(data.criticalTemperature), 101, "Critical temperature required!"}});
  }
  const VapourData& vapour = data.vapour;
  const auto lacks = [&](const ThreePoints& table) { return needs_tables(data) && !AnyGiven(table); };
  // Temperatures and saturation pressures are demanded whatever the model code. Only the tables
  // tested with `lacks` may be left to a built-in correlation.
  return first_broken({
      {CountGiven(vapour.temperatures) < 2, 102, "At least two vapour reference temperatures required!"},
      {lie_too_close(vapour.temperatures), 103, "Too small difference between two Vapour temperatures!"},
      {leave_a_gap(vapour.temperatures), 104, "Vapour temperatures have to be monotone!"},
      {turn_back(vapour.temperatures), 105, "Vapour temperatures have to be monotone!"},
      {lacks(vapour.specificHeat), 106, "At least one vapour specific heat required!"},
      {lacks(vapour.conductivity), 107, "At least one vapour thermal conductivity required!"},
      {lacks(vapour.viscosity), 108, "At least one vapour viscosity required!"},
      {lacks(vapour.latentHeat), 109, "At least one latent heat required!"},
      {CountGiven(vapour.saturationPressure) < 2, 110, "At least two saturation pressures required!"},
  });
}

// Probes the same property functions that a calculation would use, so correlations limit the range
// as well as tables. The liquid limits come first because a gas copies them; a record that is
// neither two-phase nor a gas keeps the vapour limits it had.
void DeriveValues(FluidData& data) {
  const Fluid fluid(data, phase_code::free);
  data.limits = liquid_limits(data, fluid);
  if (fluid.twoPhaseFlag && data.phaseMode != PhaseMode::liquid)
    data.vapour.limits = vapour_limits(data.vapour.temperatures, fluid);
  else if (data.gasFlag)
    data.vapour.limits = data.limits;
}

// Any phase mode other than liquid, `none` included, has to pass the stricter vapour check. After
// a fault the limits are left as they were.
Finding CheckAndDerive(FluidData& data) {
  const Finding fault = data.phaseMode == PhaseMode::liquid ? CheckLiquidData(data) : CheckVapourData(data);
  if (!fault) DeriveValues(data);
  return fault;
}

}  // namespace hxplate
