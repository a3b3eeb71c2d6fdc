/*
 * Turns the channel counts of both sides into plate counts, and those into area and a ranking
 * price. The two plate counts differ because end plates transfer no heat: area rests on the
 * thermal count, price on the total.
 */
#include "hxplate/zones/pack.h"

#include <algorithm>

namespace hxplate {
namespace {

/// Of the side with fewer channels, and of the other.
std::pair<float, float> channel_totals(const V7Runner& runner) {
  const auto total = [](const V7SideData& side) { return side.passes * side.channels; };
  return std::minmax({total(runner.side[hot]), total(runner.side[cold])});
}

}  // namespace

float ThermalPlateCount(const V7Runner& runner) {
  const auto [fewer, more] = channel_totals(runner);
  // Otherwise channels alternate. Counts that differ by one at most leave just the outer plates
  // idle: 10 and 11 channels give 20. With a larger gap the smaller side decides: 10 against 15
  // gives 18, 10 against 20 gives 20.
  if (runner.plate.channel_step() > 1) return 2 * fewer;
  if (more - fewer < 1.1f) return fewer + more - 1;
  return fewer > more / 2 && runner.plate.geometry != Geometry::block ? 2 * (fewer - 1) : 2 * fewer;
}

float TotalPlateCount(const V7Runner& runner) {
  const auto [fewer, more] = channel_totals(runner);
  if (runner.plate.channel_step() > 1) return 2 * more;
  return fewer + more + 1 + (runner.plate.channelFlag ? 2 : 0);
}

float heat_transfer_area(const V7Runner& runner) {
  return ThermalPlateCount(runner) * (runner.side[hot].channel.plateArea + runner.side[cold].channel.plateArea) / 2;
}

float ApproximateRankingValue(const V7Runner& runner) {
  const double plates = TotalPlateCount(runner);
  const auto [frame, per_plate, multi_pass, unused, material, material_per_mm] = runner.plate.cost;
  // Without a frame price the area alone ranks the candidates.
  if (frame <= 0) return plates * runner.side[hot].channel.plateArea * 200000 * runner.units;
  // The thickness is in m and the price per mm, so 0.0005 m counts as 0.5.
  const double pack = plates * (per_plate + material + 1000 * runner.entry.value * material_per_mm);
  return (frame + pack + (runner.side[hot].passes > 1 ? multi_pass : 0)) * runner.units;
}

RefCorrFile::Correction refrigerant_correction(const V7Runner& runner, std::string_view channel_type, int plates) {
  const DutySide& stream = runner.duty.sides[runner.corrections.SideIndex()];
  const float saturation = stream.IsFirstSide() ? stream.inletTemperature.value : stream.outletTemperature.value;
  return runner.corrections.Factor(channel_type, saturation, plates);
}

}  // namespace hxplate
