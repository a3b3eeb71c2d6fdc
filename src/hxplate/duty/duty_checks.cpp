/*
 * Decides whether the inputs of a duty can be solved and whether the solution makes sense, and
 * answers with a code and a text. The check of the parameters changes the duty: it clears surplus
 * values until five of the seven quantities remain. The other checks only read, and those of the
 * ranges need profiles that are already filled.
 */
#include "hxplate/duty/duty_checks.h"

#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

constexpr int quantities_needed = 5;

int known_blocks(const DutySide& side) {
  return side.massFlowKnown + side.inletKnown + side.outletKnown;
}

/// Sets one of a complete side's three blocks free: its flow, unless that has just been given or is a sum of flows.
void give_way(DutySide& side, bool flow_has_changed) {
  // A known flag is cleared together with its values, since the count of known quantities is taken
  // from the flags. A stream that changes phase loses its inlet only if that is two-phase and the
  // outlet is not; otherwise the outlet goes.
  if (side.massFlow.given && side.fluid->count() == 1 && !flow_has_changed) {
    side.massFlow.Clear();
    side.massFlowKnown = false;
  } else if (!side.ChangesPhase()) {
    side.outletTemperature = side.outletStateTemperature = {};
    side.outletKnown = false;
  } else if (quality::is_single_phase(side.outletQuality.value) && !quality::is_single_phase(side.inletQuality.value)) {
    side.inletTemperature = side.saturationPressure = side.inletQuality = {};
    side.inletKnown = false;
  } else {
    side.outletQuality = side.outletStateTemperature = {};
    // An evaporator's outlet temperature is also its pressure.
    if (!outlet_sets_pressure(side)) side.outletTemperature = side.outletSaturationPressure = {};
    side.outletKnown = false;
  }
}

/// Both are given, and `a` is not at least `gap` above `b`.
bool closer_than(float gap, float a, float b) {
  // A negative gap turns this into "a lies below b by more than the gap": with -0.02, 59.9 against
  // 60 holds but 59.99 does not. A value that is not given never holds, so missing data raises no
  // finding.
  return given(a) && given(b) && a - b < gap;
}

/// Whether a quantity falls along the hot side, or rises along the cold one, by less than `least`.
bool changes_too_little(const DutySide& side, float least, float in, float out) {
  return side.index == hot ? closer_than(least, in, out) : closer_than(least, out, in);
}

float least_temperature_change(const DutySide& side) {
  if (side.fluid->flowType == FlowType::liquid) return 0.02f;
  if (is_single_phase(side.fluid->flowType)) return 0.1f;
  // Negative limits tolerate a change the wrong way: a boiling stream from -5 to -8 passes.
  return side.index == hot ? -0.001f : -50.0f;  // a boiling stream cools as it loses pressure
}

Finding check_directions(const Duty& duty) {
  for (const DutySide& side : duty.sides)
    if (changes_too_little(side, least_temperature_change(side), side.StreamInletTemperature(),
                           side.StreamOutletTemperature()))
      return {1, "Error in temperatures on " + side_name(side)};
  // Sides that enter in a single phase are left out. A stream that changes phase must move its
  // quality by at least 0.0001; others may keep it unchanged.
  for (const DutySide& side : duty.sides)
    if (!quality::is_single_phase(side.inletQuality.value) &&
        changes_too_little(side, side.ChangesPhase() ? 0.0001f : -0.0001f, side.inletQuality.value,
                           side.outletQuality.value))
      return {2, "Error in qualities on " + side_name(side)};
  return {};
}

Finding check_hot_side(const Duty& duty) {
  const DutySide& side = duty.Side(hot);
  const FlowType type = side.fluid->flowType;
  // In design the drop may take up to nine tenths of the saturation pressure: at 1000000 Pa
  // anything above 900000 is refused.
  if (duty.context->calcTypeInput == calc_type::design && type != FlowType::liquid && side.saturationPressure.known() &&
      0.9f * side.saturationPressure.value < side.allowedPressureDrop.value)
    return {2, "Allowed pressure drop too big on Hot Side"};

  if (type != FlowType::condensable && type != FlowType::condensables) return {};
  const auto subcooled = [&](float temperature, float x) {
    return closer_than(-0.02f, temperature, side.fluid->bubbleTemperature) || quality::is_subcooled(x);
  };
  if (subcooled(side.StreamInletTemperature(), side.inletQuality.value))
    return {4, "Subcooled Inlet on Hot Side not allowed!"};
  if (subcooled(side.StreamOutletTemperature(), side.outletQuality.value))
    return {5, "Subcooled Outlet on Hot Side not allowed!"};
  return {};
}

