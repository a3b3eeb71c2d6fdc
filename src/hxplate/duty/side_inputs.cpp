/*
 * Judges whether a side's inputs suffice and frees those that say too much. CheckInputs goes
 * through mass flows, inlet and outlet in turn and stops at the first Finding that tests true; an
 * empty one means that the block passed. A block may pass and still be unknown, which its
 * known-flag tells. The order matters, since the checks of both ends read the count of missing
 * flows that the first check establishes. Some freed inputs keep their number with `given` false,
 * others are cleared.
 */
#include "hxplate/duty/side_inputs.h"

#include <cmath>

#include "hxplate/duty/duty.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

// Values slightly outside 0 to 1 still count as wet; the marks 2 and -1 do not.
bool is_wet(float x) {
  return x > -0.01f && x < 1.01f;
}

bool inlet_pressure_fixed(const DutySide& side) {
  return EitherSet(side.inletPressure, side.saturationPressure);
}
bool inlet_temperature_fixed(const DutySide& side) {
  return EitherSet(side.inletTemperature, side.inletStateTemperature);
}
bool outlet_pressure_fixed(const DutySide& side) {
  return EitherSet(side.outletPressure, side.outletSaturationPressure);
}
bool outlet_temperature_fixed(const DutySide& side) {
  return EitherSet(side.outletTemperature, side.outletStateTemperature);
}

/// A whole state at one end then has to tell how the flow is shared.
bool two_flows_missing(const DutySide& side) {
  return side.fluid->unknownCount == 2;
}

Finding check_mass_flows(DutySide& side) {
  SideFluid& fluid = *side.fluid;
  fluid.FindUnknownFlows();
  const bool mixture = fluid.count() > 1;
  side.massFlowKnown = mixture || side.massFlow.given;
  // One missing flow can follow from the total. A second one takes an equilibrium, which
  // balance_flows solves at the end that sets the pressure.
  const int may_be_missing = mixture && fluid.flowType != FlowType::gases ? 2 : 1;
  if (fluid.unknownCount > may_be_missing) return {1, "Too few mass flows given on " + side_name(side)};
  return {};
}

Finding check_gas_inlet(DutySide& side) {
  if (side.inletPressure.given) side.saturationPressure.Default(side.inletPressure.value);
  if (side.inletStateTemperature.given) side.inletTemperature.Default(side.inletStateTemperature.value);
  if (!inlet_pressure_fixed(side)) return {2, "Inlet pressure required for inert gases!"};
  // A missing temperature is no finding: the inlet just stays unknown.
  side.inletKnown = inlet_temperature_fixed(side);
  return {};
}

Finding check_wet_inlet(DutySide& side, Change change) {
  if (outlet_sets_pressure(side)) {
    side.inletTemperature.given = false;
  } else if (NeitherSet(side.inletTemperature, side.saturationPressure)) {
    return {9, "Too few inlet quantities on  " + side_name(side)};
  } else if (side.inletTemperature.given && side.saturationPressure.given) {
    // Two of temperature, pressure and quality fix the state, so a third has to go. A pure fluid's
    // temperature and pressure say the same, so its quality stays and one of those is freed: the
    // pressure if the temperature was just changed, else the temperature. A mixture gives up its
    // quality unless that was the latest change.
    if (side.fluid->flowType != FlowType::condensable && change != Change::inlet_quality)
      side.inletQuality.given = false;
    else
      (change == Change::inlet_temperature ? side.saturationPressure : side.inletTemperature).given = false;
  }
  side.inletKnown = true;
  return {};
}

