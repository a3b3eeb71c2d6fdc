/*
 * Decides whether an item can be rated by running a fixed chain of rules, each of which passes,
 * warns and passes, or refuses with a code and a text. The rules are not mere tests: several
 * repair the shared calculation, filling in counts, withdrawing mixed channels or swapping the
 * welded side, and later rules see the repaired values. The channel pair check and the design
 * temperatures can also be used on their own, and repeating the latter with unchanged temperatures
 * has no effect.
 */
#include "hxplate/entry/configuration_check.h"

#include <algorithm>

#include "hxplate/entry/plate_selection.h"
#include "hxplate/fluids/side_fluid.h"
#include "hxplate/plates/channel_pairs.h"
#include "hxplate/types/number_text.h"
#include "hxplate/types/numeric_helpers.h"

namespace hxplate {

namespace {

// One allowed pair, looked up by `hot`, so two different types need a row for either order. A hot
// type may have several partners, as AH has AE and AL.
struct FacingTypes {
  std::string_view hot, cold;
};

// clang-format off
constexpr FacingTypes facing_types[] = {
    {"HW", "HG"}, {"MW", "MG"}, {"LW", "LG"},
    {"HG", "HW"}, {"MG", "MW"}, {"LG", "LW"},
    {"H", "H"},   {"L", "L"},   {"MH", "ML"},
    {"ML", "MH"}, {"HH", "HH"}, {"LL", "LL"},
    {"SH", "NH"}, {"NH", "SH"}, {"AH", "AE"},
    {"AE", "AH"}, {"E", "E"},   {"AH", "AL"},
    {"N", "N"},   {"SS", "SS"}, {"M", "M"},
    {"WS", "WS"},
};
// clang-format on

void tell(const CalculationObject& calculation, std::string_view text) {
  calculation.Error(text, "PHE thermal config");
}

bool pack_is_given(const CalcContext& context) {
  return context.calcType == calc_type::performance || context.calcType == calc_type::rating;
}

bool pack_is_sought(const CalcContext& context) {
  return context.calcType == calc_type::design || context.calcType == calc_type::flow_optimization;
}

// Design, flow optimization and performance need the margin as input. For other types it is
// optional, and a known one switches `marginMode` on.
Finding check_margin(CalculationObject& calculation) {
  Item& item = calculation.item;
  if (pack_is_sought(calculation) || calculation.calcType == calc_type::performance) {
    item.marginMode = false;
    if (!item.margin.known()) return {1, "Margin required!"};
  } else if (item.margin.known()) {
    item.marginMode = true;
    calculation.sink->Notify();
  }
  return {};
}

Finding check_plate_lists(CalculationObject& calculation) {
  const Item& item = calculation.item;
  if (item.available.empty()) return {2, no_plates_text};
  if (item.selected.empty()) return {2, "No selected PHE(s)!"};
  // Clearing the flag makes this a warning given once for each change of the duty.
  if (calculation.duty.inputChanged && item.manualSelection && item.selected.size() > 1) {
    tell(calculation, "Duty has changed! Check selected PHE:s!");
    calculation.duty.inputChanged = false;
  }
  return {};
}

Finding check_fouling(CalculationObject& calculation) {
  return given(calculation.item.fouling) ? Finding{} : Finding{3, "Fouling required!"};
}

Finding complete_counts(CalculationObject& calculation) {
  Item& item = calculation.item;
  const auto complete = [](ShortValue& count, ShortValue otherwise) {
    if (!given(count)) count = otherwise;
  };
  complete(item.optionD, 0);
  complete(item.reducedSide, 0);
  // The two lines complete each other: with a maximum of 3 alone both become 3, with a minimum of
  // 2 alone both become 2. Both missing, or a range turned round such as 5 to 2, falls back to the
  // values of a new `Item`.
  complete(item.minUnits, item.maxUnits);
  complete(item.maxUnits, item.minUnits);
  if (!given(item.minUnits) || item.maxUnits < item.minUnits) item.SetUnits(Item().minUnits, Item().maxUnits);
  for (ItemSide& side : item.sides) {
    complete(side.inletConnections, 1);
    complete(side.outletConnections, 1);
  }
  return {};
}

Finding check_given_plate(CalculationObject& calculation) {
  constexpr int last_material = 101;
  const Item& item = calculation.item;
  if (!pack_is_given(calculation)) return {};
  // `SelectPlates` may change the list that `check_plate_lists` has passed, so its size is tested
  // again below.
  if (!item.selectionDone) SelectPlates(calculation);
  if (item.selected.size() > 1) return {8, "Select one PHE!"};
  // The empty text keeps `ThermalConfigCheck` from sending a message, while the code still
  // refuses.
  if (item.selected.empty()) return {20, ""};
  if (item.selected[0].code < 0 || item.selected[0].code > last_material) return {101, "Select Plate material!"};
  return {};
}

Finding check_given_grouping(CalculationObject& calculation) {
  const Item& item = calculation.item;
  const auto stated = [](const ChannelGroup& group) { return group.channels >= 1 && !group.channelType.empty(); };
  // The second group counts only with mixed grouping; otherwise it may stay empty. The first
  // section alone is looked at.
  const auto complete = [&](const ItemSide& side) {
    const PassSection& section = side.passes.sections[0];
    return item.groupingMode != Grouping::not_valid && section.passes >= 1 && stated(section.groups[0]) &&
           (item.groupingMode != Grouping::mixed || stated(section.groups[1]));
  };
  if (!pack_is_given(calculation) || std::ranges::all_of(item.sides, complete)) return {};
  return {6, "Grouping not correct!"};
}

Finding check_design_temperatures(CalculationObject& calculation) {
  derive_design_temperatures(calculation);
  // Half a kelvin of tolerance: for a highest temperature of 100 a fixed design value of 99.6
  // passes and 99.4 brings the warning. Derived values are not marked `given` and so are not
  // compared.
  const auto too_low = [&](int side) {
    const QualifiedValue design = calculation.item.sides[side].designTemperature;
    return design.given && design.value < calculation.duty.Side(side).MaxTemperature() - 0.5f;
  };
  if (std::ranges::any_of(both_sides, too_low))
    tell(calculation, "Design Temperature is less than maximum temperature!");
  return {};
}

// A stated mixed grouping cannot be changed for the user and is refused. While the pack is still
// sought, withdrawing the permission is enough, and the check goes on with a warning.
Finding forbid_mixed_channels(CalculationObject& calculation, const char* text) {
  Item& item = calculation.item;
  if (!pack_is_sought(calculation)) return item.groupingMode == Grouping::mixed ? Finding{8, text} : Finding{};
  if (item.mixedAllowed) {
    item.mixedAllowed = false;
    tell(calculation, text);
    calculation.sink->Notify();
  }
  return {};
}

Finding check_non_newtonian(CalculationObject& calculation) {
  const Duty& duty = calculation.duty;
  if (duty.Side(hot).fluid->newtonian && duty.Side(cold).fluid->newtonian) return {};
  return forbid_mixed_channels(calculation, "Mixed channels not allowed for NonNewtonian fluids!");
}

Finding check_steam(CalculationObject& calculation) {
  const Duty& duty = calculation.duty;
  if (!duty.Side(hot).fluid->codeZero && !duty.Side(cold).fluid->codeZero) return {};
  return forbid_mixed_channels(calculation, "Mixed channels not allowed for Steam!");
}

// Two flags that are equal mean that both sides claim the role or neither does; exactly one side
// has to have it. `follow_welded_channels` can later swap the welded flags because of this.
Finding check_side_roles(CalculationObject& calculation) {
  const auto& [first, second] = calculation.item.sides;
  if (first.biggestConnections == second.biggestConnections)
    return {9, "Biggest connections not set! Check application!"};
  if (first.welded == second.welded) return {10, "Welded side not set! Check application!"};
  if (first.biggestGap == second.biggestGap) return {11, "Biggest gap not set! Check application!"};
  for (const ItemSide& side : calculation.item.sides)
    if (given(side.maxPortVelocity) && side.maxPortVelocity <= 0) return {100, "Max port velocity not valid!"};
  return {};
}

void follow_welded_channels(CalculationObject& calculation, const ChannelGroup& hot_group,
                            const ChannelGroup& cold_group) {
  auto& sides = calculation.item.sides;
  // With the hot side marked as welded, gasketed hot channels or welded cold ones contradict the
  // mark; with the cold side marked, the reverse holds.
  const bool contradicts =
      sides[hot].welded ? hot_group.gasketed() || cold_group.welded() : hot_group.welded() || cold_group.gasketed();
  if (!contradicts) return;
  // Looked up once a contradiction is found. Plates of other kinds, and names without an entry,
  // keep the marks as they are.
  const std::optional<Plate> plate = calculation.limits.FindName(calculation.item.selected[0].full_name());
  if (!plate || (plate->kind != PlateKind::semi_welded && plate->kind != PlateKind::modular)) return;
  tell(calculation, "Given channels are different from given welded side! Calculator changes it!");
  // A swap keeps exactly one side welded, as `check_side_roles` has made sure before.
  std::swap(sides[hot].welded, sides[cold].welded);
  calculation.sink->Notify();
}

Finding check_channel_types(CalculationObject& calculation) {
  const auto& sides = calculation.item.sides;
  for (const int section : {0, 1}) {
    for (const int group : {0, 1}) {
      const ChannelGroup& hot_group = sides[hot].passes.sections[section].groups[group];
      const ChannelGroup& cold_group = sides[cold].passes.sections[section].groups[group];
      // A group without a type on either side passes, so unused sections need no special case.
      const std::string fault = ChannelPairCheck(hot_group.channelType, cold_group.channelType);
      if (!fault.empty()) return {12, fault};
      follow_welded_channels(calculation, hot_group, cold_group);
    }
  }
  return {};
}

Finding check_flow_optimization(CalculationObject& calculation) {
  const Item& item = calculation.item;
  if (calculation.calcType == calc_type::flow_optimization && !item.manualSelection && item.selected.size() > 1) {
    tell(calculation,
         "Plate selection is not reliable for FLOW OPTIMIZATION! "
         "Check selected PHE:s if flow rate not aprox. equal on both sides!");
  }
  return {};
}

Finding check_nucleate_multiplier(CalculationObject& calculation) {
  if (InRange(calculation.item.nucleateMultiplier, 0, 1, true)) return {};
  return {13, "Mixture nucleate boiling multiplier has to be in range 0. - 1.!"};
}

Finding check_allowed_drops(CalculationObject& calculation) {
  for (const DutySide& side : calculation.duty.sides) {
    for (const QualifiedValue& pressure :
         {side.saturationPressure, side.inletPressure, side.outletSaturationPressure, side.outletPressure}) {
      // One per cent of reserve: a drop of 50 kPa needs a pressure of at least 50.5 kPa. Pressures
      // that are not known are passed over.
      if (pressure.known() && 1.01f * side.allowedPressureDrop.value > pressure.value)
        return {15, "Too big pressure drop compared too given pessure!"};
    }
  }
  return {};
}

Finding check_mixed_passes(CalculationObject& calculation) {
  const Item& item = calculation.item;
  const ShortValue first = item.sides[hot].passes.sections[0].passes;
  const ShortValue second = item.sides[cold].passes.sections[0].passes;
  // `check_non_newtonian` and `check_steam` may have withdrawn `mixedAllowed` by now; then unequal
  // passes are accepted.
  if (!item.mixedAllowed || !given(first) || !given(second) || first == second) return {};
  return {18, "Equal number of passes when Mixed is allowed!"};
}

Finding check_connections(CalculationObject& calculation) {
  // `complete_counts` has set missing counts to 1, so a refusal comes from a stated count of 0 or
  // less.
  const auto lacks_one = [](const ItemSide& side) { return side.inletConnections < 1 || side.outletConnections < 1; };
  if (std::ranges::none_of(calculation.item.sides, lacks_one)) return {};
  return {21, "At least one inlet and one outlet connection required!"};
}

/// The channel model would put all channels of a side into one pass.
Finding check_channel_model(CalculationObject& calculation) {
  const auto has_passes = [](const ItemSide& side) { return side.passes.PassTotal() > 1; };
  if (!calculation.settings.calculationFlag || std::ranges::none_of(calculation.item.sides, has_passes)) return {};
  return {22, "More than one pass not possible with V7Calc!"};
}

// In this order: the later rules rely on the earlier ones.
constexpr Finding (*rules[])(CalculationObject&) = {
    check_margin,
    check_plate_lists,
    check_fouling,
    complete_counts,
    check_given_plate,
    check_given_grouping,
    check_design_temperatures,
    check_non_newtonian,
    check_steam,
    check_side_roles,
    check_channel_types,
    check_flow_optimization,
    check_nucleate_multiplier,
    check_allowed_drops,
    check_mixed_passes,
    check_connections,
    check_channel_model,
};

}  // namespace

int ThermalConfigCheck(CalculationObject& calculation) {
  for (const auto rule : rules) {
    const Finding refusal = rule(calculation);
    // A rule that merely warns has already spoken through `tell` and returns an empty finding, so
    // the loop goes on.
    if (!refusal.text.empty()) tell(calculation, refusal.text);
    if (refusal) return refusal.code;
  }
  return 0;
}

std::string ChannelPairCheck(std::string_view hot_type, std::string_view cold_type) {
  const std::string first = TrimRight(hot_type), second = TrimRight(cold_type);
  if (first.empty() || second.empty()) return {};
  std::vector<std::string> partners;
  for (const FacingTypes& pair : facing_types)
    if (pair.hot == first) partners.emplace_back(pair.cold);

  if (std::ranges::count(partners, second) > 0) return {};
  if (partners.empty())
    return ChannelTypeUnknown(first) ? ""
                                     : "Could not find Channel type! Please report it to the plate maker's support.";
  std::string text = "Not valid combination of channel types!";
  // The text names the right pair only if there is just one: H against L yields "H/H is correct.
  // Not H/L.", while AH against N gets the general sentence alone.
  if (partners.size() == 1) text += first + "/" + partners[0] + " is correct. Not " + first + "/" + second + ".";
  return text;
}

void derive_design_temperatures(CalculationObject& calculation) {
  bool changed = false;
  for (const int side : both_sides) {
    QualifiedValue& design = calculation.item.sides[side].designTemperature;
    const FloatValue highest = calculation.duty.Side(side).MaxTemperature();
    // A value that the user has fixed is kept, and without a known highest temperature there is
    // nothing to derive from.
    if (!given(highest) || design.given) continue;
    const float rounded = RoundToStep(highest, 5, Rounding::up);
    // A highest value of 91.2 gives 95. If 95 already stands there, nothing counts as changed, the
    // result stays valid and a second call in one run has no effect.
    if (std::abs(design.value - rounded) <= 0.1f) continue;
    design.value = rounded;
    changed = true;
  }
  if (!changed) return;
  calculation.item.resultValid = false;
  calculation.sink->Notify();
}

}  // namespace hxplate