Finding check_ends(const Duty& duty) {
  const float hot_in = duty.Side(hot).StreamInletTemperature(), hot_out = duty.Side(hot).StreamOutletTemperature();
  const float cold_in = duty.Side(cold).StreamInletTemperature(), cold_out = duty.Side(cold).StreamOutletTemperature();
  if (closer_than(0.5f, hot_in, cold_in))
    return {6, "Crossing temperatures! The hot inlet must be 0.5 K above the cold inlet."};
  // Each stream's outlet is held against the other's inlet in both flow arrangements. The outlets
  // themselves may cross in counter-current flow: hot from 90 to 50 against cold from 40 to 70
  // passes, unless crossingCheck is on.
  if (closer_than(0.1f, hot_in, cold_out) || closer_than(0.1f, hot_out, cold_in) ||
      ((duty.crossingCheck || duty.coCurrent) && closer_than(0.05f, hot_out, cold_out)))
    return {7, "Crossing temperatures!"};
  return {};
}

Finding check_property_ranges(const DutySide& side) {
  // Without both limits nothing is out of range. Only the two ends of the profile are tested.
  const auto outside = [](const Points& temperature, const TemperatureLimits& limits) {
    return given(limits.lower) && given(limits.upper) &&
           !(InRange(temperature.front(), limits.lower, limits.upper, true) &&
             InRange(temperature.back(), limits.lower, limits.upper, true));
  };
  // Superheated vapour asks nothing of the liquid's data beyond its dew point.
  if (outside(side.profile.dewTemperature, side.fluid->liquidLimits))
    return {1, "Temperatures out of range (liquid) on " + side_name(side)};
  if (outside(side.profile.temperature, side.fluid->vapourLimits))
    return {1, "Temperatures out of range (vapour) on " + side_name(side)};
  return {};
}

}  // namespace

Finding CheckParameters(Duty& duty, const DutySide* changed_side, Change change) {
  // Counts anew at each call, so it sees what has been cleared in the meantime.
  const auto surplus = [&] {
    return known_blocks(duty.Side(hot)) + known_blocks(duty.Side(cold)) + duty.heatLoad.given - quantities_needed;
  };
  if (surplus() < 0) return {5, "Too few parameters given!"};
  // The heat load goes first, unless it is what the user has just changed.
  if (surplus() > 0 && duty.heatLoad.given && change != Change::heat_load) duty.heatLoad.Clear();

  // The simpler stream gives way first.
  const bool cold_first = duty.Side(cold).fluid->flowType < duty.Side(hot).fluid->flowType;
  // With all seven given, dropping the heat load leaves one too many, and the first side gives way
  // alone. If the heat load was the change, it stays and both sides give up one block.
  for (int index : {cold_first ? cold : hot, cold_first ? hot : cold}) {
    DutySide& side = duty.Side(index);
    if (surplus() > 0 && known_blocks(side) == 3) give_way(side, &side == changed_side && change == Change::mass_flow);
  }
  return {};
}

Finding CheckTemperatures(const Duty& duty) {
  // The first finding ends the checks, so the order decides which message the user gets.
  if (Finding finding = check_directions(duty)) return finding;
  if (Finding finding = check_hot_side(duty)) return finding;
  return check_ends(duty);
}

Finding CheckRanges(const Duty& duty) {
  const DutySide &hot_side = duty.Side(hot), &cold_side = duty.Side(cold);
  for (const DutySide& side : duty.sides)
    if (Finding finding = check_property_ranges(side)) return finding;
  if (hot_side.fluid->linkFlag &&
      closer_than(-0.1f, hot_side.fluid->transitionTemperature, hot_side.StreamOutletTemperature()))
    return {2, "Outlet temp above transition point. Give light phase as inert gas!"};

  const bool hot_two_phases = !is_single_phase(hot_side.fluid->flowType);
  const bool cold_two_phases = !is_single_phase(cold_side.fluid->flowType);
  // Condensing streams must run down and boiling ones up.
  if ((hot_two_phases && hot_side.flows_upward()) || (cold_two_phases && !cold_side.flows_upward()))
    return {3, "Not suitable flow direction!"};
  if (!hot_two_phases && !cold_two_phases) return {};
  // Two streams can keep apart at their ends and still cross inside, where a phase change bends
  // the profile. In counter-current flow hot point k faces cold point last_point - k.
  for (int k = 1; k <= 8; ++k)
    if (closer_than(0.1f, hot_side.profile.temperature[k], cold_side.profile.temperature[duty.FacingPoint(k)]))
      return {4, "Crossing temperatures between end points!"};
  return {};
}

std::vector<Finding> CheckCriticalTemperatures(const DutySide& side) {
  if (!side.ChangesPhase()) return {};
  // The hot inlet or cold outlet temperature stands for saturation here.
  const float saturation = (side.index == hot ? side.inletTemperature : side.outletTemperature).value;
  std::vector<Finding> findings;
  // Unlike the other checks, this one gathers a finding for every component concerned. Components
  // marked as gas are exempt, and a temperature equal to the critical one still passes.
  for (const Fluid& component : side.fluid->components)
    if (component.twoPhaseFlag && !component.gasFlag && closer_than(0, component.criticalTemperature(), saturation))
      findings.push_back({1, "Temperature higher than critical temperature for " + component.name + " on " +
                                 (side.index == hot ? "Hot" : "Cold") + " side. Remedy can be use inert gas"});
  return findings;
}

}  // namespace hxplate
