/*
 * Carries a pair of sides that exchange heat from one node to the next. The three entry points all
 * end in advance, which moves each side's state with the flux and gradients of the node it leaves,
 * renews properties, walls, regions and flow, and then solves the heat transfer at the new place.
 * The slopes left in the node let the next whole element predict its mean flux and gradient.
 * ElementStart has to come first, since the steps read the walls, coefficients and gradients it
 * leaves.
 */
#include "hxcore/march/element.h"

#include "hxcore/correlations/local_heat_transfer.h"
#include "hxcore/correlations/single_phase.h"
#include "hxcore/correlations/two_phase.h"
#include "hxcore/correlations/void_fraction.h"
#include "hxcore/march/energy_balance.h"

namespace hxcore {
namespace {

/// Regions and walls depend on each other, and the first node has no neighbour to take them from.
void guess_walls(const ZoneData& zone, const ElementRules& rules, Node& node) {
  constexpr int most_rounds = 25;
  const BySide<double> temperature = {node.side[side1].state.temperature, node.side[side2].state.temperature};
  node.temperature_difference = temperature[side1] - temperature[side2];
  for (SideNode& side : node.side) side.wall_temperature = mean(temperature[side1], temperature[side2]);
  for (int round = 0; round < most_rounds; ++round) {
    for (const int s : both_sides) {
      SideNode& side = node.side[s];
      side.state.temperature = temperature[s];  // a round that took the wall for wet has put it at saturation
      ComputeFlowState(zone.side[s], rules.params, side);
      side.flow.void_fraction = side.void_fraction = VoidFraction(zone.side[s], rules.params, side);
      side.region = FlowRegion(side, heat_direction(s) * node.temperature_difference);
      if (side.region == Region::condensing) side.state.temperature = side.state.saturation_temperature;
    }
    const double wall_before = node.side[side1].wall_temperature;
    LocalHeatTransfer(zone, rules.params, rules.fouling, 1, node);
    // Only side1's wall is watched. If it still moves after the last round no failure is raised
    // here, and the latest walls go into the evaluation that follows.
    if (std::abs(node.side[side1].wall_temperature - wall_before) <= 0.01) break;
  }
}

double friction_factor_of(Region region, const CorrelationParams& params) {
  if (region == Region::liquid) return 1;
  const bool is_cooled = region == Region::condensing || region == Region::cooled_vapour;
  return is_cooled ? params.condensing_friction : params.boiling_friction;
}

// Works on the void fraction in three stages: the flow state is computed with the value at the
// element's start, the end value follows from that, and the gradient is taken with the mean of
// both. The end value stays in side.void_fraction, where the next step picks it up as its start.
void update_flow(const SideChannel& channel, const CorrelationParams& params, ElementEnd start, double length,
                 SideNode& side) {
  side.flow.void_fraction = start.void_fraction;
  ComputeFlowState(channel, params, side);
  side.void_fraction = VoidFraction(channel, params, side);
  side.flow.void_fraction = mean(start.void_fraction, side.void_fraction);
  side.gradient = ElementPressureChange(channel, side, start, length);
  side.gradient.friction *= friction_factor_of(side.region, params);
}

/// Takes the node over `share` of an element; with 0 it is only evaluated where it stands.
StepResult advance(const ZoneData& zone, const ElementRules& rules, double share, bool stops_at_new_region,
                   Node& node) {
  const double length = zone.element_length * share;
  const double flux_before = node.heat_flux, difference_before = node.temperature_difference;
  // The slope carries the flux to the middle of the element: 10000 rising by 2000 per metre gives
  // 10100 over 0.1 m.
  const double expected_flux = flux_before + node.flux_slope * length / 2;
  const double heat = zone.element_area * share * rules.area_factor * expected_flux;
  BySide<double> gradient_before;
  StepResult result;
  for (const int s : both_sides) {
    const SideChannel& channel = zone.side[s];
    SideNode& side = node.side[s];
    const ElementEnd start{side.state.quality, side.void_fraction};
    gradient_before[s] = side.gradient.total();
    const ElementLoad load{heat_direction(s) * heat / channel.channels, length, rules.subcools_condensate};
    if (share > 0 && !NodeEnergyBalance(channel, load, side)) ++result.failures;
    const double resistance = FinCorrection(channel.fins, side.wall_temperature, side.alpha) / side.alpha;
    // Flux and coefficient are still those of the node behind, because new ones are solved only
    // after the loop, while the wall corrections and the region need a wall now.
    side.wall_temperature = side.state.temperature + heat_direction(s) * flux_before * resistance;
    result.failures += EvaluateProps(*channel.table, side.state, side.liquid, side.vapour);
    if (side.liquid.flow_index > 0) ApparentViscosity(zone, channel, side.liquid);
    WallCorrections(channel, side);
    if (result.failures > 0) continue;
    if (const Region region = FlowRegion(side, heat_direction(s) * difference_before); region != side.region) {
      result.region_changed = true;
      // This side's state has already moved, but the heat and the slopes have not been renewed, so
      // the caller needs a copy of the node to go back to.
      if (stops_at_new_region) return result;
      RegionChange(side, region);
    }
    update_flow(channel, rules.params, start, length, side);
  }
  const double enlargement = zone.geometry->Fa < 2 ? zone.geometry->Fa : 1;
  if (!LocalHeatTransfer(zone, rules.params, rules.fouling, enlargement, node)) ++result.failures;

  node.heat += heat;
  const double mean_flux = mean(node.heat_flux, flux_before);
  node.prediction_error = std::abs(mean_flux) > 1e-6 ? (expected_flux - mean_flux) * 100 / mean_flux : 0;
  // Only a whole element inside one region tells how the next will go on.
  node.flux_slope = stops_at_new_region ? (node.heat_flux - flux_before) / length : 0;
  for (const int s : both_sides) {
    SideNode& side = node.side[s];
    // With a steady change of m per metre the stored slope s tends to 2m, as s = m + s / 2. The
    // energy balance multiplies it by half a length and so adds m times the whole length to the
    // last gradient.
    side.gradient_slope =
        stops_at_new_region ? (side.gradient.total() - gradient_before[s]) / length + side.gradient_slope / 2 : 0;
  }
  result.crossed = node.side[side1].region == Region::liquid && node.side[side2].region == Region::liquid &&
                   node.temperature_difference * difference_before < 0;
  return result;
}

}  // namespace

StepResult ElementStart(const ZoneData& zone, const ElementRules& rules, Node& node) {
  for (const int s : both_sides) {
    SideNode& side = node.side[s];
    EvaluateProps(*zone.side[s].table, side.state, side.liquid, side.vapour);
    if (side.liquid.flow_index > 0) ApparentViscosity(zone, zone.side[s], side.liquid);
  }
  guess_walls(zone, rules, node);
  return advance(zone, rules, 0, false, node);
}

StepResult ElementStep(const ZoneData& zone, const ElementRules& rules, Node& node) {
  return advance(zone, rules, 1, true, node);
}

StepResult ElementSubStep(const ZoneData& zone, const ElementRules& rules, int parts, Node& node) {
  // A slope measured over whole elements is dropped, so each part takes its heat from the flux at
  // its own start.
  node.flux_slope = 0;
  return advance(zone, rules, 1.0 / parts, false, node);
}

}  // namespace hxcore
