/*
 * Copies the working values of a rated design into the candidate's result block and derives the
 * figures that are only wanted there, such as the clean coefficient, the effective fouling and the
 * split of each component into vapour and liquid. The duty's flows and heat load stand for all
 * units together, while the result holds them for one unit. The steps build on each other: the
 * pack gives the plate count and service coefficient, ranking needs the first, performance the
 * second, and the mean coefficients need the clean coefficient. Some steps also write back to the
 * runner or its streams.
 */
#include "hxplate/design/result_transfer.h"

#include <algorithm>
#include <numeric>

#include "hxplate/design/design_notes.h"
#include "hxplate/types/calc_context.h"
#include "hxplate/types/numeric_helpers.h"
#include "hxplate/zones/pack.h"
#include "hxplate/zones/side_pressure_drop.h"

namespace hxplate {

namespace {

EndState state_at(const DutySide& stream, int end) {
  if (end == inlet)
    return {stream.StreamInletTemperature(), stream.EffectiveInletPressure(), stream.inletQuality.value};
  return {stream.StreamOutletTemperature(), stream.EffectiveOutletPressure(), stream.outletQuality.value};
}

/// By how many percent the ports make the flows of the channels differ.
int maldistribution(const V7SideData& side) {
  const double ports = side.portPressureDrop[inlet] - side.restrictionPressureDrop + side.portPressureDrop[outlet];
  // Returning early for zero port drop also keeps the division below from failing.
  if (side.fluid.flowType == FlowType::liquid || ports == 0) return 0;
  // If channels and restriction take 9.5 times the drop of the ports, the answer is 100 / (9.5 +
  // 0.5) = 10 percent.
  const double percent = 100 / ((side.channelPressureDrop + side.restrictionPressureDrop) / ports + 0.5);
  // The quotient can become huge when the ratio comes near -0.5, so it is limited before the
  // conversion to int, which would otherwise be undefined.
  return int(std::clamp(percent, -32767.0, 32767.0));
}

void store_hydraulics(const V7SideData& side) {
  ItemResultSide& result = side.result;
  result.totalPressureDrop = side.pressureDrop;
  result.channelPressureDrop = side.channelPressureDrop;
  result.portPressureDrop = side.portPressureDrop;
  result.connectionPressureDrop = side.connectionPressureDrop;
  result.portDiameter = side.portDiameter;
  // The loop adds to this sum, so it must start from zero each time results are stored.
  result.portDropSum = 0;
  for (const int end : both_ends) {
    const Velocities& velocity = side.velocity[end];
    result.endVelocity[end] = {velocity.channel, velocity.neck, velocity.connection};
    result.portDropSum += side.portPressureDrop[end] + side.portLossDrop[end];
  }
  result.connectionVelocity = std::max(side.velocity[inlet].connection, side.velocity[outlet].connection);
  if (side.index == cold && side.restrictionPressureDrop > 0)
    result.portPressureDrop[inlet] += side.restrictionPressureDrop;

  // The force of the pressure drop on a channel's cross-section is carried by its two walls.
  const double pass_drop = double(side.channelPressureDrop) / side.passes;
  // A pass drop of 20000 on a cross-section of 0.001 and a plateArea of 0.5 gives 20. A two-phase
  // side keeps the value that the result already had.
  if (!side.two_phase())
    result.wallShear = float(pass_drop * side.channel.cross_section() / (2 * side.channel.plateArea));
  if (side.channel.finLength > 1e-5f) result.finValue = side.channel.finLength * 0.001f;
}

/// What of a component's flow is vapour at a point.
double vapour_share(const V7SideData& side, int component, int point) {
  const SideFluid& fluid = side.fluid;
  if (fluid.flowType == FlowType::liquid) return 0;
  // Without a phase change a component is wholly vapour or wholly liquid. In a gas that carries
  // liquids, the first inertCount components are the gases, so the order of the components matters
  // here.
  if (!is_two_phase(fluid.flowType))
    return fluid.flowType != FlowType::gases_with_liquids || component < fluid.inertCount;
  // The profile's fraction may lie outside 0 to 1, which would make one of the two flows negative.
  const double fraction = std::clamp(side.stream.profile.vapourFraction[point], 0.0f, 1.0f);
  // One component simply has the stream's fraction, and at 0 or 1 the composition makes no
  // difference.
  if (fluid.count() == 1 || fraction == 0 || fraction == 1) return fraction;
  // With half the stream as vapour, y = 0.8 and x = 0.2, the component has 0.4 in the vapour and
  // 0.1 in the liquid, so 0.8 of it is vapour. A component absent from both phases answers 0
  // instead of dividing by zero.
  const double vapour = fraction * fluid.y[point][component], liquid = (1 - fraction) * fluid.x[point][component];
  return vapour + liquid > 0 ? vapour / (vapour + liquid) : 0;
}

void store_stream(const V7SideData& side, int units) {
  ItemResultSide& result = side.result;
  const SideFluid& fluid = side.fluid;
  result.massFlow = side.stream.massFlow.value / float(units);
  result.inletTemperature = side.stream.inletTemperature.value;
  result.outletTemperature = side.stream.outletTemperature.value;
  for (const int end : both_ends) result.end[end] = state_at(side.stream, end);

  // Clears entries that a fluid with more components may have left behind.
  result.component = {};
  // The result has a fixed number of places; components beyond it are not stored.
  for (int i = 0; i < std::min(fluid.count(), int(result.component.size())); ++i) {
    ComponentFlows& flows = result.component[i];
    flows.name = fluid.components[i].name;
    flows.total = fluid.count() == 1 ? result.massFlow : fluid.flows[i].value / float(units);
    for (const int end : both_ends) {
      flows.vapour[end] = float(flows.total * vapour_share(side, i, end_point(end)));
      // Taken as the remainder, so that vapour and liquid add up to the component's total.
      flows.liquid[end] = flows.total - flows.vapour[end];
    }
  }
}

void store_outlet_temperatures(V7Runner& runner) {
  const V7SideData &condensing = runner.side[hot], &boiling = runner.side[cold];
  ItemResult& result = runner.result;
  if (condensing.two_phase()) {
    result.condensateTemperature =
        FloatOrDefault(condensing.condensateTemperature, condensing.stream.profile.temperature[last_point]);
    // In this mode the temperature is also fixed in the stream itself, so later readers of the
    // duty see it as well.
    if (runner.applicationMode == application::saturated_outlet)
      condensing.stream.outletStateTemperature.Fix(result.condensateTemperature);
  }
  if (boiling.two_phase()) result.superheatedOutletTemperature = boiling.stream.outletStateTemperature.value;
}

void store_pack(V7Runner& runner) {
  ItemResult& result = runner.result;
  const ChannelData& channel = runner.side[hot].channel;
  const bool fins_count = runner.plate.geometry == Geometry::finned_area;
  // Fins enlarge the area by the smaller of the two sides' ratios: 0.5 and 0.8 give a factor of
  // 1.5.
  const float enlargement = fins_count ? 1 + std::min(channel.areaRatio, runner.side[cold].channel.areaRatio) : 1;
  result.units = runner.units;
  result.plates = int(TotalPlateCount(runner));
  result.effectivePlates = int(ThermalPlateCount(runner));
  result.plateArea = TotalPlateCount(runner) * enlargement * channel.plateArea;
  result.effectivePlateArea = ThermalPlateCount(runner) * enlargement * channel.plateArea;
  // Coefficient times area must stay the same, so what the area gains the coefficient loses: 3000
  // becomes 2000 at a factor of 1.5. The runner's own overallK is changed too, so this step may
  // run only once for each rating.
  result.serviceK = runner.overallK /= enlargement;

  const PlateEntry& entry = runner.entry;
  // The state is used as an index here, so it is checked against both bounds; outside them the
  // host supplies the name.
  const bool from_stock = entry.state >= 0 && entry.state < int(entry.channelSets.size());
  result.designation = from_stock ? entry.channelSets[entry.state].name
                                  : runner.context.sink->PlateText(entry.name.c_str(), entry.altName.c_str());
}

void store_ranking(V7Runner& runner) {
  ItemResult& result = runner.result;
  cDutyUI& host = *runner.context.sink;
  // The approximate value is stored first and stands unless the host is asked and has a better
  // one.
  result.rankValue = ApproximateRankingValue(runner);
  if (!host.Aborted2()) return;

  const PlateEntry& entry = runner.entry;
  const bool multi_pass = result.sides[hot].passes.PassTotal() > 1 || result.sides[cold].passes.PassTotal() > 1;
  const float listed = host.NotGiven(entry.name.c_str(), entry.altName.c_str(), entry.code, entry.value, runner.units,
                                     float(result.plates), multi_pass);
  if (listed > 0) {
    // The host is asked with the plates of one unit, and its answer is scaled to all units.
    result.rankValue = listed * float(runner.units);
    return;
  }
  // Ranks behind every plate that the database knows.
  result.rankValue *= 100;
  if (runner.item.selected.size() > 1)
    result.notes += "Database ranking not available for this unit\r\napproximate ranking used";
}

void store_performance(V7Runner& runner) {
  ItemResult& result = runner.result;
  const double service_resistance = 1.0 / result.serviceK;
  result.effectiveMargin = runner.areaMargin;
  result.margin = runner.areaMargin + runner.item.margin_or_zero();
  // Takes the specified fouling off the service resistance and credits the margin: serviceK 5000,
  // fouling 0.00002 and margin 0.08 give 1.08 / 0.00018 = 6000.
  result.cleanK = float((result.margin + 1) / (service_resistance - runner.item.fouling));
  // The fouling that would use up the whole margin: in the same example 1/5000 - 1/6000, about
  // 0.000033.
  result.effectiveFouling = float(service_resistance - 1.0 / result.cleanK);
  result.heatLoad = runner.duty.heatLoad.value / float(runner.units);
  result.meanTemperatureDifference = runner.meanTemperatureDifference;
  result.wallResistance = runner.wallResistance;
}

/// In refrigeration the liquid's coefficient is the one to trust: the other side gets what remains.
void store_mean_alphas(V7Runner& runner) {
  // The resistances are averaged, not the coefficients: 0.0002 and 0.0001 alone would give 2 /
  // 0.0003, about 6667.
  for (const V7SideData& side : runner.side)
    side.result.meanAlpha = float(point_count / std::accumulate(side.resistance.begin(), side.resistance.end(), 0.0));
  const auto liquid = std::ranges::find(runner.side, FlowType::liquid, [](auto& side) { return side.fluid.flowType; });
  if (runner.applicationMode != application::refrigeration || liquid == runner.side.end()) return;
  // With cleanK 2000, a wall resistance of 0.00005 and 5000 on the liquid side, 0.00025 remains,
  // so the other side gets 4000.
  const double rest = 1.0 / runner.result.cleanK - runner.wallResistance - 1.0 / liquid->result.meanAlpha;
  runner.result.sides[other_side(liquid->index)].meanAlpha = float(1 / rest);
}

PhaseProperties properties_of(const Fluid& fluid, const EndState& state) {
  const float t = state.temperature, p = state.pressure;
  return {t, fluid.density(t, p), fluid.specificHeat(t, p), fluid.conductivity(t, p), fluid.viscosity(t, p)};
}

/// Two condensables that do not mix leave two liquids.
void store_two_liquids(const V7SideData& side, int end) {
  ItemResultSide& result = side.result;
  SideFluid& fluid = side.fluid;
  const EndState& state = result.end[end];
  // The mixture and both group fluids are set to the same point before their properties are asked,
  // and they stay at that point afterwards.
  fluid.point = fluid.groupFluids[0]->point = fluid.groupFluids[1]->point = end_point(end);
  result.transitionTemperature = fluid.transitionTemperature;
  result.endFluid[end].latentHeat = fluid.latentHeat(state.temperature, state.pressure);
  // Replaces the liquid properties that store_end_properties has just taken from the profile.
  result.liquid[end] = properties_of(*fluid.groupFluids[0], state);
  result.secondLiquid[end] = properties_of(*fluid.groupFluids[1], state);
}

// Reads the end's temperature and pressure from the result, so state_at must have filled that end
// first.
void store_end_properties(const V7SideData& side, int end) {
  ItemResultSide& result = side.result;
  const SideProfile& profile = side.stream.profile;
  const int point = end_point(end);
  const float t = result.end[end].temperature, p = result.end[end].pressure;

  // A fluid without a molar mass carries a 1.
  if (profile.molecularWeight[0] > 1.01f) result.endFluid[end].molecularWeight = profile.molecularWeight[point];
  PhaseProperties& liquid = result.liquid[end];
  liquid = {t, profile.liquidDensity[point], profile.liquidSpecificHeat[point], profile.liquidConductivity[point],
            profile.liquidViscosity[point]};
  // A single viscosity does not describe such a liquid; it is withdrawn and the consistency and
  // flow index take its place.
  if (const Fluid& first = side.fluid.components[0]; !first.newtonian) {
    liquid.viscosity = not_given;
    liquid.consistencyIndex = first.viscosity(t, p);
    liquid.flowIndex = first.flowIndex(t, p);
  }
  if (!side.two_phase()) return;

  result.endFluid[end].criticalPressure = profile.criticalPressure[point];
  result.endFluid[end].criticalTemperature = profile.criticalTemperature[point];
  result.endFluid[end].latentHeat = profile.latentHeat[point];
  result.vapour[end] = {t, VapourDensity(side, end, t, p), profile.vapourSpecificHeat[point],
                        profile.vapourConductivity[point], profile.vapourViscosity[point]};
  // Must come last, because it overwrites the liquid and the latent heat stored above.
  if (side.index == hot && side.fluid.linkFlag) store_two_liquids(side, end);
}

float area_mean_density(const V7Runner& runner, const V7SideData& side) {
  double area = 0, sum = 0;
  for (int point = 0; point < point_count; ++point) {
    // Weighted by the area at each point: areas 1 and 3 with densities 1000 and 20 give 265. The
    // position mapping finds the area that belongs to this side's own point.
    const double weight = runner.zoneValue[runner.position(side.index, point)];
    area += weight;
    sum += weight * side.stream.profile.mixtureDensity[point];
  }
  return area > 0 ? float(sum / area) : not_given;
}

}  // namespace

void NormalisePassConfigs(V7Runner& runner) {
  for (ItemResultSide& side : runner.result.sides) {
    for (PassSection& section : side.passes.sections) {
      if (!given(section.passes)) section.passes = 0;
      // An empty group loses its channel type too, so no type is left without channels.
      for (ChannelGroup& group : section.groups)
        if (!given(group.channels) || group.channels == 0) group = {0, ""};
    }
  }
}

// The sides come first, then pack, ranking and performance in that order, since each later step
// reads figures stored by an earlier one. The notes are collected before the mean coefficients are
// set.
void StoreResults(V7Runner& runner) {
  for (const V7SideData& side : runner.side) {
    store_hydraulics(side);
    store_stream(side, runner.units);
    if (runner.channelModelOn) continue;  // it has left the range of its own, finer nodes
    side.result.minWallTemperature = std::ranges::min(side.wallTemperature);
    side.result.maxWallTemperature = std::ranges::max(side.wallTemperature);
  }
  store_outlet_temperatures(runner);
  store_pack(runner);
  store_ranking(runner);
  store_performance(runner);
  runner.result.resultValid = true;
  CollectNotes(runner, maldistribution(runner.side[cold]));
  store_mean_alphas(runner);
}

void StoreFluidResults(V7Runner& runner) {
  for (const V7SideData& side : runner.side) {
    const SideFluid& fluid = side.fluid;
    // Bubble and dew temperatures are stored for these two flow types only; for others the
    // result's fields are left as they were.
    if (fluid.flowType == FlowType::condensable || fluid.flowType == FlowType::condensables) {
      side.result.bubbleTemperature = fluid.bubbleTemperature;
      side.result.dewPoint = fluid.dewTemperature;
    }
    for (const int end : both_ends) {
      // Written again here, so that the properties below belong to the stream's present state and
      // do not depend on an earlier store.
      side.result.end[end] = state_at(side.stream, end);
      store_end_properties(side, end);
    }
    side.result.meanDensity = area_mean_density(runner, side);
  }
}

}  // namespace hxplate
