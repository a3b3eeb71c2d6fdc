/*
 * Splits a side's way into zones and sums the heat of each over equal steps, counted positive for
 * a cooling hot stream and a warming cold one. `IntegrateHeatLoad` chooses between one
 * single-phase zone and the chain of entry, phase change and exit; `FindPointByHeat` reads a zone
 * the other way, from heat back to temperature or quality. A missing property or equilibrium makes
 * the whole course empty, so no partial sum gets out.
 */
#include "hxplate/duty/stream_course.h"

#include <algorithm>
#include <cmath>

#include "hxplate/duty/saturation.h"

namespace hxplate {
namespace {

constexpr int steps = 10;

/// The hot stream counts the heat that it loses, the cold one what it gains.
double heat_per_cooling(const DutySide& side) {
  return side.index == hot ? 1 : -1;
}

// Trapezoidal sum at one pressure: 1 kg/s of a hot stream cooled by 20 K at a constant 4000 J/(kg
// K) adds 1 * 4000 * 2 = 8000 W a step, 80000 W in all.
std::optional<CourseZone> single_phase_zone(const DutySide& side, float from, float to, float pressure, float x) {
  if (!given(from) || !given(to)) return {};
  CourseZone zone;
  double before = 0;
  for (int step = 0; step <= steps; ++step) {
    const double T = std::lerp(double(from), double(to), double(step) / steps);
    const float specific_heat = stream_specific_heat(side, float(T), pressure, x);
    if (!given(specific_heat)) return {};
    const double cooling = side.massFlow.value * (before + specific_heat) / 2 * (from - to) / steps;
    // At step 0 `before` holds no specific heat yet, so that sum is dropped for a 0, the heat at
    // the zone's start.
    zone.heat.push_back(step == 0 ? 0 : zone.heat.back() + heat_per_cooling(side) * cooling);
    zone.progress.push_back(T);
    before = specific_heat;
  }
  return zone;
}

/// Two phases in equilibrium.
struct WetState {
  double temperature;
  double heat_capacity;        // of the whole stream, W/K
  std::vector<double> liquid;  // of each component, kg/s
};

std::optional<WetState> wet_state(DutySide& side, float pressure, float x) {
  SideFluid& fluid = *side.fluid;
  const auto T = saturation_temperature(fluid, pressure, x);
  if (!T) return {};
  const float of_liquid = fluid.specificHeat(*T, pressure), of_vapour = fluid.vapourSpecificHeat(*T, pressure);
  if (!given(of_liquid) || !given(of_vapour)) return {};

  const double flow = side.massFlow.value;
  WetState state{*T, flow * std::lerp(double(of_liquid), double(of_vapour), double(x)), {}};
  const double molar_mass = fluid.molarMass();
  for (int i = 0; i < fluid.count(); ++i) {
    // From mole to mass share: half the moles at 18 kg/kmol in a mixture of 25 kg/kmol make 0.36
    // of the mass.
    const double share = molar_mass > 0 ? fluid.x[fluid.point][i] * fluid.components[i].molarMass() / molar_mass : 0;
    state.liquid.push_back(flow * (1 - x) * share);
  }
  return state;
}

/// The heat that the stream loses between two of its states.
std::optional<double> cooling_between(const SideFluid& fluid, const WetState& from, const WetState& to) {
  double heat = (from.heat_capacity + to.heat_capacity) / 2 * (from.temperature - to.temperature);
  // Components below `inertCount` bring no latent heat. For the others, liquid gained is vapour
  // condensed: 0.1 kg/s at 2000000 J/kg adds 200000 W to the loss, and liquid that boils off
  // counts negative.
  for (int i = fluid.inertCount; i < fluid.count(); ++i) {
    const float latent_heat = fluid.components[i].latentHeat((from.temperature + to.temperature) / 2);
    if (!given(latent_heat)) return {};
    heat += (to.liquid[i] - from.liquid[i]) * latent_heat;
  }
  return heat;
}

/// From the quality `from` at the profile's place `first` to `to` at its place `last`.
std::optional<CourseZone> two_phase_zone(DutySide& side, float from, float to, int first, int last) {
  CourseZone zone;
  std::optional<WetState> before;
  for (int step = 0; step <= steps; ++step) {
    const double part = double(step) / steps;
    const float x = std::lerp(from, to, float(part));
    const auto state = wet_state(side, saturation_pressure_at(side, std::lerp(double(first), double(last), part)), x);
    if (!state) return {};
    const auto cooling = before ? cooling_between(*side.fluid, *before, *state) : 0.0;
    if (!cooling) return {};
    zone.heat.push_back(zone.total() + heat_per_cooling(side) * *cooling);
    zone.progress.push_back(x);
    before = state;
  }
  return zone;
}

/// Between an end marked `x` at the temperature `T` and saturation at the profile's place `place`.
std::optional<CourseZone> zone_beside_saturation(DutySide& side, int end, float T, float x, int place) {
  const float pressure = saturation_pressure_at(side, place);
  const auto saturated = saturation_temperature(*side.fluid, pressure, x);
  if (!saturated) return {};
  return end == inlet ? single_phase_zone(side, T, *saturated, pressure, x)
                      : single_phase_zone(side, *saturated, T, pressure, x);
}

std::optional<StreamCourse> course_with_phase_change(DutySide& side) {
  const float x_in = side.inletQuality.value, x_out = side.outletQuality.value;
  const bool has_entry = quality::is_single_phase(x_in), has_exit = quality::is_single_phase(x_out);
  // An exit zone takes the profile's last stretch, so with 10 as `last_point` the change ends at
  // 9. The clamp then keeps `first` at 8 or below, which leaves the change at least one stretch.
  const int last = has_exit ? last_point - 1 : last_point;
  const int first = has_entry ? std::clamp(side.profileSplit - 1, 0, last - 1) : 0;

  std::optional<CourseZone> entry = CourseZone{}, exit = CourseZone{};
  if (has_entry) entry = zone_beside_saturation(side, inlet, side.StreamInletTemperature(), x_in, first);
  // Clamping turns the mark of a single phase into the border quality, 0 or 1, where the
  // neighbouring zone begins or ends.
  const auto change = two_phase_zone(side, std::clamp(x_in, 0.0f, 1.0f), std::clamp(x_out, 0.0f, 1.0f), first, last);
  if (has_exit) exit = zone_beside_saturation(side, outlet, side.StreamOutletTemperature(), x_out, last);
  if (!entry || !change || !exit) return {};
  return StreamCourse{*entry, *change, *exit};
}

std::optional<StreamCourse> course_of_one_phase(DutySide& side) {
  const float pressure = side.profile.pressure[0], x = side.inletQuality.value;
  // A mixture's compositions outside the two-phase region are those at its border.
  if (side.ChangesPhase() && !saturation_temperature(*side.fluid, pressure, x)) return {};
  const auto zone = single_phase_zone(side, side.StreamInletTemperature(), side.StreamOutletTemperature(), pressure, x);
  if (!zone) return {};
  return StreamCourse{*zone, {}, {}};
}

}  // namespace

float CourseZone::FindPointByHeat(double passed) const {
  if (passed <= 0) return float(progress.front());
  // The first entry above `passed` follows one that is not, so the divisor is positive even if
  // some steps add no heat. Heat 0, 100, 200 at 80, 70, 60 gives 65 for 150 W.
  for (std::size_t i = 1; i < heat.size(); ++i)
    if (passed < heat[i])
      return float(std::lerp(progress[i - 1], progress[i], (passed - heat[i - 1]) / (heat[i] - heat[i - 1])));
  return float(progress.back());
}

float saturation_pressure_at(const DutySide& side, double place) {
  const Points& pressure = side.profile.pressure;
  if (side.fluid->flowType == FlowType::condensable && !side.gasLike) return pressure[0];
  // Place 3.25 lies a quarter of the way from point 3 to 4. The last place counts as the end of
  // the stretch before it, so no point beyond the profile is read.
  const int below = std::min(int(place), last_point - 1);
  return std::lerp(pressure[below], pressure[below + 1], float(place - below));
}

float stream_specific_heat(const DutySide& side, float T, float pressure, float x) {
  const SideFluid& fluid = *side.fluid;
  if (side.ChangesPhase() && quality::is_superheated(x)) return fluid.vapourSpecificHeat(T, pressure);
  const float of_liquid = fluid.specificHeat(T, pressure);
  if (fluid.flowType != FlowType::gases_with_liquids) return of_liquid;
  const float of_gas = fluid.vapourSpecificHeat(T, pressure);
  return given(of_liquid) && given(of_gas) ? std::lerp(of_liquid, of_gas, x) : not_given;
}

std::optional<StreamCourse> IntegrateHeatLoad(DutySide& side) {
  const float x_in = side.inletQuality.value, x_out = side.outletQuality.value;
  if (!side.massFlow.known() || !given(x_in) || !given(x_out)) return {};
  // `wet_state` reads the compositions at `point`, which may still stand elsewhere from earlier
  // use of the fluid.
  side.fluid->point = 0;
  // Unequal marks, such as superheated in and subcooled out, mean a way through the two-phase
  // region although both ends are single-phase.
  const bool one_phase = !side.ChangesPhase() || (quality::is_single_phase(x_in) && x_in == x_out);
  const auto course = one_phase ? course_of_one_phase(side) : course_with_phase_change(side);
  if (course) CheckFinite(course->total());
  return course;
}

}  // namespace hxplate
