/*
 * Composes the option codes of a model from the table row that names it. A row says how many
 * options every unit gets, numbered on from H101 in list A and L101 in list B, and which further
 * ones depend on the equipment. `list_option_codes` passes a unit and gets what fits it, while
 * `all_option_codes` passes none and gets the full lists. `accessory_key` turns an option of list
 * B into a catalogue code.
 */
#include "order/items/option_codes.h"

#include <algorithm>

#include "exchanger/catalogue/type_tables.h"
#include "models/type_codes.h"
#include "order/input/header_items.h"
#include "order/items/unit_types.h"

namespace order {

namespace {

/// What a further option of list B depends on.
enum Need {
  always,
  water_cooler,
  refrigerant_cooler,
  refrigerant_cooling,
  no_variant_r,
  male_s,
  gauge,
  no_gauge,
  no_extended_unload,
  // The order from here to `s_no_booster` must stay: `has` computes variant and condition from the
  // distance to `e`. Each letter has four needs: no condition, on R717, on another refrigerant,
  // and not a booster.
  e,
  e_r717,
  e_other,
  e_no_booster,
  l,
  l_r717,
  l_other,
  l_no_booster,
  s,
  s_r717,
  s_other,
  s_no_booster,
  no_motor,
};

/// `count` options, numbered on from the last ones unless `first` is their own number.
struct Further {
  Need need;
  Int count;
  Int first = 0;
};

// One row of the table. `list_a` and `list_b` count the options that don't depend on equipment,
// and `prefix` goes in front of each code of the group.
struct Group {
  std::string_view models;
  Int list_a, list_b;
  std::vector<Further> further;
  bool sixth_by_refrigerant = false;
  std::string_view prefix = "";
};

// These carry their own numbers, L190 and L191 to L192, and so leave the running number of the
// other options alone.
constexpr Further common = {always, 1, 190}, without_motor = {no_motor, 2, 191};

// clang-format off
const Group groups[] = {
    {"NRV110",        5, 10, {{water_cooler, 3}, {refrigerant_cooler, 1}, {no_variant_r, 1}}},
    {"NRV128 NRV163", 5, 14, {{water_cooler, 4}, {refrigerant_cooler, 1}, {no_variant_r, 1}}},
    {"NRV202",        5, 15, {{water_cooler, 4}, {refrigerant_cooler, 1}, {male_s, 1}}},
    {"NRV120 NRV151 NRV193 NRV233 NRV283", 2, 6,
     {{e, 1}, {e_r717, 1}, {e_other, 1}, {e_no_booster, 1}, {l, 1}, {l_r717, 1}, {l_other, 1}, {l_no_booster, 1},
      {s, 1}, {s_r717, 1}, {s_other, 1}, {s_no_booster, 1}}, false, "X-"},
    {"NRV355",               1, 8, {{refrigerant_cooling, 2}, {e_r717, 1}, {e_other, 1}}, false, "X-"},
    {"NRV109 NRV133 NRV159", 1, 7, {}, false, "X-"},
    {"NRV81 NRV83 NRV85 NRV87 NRV89",       5, 12, {{refrigerant_cooler, 1}}},
    {"VLN24 VLN26 VLN28 VLN34 VLN36 VLN38", 5, 21, {{gauge, 1}, {no_gauge, 3}, common, without_motor}, true},
    {"KRD104 KRD106 KRD108 KRD112 KRD116",  6, 20, {{gauge, 1}, {no_gauge, 3}, {no_extended_unload, 1}, without_motor}},
    {"TVLN28",                              5, 24, {{gauge, 1}, {no_gauge, 2}, common, without_motor}, true},
    {"TKRD108 TKRD116",                     6, 22, {{gauge, 1}, {no_gauge, 1}, common, without_motor}},
    {"GZA24 GZA26 GZA28 GZE104 GZE106 GZE108", 6, 13, {without_motor}},
};
// clang-format on

bool has(const OrderedUnit& unit, Need need) {
  if (need >= e && need <= s_no_booster) {
    const bool conditions[] = {true, unit.on_ammonia(), !unit.on_ammonia(), !unit.is_booster()};
    // For `l_other` the distance is 6: 6 / 4 = 1 picks the letter "L", and 6 % 4 = 2 the condition
    // that the unit isn't on ammonia.
    return unit.variant == std::string_view("ELS").substr((need - e) / 4, 1) && conditions[(need - e) % 4];
  }
  switch (need) {
    case water_cooler:
      return unit.oil_cooler.type_code == exchanger::types::oil_cooler;
    case refrigerant_cooler:
      return unit.oil_cooler.type_code == exchanger::types::refrigerant_oil_cooler;
    case refrigerant_cooling:
      return unit.record.oil_cooling_mode == records::oil_cooling::refrigerant;
    case no_variant_r:
      return unit.variant != "R";
    case male_s:
      return unit.variant == length::short_build && unit.drive == records::drive::male;
    case gauge:
    case no_gauge:
      // `gauge` is met when the gauge is chosen and `no_gauge` when anything else is, so a unit
      // meets exactly one of the two.
      return (chosen_text(header_item::capacity_control, unit.stage) == control::gauge) == (need == gauge);
    case no_extended_unload:
      return !unit.record.extended_unload;
    case no_motor:
      return !unit.record.motor_defined;
    default:
      return true;
  }
}

/// Without a unit every need counts as met.
OptionCodes codes_of(const std::string& model, const OrderedUnit* unit) {
  const auto group = std::ranges::find_if(groups, [&](const Group& g) { return models::holds_word(g.models, model); });
  OptionCodes codes;
  if (group == std::end(groups)) return codes;
  const auto add = [&](std::vector<std::string>& list, char letter, Int first, Int count) {
    for (Int i = 0; i < count; ++i) list.push_back(std::string(group->prefix) + option_code(letter, first + i));
  };
  add(codes.a, 'H', 101, group->list_a);
  // Ammonia gives H106, another refrigerant H107. Without a unit both are listed.
  if (group->sixth_by_refrigerant) add(codes.a, 'H', unit && !unit->on_ammonia() ? 107 : 106, unit ? 1 : 2);
  add(codes.b, 'L', 101, group->list_b);
  Int next = 101 + group->list_b;
  for (const Further& further : group->further) {
    if (!unit || has(*unit, further.need)) add(codes.b, 'L', further.first ? further.first : next, further.count);
    // The number moves on even if the need isn't met, so that an option has the same number on
    // each unit. For NRV110, L111 to L113 belong to the water cooler, and the refrigerant cooler
    // has L114 whether or not those are listed.
    if (!further.first) next += further.count;
  }
  return codes;
}

}  // namespace

OptionCodes list_option_codes(const OrderedUnit& unit) {
  // An ice machine has two fixed options under its own model name instead of the compressor's, and
  // no list A.
  if (unit.type != unit_type::ice_machine) return codes_of(unit.model(), &unit);
  const std::string machine = records::component_definitions.exchanger.ice_machine.model.str();
  return {{}, {machine + "-M001", machine + "-M002"}};
}

OptionCodes all_option_codes(std::string_view family, std::string_view size) {
  return codes_of(std::string(family).append(size), nullptr);
}

std::string accessory_key(std::string_view family, std::string_view size, bool converter, std::string_view option) {
  const std::string model = std::string(family).append(size), code(option);
  // With a converter, VLN28 and L105 give "VLN28XR-L105" instead of "VLN28X-L105". The sizes 109,
  // 133 and 159 go on to the next line even then.
  if (converter && is_one_of(family, {"NRV", "VLN", "KRD"}) && !is_converter_size(size)) return model + "XR-" + code;
  // The options of these sizes bring their own prefix: "NRV120" and "X-L101" make "NRV120X-L101".
  if (is_converter_size(size) || is_second_brand_size(size)) return model + code;
  // The sizes of GZA share one set of codes, such as "GZAXX-L101".
  return family == "GZA" ? "GZAXX-" + code : model + "X-" + code;
}

}  // namespace order
