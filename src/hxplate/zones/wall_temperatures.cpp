/*
 * Turns the finished resistances of both sides into wall temperatures and the area needed per
 * watt. Fins first lower the resistances in place, so a finned pack must pass here only once per
 * set of resistances. The hot side's driving temperatures follow, for condensing mixtures those of
 * the condensate's surface, and at each position the difference to the coolant is split in
 * proportion to the resistances. The weighted mean of the local areas per watt becomes the
 * runner's value.
 */
#include "hxplate/zones/wall_temperatures.h"

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <string>

#include "hxplate/zones/gas_phase_condensation.h"
#include "hxplate/zones/pack.h"
#include "hxplate/zones/point_state.h"
#include "platform/paths.h"

namespace hxplate {
namespace {

/// mm. A file in the current folder, one line a side, may replace the plate's.
double fin_thickness(const V7SideData& side) {
  std::ifstream file(platform::host_path("~FinThk.Tmp"));
  std::string line;
  for (int index = 0; index <= side.index; ++index)
    if (!std::getline(file, line)) return side.channel.finThickness;
  const double stated = std::atof(line.substr(0, 10).c_str());
  return stated > 0 ? stated : side.channel.finThickness;
}

void add_fins(const V7Runner& runner, V7SideData& side) {
  // Without a usable thickness the length is scaled down so far that the efficiency comes out at
  // practically 1, and the fin area counts in full.
  const bool thin = side.channel.finThickness > 0.0001f;
  const double thickness = thin ? 0.001 * fin_thickness(side) : 1;
  const double length = side.channel.finLength * (thin ? 0.001 : 0.00001);
  for (float& resistance : side.resistance) {
    // The classic straight fin, with the reciprocal of the bare resistance as film coefficient. A
    // slenderness of 1 gives an efficiency of tanh(1) = 0.76; with twice the bare area in fins the
    // resistance is then divided by 2.52.
    const double slenderness = length * std::sqrt(2 / (thickness * resistance * runner.wall_conductivity(50)));
    const double efficiency = slenderness > 0 ? std::tanh(slenderness) / slenderness : 1;
    resistance /= 1 + side.channel.finAreaRatio * efficiency;
  }
}

double total_resistance(const V7Runner& runner, int position) {
  return runner.wallResistance + runner.side[hot].resistance[position] + runner.side[cold].resistance[position];
}

/// The hot side's temperatures that drive the heat: the stream's, or of a mixture those of the condensate's surface.
Points driving_temperatures(V7Runner& runner) {
  V7SideData& side = runner.side[hot];
  const DutySide& stream = side.stream;
  if (!side.two_phase() || side.fluid.flowType == FlowType::condensable) return stream.profile.temperature;

  const bool by_diffusion = side.fluid.flowType == FlowType::condensable_with_gases && !runner.item.resistanceProration;
  // The diffusion model needs an outlet that is known and not superheated; otherwise the stream's
  // own temperatures drive the heat.
  if (by_diffusion && !(stream.outletQuality.known() && stream.outletQuality.value <= 1))
    return stream.profile.temperature;
  float suction = 1, surface = stream.profile.temperature[0];
  // Must run in flow order, because the diffusion model starts each point from the surface
  // temperature of the one before. There the surface is also kept from falling below the stream's
  // outlet temperature.
  for (int point = 0; point < point_count; ++point) {
    const Coolant coolant{temperature_at(runner, cold, point), total_resistance(runner, point)};
    if (by_diffusion)
      surface = std::max<float>(MixtureFilmZone(runner, side, point, coolant, surface), stream.outletTemperature.value);
    else
      surface = MixtureFilmStart(runner, side, point, coolant, suction);
    side.interfaceTemperature[point] = surface;
  }
  return side.interfaceTemperature;
}

/// A condensing side's wall is dry in the superheated zones and wet behind them.
double kept_off_dew_point(const V7SideData& side, int point, double wall) {
  const double dew = side.fluid.dewTemperature;
  if (!side.two_phase() || !given(dew)) return wall;
  // With a dew point of 40, a wall computed at 39.5 in the dry part becomes 40.1, and one at 40.3
  // behind it becomes 39.9.
  if (point < side.stream.profileSplit) return wall > dew ? wall : dew + 0.1;
  return wall < dew ? wall : dew - 0.1;
}

double hot_wall_temperature(const V7Runner& runner, int point, double driving, double difference) {
  const V7SideData& side = runner.side[hot];
  if (side.fluid.flowType > FlowType::condensables &&
      quality::is_superheated(side.stream.profile.vapourFraction[point])) {
    // Nothing condenses here yet, so the vapour itself replaces the condensate's surface. This
    // touches the wall temperature only, not the area.
    driving = temperature_at(runner, hot, point);
    difference = driving - temperature_at(runner, cold, point);
  }
  return kept_off_dew_point(side, point,
                            driving - difference * side.resistance[point] / total_resistance(runner, point));
}

void correct_for_refrigerant(V7Runner& runner) {
  const std::string& type = runner.side[runner.corrections.SideIndex()].channel.name;
  const float factor = refrigerant_correction(runner, type, TotalPlateCount(runner)).factor;
  // A factor of 1.1 lowers the required area to about 91 %.
  for (float& value : runner.zoneValue) value /= factor;
}

/// Where the cold side ends dry, the last wet point stands for more than its share of the plate.
double mean_area_per_watt(V7Runner& runner) {
  V7SideData& boiling = runner.side[cold];
  // Reset first, so that a share is given only when the outlet is superheated.
  boiling.superheatShare = not_given;
  if (boiling.regime[last_point] != Regime::mist) return WeightedMean11(runner.zoneValue);

  // A copy, so the weights below do not alter the runner's zone values.
  Points values = runner.zoneValue;
  if (!leaves_superheated(runner)) {
    values[runner.duty.coCurrent ? last_point : 1] *= 30.0f / 11;
    return WeightedMean11(values);
  }
  // The values are stored by position. In counter flow they are turned round to run from the cold
  // side's inlet to its outlet, which puts the superheated end last.
  if (!runner.duty.coCurrent) std::ranges::reverse(values);
  values[last_point - 1] *= 2.6f;
  const double weight = superheat_weight(runner);
  boiling.superheatShare = 30 * weight;
  // The wet part's mean and the dry end's value are blended: a weight of 0.02 takes 98 % from the
  // former and 2 % from the latter.
  return std::lerp(WeightedMean11(std::span(values).first(last_point)), double{values[last_point]}, weight);
}

}  // namespace

bool leaves_superheated(const V7Runner& runner) {
  return runner.side[cold].two_phase() && quality::is_superheated(runner.side[cold].stream.outletQuality.value);
}

double superheat_weight(const V7Runner& runner) {
  const Points& heat_to_come = runner.side[cold].stream.profile.heatLoad;
  // One third of the last zone's part in the whole heat: 6 % gives 0.02. The cold side's total
  // must not be zero.
  return heat_to_come[last_point - 1] / heat_to_come[0] / 3;
}

bool WallTemperatures(V7Runner& runner) {
  if (runner.plate.finned())
    for (V7SideData& side : runner.side) add_fins(runner, side);

  // Has to follow the fins, since the surface temperatures depend on the total resistance.
  const Points driving = driving_temperatures(runner);
  bool apart = true;
  for (int position = 0; position < point_count; ++position) {
    const double coolant = temperature_at(runner, cold, position), resistance = total_resistance(runner, position);
    apart &= driving[position] - coolant >= least_difference;
    // The floor keeps the division below finite and positive even where the streams meet; the
    // pinch is reported through the return value.
    const double difference = std::max(driving[position] - coolant, least_difference);
    runner.side[hot].wallTemperature[position] = hot_wall_temperature(runner, position, driving[position], difference);
    // Cold results are stored by the side's own point, so the position is converted first.
    runner.side[cold].wallTemperature[runner.position(cold, position)] =
        coolant + difference * runner.side[cold].resistance[position] / resistance;
    // Resistance over temperature difference is area per watt: 0.0004 m2 K/W at 5 K needs 0.00008
    // m2 for each watt.
    runner.zoneValue[position] = resistance / difference;
  }
  if (runner.applicationMode == application::refrigeration) correct_for_refrigerant(runner);
  runner.areaPerWatt = mean_area_per_watt(runner);
  return apart;
}

}  // namespace hxplate