Finding check_inlet_without_quality(DutySide& side) {
  const Duty& duty = *side.duty;
  // InletQualityFromLiquidLine later calculates the quality from these two values, so no
  // temperature or pressure is asked of the inlet.
  const bool from_liquid_line = side.index == cold && duty.evaporatorMode == EvaporatorMode::expansion &&
                                duty.liquidLineTemperature.given && duty.liquidSubcooling.given;
  if (!from_liquid_line) {
    if (side.fluid->flowType == FlowType::condensable)
      return {7, "Inlet quality must be given for Vapour/Liquid! " + side_name(side)};
    if (!inlet_temperature_fixed(side) || !(outlet_sets_pressure(side) || inlet_pressure_fixed(side)))
      return {8, "Too few inlet quantities on  " + side_name(side)};
  }
  side.inletKnown = true;
  return {};
}

/// A pure vapour's saturation temperature and its two inlet pressures are three words for one thing.
void keep_one_saturation_value(DutySide& side, Change change) {
  // 0 for a value not given, 1 for a given one, 2 for a given one that was just changed. If
  // temperature and inletPressure are given and inletPressure was changed, the ranks are 1, 0 and
  // 2: the temperature is cleared and saturationPressure takes over the number. A tie goes to the
  // temperature first, then to saturationPressure.
  const auto rank = [change](const QualifiedValue& holder, Change own) { return holder.given * (1 + (change == own)); };
  const int temperature = rank(side.inletTemperature, Change::inlet_temperature);
  const int saturation = rank(side.saturationPressure, Change::saturation_pressure);
  const int state = rank(side.inletPressure, Change::inlet_pressure);
  if (temperature >= saturation && temperature >= state) {
    side.inletPressure.Clear();
    side.saturationPressure.Clear();
    return;
  }
  side.inletTemperature.Clear();
  // Both pressures end up with the same number, but just one of them counts as given.
  if (saturation >= state)
    side.inletPressure = {side.saturationPressure.value, false};
  else
    side.saturationPressure = {side.inletPressure.value, false};
}

Finding check_single_phase_inlet(DutySide& side, Change change) {
  const bool pure = side.fluid->flowType == FlowType::condensable;
  if (side.index == cold) {
    if (!side.inletStateTemperature.given) return {6, "Inlet temp must be given when not saturated! Cold Side"};
  } else {
    // A pure fluid's saturation temperature stands for its pressure.
    const bool has_pressure = inlet_pressure_fixed(side) || (pure && side.inletTemperature.given);
    if (!side.inletStateTemperature.given || !has_pressure)
      return {5, "Temp and pressure must be given when not saturated! Hot Side"};
    if (pure) keep_one_saturation_value(side, change);
  }
  side.inletKnown = true;
  return {};
}

Finding check_two_phase_inlet(DutySide& side, Change change) {
  if (outlet_sets_pressure(side)) {
    side.saturationPressure.given = false;
  } else if (two_flows_missing(side)) {
    // Two missing flows take a whole state to find, so temperature, pressure and a quality in the
    // wet range are all needed and none is freed.
    side.inletKnown = inlet_temperature_fixed(side) && inlet_pressure_fixed(side) && is_wet(side.inletQuality.value);
    return side.inletKnown ? Finding{} : Finding{4, "Too few inlet quantities on " + side_name(side)};
  }
  if (!side.inletQuality.given) return check_inlet_without_quality(side);
  return is_wet(side.inletQuality.value) ? check_wet_inlet(side, change) : check_single_phase_inlet(side, change);
}

Finding check_inlet(DutySide& side, Change change) {
  if (!is_single_phase(side.fluid->flowType)) return check_two_phase_inlet(side, change);
  if (side.fluid->flowType != FlowType::liquid) return check_gas_inlet(side);
  side.inletKnown = side.inletTemperature.given;
  return {};
}

void keep_outlet_temperature_or_pressure(DutySide& side, Change change) {
  if (!side.outletTemperature.given || !outlet_pressure_fixed(side)) return;
  // The pressure stays unless the temperature is what was just changed.
  if (change != Change::outlet_temperature) return side.outletTemperature.Clear();
  side.outletPressure.Clear();
  side.outletSaturationPressure.Clear();
}

