/*
 * Fills in what a side's inputs leave open: the flows first, then the saturation state of both
 * ends. PrepareState relies on the massFlowKnown flag and the count of unknown flows that
 * CheckInputs establishes. The end that sets the pressure is completed before the other, which may
 * borrow its pressure. Pure fluids go through prepare_pure_fluid and a check of the declared
 * states, mixtures through prepare_mixture; a side without phase change is done after the flows.
 * The first Finding that tests true ends the work.
 */
#include "hxplate/duty/side_states.h"

#include <algorithm>

#include "hxplate/duty/duty.h"
#include "hxplate/duty/saturation.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {
namespace {

constexpr int flows_too_large = 1, no_equilibrium = 2, impossible_state = 3;

/// A flooded evaporator's liquid arrives at the separator's temperature, which is saturation itself.
constexpr float saturated_feed_allowance = 0.01f;  // K

/// The values of one end of a side.
struct End {
  const char* name;
  // References into the side: writing through a const End still changes the DutySide, which must
  // outlive it. `pressure` is the saturation pressure, `state_pressure` that of a superheated or
  // subcooled stream.
  QualifiedValue &temperature, &pressure, &quality, &state_temperature, &state_pressure;
};

End inlet_of(DutySide& s) {
  return {"Inlet", s.inletTemperature, s.saturationPressure, s.inletQuality, s.inletStateTemperature, s.inletPressure};
}
End outlet_of(DutySide& s) {
  return {"Outlet",        s.outletTemperature,      s.outletSaturationPressure,
          s.outletQuality, s.outletStateTemperature, s.outletPressure};
}

/// The end that sets the side's pressure, and the one that follows it.
End leading_end(DutySide& side) {
  return outlet_sets_pressure(side) ? outlet_of(side) : inlet_of(side);
}
End following_end(DutySide& side) {
  return outlet_sets_pressure(side) ? inlet_of(side) : outlet_of(side);
}

std::string on_side(const DutySide& side) {
  return side.index == hot ? " on Hot side" : " on Cold side";
}

Finding no_equilibrium_at(const End& end, const DutySide& side) {
  return {no_equilibrium, end.name + (" equlibrium calculation not successful" + on_side(side))};
}

void start_from_given_values(DutySide& side) {
  side.fluid->point = 0;
  side.fluid->dewTemperature = side.fluid->bubbleTemperature = not_given;
  for (const End& end : {inlet_of(side), outlet_of(side)}) {
    // A cold end given by its stream temperature alone starts with that as its saturation
    // temperature; a hot one does not.
    if (side.index == cold && end.state_temperature.given && !end.temperature.known())
      end.temperature.Default(end.state_temperature.value);
    end.pressure.Default(end.state_pressure.given ? end.state_pressure.value : not_given);
  }
}

Finding balance_flows(DutySide& side) {
  SideFluid& fluid = *side.fluid;
  // The equilibrium at the end that sets the pressure tells how the flow is shared. The stream's
  // own temperature is preferred to the saturation temperature.
  if (fluid.unknownCount == 2) {
    const End end = leading_end(side);
    StreamState state{end.pressure.value, FloatOrDefault(end.state_temperature.value, end.temperature.value),
                      end.quality.value};
    if (!given(state.pressure) || !given(state.temperature) || fluid.SolveState(Sought::flows, state) != 0)
      return no_equilibrium_at(end, side);
  }
  if (side.massFlowKnown && fluid.BalanceFlows(fluid.count() == 1 ? 0 : fluid.unknown[0]) != 0)
    return {flows_too_large, "Sum of mass flows greater than total mass flow!"};
  if (fluid.count() > 1 && !side.ChangesPhase()) fluid.SetFixedCompositions();
  return {};
}

/// The part of the liquid that flashes in the expansion valve.
void InletQualityFromLiquidLine(DutySide& side) {
  const Duty& duty = *side.duty;
  const Fluid& fluid = side.fluid->components.front();
  // Behind an expansion valve the outlet leads, so prepare_pure_fluid has already completed its
  // temperature.
  const float boiling = side.outletTemperature.value;
  const float liquid = duty.liquidLineTemperature.value - duty.liquidSubcooling.value;
  // The heat given off as the liquid cools to the boiling temperature evaporates a part of it.
  // With a liquid line at 40 °C, 5 K of subcooling, boiling at 5 °C, a specific heat of 2500 and a
  // latent heat of 200000, the quality is 2500 * 30 / 200000 = 0.375.
  const float specific_heat = fluid.specificHeat((boiling + liquid) / 2), latent_heat = fluid.latentHeat(boiling);
  if (given(specific_heat) && given(latent_heat))
    side.inletQuality.Default(specific_heat * (liquid - boiling) / latent_heat);
}

/// Saturation temperature and pressure of a pure fluid or a blend follow from each other. False with neither.
bool complete_pure_end(const SideFluid& fluid, const End& end) {
  // A given temperature goes before a pressure. The quality is passed along for blends, whose
  // saturation moves with it.
  if (end.temperature.given)
    end.pressure.Default(fluid.vapourPressure(end.temperature.value, not_given, end.quality.value));
  else if (end.pressure.known())
    end.temperature.Default(fluid.vapourPressure.Inverse(end.pressure.value, end.quality.value));
  return end.pressure.known() && end.temperature.known();
}

Finding prepare_pure_fluid(DutySide& side) {
  SideFluid& fluid = *side.fluid;
  const End lead = leading_end(side), follow = following_end(side);
  if (!complete_pure_end(fluid, lead)) return no_equilibrium_at(lead, side);
  fluid.dewTemperature = GlideTemperature(fluid, lead.temperature.value, lead.quality.value);
  fluid.bubbleTemperature = GlideTemperatureAt(fluid, lead.temperature.value, lead.quality.value);

  // Needs the leading end's boiling temperature, and has to come before the other end is
  // completed, since that uses this quality.
  if (side.index == cold && !side.inletQuality.given) InletQualityFromLiquidLine(side);
  if (complete_pure_end(fluid, follow)) return {};
  // An end that cannot be completed by itself gets the leading end's pressure, and a temperature
  // moved along the glide to its own quality.
  follow.pressure.Default(lead.pressure.value);
  if (!follow.temperature.known())
    follow.temperature.Default(GlideShift(fluid, lead.temperature.value, lead.quality.value, follow.quality.value));
  return {};
}

/// Any two of temperature, pressure and quality give a mixture's third. An end without them is left as it is.
bool complete_mixture_end(SideFluid& fluid, const End& end) {
  const bool by_quality = end.quality.given;
  if (by_quality && end.pressure.known()) {
    const auto temperature = saturation_temperature(fluid, end.pressure.value, end.quality.value);
    if (temperature) end.temperature.Default(*temperature);
    return temperature.has_value();
  }
  // True also for an end that has too little to work with, so prepare_mixture tests the leading
  // pressure itself afterwards.
  if (NeitherSet(end.temperature, end.state_temperature) || (!by_quality && !end.pressure.known())) return true;

  // With a quality the pressure is sought, otherwise the vapour fraction at the known pressure.
  // The clamp turns the marks into the dew and the bubble line.
  StreamState state{end.pressure.value, end.temperature.given ? end.temperature.value : end.state_temperature.value,
                    by_quality ? std::clamp(end.quality.value, 0.0f, 1.0f) : not_given};
  if (fluid.SolveState(by_quality ? Sought::pressure : Sought::vapour_fraction, state) != 0) return false;
  end.pressure.Default(state.pressure);
  end.quality.Default(state.vapourFraction);
  if (!by_quality && quality::is_single_phase(state.vapourFraction)) end.state_temperature.Default(state.temperature);
  return true;
}

/// Two liquids that do not mix: the dew point is that of the one that condenses first.
Finding find_first_dew_point(DutySide& side) {
  float pressure = side.saturationPressure.value;
  // The search then starts from a dew temperature. CheckInputs lets a missing pressure pass just
  // for an inlet at its dew point, so the inlet temperature will do.
  if (!given(pressure)) side.fluid->dewTemperature = side.StreamInletTemperature();
  if (side.fluid->FindPhaseLimits(pressure) != 0)
    return {no_equilibrium, "Error in dew, transition or boiling point calculation on hot side!"};
  side.saturationPressure.Default(pressure);
  return {};
}

Finding prepare_mixture(DutySide& side) {
  SideFluid& fluid = *side.fluid;
  if (side.index == hot && fluid.linkFlag)
    if (Finding finding = find_first_dew_point(side)) return finding;
  const End lead = leading_end(side), follow = following_end(side);
  // Inert gases do not condense, so their share of the flow is a lower limit for the quality; with
  // 2 of 10 it is 0.20002.
  const float lowest = lowest_quality(fluid, side.massFlow.value);
  for (const End& end : {lead, follow})
    if (fluid.inertCount > 0 && end.quality.given && end.quality.value < lowest)
      return {impossible_state, "Too low quality" + on_side(side)};

  if (!complete_mixture_end(fluid, lead) || !lead.pressure.known()) return no_equilibrium_at(lead, side);
  // Temperature and quality together yield a pressure of their own. Otherwise the leading end's is
  // taken over, which is why that end is completed first.
  if (!follow.pressure.known() && !(follow.temperature.given && follow.quality.given))
    follow.pressure.Default(lead.pressure.value);
  if (!complete_mixture_end(fluid, follow)) return no_equilibrium_at(follow, side);
  if (side.index == cold && side.outletQuality.value > 1)
    return {impossible_state, "Superheating not allowed on boiling side!"};

  const auto dew = saturation_temperature(fluid, lead.pressure.value, 1);
  if (!dew) return no_equilibrium_at(lead, side);
  fluid.dewTemperature = *dew;
  // With inert gases some vapour always remains, so there is no bubble point to seek. Without
  // them, failing to find it is no error, unlike the dew point.
  if (fluid.inertCount == 0)
    fluid.bubbleTemperature = saturation_temperature(fluid, lead.pressure.value, 0).value_or(not_given);
  return {};
}

Finding check_declared_state(const DutySide& side, const End& end) {
  const float temperature = end.state_temperature.value;
  const float saturation = side.fluid->vapourPressure.Inverse(end.pressure.value, end.quality.value);
  if (quality::is_superheated(end.quality.value) && temperature <= saturation)
    return {impossible_state, end.name + (" flow not superheated" + on_side(side))};
  // Saturation itself passes as subcooled but not as superheated. With saturation at 5 °C, liquid
  // declared subcooled at 5.005 °C passes on the cold side and fails on the hot side.
  const float highest_liquid = side.index == cold ? saturation + saturated_feed_allowance : saturation;
  if (quality::is_subcooled(end.quality.value) && temperature > highest_liquid)
    return {impossible_state, end.name + (" flow not subcooled" + on_side(side))};
  return {};
}

/// Gases that carry a liquid along: their share stays what it is.
void prepare_wet_gas(DutySide& side) {
  // Needs the total flow, so balance_flows must have run. With inert gases making up 8 of 10 the
  // share is 0.8.
  const float share = side.fluid->inertMassFlow / side.massFlow.value;
  side.inletQuality.Default(share);
  side.outletQuality.Default(share);
}

}  // namespace

Finding PrepareState(DutySide& side) {
  start_from_given_values(side);
  if (Finding finding = balance_flows(side)) return finding;

  const FlowType type = side.fluid->flowType;
  if (type == FlowType::gases_with_liquids) prepare_wet_gas(side);
  if (!side.ChangesPhase()) return {};
  if (type != FlowType::condensable) return prepare_mixture(side);

  if (Finding finding = prepare_pure_fluid(side)) return finding;
  // prepare_pure_fluid has completed the saturation temperature that the superheat is added to: 5
  // °C and 6 K give 11 °C. The check of the outlet below then judges the sum.
  if (quality::is_superheated(side.outletQuality.value) && side.outletSuperheat.given)
    side.outletStateTemperature.Default(side.outletTemperature.value + side.outletSuperheat.value);
  if (Finding finding = check_declared_state(side, inlet_of(side))) return finding;
  return check_declared_state(side, outlet_of(side));
}

}  // namespace hxplate
