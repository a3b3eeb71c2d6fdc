/*
 * Applies the user's choices of plates, passes and units to an Item and answers questions that
 * depend on them. The plate setters leave everything as it is when the new list matches the stored
 * one. Changes to passes or units clear resultValid, and the grouping mode is worked out from both
 * sides together.
 */
#include "hxplate/types/item.h"

#include <algorithm>
#include <numbers>

#include "records/plate_materials.h"

namespace hxplate {

namespace {

// Material, thickness, state and the passes within the channel sets are not compared, so an
// offered list that differs only in these counts as the same.
bool same_model(const PlateEntry& a, const PlateEntry& b) {
  return a.index == b.index && a.name == b.name && a.altName == b.altName &&
         std::ranges::equal(a.channelSets, b.channelSets, {}, &ChannelSetEntry::name, &ChannelSetEntry::name);
}

bool same_plate(const PlateEntry& a, const PlateEntry& b) {
  return same_model(a, b) && a.code == b.code && a.value == b.value;
}

/// The materials whose conductivity the user may state.
bool takes_stated_conductivity(int material) {
  constexpr int last_standard = 20, graphite = 100;
  // Codes 21 and -1 qualify, for example, while 20 and 100 do not.
  return material < 0 || (material > last_standard && material != graphite);
}

}  // namespace

void ItemSide::SetPortDiameter(int end, FloatValue diameter) {
  if (end != inlet && end != outlet) return;
  portArea[end] = given(diameter) ? float(std::numbers::pi * diameter * diameter / 4) : not_given;
}

void Item::SetAvailablePlates(const PlateList& plates) {
  if (std::ranges::equal(plates, available, same_model)) return;
  available = plates;
  selectionDone = plates.size() == 1;
  // With several plates the old selection stays in place, but selectionDone marks it as out of
  // date.
  if (!selectionDone) return;
  selected = plates;
  reliable = true;
}

bool Item::SetSelectedPlates(const PlateList& plates) {
  if (std::ranges::equal(plates, selected, same_plate)) return false;
  selected = plates;
  selectionDone = !plates.empty();
  if (selectionDone && manualSelection) reliable = true;
  return true;
}

void Item::SetPasses(const PassConfig& hot_passes, const PassConfig& cold_passes) {
  sides[hot].passes = hot_passes;
  sides[cold].passes = cold_passes;
  // This reads both sides, so it has to follow the two assignments.
  GroupingMode();
  resultValid = false;
}

void Item::SetUnits(ShortValue least, ShortValue most) {
  minUnits = least;
  maxUnits = most;
  resultValid = false;
}

void Item::ResetGrouping(Grouping form) {
  for (ItemSide& side : sides) side.passes.reset_to(form);
  groupingMode = form;
  resultValid = false;
}

Grouping Item::GroupingMode() {
  const Grouping hot_form = sides[hot].passes.grouping(), cold_form = sides[cold].passes.grouping();
  // One side in either form decides for both, and mixed goes before two_sections. Otherwise the
  // hot side's form is taken, whatever the cold side has.
  for (const Grouping form : {Grouping::mixed, Grouping::two_sections})
    if (hot_form == form || cold_form == form) return groupingMode = form;
  return groupingMode = hot_form;
}

float Item::PlateConductivity(int candidate, float celsius) const {
  const int code = selected[candidate].code;
  if (takes_stated_conductivity(code) && given(wallConductivity)) return wallConductivity;
  const records::PlateMaterial material = records::find_plate_material(code);
  // Conductivity is linear in temperature, with the record's value holding at 0 °C.
  return float(material.conductivity + material.slope * celsius);
}

bool Item::flows_upward(int side) const {
  const ShortValue stated = sides[side].flowDirectionInput;
  return stated == 0 || stated == 1 ? stated == 1 : side == cold;
}

}  // namespace hxplate
