/*
 * Decides what kind of unit the records describe for each stage, and whether such a unit can be
 * ordered. Classification starts from the compressor family of each stage and then lets a package,
 * recognised by the type codes of its exchangers, replace the code of the high stage. The check
 * builds its own view of the unit, branches on the type and answers with a reason, so a stage has
 * to be classified before it is checked. A last query compares the two stages, to find choices
 * that would be lost if one unit were ordered alone.
 */
#include "order/items/unit_types.h"

#include <algorithm>

#include "exchanger/catalogue/type_tables.h"
#include "order/input/header_items.h"
#include "order/items/ordered_unit.h"
#include "records/exchanger_results.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"

namespace order {

namespace {

namespace medium = records::medium;
namespace types = exchanger::types;
using namespace unit_type;

const auto& exchangers = records::component_definitions.exchanger;

// A family whose two type numbers are equal keeps its type when it has a converter. Code that
// tells converter units by type therefore doesn't see the converter of a TVLN, TKRD, GZA or GZE.
struct Family {
  std::string_view code;
  Int type, with_converter;
  bool high_stage_only = false;
};
constexpr Family families[] = {{"NRV", nrv, converter_nrv},
                               {"VLN", vln, converter_vln},
                               {"KRD", krd, converter_krd},
                               {"TVLN", tvln, tvln, true},
                               {"TKRD", tkrd, tkrd, true},
                               {"GZA", gza, gza},
                               {"GZE", gze, gze}};

// An unlisted family gives `none`, and so does TVLN or TKRD in the low stage. A VLN gives 2
// without a converter and 11 with one.
Int compressor_type(const OrderedUnit& unit) {
  const auto family = std::ranges::find(families, unit.family, &Family::code);
  if (family == std::end(families) || (family->high_stage_only && unit.stage == Stage::low)) return none;
  return unit.compressor.has_converter() ? family->with_converter : family->type;
}

// Size 34 is left out here, although `check_piston` accepts it as a plain compressor.
bool is_yrn_vln(const OrderedUnit& unit) {
  return unit.family == "VLN" && is_one_of(unit.size, {"24", "26", "28", "36", "38"});
}
bool is_yrn_krd(const OrderedUnit& unit) {
  return unit.family == "KRD" && is_one_of(unit.size, {"106", "108"}) && unit.variant == length::short_build;
}

/// The package that the compressor forms with the exchangers, or `none`.
Int package_type(const OrderedUnit& unit) {
  // The tests below run from the most specific pair of exchangers to the GLC plates, and the first
  // match wins. A pair that matches with the wrong compressor falls through to the later tests.
  const auto evaporator = exchangers.evaporator.type_code.view(), condenser = exchangers.condenser.type_code.view();
  const bool is_krd = unit.family == "KRD", is_nrv = unit.family == "NRV";
  const bool first = evaporator == types::glacorin_evaporator, second = evaporator == types::second_glacorin_evaporator;
  // This condenser goes with either evaporator. The pair below must match: first with first, or
  // second with second.
  if (condenser == types::lp_glacorin_condenser && (first || second)) {
    if (is_krd) return lp_glacorin;
    if (is_nrv && unit.size == "109") return screw_lp_glacorin;
  }
  if ((first && condenser == types::glacorin_condenser) || (second && condenser == types::second_glacorin_condenser)) {
    if (is_krd) return glacorin;
    if (is_nrv && is_converter_size(unit.size)) return screw_glacorin;
  }
  // The condenser alone marks this package; the evaporator is not looked at.
  const bool has_yrn_condenser = is_one_of(condenser, {types::yrn_condenser, types::second_yrn_condenser});
  if (has_yrn_condenser && (is_yrn_vln(unit) || is_yrn_krd(unit))) return yrn;
  const bool has_meqt_plates = evaporator == types::meqt_evaporator && condenser == types::meqt_condenser;
  if (has_meqt_plates && is_one_of(unit.family, {"GZA", "GZE"})) return meqt;
  if (exchangers.ice_machine.type_code.view().starts_with('I')) return ice_machine;
  // From here on both exchangers are GLC plates, and the compressor decides. An NRV needs
  // evaporator model SW315 for type 20 or SW480 for type 22, while a KRD gets 20 with any model.
  if (evaporator != types::glc_evaporator || condenser != types::glc_condenser) return none;
  if (unit.family == "VLN") return glc_with_vln;
  if (is_krd || (is_nrv && exchangers.evaporator.model == "SW315")) return glc;
  return is_nrv && exchangers.evaporator.model == "SW480" ? large_glc : none;
}

Reason supported_if(bool supported) {
  return supported ? Reason::none : Reason::not_supported;
}

/// For models that are not sold with a converter.
Reason without_converter(const OrderedUnit& unit, bool supported = true) {
  // The converter is reported first, even if the refrigerant or size would be refused too.
  return unit.compressor.has_converter() ? Reason::converter_not_supported : supported_if(supported);
}

Reason check_piston(const OrderedUnit& unit) {
  const bool usual = is_one_of(unit.refrigerant(),
                               {medium::r22, medium::r134a, medium::r404a, medium::r407c, medium::r507, medium::r717});
  // These VLN sizes are refused with a converter. Sizes 24, 26 and 28 on the next line may have
  // one.
  if (unit.family == "VLN" && is_one_of(unit.size, {"34", "36", "38"})) return without_converter(unit, usual);
  if (unit.family == "VLN") return supported_if(usual && is_one_of(unit.size, {"24", "26", "28"}));
  if (unit.family == "TVLN") return without_converter(unit, usual && is_one_of(unit.size, {"28", "38"}));
  if (is_one_of(unit.family, {"KRD", "TKRD"})) {
    return supported_if(usual && is_one_of(unit.size, {"104", "106", "108", "112", "116"}));
  }
  // GZA and GZE are what remains. They have their own refrigerants, R717 and R744, so `usual`
  // plays no part.
  if (!is_one_of(unit.size, {"104", "106", "108", "24", "26", "28"})) return Reason::not_supported;
  return without_converter(unit, is_one_of(unit.refrigerant(), {medium::r717, medium::r744}));
}

Reason check_screw(const OrderedUnit& unit) {
  if (is_converter_size(unit.size) || is_one_of(unit.size, {"128", "163"})) {
    // On R717 these sizes pass with or without a converter. Other refrigerants must be among the
    // three listed and go without one.
    if (unit.on_ammonia()) return Reason::none;
    return without_converter(unit, is_one_of(unit.refrigerant(), {medium::r22, medium::r134a, medium::r404a}));
  }
  if (unit.size == "110") return unit.variant == length::short_build ? Reason::not_supported : without_converter(unit);
  if (is_one_of(unit.size, {"283", "355"})) return unit.drive == "X" ? Reason::not_supported : without_converter(unit);
  // For the remaining sizes neither refrigerant nor converter is tested here; size 193 with drive
  // E is the one exception.
  return supported_if(is_second_brand_size(unit.size) && !(unit.size == "193" && unit.drive == "E"));
}

// The package kind comes from the plant results, not from the unit type, so types 20 and 22 take
// the same path. Kind `glc_100` must also be marked as a standard package.
Reason check_glc(const OrderedUnit& unit) {
  constexpr Int standard_package = records::unit_kind::glc_100, large_package = records::unit_kind::glc_150;
  const Int package = records::unit_results.plant.unit_kind;
  if (package != standard_package && package != large_package) return Reason::not_supported;
  if (package == standard_package && !records::exchanger_results.package_standard) return Reason::not_supported;
  // Sizes 128 and 163 need R717 and a converter, the reverse of the sizes below, so they are
  // settled before `without_converter` could refuse them.
  if (is_one_of(unit.size, {"128", "163"})) return supported_if(unit.on_ammonia() && unit.compressor.has_converter());
  const bool listed = package == large_package
                          ? unit.on_ammonia() && is_one_of(unit.size, {"233", "283"})
                          : is_one_of(unit.size, {"104", "106", "108", "112", "116", "120", "151", "193"});
  // An unlisted size gives `not_supported` before the converter is looked at. Size 104 in the
  // standard package with a converter gives `converter_not_supported`, whatever its refrigerant.
  return listed ? without_converter(unit, unit.on_ammonia()) : Reason::not_supported;
}

Reason check_yrn(const OrderedUnit& unit) {
  constexpr int condenser_copy = 3;  // loading the condenser leaves its texts here too
  const auto& loaded = records::exchanger_results.definition[condenser_copy];
  const bool krd_fits = is_yrn_krd(unit) && loaded.type_text == types::second_yrn_condenser &&
                        is_one_of(unit.refrigerant(), {medium::r22, medium::r404a, medium::r407c, medium::r507});
  // Both compressor families need the loaded model to equal the model now defined, so a condenser
  // changed since loading is refused. The type and refrigerant tests above bind the KRD alone.
  return supported_if((krd_fits || is_yrn_vln(unit)) && loaded.model_text.view() == exchangers.condenser.model.view());
}

Reason check_ice_machine(const OrderedUnit& unit) {
  // An ice machine is ordered without a compressor; any family in the record refuses it.
  if (!unit.family.empty()) return Reason::not_supported;
  if (!is_one_of(unit.refrigerant(), {medium::r717, medium::r22})) return Reason::refrigerant_not_supported;
  // The model must be one that the compiled table lists for ice machines. The lookup relies on
  // that entry being there.
  const auto machines =
      std::ranges::find(exchanger::compiled_types, types::ice_machine, &exchanger::CompiledType::code);
  return supported_if(std::ranges::count(machines->models, exchangers.ice_machine.model.view()) != 0);
}

/// Accessories, parts and documents: each adds a line.
bool has_additions(Stage stage) {
  // Row 0 means nothing chosen. One nonzero row in any of the three selections is enough.
  const auto& [accessories, parts] = records::unit_order_link.selections[stage];
  const auto is_chosen = [](Int row) { return row != 0; };
  return std::ranges::any_of(accessories, is_chosen) || std::ranges::any_of(parts, is_chosen) ||
         std::ranges::any_of(records::unit_order_link.document_selection[stage], is_chosen);
}

}  // namespace

void classify_unit() {
  auto& codes = records::order_input.options.unit_type_code;
  // Both stages get their compressor type first. The package then replaces the high code alone: a
  // KRD with the first pair of Glacorin exchangers changes from 3 to 30, and the low code stays.
  for (const Stage stage : records::both_stages) codes[stage] = compressor_type(OrderedUnit(stage));
  if (const Int package = package_type(OrderedUnit(Stage::high)); package != none) codes.high = package;
}

// The groups of types don't overlap, so the order of these tests is free. `none` and
// `glc_with_vln` match no group and end as `not_supported`: the latter is recognised but can't be
// ordered.
Reason check_orderable(Stage stage) {
  const OrderedUnit unit(stage);
  if (is_piston(unit.type)) return check_piston(unit);
  if (is_screw(unit.type)) return check_screw(unit);
  if (is_one_of(unit.type, {glc, large_glc})) return check_glc(unit);
  if (is_one_of(unit.type, {glacorin, screw_glacorin, lp_glacorin, screw_lp_glacorin})) {
    const bool listed = is_converter_size(unit.size) || is_one_of(unit.size, {"104", "106", "108", "112", "116"});
    return supported_if(listed && unit.on_ammonia());
  }
  if (unit.type == meqt) return without_converter(unit, unit.refrigerant() == medium::r410a);
  if (unit.type == yrn) return check_yrn(unit);
  return unit.type == ice_machine ? check_ice_machine(unit) : Reason::not_supported;
}

// Additions of this stage count at once, whatever the other unit is. The remaining choices count
// when the other stage's unit could have had them and was left at the usual value.
bool has_choices(Stage stage) {
  if (has_additions(stage)) return true;
  // Forms fill in every field. Of a choice for no unit only that counts which the ordered unit could have had.
  const OrderedUnit ordered(stage == Stage::high ? Stage::low : Stage::high);
  const auto& options = records::order_input.options;
  // Value 1 is the usual variant. With 1 on the ordered stage and 3 on this one the choice is
  // missed; with 2 and 3 it is not, as the ordered stage has a choice of its own.
  const auto is_variant_missed = [&](const records::PerStage<Int>& variant) {
    return variant[ordered.stage] == 1 && variant[stage] > 1;
  };
  const auto is_text_missed = [&](Int item, std::string_view usual) {
    return chosen_text(item, ordered.stage) == usual &&
           !is_one_of(chosen_text(item, stage), {"", "0", "NA", control::none, usual});
  };
  // A bare piston block has no separator, approval or control to choose, so these count for
  // complete units.
  const bool piston = is_piston(ordered.type), complete = !piston || !is_block_order();
  const bool converter = ordered.compressor.has_converter();
  // Such units get no line from the capacity control choice: `find_control_code` answers them
  // before it reads that text.
  const bool has_panel = converter || is_one_of(ordered.type, {gza, gze});
  return (piston && (is_variant_missed(options.oil_cooling_choice) || is_variant_missed(options.top_cooling_choice))) ||
         (piston && complete && is_variant_missed(options.oil_separator_choice)) ||
         (complete && is_text_missed(header_item::approval, "Standard")) ||
         (complete && !has_panel && is_text_missed(header_item::capacity_control, control::second_generation)) ||
         (ordered.size == "163" && !converter && is_text_missed(header_item::volume_control, control::automatic_ratio));
}

}  // namespace order
