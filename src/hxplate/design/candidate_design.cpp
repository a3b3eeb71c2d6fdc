/*
 * Rates one pack and judges it. DesignCandidate turns the arrangements in the result block into
 * channel counts, channel types and an area, then hands the runner to the channel model or the
 * zone model. Its status goes on to ClassifyDesign, which also reads the margin and the pressure
 * drops that the rating left in the runner, so the two belong together with no other rating
 * between them.
 */
#include "hxplate/design/candidate_design.h"

#include <cmath>

#include "hxplate/design/channel_model.h"
#include "hxplate/design/plate_rules.h"
#include "hxplate/types/number_text.h"
#include "hxplate/zones/pack.h"

namespace hxplate {
namespace {

using namespace design_status;

void take_channel_counts(V7SideData& side) {
  int channels = 0;
  side.passes = 0;
  for (const PassSection& section : side.result.passes.sections) {
    if (section.passes <= 0 || section.groups[0].channels <= 0) continue;
    side.passes += section.passes;
    channels += section.passes * section.groups[0].channels;
  }
  // A mean weighted by passes: two passes of 10 channels and one of 13 give 33 / 3 = 11. Without a
  // usable section passes is 0, and DesignCandidate returns before the mean is used.
  side.channels = float(channels) / side.passes;
}

int rate_by_channel_model(V7Runner& runner) {
  const int status = Run(runner);
  CopyExternalData(runner);
  if (status == designed)
    for (V7SideData& side : runner.side) FlowVelocities(runner, side);
  return asks_to_abort(runner) ? aborted : status;
}

int rate_by_zone_model(V7Runner& runner) {
  const auto settled = [](float before, float now) { return std::abs(now - before) <= 0.001f * std::abs(now); };
  int status = designed;
  runner.areaPerWatt = not_given;
  // Repeats until the heat load and the area per watt both change by no more than 0.1 % in a
  // round, since ThermalDesign can move either.
  for (int round = 1; round <= 15; ++round) {
    const float heat_load = runner.duty.heatLoad.value, area_per_watt = runner.areaPerWatt;
    status = ThermalDesign(runner, 0);
    // The first rounds still work with the pressures of another pack.
    if ((status == pinched || status == outlets_failed) && round <= 3) continue;
    if (status != designed) break;
    if (settled(heat_load, runner.duty.heatLoad.value) && settled(area_per_watt, runner.areaPerWatt)) break;
  }
  return status;
}

}  // namespace

int DesignCandidate(V7Runner& runner) {
  runner.units = runner.result.units;
  ChannelPair types;
  for (V7SideData& side : runner.side) {
    const auto type = runner.plate.ResolveSet(side.result.passes.sections[0].groups[0].channelType);
    if (!type) return no_channel_data;
    types[side.index] = *type;
    take_channel_counts(side);
    if (side.passes == 0) return no_pack_found;
  }
  use_channel_types(runner, types);
  runner.totalArea = heat_transfer_area(runner);

  V7SideData& hot_side = runner.side[hot];
  if (hot_side.two_phase() && !hot_side.stream.gasLike) {
    // The profile may still hold the pressure drop of the pack before; a level one frees the new
    // outlets from it.
    hot_side.stream.profile.pressure.fill(hot_side.stream.profile.pressure[0]);
    runner.duty.SolveOutlets();
  }
  return runner.channelModelOn ? rate_by_channel_model(runner) : rate_by_zone_model(runner);
}

// Subtracts in place, so a second call after the same rating would take the ports off twice.
void RemovePortLosses(V7Runner& runner) {
  if (runner.plate.geometry != Geometry::block) return;
  for (V7SideData& side : runner.side)
    side.pressureDrop -= side.portPressureDrop[inlet] + side.portPressureDrop[outlet];
}

Verdict ClassifyDesign(const V7Runner& runner, int status) {
  if (status == hot_drop_too_big) return Verdict::hot_drop_too_big;
  if (status != designed) return Verdict::no_solution;
  // The caller has to have taken the required margin off already.
  if (runner.areaMargin < 0) return Verdict::area_too_small;
  const auto too_big = [&](int index) {
    const V7SideData& side = runner.side[index];
    return side.pressureDrop + side.restrictionPressureDrop > side.allowedPressureDrop;
  };
  if (too_big(hot)) return too_big(cold) ? Verdict::both_drops_too_big : Verdict::hot_drop_too_big;
  return too_big(cold) ? Verdict::cold_drop_too_big : Verdict::valid;
}

void ReportCandidate(const V7Runner& runner, Verdict verdict) {
  // In the order of Verdict, whose value is the index, so a new verdict needs its text at the same
  // place.
  constexpr const char* verdict_texts[] = {"Valid", "Dp1 big", "Dp2 big", "Dp1&2 big", "Area small", "No solut"};
  const CalcContext& context = runner.context;
  const auto channels = [&](int index) {
    // The mean is a float: adding 0.1 keeps 10.99999 from being shown as 10.
    return std::to_string(int(runner.side[index].channels + 0.1f)) + '\t' + runner.side[index].channel.name + '\t';
  };
  const auto drop = [&](int index) {
    return context.ValueText(Quantity::pressure_drop, runner.side[index].pressureDrop);
  };
  const std::string plate = context.sink->PlateText(runner.entry.name.c_str(), runner.entry.altName.c_str());
  const std::string margin = given(runner.areaMargin) ? fixed_text(100 * runner.areaMargin, 1) : "**";
  const std::string line = std::to_string(runner.units) + ' ' + plate + ' ' + channels(hot) + channels(cold) +
                           "dp=" + drop(hot) + '/' + drop(cold) + "\tOsurf" + margin + '\t' +
                           verdict_texts[static_cast<int>(verdict)];
  context.sink->ShowText(line.c_str());
}

}  // namespace hxplate
