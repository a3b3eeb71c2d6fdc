/*
 * Compares a finished design with rules of thumb for evaporators and condensers and appends a
 * warning text where a rule is broken. The single public function runs the checks in a fixed
 * order, which is also the order of the texts. The checks read pressure drops, velocities, wall
 * temperatures and the plate count from the result block, so these must have been stored before.
 * The one value that this code writes back to the runner is the refrigerant correction.
 */
#include "hxplate/design/refrigeration_notes.h"

#include <algorithm>
#include <cmath>

#include "hxplate/types/number_text.h"
#include "hxplate/zones/pack.h"

namespace hxplate {
namespace {

bool carries_refrigerant(const V7SideData& side) {
  return side.stream.carries_refrigerant();
}

bool carries_liquid(const V7SideData& side) {
  return side.stream.phaseCode == phase_code::all_liquid;
}

/// The one side with a refrigerant; null with none or two.
const V7SideData* refrigerant_side(const V7Runner& runner) {
  // Equal answers mean none or both. Past this line exactly one side carries a refrigerant, so
  // asking the hot side alone is enough to pick it.
  if (carries_refrigerant(runner.side[hot]) == carries_refrigerant(runner.side[cold])) return nullptr;
  return &runner.side[carries_refrigerant(runner.side[hot]) ? hot : cold];
}

const ChannelGroup& first_group(const V7SideData& side) {
  return side.result.passes.sections[0].groups[0];
}

bool is_brazed(const Plate& plate) {
  // This kind counts as brazed in one size only; the tolerance is there because the dimension is a
  // float.
  if (plate.kind == PlateKind::brazed_seven) return std::abs(plate.plateDimension - 0.52f) < 0.001f;
  return plate.kind == PlateKind::brazed || plate.kind == PlateKind::brazed_large ||
         plate.kind == PlateKind::brazed_variant;
}

std::string limit_text(const V7Runner& runner, Quantity quantity, double limit) {
  return FormatTextSignificant(runner.context.ValueText(quantity, float(limit)), 6, 3);
}

/// A brazed pack cannot give way to ice: there the refrigerant itself must stay above the freezing point.
bool may_freeze(const V7Runner& runner) {
  const V7SideData& liquid = runner.side[hot];
  const float freezing = liquid.fluid.components.front().freezingTemperature();
  // A fluid without a freezing point gives no warning, and neither does a hot side that is not all
  // liquid.
  if (!carries_liquid(liquid) || !given(freezing)) return false;
  if (is_brazed(runner.plate)) return runner.side[cold].stream.StreamInletTemperature() < freezing;
  // A freezing point of exactly 0 gets half a kelvin of reserve: a wall at 0.3 is then a risk,
  // while with a freezing point of -10 the wall must be below -10.
  return liquid.result.minWallTemperature < freezing + (freezing == 0 ? 0.5f : 0);
}

/// Too little resistance in the channels, and the flow is not shared evenly between them.
void note_small_channel_drops(const V7Runner& runner, Notes& notes) {
  // The limit grows with the plate: a plateDimension of 0.5 asks for at least 20000.
  const double least_of_liquid = 40000.0 * runner.plate.plateDimension;
  const auto too_easy = [&](const V7SideData& side) {
    return carries_liquid(side) && side.result.channelPressureDrop < least_of_liquid;
  };
  // One note serves both sides, so two liquids with too small a drop do not repeat it.
  if (std::ranges::any_of(runner.side, too_easy))
    notes.add("Note : Small channel pressure drop on one phase side (<" +
              limit_text(runner, Quantity::pressure_drop, least_of_liquid) + ")!");

  const V7SideData& boiling = runner.side[cold];
  // Ammonia is recognised by its molar mass and critical temperature, so the fluid's name does not
  // matter.
  const bool ammonia = carries_refrigerant(boiling) && std::abs(boiling.fluid.molarMass(0) - 17.03f) < 0.1f &&
                       std::abs(boiling.fluid.criticalTemperature(0) - 132.3f) < 0.1f;
  const double least_of_ammonia = 5000.0 * runner.plate.plateDimension;
  if (ammonia && boiling.result.channelPressureDrop < least_of_ammonia)
    notes.add("Note : Small channel pressure drop for Ammonia (<" +
              limit_text(runner, Quantity::pressure_drop, least_of_ammonia) + ")");
}

void note_refrigerant_correction(V7Runner& runner, Notes& notes) {
  using Lookup = RefCorrFile::Finding;
  const V7SideData& side = runner.side[runner.corrections.SideIndex()];
  // Only the first group of the first section is looked up, and the plate count comes from the
  // result, which must be stored by now. The factor is kept whatever the finding says.
  const auto [factor, finding] = refrigerant_correction(runner, first_group(side).channelType, runner.result.plates);
  runner.result.refrigerantCorrection = factor;
  notes.add_if(finding == Lookup::unfit_channel_type,
               "Note : This channel type should not be used for refrigeration. Results are unreliable!");
  notes.add_if(finding == Lookup::too_many_plates,
               "Note : Number of plates more than max suggested. Results can be unreliable!");
  notes.add_if(finding == Lookup::no_file, "Note : File REFCORR.BNR could not be found. Results can be unreliable!");
}

void note_connection_velocities(const V7Runner& runner, const V7SideData& side, Notes& notes) {
  for (int end : both_ends) {
    const float x = (end == inlet ? side.stream.inletQuality : side.stream.outletQuality).value;
    const float density = side.stream.profile.mixtureDensity[end_point(end)];
    // With vapour present the limit holds density times velocity squared at 10000: a density of 25
    // allows 20, a density of 4 allows 50. Practically pure liquid has the fixed limit of 6.
    const double limit = x > 0.01f ? 100 / std::sqrt(density) : 6.0;
    if (side.result.endVelocity[end].connection > limit)
      notes.add(std::string("Note : High velocity in ") + (end == inlet ? "inlet" : "outlet") + " conn. on " +
                (side.index == hot ? "hot" : "cold") + " side (>" + limit_text(runner, Quantity::velocity, limit) +
                ")!");
  }
}

/// The share of a side's pressure drop that its ports may take, in percent. More is allowed where the vapour's
/// connections and those of the liquid that faces them are alike in number.
int allowed_port_share(const V7Runner& runner) {
  const V7SideData* refrigerant = refrigerant_side(runner);
  if (!refrigerant) return 10;
  const V7SideData& liquid = runner.side[other_side(refrigerant->index)];
  const bool condenses = refrigerant->index == hot;
  // The liquid's end that lies opposite the vapour connection. Vapour enters a condenser at the
  // hot inlet, where in counter-current flow the liquid leaves; an evaporator's vapour leaves at
  // the cold outlet, where the liquid enters. Cocurrent flow swaps both cases.
  const int facing_end = condenses != runner.duty.coCurrent ? outlet : inlet;
  const int least = condenses ? 20 : 10;
  if (refrigerant->connections(condenses ? inlet : outlet) != liquid.connections(facing_end)) return least;
  // A condenser thus ends at 20, 25 or 30 percent and an evaporator at 10, 15 or 20. The full 10
  // extra need a liquid side whose own two connection counts are equal too.
  return least + (liquid.connections(inlet) == liquid.connections(outlet) ? 10 : 5);
}

void note_port_shares(const V7Runner& runner, Notes& notes) {
  const int percent = allowed_port_share(runner);
  for (const V7SideData& side : runner.side) {
    const double in_ports = side.result.portPressureDrop[inlet] + side.result.portPressureDrop[outlet] -
                            runner.side[cold].restrictionPressureDrop;
    if (in_ports / side.result.totalPressureDrop > percent / 100.0)
      notes.add((side.index == hot ? "Note : High port pressure drop on hot side (>"
                                   : "Note : High velocity in inlet conn. on cold side (>") +
                FormatSignificant(float(percent), 6, 3) + " % of total)!");
  }
}

void note_evaporator_arrangement(const V7Runner& runner, Notes& notes) {
  if (!carries_refrigerant(runner.side[cold])) return;
  const int hot_passes = runner.side[hot].passes, cold_passes = runner.side[cold].passes;
  // The other branch covers flashing as well as expansion.
  if (runner.duty.evaporatorMode == EvaporatorMode::thermosiphon) {
    notes.add_if(!runner.duty.coCurrent, "Note : Cocurrent flow is prefered for thermosiphon!");
    notes.add_if(cold_passes > 1, "Note : Not possible with more than 1 pass for boiling side in a thermosiphon!");
  } else {
    notes.add_if(cold_passes > 1 && hot_passes == 1, "Note : No valid pass arrengement for Direct expansion!");
  }
}

/// The outer channels of welded modules are heated from one face only.
void note_end_channels(const V7Runner& runner, const V7SideData& refrigerant, Notes& notes) {
  const DutySide& liquid = *refrigerant.stream.otherSide;
  const double range = std::abs(liquid.inletTemperature.value - liquid.outletTemperature.value);
  const double approach = std::abs(liquid.outletTemperature.value - refrigerant.fluid.dewTemperature);
  // Keeps zero out of the division and the logarithm below, and leaves the correlation unused for
  // differences outside 0.1 to 200 K.
  if (std::min(range, approach) <= 0.1 || std::max(range, approach) >= 200) return;
  // Equal range and approach make the logarithm 0 and u = 5, which gives a need of about 3.47
  // percent.
  const double u = 5 * (std::log10(range / approach) + 1);
  const double needed = std::max(0.0, 1.0526316 * (0.5 - 0.23 * u + 0.158 * u * u));
  // The margins are fractions, the need is in percent: a total margin of 0.02 counts as 2 and
  // would bring the note in the case of 3.47.
  if (needed > 100 * (runner.areaMargin + runner.item.margin_or_zero()))
    notes.add("Note : Extra end channel correction for HJ37E should be > " + FormatDecimals(float(needed), 4, 0) +
              " %!");
}

void note_welded_side(const V7Runner& runner, Notes& notes) {
  const V7SideData* refrigerant = refrigerant_side(runner);
  if (!refrigerant) return;
  const bool modular = runner.plate.kind == PlateKind::modular;
  // A refrigerant in welded channels is where it belongs, so the two notes on its placing are
  // skipped; just the modular plate has its end channels checked.
  if (first_group(*refrigerant).welded()) {
    if (modular) note_end_channels(runner, *refrigerant, notes);
    return;
  }
  notes.add_if(runner.plate.kind == PlateKind::semi_welded, "Note : Two phase side usually on welded side");
  notes.add_if(modular, "Note : Two phase side usually on W-side");
}

}  // namespace

void note_refrigeration_rules(V7Runner& runner, Notes& notes) {
  // The order of these calls is the order in which the user reads the notes. Both sides have their
  // connection velocities checked, with or without a refrigerant.
  notes.add_if(may_freeze(runner), "Note : Freezing risk!");
  note_small_channel_drops(runner, notes);
  note_refrigerant_correction(runner, notes);
  for (const V7SideData& side : runner.side) note_connection_velocities(runner, side, notes);
  note_port_shares(runner, notes);
  note_evaporator_arrangement(runner, notes);
  // A name that begins with "1" is the fluid data's own remark.
  for (const V7SideData& side : runner.side)
    notes.add_if(carries_refrigerant(side) && side.fluid.name.starts_with('1'), "Note : " + side.fluid.name);
  note_welded_side(runner, notes);
}

}  // namespace hxplate
