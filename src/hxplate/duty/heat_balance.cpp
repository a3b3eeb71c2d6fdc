// Finds the two quantities of a duty that are not given.
#include <algorithm>
#include <cmath>

#include "hxplate/duty/duty.h"
#include "hxplate/duty/profile_points.h"
#include "hxplate/duty/saturation.h"
#include "hxplate/duty/side_inputs.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

constexpr int no_solution = 1, step_failed = 5;
const Finding calculation_failed{step_failed, "Error in calculation"};
const Finding too_few_known{no_solution, "Too few parameters given"};

constexpr int most_passes = 50;
// Chillers work across a few kelvin, and their heat should balance within a part in a thousand.
constexpr float temperature_tolerance = 0.002f;  // K
// Evaporation from 0 to 1 takes the whole latent heat, so this step is about 0.004 % of it.
constexpr float quality_tolerance = 0.00004f;

bool all_known(const DutySide& side) {
  return side.massFlowKnown && side.inletKnown && side.outletKnown;
}

/// Moves `value` within its bounds until the side passes `heat`. The heat of the zone that it moves in grows nearly
/// in proportion to its distance from `origin`.
Finding settle(DutySide& side, double heat, float& value, float origin, float tolerance, float low, float high) {
  // `value` refers to a field of the side, so each integration sees the latest trial. From an
  // origin of 20, a value of 30 that passes 40 where 50 is wanted moves to 20 + 10 · 50 / 40 =
  // 32.5. If the stream changes phase, the heat of its entry zone is taken off both. After the
  // last pass the value stands without a finding.
  float factor = 0, older = value;
  for (int pass = 0; pass < most_passes; ++pass) {
    const auto course = IntegrateHeatLoad(side);
    if (!course) return calculation_failed;
    const double before = course->change ? course->entry.total() : 0;
    float next = float(origin + (value - origin) * (heat - before) / (course->total() - before));
    // Tested before the clamp, which would turn an infinite step into a plausible bound.
    CheckFinite(next);
    if (std::abs(next - value) < tolerance) {
      value = std::clamp(next, low, high);
      break;
    }
    float last = value;
    AdaptiveStep(factor, 10, older, last, next);
    value = std::clamp(next, low, high);
  }
  return {};
}

/// The missing end's temperature of a stream that stays in one phase.
Finding find_temperature(DutySide& side, double heat, int end) {
  const float known = end == inlet ? side.StreamOutletTemperature() : side.StreamInletTemperature();
  const float specific_heat = stream_specific_heat(side, known, side.profile.pressure[0], side.inletQuality.value);
  if (!given(specific_heat)) return calculation_failed;
  // True for the hot inlet and the cold outlet. With heat 84000, flow 2 and specific heat 4200 the
  // ends lie 10 K apart, so a hot inlet at 60 °C first puts the outlet at 50 °C.
  const bool warmer = (end == inlet) == (side.index == hot);
  // On a side that changes phase `outletTemperature` belongs to saturation, so the stream's own
  // goes to the state value. `SolveSide` never seeks the inlet of such a side.
  QualifiedValue& sought = end == inlet          ? side.inletTemperature
                           : side.ChangesPhase() ? side.outletStateTemperature
                                                 : side.outletTemperature;
  sought.value = float(known + (warmer ? 1 : -1) * heat / side.massFlow.value / specific_heat);
  CheckFinite(sought.value);
  return settle(side, heat, sought.value, known, temperature_tolerance, -HUGE_VALF, HUGE_VALF);
}

/// How far a stream gets with its condensation or evaporation; it may not even reach saturation.
Finding find_outlet_quality(DutySide& side, double heat) {
  // A superheated inlet starts its change at 1, a subcooled one at 0.
  const float start = std::clamp(side.inletQuality.value, 0.0f, 1.0f);
  const float end = side.index == hot ? lowest_quality(*side.fluid, side.massFlow.value) : 1;
  float& x = side.outletQuality.value;
  // Tried first at the furthest outlet, to learn how much heat the stream can pass at most.
  x = end;
  const auto whole = IntegrateHeatLoad(side);
  if (!whole) return calculation_failed;
  // The heat is used up before saturation: the outlet keeps the inlet's single-phase mark, and its
  // temperature is sought instead.
  if (whole->entry && heat < whole->entry.total()) {
    x = side.inletQuality.value;
    return find_temperature(side, heat, outlet);
  }
  // The margin absorbs rounding: against a limit of 100000, heat of 100005 passes and 100020 is
  // refused.
  if (heat > whole->total() * 1.0001)
    return {no_solution,
            side.fluid->inertCount > 0 ? "No outlet temp. found" : "Missing outlet quality! or Too big heat load!"};

  x = whole->change.FindPointByHeat(heat - whole->entry.total());
  // At the start itself the changing zone has no length, and `settle` would have no distance to
  // scale.
  if (x != start)
    if (Finding finding = settle(side, heat, x, start, quality_tolerance, std::min(start, end), std::max(start, end)))
      return finding;
  const auto temperature = saturation_temperature(*side.fluid, side.profile.pressure[last_point], x);
  if (!temperature) return calculation_failed;
  side.outletTemperature.Default(*temperature);
  return {};
}

