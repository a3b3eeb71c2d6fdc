/*
 * Adds up the pressure a side loses in channels, ports and connections, and lays the pressure
 * profile along its points. The three public drops for liquid, vapour and boiling share one path:
 * weight each zone by its part of the length, sum the channel loss, add the two ends, then total.
 * They read the zone values, flow per channel and point states already stored in runner and side,
 * so these must be filled first. Vapour and boiling also rewrite the profile's pressures where the
 * stream is gas-like, which changes the input of a later round.
 */
#include "hxplate/zones/side_pressure_drop.h"

#include <cmath>
#include <numbers>
#include <numeric>

#include "hxplate/types/calc_context.h"
#include "hxplate/zones/point_state.h"

namespace hxplate {
namespace {

constexpr int zone_count = last_point;
using Zones = std::array<double, zone_count>;

double zone_mean(const Points& values, int zone) {
  return (double{values[zone]} + values[zone + 1]) / 2;
}

/// Each of the side's own zones carries a tenth of the heat, so its share of the length is its share of the area.
/// The last one carries `last_zone_share` of a tenth.
Zones length_shares(const V7Runner& runner, const V7SideData& side, double last_zone_share = 1) {
  // Zone values go by plate position, hence the mapping of the side's own points. Adding both ends
  // without halving is enough because the shares are normalised to 1. With equal zones each gets
  // 0.1; a last zone that counts half gets 0.5 / 9.5 = 0.053. Values that are all zero would leave
  // nothing to divide by.
  Zones shares;
  for (int zone = 0; zone < zone_count; ++zone)
    shares[zone] =
        runner.zoneValue[runner.position(side.index, zone)] + runner.zoneValue[runner.position(side.index, zone + 1)];
  shares.back() *= last_zone_share;
  const double sum = std::accumulate(shares.begin(), shares.end(), 0.0);
  for (double& share : shares) share /= sum;
  return shares;
}

/// What the loss of one channel is multiplied by.
double path_factor(const V7Runner& runner, const V7SideData& side, double length_share) {
  // Passes lie in series, so their losses add up.
  return runner.context.settings.pressureDropMultiplier * side.passes * length_share * side.pressureDropFactor;
}

/// The density in the ports of all passes, at their inlets or their outlets.
double PassMeanDensity(int end, int passes, const Points& density) {
  double volume = 0;
  for (int pass = 0; pass < passes; ++pass) {
    // Passes start at evenly spaced points, rounded down: three passes have their inlets at points
    // 0, 3 and 6 and their outlets at 10, 7 and 4. Averaging volumes instead of densities gives
    // light vapour its due weight.
    const int point = last_point * pass / passes;
    volume += 1 / density[end == inlet ? point : last_point - point];
  }
  return passes / volume;
}

/// kg/(m² s) through one connection's worth of a round opening; 0 when its diameter is unknown.
double mass_velocity_through(const V7Runner& runner, const V7SideData& side, int end, double diameter) {
  if (diameter <= 0) return 0;
  return side.stream.massFlow.value / runner.units / side.connections(end) /
         (std::numbers::pi / 4 * diameter * diameter);
}

// A quarter of both hydraulic diameters together is the mean gap, taking each as twice its gap.
// Plates of 0.5 mm with diameters of 4 mm make 2.5 mm per plate, so 10 and 11 channels give 22 ×
// 2.5 = 55 mm. Channels are counted per pass, so this is the length of one pass.
double pack_length(const V7Runner& runner) {
  const auto& [first, second] = runner.side;
  return (4 * runner.entry.value + first.channel.hydraulicDiameter + second.channel.hydraulicDiameter) *
         (first.channels + second.channels + 1) / 4;
}

/// Stores the velocity in the port and answers the dynamic pressure that counts there.
double PortVelocity(const V7Runner& runner, V7SideData& side, int end) {
  const double port = side.portDiameter[end], connection = side.connectionDiameter[end];
  const double density = PassMeanDensity(end, side.passes, side.stream.profile.mixtureDensity);
  const double flux = mass_velocity_through(runner, side, end, port);
  double share = 1;
  if (runner.plate.geometry == Geometry::block) {
    // The connection sits in the middle of the block: the flow parts, and what it meets head-on does not turn.
    const double length = std::max(pack_length(runner), connection);
    // A pack of 0.3 m with a connection of 0.1 m gives 1/3 of the flux and so 1/9 of the dynamic
    // pressure. The maximum above keeps the share from turning negative.
    share = (length - connection) / (2 * length);
  }
  side.velocity[end].port = share * flux / density;
  return share * share * flux * flux / (2 * density);
}

/// The sudden change between connection and port.
double port_entry_loss(const V7Runner& runner, const V7SideData& side, int end, double density) {
  if (runner.plate.geometry == Geometry::block) return 0;
  const double flux = mass_velocity_through(runner, side, end, side.portDiameter[end]);
  return side.pressureDropFactor * side.portLoss[end] * flux * flux / (2 * density);
}

double ConnectionPressureDrop(const V7Runner& runner, const V7SideData& side, int end) {
  const double diameter = side.connectionDiameter[end];
  if (diameter <= 0 || (side.extraLength[end] == 0 && side.extraHeads[end] == 0)) return 0;
  const SideProfile& profile = side.stream.profile;
  const double flux = mass_velocity_through(runner, side, end, diameter);
  // Viscosity is in mPa s, hence the 0.001.
  const double friction = PipeFrictionFactor(0, diameter * flux / (0.001 * profile.mixtureViscosity[end_point(end)]));
  const double heads = 4 * friction * side.extraLength[end] / diameter + side.extraHeads[end];
  return side.pressureDropFactor * runner.context.settings.pressureDropMultiplier * heads * flux * flux /
         (2 * profile.mixtureDensity[end_point(end)]);
}

/// The three losses at one end of a stream with vapour in it. The inlet port regains pressure as its flow slows down.
void vapour_end(const V7Runner& runner, V7SideData& side, int end) {
  // Also stores the port velocity.
  const double dynamic = PortVelocity(runner, side, end), port = side.portDiameter[end];
  // The flow in the port changes evenly along the pack, and the square of such a flow averages a
  // third of its full value.
  const double wall_friction = port > 0 ? 0.04 * pack_length(runner) / port / 3 : 0;
  // With a pack of 0.3 m and a port of 0.1 m, friction is 0.04 heads, which makes -0.76 at the
  // inlet and 2.74 at the outlet.
  const double heads = end == inlet ? wall_friction - 0.8 : wall_friction + 2.7;
  side.portPressureDrop[end] = dynamic * heads * side.passes * side.pressureDropFactor / 2;
  side.portLossDrop[end] = port_entry_loss(runner, side, end, side.stream.profile.mixtureDensity[end_point(end)]);
  side.connectionPressureDrop[end] = ConnectionPressureDrop(runner, side, end);
}

double end_drop(const V7SideData& side, int end) {
  return side.portPressureDrop[end] + side.portLossDrop[end] + side.connectionPressureDrop[end];
}

// Reads the stored parts, so channel and both ends must be set before. The restriction is left
// out.
double total_drop(const V7SideData& side) {
  return end_drop(side, inlet) + side.channelPressureDrop + end_drop(side, outlet);
}

/// The pressure profile from the inlet on. `lost` is the channel's loss up to the end of each zone.
void follow_from_inlet(V7SideData& side, const Zones& lost, double behind_channel) {
  Points& pressure = side.stream.profile.pressure;
  if (!given(side.stream.EffectiveInletPressure())) return;
  // Point 0 lies behind the inlet port and the last point behind the outlet. From 500000 Pa with
  // 3000 at the inlet, 20000 in the channel and 2000 behind it, they get 497000 and 475000.
  pressure[0] = side.stream.EffectiveInletPressure() - end_drop(side, inlet);
  for (int zone = 0; zone < zone_count; ++zone) pressure[zone + 1] = pressure[0] - lost[zone];
  pressure[last_point] -= behind_channel;
}

void follow_from_outlet(V7SideData& side, const Zones& lost, double behind_channel) {
  Points& pressure = side.stream.profile.pressure;
  const double at_outlet = side.stream.EffectiveOutletPressure();
  // The old profile stays in that case. For an outlet at 5000 Pa the limit is 500000 Pa; from
  // 10000 Pa upwards it is 1000000.
  if (side.pressureDrop >= std::min(100 * at_outlet, 1e6)) return;  // no state of the fluid would fit
  // Works backwards: here the last point lies at the channel's end and point 0 ahead of the inlet
  // port. An outlet at 500000 Pa with 2000 behind the channel, 20000 in it and 3000 at the inlet
  // gives 502000 and 525000.
  const double channel_end = at_outlet + behind_channel;
  for (int zone = 0; zone < zone_count; ++zone) pressure[zone + 1] = channel_end + lost.back() - lost[zone];
  pressure[0] = channel_end + lost.back() + end_drop(side, inlet);
}

/// The loss of a whole channel in the state of this zone.
double boiling_friction(const V7Runner& runner, const V7SideData& side, int zone) {
  const SideProfile& profile = side.stream.profile;
  const double flow = side.flowPerChannel;
  if (side.regime[zone] == Regime::mist)
    return channel_friction(side.channel, flow, zone_mean(profile.mixtureDensity, zone),
                            zone_mean(profile.vapourViscosity, zone));

  const bool separated = runner.twoPhaseModel == TwoPhaseModel::separated;
  // Separated flow is rated as liquid with a multiplier on top, homogeneous flow as one fluid of
  // mean properties; density and viscosity must follow the same choice.
  const double fluidity = separated ? (1 / profile.liquidViscosity[zone] + 1 / profile.liquidViscosity[zone + 1]) / 2
                                    : 1 / zone_mean(profile.mixtureViscosity, zone);
  const PowerLaw& law = side.channel.friction;
  // The two-phase Reynolds number selects the range of the law, but the factor is evaluated there
  // with the Reynolds number of the chosen viscosity.
  const double factor = law.in_range(law.range(side.twoPhaseReynolds[zone]), side.channel.widthValue * flow * fluidity);
  // A huge multiplier marks an end without liquid. Averaging it would swamp the zone, so 12 at the
  // start and 1e15 at the end count as 12.
  const bool ends_dry = std::abs(side.frictionMultiplier[zone + 1]) >= 1e15f;
  const double multiplier = ends_dry ? side.frictionMultiplier[zone] : zone_mean(side.frictionMultiplier, zone);
  return factor * flow * flow / zone_mean(separated ? profile.liquidDensity : profile.mixtureDensity, zone) *
         multiplier;
}

double momentum_volume(const V7SideData& side, int point) {
  const SideProfile& profile = side.stream.profile;
  return MomentumVolume(quality_at(side, point), side.holdup[point], profile.liquidDensity[point],
                        profile.vapourDensity[point]);
}

/// The density of what stands in the channel.
double column_density(const V7SideData& side, int zone) {
  // A liquid share of 0.2 between vapour of 30 and liquid of 1200 kg/m³ gives 264.
  const auto at = [&](int point) {
    return std::lerp(side.stream.profile.vapourDensity[point], side.stream.profile.liquidDensity[point],
                     side.holdup[point]);
  };
  // A zone that starts as liquid is weighed by its start alone.
  return side.holdup[zone] > 0.999f ? at(zone) : (at(zone) + at(zone + 1)) / 2;
}

/// The wet flow is gathered from the plate's width into the port.
double exit_loss(const V7SideData& side) {
  const double port = side.portDiameter[outlet];
  if (side.regime[last_point] == Regime::mist || port <= 0) return 0;
  // `widthValue` / 2000 acts as one over the plate's width, so the bracket vanishes when the port
  // is as wide as the plate.
  return std::pow(side.flowPerChannel / side.channel.hydraulicDiameter / port, 2) *
         (1 - port * side.channel.widthValue / 2000) / side.stream.profile.mixtureDensity[last_point];
}

double restriction_drop(const V7SideData& side) {
  if (!given(side.restrictionArea)) return 0;
  return 0.65 * std::pow(side.flowPerChannel / side.restrictionArea, 2) / side.stream.profile.mixtureDensity[0];
}

}  // namespace

double PipeFrictionFactor(double relative_roughness, double reynolds) {
  if (reynolds < 1000) return 64 / reynolds;
  const double roughness = relative_roughness / 3.7;
  double x = 14 / reynolds + roughness;
  // A fixed number of substitutions, without a test for convergence. A smooth pipe at Reynolds
  // 100000 starts from 0.00014, goes to 0.000445 and 0.000387, and settles near 0.000394.
  for (int round = 0; round < 5; ++round) x = roughness - 5.02 / reynolds * std::log(x);
  return std::pow(2 * std::log(x), -2);
}

void LiquidPressureDrop(const V7Runner& runner, V7SideData& side, double length_share) {
  const Zones shares = length_shares(runner, side);
  double channel = 0;
  for (int zone = 0; zone < zone_count; ++zone) channel += shares[zone] * zone_mean(side.frictionValue, zone);
  // The factors go in before the ports are rated, because the port formula compares its dynamic
  // pressure with the final channel loss.
  side.channelPressureDrop = channel *= path_factor(runner, side, length_share);

  for (int end : both_ends) {
    const double dynamic = 1.1 * PortVelocity(runner, side, end);
    // Ports count less the more the channels resist: 3 kPa dynamic against 4 kPa in the channel
    // gives 5 + 3 - 4 = 4, but against no channel loss it would be 6. The inlet takes 15% of it,
    // the outlet the rest.
    side.portPressureDrop[end] = (std::hypot(dynamic, channel) + dynamic - channel) * side.passes *
                                 side.pressureDropFactor * (end == inlet ? 0.15 : 0.85);
    side.portLossDrop[end] =
        port_entry_loss(runner, side, end, PassMeanDensity(end, side.passes, side.stream.profile.liquidDensity));
    side.connectionPressureDrop[end] = ConnectionPressureDrop(runner, side, end);
  }
  side.pressureDrop = total_drop(side);
}

void VapourPressureDrop(const V7Runner& runner, V7SideData& side, double margin, double length_share) {
  const SideProfile& profile = side.stream.profile;
  const ChannelSet& channel = side.channel;
  const Zones shares = length_shares(runner, side);
  const double path = path_factor(runner, side, length_share);
  const double length = channel.plateArea / channel.areaRatio * channel.widthValue / 2000;
  // Condensing is taken to need only this part of the area: a margin of 0.25 leaves 0.8 of the
  // friction.
  const double used = side.two_phase() && margin > 0 ? 1 / (1 + margin) : 1;  // share of the area

  Zones lost, gradient;
  double sum = 0;
  for (int zone = 0; zone < zone_count; ++zone) {
    double friction = used * channel_friction(channel, side.flowPerChannel, zone_mean(profile.mixtureDensity, zone),
                                              zone_mean(profile.mixtureViscosity, zone));
    gradient[zone] = friction * side.pressureDropFactor / length;
    // For a single-phase gas the friction value is a factor, not a loss in Pa.
    if (!side.two_phase()) friction /= side.frictionValue[zone];
    // Negative where condensing makes the stream denser, so momentum then gives pressure back.
    const double expansion = 1 / profile.mixtureDensity[zone + 1] - 1 / profile.mixtureDensity[zone];
    lost[zone] = sum += path * (friction * shares[zone] + std::pow(mass_velocity(side), 2) * expansion);
  }
  // Inner points take the mean of the zones on either side, and the two end points their only
  // zone.
  for (int point = 0; point < point_count; ++point)
    side.frictionGradient[point] = (gradient[std::max(point - 1, 0)] + gradient[std::min(point, zone_count - 1)]) / 2;

  // Vapour that is left over passes the spare area too.
  if (quality_at(side, last_point) > 0.001)
    sum += path * (1 - used) *
           channel_friction(channel, side.flowPerChannel, profile.mixtureDensity[last_point],
                            profile.mixtureViscosity[last_point]);
  side.channelPressureDrop = sum;
  for (int end : both_ends) vapour_end(runner, side, end);
  // Regained pressure can cancel the losses, so the total is kept at 1 Pa or more.
  side.pressureDrop = std::max(total_drop(side), 1.0);
  if (side.stream.gasLike) follow_from_inlet(side, lost, end_drop(side, outlet));
}

void BoilingPressureDrop(const V7Runner& runner, V7SideData& side, double length_share) {
  // A superheated outlet shortens the last zone's share of the heat, and with it its length.
  const Zones shares = length_shares(runner, side, given(side.superheatShare) ? side.superheatShare : 1);
  const double path = path_factor(runner, side, length_share);
  const bool rises = side.stream.flows_upward() && side.passes <= 1 && given(runner.plate.plateDimension);
  // Static head counts only for one pass flowing upwards on a plate of known height; otherwise the
  // zero removes the weight term below.
  const double height = rises ? path_factor(runner, side, 1) * runner.plate.plateDimension : 0;

  Zones lost;
  double friction = 0, acceleration = 0, weight = 0;
  for (int zone = 0; zone < zone_count; ++zone) {
    friction += path * shares[zone] * boiling_friction(runner, side, zone);
    // Zones that start without vapour add no acceleration. The others add the size of the change,
    // so it never counts as a gain.
    if (quality_at(side, zone) >= 1e-10)
      acceleration += path * std::pow(mass_velocity(side), 2) *
                      std::abs(momentum_volume(side, zone + 1) - momentum_volume(side, zone));
    // A density of 264 kg/m³ over a tenth of 0.5 m makes about 129 Pa when the other factors are
    // 1.
    weight += column_density(side, zone) * gravity * height * shares[zone];
    lost[zone] = friction + acceleration + weight;
  }
  const double exit = path * exit_loss(side);
  side.result.frictionDrop = friction;
  side.result.accelerationDrop = acceleration + exit;
  side.result.gravityDrop = weight;
  side.channelPressureDrop = lost.back() + exit;

  for (int end : both_ends) vapour_end(runner, side, end);
  // Has to come after the ends are rated and before the total and the profile, which both read
  // these fields. The connection's loss remains.
  if (runner.item.noOutletPorts) side.portPressureDrop[outlet] = side.portLossDrop[outlet] = 0;
  side.restrictionPressureDrop = restriction_drop(side);
  side.pressureDrop = std::max(total_drop(side), 1.0);

  if (!side.stream.gasLike) return;
  // Flashing fixes the inlet pressure and works forwards; the other modes start from the outlet
  // pressure. The exit loss lies behind the last zone in both.
  if (runner.duty.evaporatorMode == EvaporatorMode::flashing)
    follow_from_inlet(side, lost, exit + end_drop(side, outlet));
  else
    follow_from_outlet(side, lost, exit + end_drop(side, outlet));
}

}  // namespace hxplate
