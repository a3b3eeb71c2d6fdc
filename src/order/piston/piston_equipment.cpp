/*
 * Selects the control or converter, drive parts, interstage cooler and oil separator of a
 * reciprocating unit. Codes are returned to the caller or added directly as order lines; a blank
 * code stands for no line. The choices come from the order's options and the plant head, which the
 * helpers read through shared references, together with the unit's own record. Several helpers
 * refuse the order and still return, so their callers have to cope with a blank or out-of-range
 * result.
 */
#include "order/piston/piston_equipment.h"

#include <algorithm>

#include "exchanger/catalogue/type_tables.h"
#include "models/type_codes.h"
#include "order/input/header_items.h"
#include "order/input/reasons.h"
#include "order/items/order_lines.h"
#include "order/items/unit_types.h"
#include "order/piston/piston_compressor_codes.h"
#include "records/oil_equipment_results.h"
#include "records/unit_order_link.h"

namespace order {

namespace {

using records::Interstage;

const auto& options = records::order_input.options;
const auto& plant = records::unit_definition.head;

std::string gauge_code(const OrderedUnit& unit) {
  // The larger gauge panel has the lower number of its pair. A single-stage unit on R717 with oil
  // cooling 1 gets 402, and with oil cooling 3 it gets 401.
  const bool larger = unit.compressor.is_compound() || options.oil_cooling_choice[unit.stage] >= 3;
  const std::string option = option_code('A', (unit.on_ammonia() ? 401 : 403) + (larger ? 0 : 1));
  // All VLN sizes share one gauge panel code, so the size is replaced by XX.
  return unit.family == "VLN" ? "VLNXX-" + option : unit.code(option);
}

// One row for each compound model and build, with its F number for either kind of refrigerant.
struct CompoundModel {
  std::string_view name;
  Int on_ammonia, on_halocarbon;
  std::string_view largest_vessel;  // blank: any cooler fits
};
// clang-format off
constexpr CompoundModel compound_models[] = {
    {"TVLN28",   101, 111, ""},       {"TVLN38",   102, 112, ""},
    {"TKRD108S", 103, 113, "551600"}, {"TKRD108L", 104, 113, "551600"}, {"TKRD108E", 105, 114, "902000"},
    {"TKRD116S", 106, 115, "902000"}, {"TKRD116L", 107, 115, "902000"}, {"TKRD116E", 108, 115, "902000"},
};
// clang-format on

/// The number of its F code, or 0.
Int closed_cooler_number(const OrderedUnit& unit, const records::ExchangerEntry& cooler) {
  const auto model = std::ranges::find(compound_models, unit.model().append(unit.variant), &CompoundModel::name);
  if (model == std::end(compound_models)) return 0;
  const bool takes_any = model->largest_vessel.empty();
  // Model numbers are compared as text, which follows their size only while they have equal
  // length. A vessel "902000" fits TKRD108E, but gives 0 for TKRD108S, whose limit is "551600".
  if (unit.on_ammonia() && cooler.type_code == exchanger::types::interstage_vessel) {
    return takes_any || cooler.model.view() <= model->largest_vessel ? model->on_ammonia : 0;
  }
  // A TVLN takes any cooler on a halocarbon, a TKRD just the exchanger type. R717 with something
  // other than a vessel also arrives here and ends with 0.
  const bool fits = takes_any || cooler.type_code == exchanger::types::interstage_exchanger;
  return on_usual_halocarbon(unit) && fits ? model->on_halocarbon : 0;
}

// --- Oil separators S1 to S12; 0 = none ---

/// Asked only where the separator depends on it.
Int chosen_variant(const OrderedUnit& unit) {
  const Int variant = options.oil_separator_choice[unit.stage];
  // The bad value is still returned after the refusal, so callers must give a result for numbers
  // outside 1 to 3.
  if (variant < 1 || variant > 3) refuse(364, {Reason::cooling_selection});
  return variant;
}

// Sizes and builds with a fixed separator are settled before the choice is read, so a wrong choice
// there doesn't refuse the order.
Int krd_separator(const OrderedUnit& unit) {
  const Real evaporating = unit.record.evaporating_temperature;
  const bool long_stroke = unit.variant == length::extra_long;
  // The speed is in 1/s, so the limit of 25 is 1500 rpm, and exactly 1500 rpm is not fast.
  const bool fast_r22 =
      unit.variant == length::short_build && unit.record.shaft_speed > 25 && unit.refrigerant() == records::medium::r22;
  if (unit.size == "104") return 1;
  // The limits differ in whether they include their own value: size 106 in the extra long build
  // changes above 15, size 116 already at 0.
  if (unit.size == "106") return long_stroke && evaporating > 15 ? 9 : 1;
  if (unit.size == "116") return fast_r22 || (long_stroke && evaporating >= 0) ? 5 : 1;
  if (unit.size == "108" && long_stroke) return evaporating > 5 ? 9 : 1;
  if (unit.size == "108" && fast_r22) return 9;
  // Size 108 in the other builds and sizes such as 112 get here. Choice 2 has no listed separator
  // and gives no line.
  const Int variant = chosen_variant(unit);
  if (variant == 1) return long_stroke && evaporating > 10 ? 5 : 1;
  return variant == 3 ? 10 : 0;
}

Int compound_separator(const OrderedUnit& unit, std::string_view chosen) {
  if (unit.family == "TKRD" && !unit.on_ammonia()) return 0;
  // This model goes by the designation of the selected separator and never reads the variant.
  if (unit.model() == "TKRD108") return chosen == "TRZN 2106D/3206D" ? 7 : 0;
  const Int variant = chosen_variant(unit);
  if (variant != 1 && variant != 2) return 0;
  // Choices 1 and 2 become 7 and 8 on R717 unless the unit is a booster; otherwise they stay 1 and
  // 2.
  return unit.on_ammonia() && plant.interstage_kind != Interstage::booster ? 6 + variant : variant;
}

Int separator_number(const OrderedUnit& unit) {
  const auto chosen = records::oil_equipment_results.separator[unit.stage].designation.view();
  if (unit.compressor.is_compound()) return compound_separator(unit, chosen);
  if (unit.family == "KRD") return krd_separator(unit);
  if (unit.family == "VLN") {
    // Read before the refrigerant is looked at, so a VLN with an invalid choice is refused on any
    // refrigerant. The separator is then picked as for choice 2.
    const bool first = chosen_variant(unit) == 1;
    if (!unit.on_ammonia()) return first ? 3 : 4;
    return !first ? 2 : chosen == "TRZN 3206D" ? 6 : 1;
  }
  // Heat pumps remain. Without R717 a GZE gets 11 at any temperature, while a GZA gets 11 below
  // -15 and 12 from there up.
  if (unit.on_ammonia()) return 5;
  return unit.family == "GZE" || unit.record.evaporating_temperature < -15 ? 11 : 12;
}

}  // namespace

std::string find_control_code(const OrderedUnit& unit) {
  if (is_one_of(unit.type, {unit_type::gza, unit_type::gze})) return "";
  // The converter takes the place of the panel, so the capacity control text is not read for these
  // units.
  if (is_one_of(unit.type, {unit_type::converter_vln, unit_type::converter_krd})) return find_converter_code(unit);
  const auto choice = chosen_text(header_item::capacity_control, unit.stage);
  if (is_one_of(choice, {control::third_generation, control::second_generation})) return unit.code("D101");
  if (choice == control::second_generation_r) return unit.code("D102");
  if (choice == control::gauge) return gauge_code(unit);
  // No control is a valid choice and gives a blank code without a refusal.
  if (choice != control::none) refuse(1894, {Reason::unknown_choice});
  return "";
}

std::string find_converter_code(const OrderedUnit& unit) {
  const Int power = unit.rated_power();
  // The rated power must be one of the listed steps exactly; 100 kW is not rounded up to 110 but
  // refused.
  if (std::ranges::count(converter_powers, power) != 0) return unit.model() + "XR-" + option_code('B', power) + "/AC";
  refuse(629, {Reason::electric_panel});
  return "";
}

void add_drive_parts(const OrderedUnit& unit) {
  const auto add = [&](std::string_view part) { add_order_line(unit.code(part), unit.stage); };
  // Extended unloading doesn't depend on the drive, so its line is added before the motor is
  // examined.
  if (unit.record.extended_unload) add("A501");
  // Without a defined motor the order still gets the first of the coupling parts.
  if (!unit.record.motor_defined) {
    add("C101");
  } else if (unit.motor.drive_letter == records::transmission::belt) {
    models::for_each_word("B101 B102 C102 B103 B104 B105", add);
  } else if (unit.motor.drive_letter == records::transmission::direct) {
    models::for_each_word("C101 C102 C103 C104", add);
  } else {
    refuse(1862, {Reason::unknown_choice});
  }
}

std::string find_interstage_cooler_code(const OrderedUnit& unit) {
  const auto& cooler = records::component_definitions.interstage_cooler;
  const bool undefined = cooler.type_code.view().starts_with("not");
  // One cooler is needed for each compressor of the high stage: one cooler with two compressors is
  // refused. A type text starting with "not" skips this test, but the type "none" does not.
  if (!undefined && Int(plant.interstage_cooler_count) != records::unit_order_link.compressors_per_unit.high) {
    refuse(643, {Reason::interstage_cooler_count, Reason::return_to_selection});
    return "";
  }
  if (cooler.type_code == "none") return "";
  const Int direct = unit.on_ammonia() ? 901 : on_usual_halocarbon(unit) ? 902 : 0;
  // Open cooling gives 0 and would be refused below, so the caller must not ask for such units.
  const Int number = plant.interstage_kind == Interstage::booster  ? direct
                     : plant.interstage_kind == Interstage::closed ? closed_cooler_number(unit, cooler)
                                                                   : 0;
  if (number != 0) return unit.code(option_code('F', number));
  refuse(643, {Reason::unit_not_supported, Reason::return_to_selection});
  return "";
}

void add_separator_line(const OrderedUnit& unit) {
  const Int number = separator_number(unit);
  if (number == 0) return;
  // Piston types above 10 are 11 and 12, the VLN and KRD with converter. Separator 5 becomes B
  // number 205.
  const std::string converter = unit.type > unit_type::converter_nrv ? "R" : "";
  add_order_line(unit.model().append(unit.variant) + converter + "-" + option_code('B', 200 + number), unit.stage);
}

}  // namespace order