Finding check_two_phase_outlet(DutySide& side, Change change) {
  const bool leads = outlet_sets_pressure(side);
  const bool has_temperature = outlet_temperature_fixed(side), has_pressure = outlet_pressure_fixed(side);
  const float x = side.outletQuality.value;

  if (leads && two_flows_missing(side)) {
    side.outletKnown = (has_temperature || side.outletSuperheat.given || !has_pressure) && x >= -0.5f && x <= 1.5f;
    return side.outletKnown ? Finding{} : Finding{10, "Too few outlet quantities on  Cold Side"};
  }
  if (!side.outletQuality.given) {
    // Temperature and pressure say nothing of how much of a pure fluid has boiled.
    if (side.index == cold && side.fluid->flowType == FlowType::condensable) return {};
    // With neither of them the outlet stays unknown, which is a finding just where the outlet sets
    // the pressure.
    side.outletKnown = has_temperature || has_pressure;
    return leads && !side.outletKnown ? Finding{11, "Too few outlet quantities on Cold side!"} : Finding{};
  }
  if (is_wet(x)) {
    if (leads && !has_temperature && !has_pressure) return {12, "Too few outlet quantities on Cold side!"};
  } else if (!has_temperature) {
    // A superheat can replace the temperature, as PrepareState adds it to the saturation
    // temperature. Behind an expansion valve that saturation still needs a pressure.
    if (!side.outletSuperheat.given) return {11, "Outlet temp must be given when not saturated!" + side_name(side)};
    if (side.index == cold && side.duty->evaporatorMode == EvaporatorMode::expansion && !has_pressure)
      return {10, "Too few outlet quantities on  Cold Side"};
  }
  keep_outlet_temperature_or_pressure(side, change);
  side.outletKnown = true;
  return {};
}

Finding check_outlet(DutySide& side, Change change) {
  const FlowType type = side.fluid->flowType;
  if (type != FlowType::liquid) ShareGivenValue(side.outletPressure, side.outletSaturationPressure);
  if (!is_single_phase(type)) return check_two_phase_outlet(side, change);
  if (type != FlowType::liquid) ShareGivenValue(side.outletStateTemperature, side.outletTemperature);
  side.outletKnown = outlet_temperature_fixed(side);
  return {};
}

}  // namespace

std::string side_name(const DutySide& side) {
  return side.index == hot ? "Hot Side" : "Cold Side";
}

bool outlet_sets_pressure(const DutySide& side) {
  return side.index == cold && side.duty->evaporatorMode != EvaporatorMode::flashing;
}

Finding CheckInputs(DutySide& side, Change change) {
  // The checks below use the fluid without testing the pointer again.
  if (!side.fluid) return {10, "Fluid not given on " + side_name(side)};
  side.massFlowKnown = side.inletKnown = side.outletKnown = false;
  if (Finding finding = check_mass_flows(side)) return finding;

  // A wet end is described by its saturation values. The state values are dropped before the
  // checks, so that they cannot count as a fixed temperature or pressure.
  if (is_wet(side.inletQuality.value)) side.inletStateTemperature = side.inletPressure = {};
  if (is_wet(side.outletQuality.value)) side.outletStateTemperature = side.outletPressure = {};

  if (Finding finding = check_inlet(side, change)) return finding;
  // Comes after check_inlet, which sets the flag that is taken back here.
  if (side.phaseCode == phase_code::all_vapour && !side.saturationPressure.known()) side.inletKnown = false;
  if (side.index == cold && side.duty->evaporatorMode == EvaporatorMode::expansion)
    side.outletSaturationPressure.given = false;
  if (Finding finding = check_outlet(side, change)) return finding;

  // Without a pressure, find_first_dew_point starts from the inlet temperature, which is the dew
  // temperature just at a quality of 1.
  if (side.index == hot && side.fluid->linkFlag && !inlet_pressure_fixed(side) &&
      std::abs(side.inletQuality.value - 1) > 1e-6f)
    return {12, "Dew point on inlet hot side if pressure is unknown and immisible liquids!"};
  return {};
}

}  // namespace hxplate
