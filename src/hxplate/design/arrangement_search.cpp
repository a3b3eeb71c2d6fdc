/*
 * Finds the smallest valid pack among the stocked arrangements of a plate. The arrangements are
 * first filtered by the asked balance and channel types; then, from the least number of units
 * upwards, those not ruled out by a rough estimate are put into the runner's sides, rated and
 * judged. The runner is the state these steps share, so a rated candidate overwrites the results
 * of the one before.
 */
#include "hxplate/design/arrangement_search.h"

#include <algorithm>
#include <vector>

#include "hxplate/design/candidate_design.h"
#include "hxplate/design/plate_rules.h"

namespace hxplate {
namespace {

/// A stored arrangement as it is put on the duty's sides.
struct Placement {
  int entry;
  std::array<PassConfig, 2> passes;

  // Channels lie between plates, so there is one plate more: 10 hot and 11 cold channels need 22.
  int plates() const { return passes[hot].ChannelTotal() + passes[cold].ChannelTotal() + 1; }
};

bool is_balanced_as_asked(const Item& item, const Placement& placement) {
  const int more_on_hot = placement.passes[hot].ChannelTotal() - placement.passes[cold].ChannelTotal();
  switch (item.optionD) {
    case arrangement_mode::equal:
      return more_on_hot == 0;
    case arrangement_mode::hot_has_more:
      return more_on_hot == 1;
    case arrangement_mode::cold_has_more:
      return more_on_hot == -1;
    default:
      return true;
  }
}

bool has_stated_types(const PassConfig& stated, const PassConfig& offered) {
  const auto fits = [](const ChannelGroup& a, const ChannelGroup& b) {
    return a.channelType.empty() || a.channelType == b.channelType;
  };
  // Sections and groups must also agree in number, since ranges::equal is false for unequal
  // lengths. An empty stated type fits whatever is offered, and channel counts are not compared.
  return std::ranges::equal(stated.sections, offered.sections, [&](const PassSection& a, const PassSection& b) {
    return std::ranges::equal(a.groups, b.groups, fits);
  });
}

std::vector<Placement> admissible_placements(const V7Runner& runner) {
  const Item& item = runner.item;
  std::vector<Placement> placements;
  for (int entry = 0; entry < std::ssize(runner.entry.channelSets); ++entry) {
    const auto& [first, second] = runner.entry.channelSets[entry].sides;
    placements.push_back({entry, {first.passes, second.passes}});
    // A symmetrical set turned round is the same pack and would be rated twice.
    if (first.passes != second.passes) placements.push_back({entry, {second.passes, first.passes}});
  }
  std::erase_if(placements, [&](const Placement& placement) {
    return !is_balanced_as_asked(item, placement) || !has_stated_types(item.sides[hot].passes, placement.passes[hot]) ||
           !has_stated_types(item.sides[cold].passes, placement.passes[cold]);
  });
  return placements;
}

double rough_temperature_difference(const Duty& duty) {
  if (duty.itemValue.known()) return duty.itemValue.value;
  double difference = 0;
  for (const DutySide& stream : duty.sides) {
    if (!stream.inletTemperature.known() || !stream.outletTemperature.known()) return 10;
    // Adds up to the mean of the first side less that of the other: 12 to 7 against 2 to 2 gives
    // 9.5 - 2 = 7.5.
    difference += (stream.inletTemperature.value + stream.outletTemperature.value) / (stream.IsFirstSide() ? 2 : -2);
  }
  return difference;
}

/// Too small even with a coefficient that no plate reaches.
bool is_hopeless(const V7Runner& runner, const Placement& placement) {
  constexpr double best_coefficient = 7000;  // W/(m² K)
  const PassConfig& first = runner.entry.channelSets[placement.entry].sides[0].passes;
  const ChannelData* channel = runner.plate.ReadChannelData(first.sections[0].groups[0].channelType);
  // Without data nothing can be ruled out, so the rating decides.
  if (!channel) return false;
  const double area = runner.result.units * placement.plates() * channel->plateArea;
  // 20 plates of 0.05 m² in one unit at 10 K reach 70 kW at most, so a duty of 80 kW is skipped
  // without a rating.
  return best_coefficient * area * rough_temperature_difference(runner.duty) <= runner.duty.heatLoad.value;
}

void put_in_place(V7Runner& runner, const Placement& placement) {
  for (V7SideData& side : runner.side) side.result.passes = placement.passes[side.index];
}

}  // namespace

int SearchArrangements(V7Runner& runner) {
  runner.entry.state = no_count;
  const std::vector<Placement> placements = admissible_placements(runner);
  const Placement* best = nullptr;
  for (int units = runner.item.minUnits; units <= runner.item.maxUnits && !best; ++units) {
    runner.result.units = units;
    for (const Placement& placement : placements) {
      if ((best && placement.plates() > best->plates()) || is_hopeless(runner, placement)) continue;
      put_in_place(runner, placement);
      const int status = DesignCandidate(runner);
      if (status == design_status::aborted) return status;
      // ClassifyDesign compares with 0: a margin of 0.15 with 0.10 required leaves 0.05.
      if (given(runner.areaMargin)) runner.areaMargin -= runner.item.margin_or_zero();
      const Verdict verdict = ClassifyDesign(runner, status);
      ReportCandidate(runner, verdict);
      if (verdict == Verdict::valid && (!best || placement.plates() < best->plates())) best = &placement;
    }
  }
  if (!best) return design_status::no_pack_found;
  // Puts back the arrangement alone; the areas and drops in the runner are still those of the
  // candidate rated last.
  put_in_place(runner, *best);
  runner.entry.state = best->entry;
  return design_status::designed;
}

}  // namespace hxplate
