/*
 * Rates one pack in a single pass. The resistances of both sides are iterated against each other,
 * then yield wall temperatures and an area per watt, from which follow the area margin and the
 * pressure drops. The duty is then solved again with the pressures these drops leave, and the
 * margin is renewed. Lost inlet pressure, a failed duty and crossing streams go through a common
 * exit that first restores a duty without pressure drops; an abort or an early stop in a design
 * returns directly.
 */
#include "hxplate/zones/thermal_design.h"

#include <cmath>
#include <numbers>

#include "hxplate/duty/side_inputs.h"
#include "hxplate/types/numeric_helpers.h"
#include "hxplate/zones/point_state.h"
#include "hxplate/zones/side_pressure_drop.h"
#include "hxplate/zones/wall_temperatures.h"
#include "hxplate/zones/zone_heat_transfer.h"

namespace hxplate {
namespace {

using namespace design_status;

bool is_design(const V7Runner& runner) {
  return runner.context.calcType == calc_type::design;
}

bool outlet_holds_pressure(const V7SideData& side) {
  return side.two_phase() && outlet_sets_pressure(side.stream);
}

void condensing_zones(const V7Runner& runner, V7SideData& side) {
  DutySide& stream = side.stream;
  // The single-phase pass has to come first, since it finds the first point with a wet wall.
  // Without superheat the wall counts as wet from point 0.
  if (quality::is_superheated(stream.inletQuality.value)) {
    SinglePhaseZones(runner, side);
    DesuperheatSplit(runner, side);
  } else {
    stream.profileSplitOther = 0;
  }
  // Afterwards the superheated stretch may only shrink: a split at 4 with the first wet wall at 2
  // becomes 2, and a wet wall at point 0 still leaves 1.
  CondensationZones(runner, side);

  // On a wet wall the vapour loses its superheat while it condenses. The inlet point itself stays superheated.
  if (stream.outletQuality.known() && !quality::is_superheated(stream.outletQuality.value))
    stream.profileSplit = std::min(stream.profileSplit, std::max(stream.profileSplitOther, 1));
}

/// A distributor spreads the refrigerant evenly only when it throttles enough.
double distributor_gain(const V7SideData& side) {
  constexpr double begins = 40000, complete = 70000;  // Pa
  // Rises linearly between the two limits: 55000 Pa is halfway, so a restriction factor of 1.2
  // gives 1.1.
  return std::lerp(1.0, double{side.restrictionFactor},
                   std::clamp((side.restrictionPressureDrop - begins) / (complete - begins), 0.0, 1.0));
}

void side_resistances(V7Runner& runner, V7SideData& side) {
  // Comes first because it sets the flow per channel, which the film correlations need.
  FlowVelocities(runner, side);
  double divisor = side.resistanceDivisor;
  if (!side.two_phase()) {
    SinglePhaseZones(runner, side);
  } else if (side.index == hot) {
    condensing_zones(runner, side);
  } else {
    BoilingZones(runner, side);
    divisor *= distributor_gain(side);
  }
  // Done once the whole side is finished. The single-phase zones write new values in each pass, so
  // there the divisor does not accumulate.
  for (float& resistance : side.resistance) resistance /= divisor;
}

/// Each side's resistances depend on the other's, through the wall's temperature.
void both_resistances(V7Runner& runner) {
  V7SideData& coolant = runner.side[cold];
  // Two phases get a glide just above zero even when dew and bubble point coincide; exactly zero
  // stands for a single phase.
  coolant.temperatureGlide =
      coolant.two_phase() ? std::max(coolant.fluid.dewTemperature - coolant.fluid.bubbleTemperature, 1e-7f) : 0;
  // The first pass starts from the resistances already in the runner. Only the cold side's first
  // value is watched, and loosely: going from 2 to 2.8 ends the loop, since 0.8 is below half of
  // 2, while going from 2 to 3.5 asks for another pass.
  for (int pass = 0; pass < 3; ++pass) {
    const float before = coolant.resistance[0];
    for (V7SideData& side : runner.side) side_resistances(runner, side);
    if (std::abs(coolant.resistance[0] - before) < 0.5f * std::min(coolant.resistance[0], before)) break;
  }
}

double spare_area(const V7Runner& runner) {
  // Area present over area needed, less one: 12 against 10 gives 0.2. The load is divided by the
  // units because the area is that of one unit.
  return runner.totalArea / (runner.duty.heatLoad.value * runner.areaPerWatt / runner.units) - 1;
}

void set_area_margin(V7Runner& runner) {
  // In a design zero means that the requested margin is just met: 0.2 spare with 0.15 requested
  // leaves 0.05.
  runner.areaMargin = spare_area(runner) - (is_design(runner) ? runner.item.margin_or_zero() : 0);
}

double length_share(const V7Runner& runner, const V7SideData& side) {
  // The item counts sides from 1, so 0 becomes -1 and matches neither side. With a share of 0.1
  // the reduced side gets 0.9 of the length and the other 1.1.
  const int reduced = runner.item.reducedSide - 1;
  if (runner.plate.finned() || (reduced != hot && reduced != cold)) return 1;
  return side.index == reduced ? 1 - side.channel.lengthShare : 1 + side.channel.lengthShare;
}

void pressure_drop(const V7Runner& runner, V7SideData& side) {
  // The area per watt must be known by now, because the vapour's pressure drop takes the spare
  // area.
  const double share = length_share(runner, side);
  if (side.fluid.flowType == FlowType::liquid)
    LiquidPressureDrop(runner, side, share);
  else if (side.index == cold && side.two_phase())
    BoilingPressureDrop(runner, side, share);
  else
    VapourPressureDrop(runner, side, spare_area(runner), share);
  CheckFinite(side.pressureDrop);
}

bool loses_all_pressure(const V7SideData& side) {
  // Where the outlet holds the pressure, the drop raises the inlet instead and cannot use it up.
  if (!side.stream.gasLike || outlet_holds_pressure(side)) return false;
  const float available = side.stream.EffectiveInletPressure();
  return given(available) && side.pressureDrop > 1.001f * available;
}

bool clearly_over_a_limit(const V7Runner& runner, int good_passes) {
  // An allowed drop of 50 is clearly exceeded above 55 at first, and above 51.5 once more than one
  // good pass lies behind.
  const float tolerance = good_passes > 1 ? 1.03f : 1.1f;
  return std::ranges::any_of(
      runner.side, [&](const V7SideData& side) { return side.pressureDrop > tolerance * side.allowedPressureDrop; });
}

/// The film leaves colder than the vapour above it: three eighths of the way to the wall.
void find_condensate_temperature(V7Runner& runner) {
  V7SideData& side = runner.side[hot];
  if (!side.two_phase() || side.stream.profileSplitOther == point_count) return;
  const double vapour = temperature_at(runner, hot, last_point), coolant = temperature_at(runner, cold, last_point);
  const double beyond = runner.wallResistance + runner.side[cold].resistance[last_point];
  // Vapour at 40 and coolant at 30, with resistance 1 in the film and 3 beyond it, put the wall at
  // 37.5 and the condensate at 39.06. The bound below keeps it 0.1 above the cold side's first
  // point.
  const double wall = coolant + (vapour - coolant) * beyond / (beyond + side.resistance[last_point]);
  side.condensateTemperature =
      std::max(0.375 * wall + 0.625 * vapour, runner.side[cold].stream.profile.temperature[0] + 0.1);
}

/// The end that does not hold the pressure follows the one that does.
void pass_on_pressure_drop(V7SideData& side) {
  DutySide& stream = side.stream;
  const float at_inlet = stream.EffectiveInletPressure(), at_outlet = stream.EffectiveOutletPressure();
  // Changes within tolerance are not passed on, so a settled pressure stays exactly as it is.
  const auto moves = [](float from, float to) { return !WithinTolerance(from, to, 0.001f, 0.01f, 0.0001f); };
  if (outlet_holds_pressure(side)) {
    if (given(at_outlet) && moves(at_inlet, at_outlet + side.pressureDrop))
      stream.SetInletPressureDefault(at_outlet + side.pressureDrop);
  } else if (given(at_inlet) && moves(at_outlet, at_inlet - side.pressureDrop)) {
    stream.SetOutletPressureDefault(at_inlet - side.pressureDrop);
  }
}

int solve_duty_again(V7Runner& runner) {
  Duty& duty = runner.duty;
  for (V7SideData& side : runner.side)
    if (side.stream.gasLike) pass_on_pressure_drop(side);
  duty.SolveDuty();
  // Noted before the outlets are solved, because the same flag is read again for them. Failed
  // outlets take precedence over a failed balance.
  const bool balanced = !duty.calcError;
  duty.SolveOutlets();
  if (duty.calcError) return outlets_failed;
  return balanced ? designed : balance_failed;
}

bool streams_cross(const V7Runner& runner) {
  for (int position = 0; position < point_count; ++position)
    if (temperature_at(runner, hot, position) - temperature_at(runner, cold, position) < 0.1) return true;
  return false;
}

/// Brings the duty back to its state without pressure drops, so that the next pack does not inherit the failure.
int give_up(V7Runner& runner, int status) {
  for (V7SideData& side : runner.side) {
    side.pressureDrop = 0;
    if (side.stream.gasLike) flatten_pressure_profile(side);
  }
  solve_duty_again(runner);
  // Set only after the duty is solved, which would otherwise carry this drop into the pressures.
  // The huge value puts the pack over any ordinary limit; after the other failures the drop stays
  // zero.
  if (status == outlets_failed || status == balance_failed)
    for (V7SideData& side : runner.side) side.pressureDrop = 1e20f;
  return status;
}

}  // namespace

void flatten_pressure_profile(V7SideData& side) {
  DutySide& stream = side.stream;
  stream.profile.pressure.fill(outlet_holds_pressure(side) ? stream.EffectiveOutletPressure()
                                                           : stream.EffectiveInletPressure());
}

void FlowVelocities(const V7Runner& runner, V7SideData& side) {
  using std::numbers::pi;
  const double unit_flow = side.stream.massFlow.value / runner.units;
  side.flowPerChannel = unit_flow / side.channels;
  for (int end : both_ends) {
    const double density = side.stream.profile.mixtureDensity[end_point(end)];
    const auto speed = [&](double flow, double area) { return area > 0 ? flow / density / area : 0; };
    // A channel without a stated neck area gets an estimate from the port's connection diameter
    // and the channel's hydraulic diameter.
    const double neck = side.channel.neckArea[end] > 1e-7f
                            ? side.channel.neckArea[end]
                            : side.connectionDiameter[end] * side.channel.hydraulicDiameter * pi * 0.175;
    side.velocity[end].channel = speed(side.flowPerChannel, side.channel.cross_section());
    side.velocity[end].neck = speed(side.flowPerChannel, neck);
    side.velocity[end].connection =
        speed(unit_flow / side.connections(end), pi / 4 * std::pow(side.portDiameter[end], 2));
  }
}

int ThermalDesign(V7Runner& runner, int good_passes) {
  for (const V7SideData& side : runner.side)
    if (!is_single_phase(side.fluid.flowType) && !is_two_phase(side.fluid.flowType)) return no_zone_model;
  // Remembered because the condensing zones may shorten the superheated stretch. The early stop
  // below is then ruled out, so that the duty is solved again with the new split.
  const int superheated_points = runner.side[hot].stream.profileSplit;

  both_resistances(runner);
  // A pinch does not end the pass. It is reported at the end unless a later failure replaces it.
  const int status = WallTemperatures(runner) ? designed : pinched;
  CheckFinite(runner.areaPerWatt);
  set_area_margin(runner);
  for (V7SideData& side : runner.side) pressure_drop(runner, side);
  if (asks_to_abort(runner)) return aborted;

  // Must precede the new solution of the duty, which would otherwise be given an outlet pressure
  // below zero.
  for (const V7SideData& side : runner.side)
    if (loses_all_pressure(side)) return give_up(runner, pressure_used_up);
  if (is_design(runner) && runner.side[hot].stream.profileSplit == superheated_points &&
      clearly_over_a_limit(runner, good_passes))
    return status;

  find_condensate_temperature(runner);
  if (const int failure = solve_duty_again(runner)) return give_up(runner, failure);
  if (runner.side[hot].stream.gasLike && streams_cross(runner)) return give_up(runner, crossing);
  // The heat load may have changed with the pressures; the area per watt is still the one found
  // above.
  set_area_margin(runner);
  return status;
}

}  // namespace hxplate