/// The heat grows in proportion to the flow.
Finding find_mass_flow(DutySide& side, double heat) {
  side.massFlow.value = 1;
  // Needed after each change of the flow, which the fluid reads through its pointer. If a flow of
  // 1 passes 200000, heat of 50000 needs 0.25.
  side.fluid->BalanceFlows(0);
  const auto per_unit = IntegrateHeatLoad(side);
  if (!per_unit || per_unit->total() <= 0) return calculation_failed;
  side.massFlow.value = float(heat / per_unit->total());
  CheckFinite(side.massFlow.value);
  return side.fluid->BalanceFlows(0) == 0 ? Finding{} : calculation_failed;
}

Finding SolveSide(DutySide& side, double heat) {
  // Counts the known blocks; the heat load can supply just one missing one.
  if (side.massFlowKnown + side.inletKnown + side.outletKnown < 2) return too_few_known;
  if (!side.massFlowKnown) return find_mass_flow(side, heat);
  if (!side.inletKnown) return side.ChangesPhase() ? too_few_known : find_temperature(side, heat, inlet);
  if (side.outletKnown) return {};
  return side.ChangesPhase() ? find_outlet_quality(side, heat) : find_temperature(side, heat, outlet);
}

Finding close_balance(Duty& duty) {
  const DutySide* reference = nullptr;
  // Without a given heat load the first complete side sets it. That side is then skipped, and the
  // other is solved to match.
  if (!duty.heatLoad.given) {
    const auto complete = std::ranges::find_if(duty.sides, all_known);
    if (complete == duty.sides.end()) return too_few_known;
    const auto course = IntegrateHeatLoad(*complete);
    if (!course) return calculation_failed;
    duty.heatLoad.Default(float(course->total()));
    reference = &*complete;
  }
  for (DutySide& side : duty.sides) {
    if (&side == reference) continue;
    if (Finding finding = SolveSide(side, duty.heatLoad.value)) return finding;
  }
  return {};
}

// Zones are counted before the points are spread over them; without `count_zones` the existing
// split stays.
bool place_points(DutySide& side, bool count_zones) {
  const auto course = IntegrateHeatLoad(side);
  if (course && count_zones) CountZonePoints(side, *course);
  return course && DistributeProfile(side, *course);
}

bool complete_profiles(Duty& duty, bool count_zones) {
  return std::ranges::all_of(
      duty.sides, [=](DutySide& side) { return place_points(side, count_zones) && FillPointProperties(side); });
}

// Compares each hot point with the cold one facing it across the plate. Equal temperatures do not
// count as crossing.
bool temperatures_cross(const Duty& duty) {
  for (int k = 0; k < point_count; ++k)
    if (duty.Side(hot).profile.temperature[k] < duty.Side(cold).profile.temperature[duty.FacingPoint(k)]) return true;
  return false;
}

}  // namespace

int Duty::SolveDuty(bool reset) {
  if (reset)
    for (DutySide& side : sides) SetupProfile(side);
  // Needs the profiles set up, because the search for a temperature reads their pressure.
  Finding finding = close_balance(*this);
  if (!finding) {
    const bool built =
        reset ? complete_profiles(*this, true) : place_points(sides[hot], false) && place_points(sides[cold], false);
    if (!built) finding = calculation_failed;
  }
  // A crossing raises `calcError` but is no finding: the code returned is still that of the
  // balance.
  calcError = finding || temperatures_cross(*this);
  if (finding) Report(finding.text);
  return finding.code;
}

// Takes both ends as they stand: it closes no balance and reports nothing, and failure shows only
// in `calcError`.
void Duty::SolveOutlets(bool reset, bool from_linear) {
  const bool anew = reset || from_linear;
  if (anew)
    for (DutySide& side : sides) SetupProfile(side);
  calcError = !complete_profiles(*this, anew) || temperatures_cross(*this);
}

}  // namespace hxplate
