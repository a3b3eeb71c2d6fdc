/*
 * Adds the oil cooling and economizer lines of a screw compressor. Plate-and-shell coolers are
 * found through a table of sizes, coolants and models, while the other coolers and the economizers
 * are numbered by their place in ordered lists. Codes built from those tables are looked up in the
 * item database before they become lines, and a code it doesn't hold refuses the order. The order
 * of the lists is therefore part of the codes.
 */
#include "order/screw/screw_oil_coolers.h"

#include <algorithm>

#include "base/text.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/positions.h"
#include "order/input/reasons.h"
#include "order/items/order_lines.h"
#include "records/unit_results.h"

namespace order {

namespace {

namespace oil_cooling = records::oil_cooling;
namespace types = exchanger::types;

// --- The second brand's plate-and-shell coolers ---

constexpr std::string_view plate_and_shell_models[] = {"3034", "3066", "3066", "3066", "3116", "3146",
                                                       "4120", "4222", "3146", "3146", "4222"};
constexpr std::string_view valve_of_355 = "20-C";  // the one injection valve that this size is sold with

// With `both`, the two stages have different codes; with `same_code`, the low stage uses that of
// the high stage. A `low_only` row is passed over for the high stage, whereas a `high_only` row is
// still found for the low stage and then refused.
enum Stages { both, high_only, low_only, same_code };
enum Coolants { water, refrigerant, either };

// One row is one code. The model numbers are places in `plate_and_shell_models`, where a name may
// occur more than once, so coolant and stage are needed to tell some rows apart.
struct Cell {
  std::string_view size;
  Coolants coolant;
  std::vector<Int> models;  // from 1; they share the code of the first
  Stages stages;
};
// clang-format off
const Cell cells[] = {
    {"120", water, {1}, both},         {"120", refrigerant, {3, 1}, both},
    {"151", either, {3, 2}, both},     {"151", either, {1}, both},
    {"193", either, {1}, both},        {"193", either, {2}, high_only},
    {"233", either, {1}, low_only},    {"233", either, {2}, high_only},      {"233", either, {5}, high_only},
    {"233", either, {9}, high_only},
    {"283", either, {1, 4}, low_only}, {"283", either, {5}, high_only},      {"283", water, {6}, high_only},
    {"283", refrigerant, {10}, high_only}, {"283", either, {7}, high_only},  {"283", either, {8}, high_only},
    {"355", either, {2}, same_code},   {"355", either, {10}, same_code},     {"355", either, {11}, same_code},
};
// clang-format on

std::string_view chosen_model(const OrderedUnit& unit) {
  // The model is read from the exchanger result at this stage's oil cooler position, while the
  // type is checked on the unit's own entry.
  return exchanger::result_of(exchanger::oil_cooler_position(unit.stage)).model_text.view();
}

const Cell* find_cell(const OrderedUnit& unit) {
  // Every mode other than water counts as refrigerant here; the caller has already dealt with
  // injection.
  const Coolants coolant = unit.record.oil_cooling_mode == oil_cooling::water ? water : refrigerant;
  const auto type = coolant == water ? types::liquid_plate_and_shell : types::plate_and_shell_evaporator;
  const auto is_chosen = [&](Int model) { return chosen_model(unit) == plate_and_shell_models[model - 1]; };
  const auto cell = std::ranges::find_if(cells, [&](const Cell& c) {
    return c.size == unit.size && (c.coolant == either || c.coolant == coolant) &&
           (c.stages != low_only || unit.stage == Stage::low) && std::ranges::any_of(c.models, is_chosen);
  });
  // A matching model isn't enough: the cooler type must also belong to the coolant, or there is no
  // cell.
  return cell != std::end(cells) && unit.oil_cooler.type_code == type ? cell : nullptr;
}

/// Blank when there is none.
std::string injection_code(const OrderedUnit& unit) {
  if (unit.size == "355" && unit.oil_cooler.model != valve_of_355) return "";
  // Upper case makes the test independent of how the piping text is written. Dual piping changes
  // the code for sizes 233 and 283 alone; other sizes get J101.
  const bool dual = base::upper_case(records::unit_results.rating_result[unit.stage].piping).starts_with("DUAL");
  return unit.code(dual && is_one_of(unit.size, {"233", "283"}) ? "J102" : "J101");
}

// --- Shell-and-tube and plate coolers, economizers ---

/// Models whose codes follow each other.
struct Series {
  std::string_view type;
  std::span<const std::string_view> models;
};

/// The place of the entry's model in all the series, from 0; -1 when they lack it.
Int find_place(std::span<const Series> all_series, const records::ExchangerEntry& entry) {
  // `first` counts the models of the series passed so far. After a series of four models, the
  // second model of the next one has place 4 + 1 = 5. Adding a model to an earlier series would
  // shift the later codes.
  Int first = 0;
  for (const auto& [type, models] : all_series) {
    const auto model = std::ranges::find(models, entry.model.view());
    // The type must match as well, because two of the series in `oil_cooler_place` repeat the
    // models of others and have different places.
    if (entry.type_code == type && model != models.end()) return first + Int(model - models.begin());
    first += Int(models.size());
  }
  return -1;
}

// Listed in the order of their codes.
constexpr std::string_view brazed_oil_coolers[] = {"GX48", "GX65", "GX89"};

Int oil_cooler_place(const records::ExchangerEntry& cooler) {
  const Series series[] = {{types::oil_cooler, exchanger::standard_oil_coolers.models},
                           {types::refrigerant_oil_cooler, exchanger::refrigerant_oil_coolers.models},
                           {types::alternative_oil_cooler, exchanger::alternative_oil_coolers.models},
                           {types::liquid_plate_exchanger, brazed_oil_coolers},
                           {types::second_refrigerant_oil_cooler, exchanger::refrigerant_oil_coolers.models},
                           {types::second_oil_cooler, exchanger::standard_oil_coolers.models}};
  return find_place(series, cooler);
}

// Economizers F101 on with R717, F201 on with others.
constexpr std::string_view ammonia_economizers[] = {
    "ESEP271000", "ESEP411200", "ESEP511500", "ESEP711800", "EECA161860", "EECA212460", "EECA323060",
    "EECA413060", "EECA514260", "EECA614860", "ESEP912200", "EECA161260", "EECA211860"};
// The same model can have a different place than in the list for R717: ESEP411200 is 102 there and
// 201 here.
constexpr std::string_view other_economizers[] = {"ESEP411200", "ESEP511500", "ESEP711800", "EECH211840", "EECH272440",
                                                  "EECH323040", "EECH413040", "EECH513640", "EECH614240", "ESEP271000",
                                                  "ESEP912200", "EECH161860", "EECH212440"};

}  // namespace

void add_oil_cooling_120_to_355(const OrderedUnit& unit, const ItemDatabase& items) {
  std::string code;
  if (unit.record.oil_cooling_mode == oil_cooling::injection) {
    code = injection_code(unit);
  } else if (const Cell* cell = find_cell(unit)) {
    const bool low = unit.stage == Stage::low && cell->stages != same_code;
    // The cooler exists for this size, but in the high stage alone, so the user is sent back to
    // the selection.
    if (low && cell->stages == high_only) return refuse(1736, {Reason::return_to_selection});
    // Size 120 with refrigerant and model 3066 finds the row {3, 1}: 10 * 3 + 1 = 31 in the high
    // stage, 32 in the low stage. Model 3034 in that row gets the same numbers.
    code = unit.code(option_code('K', 10 * cell->models.front() + (low ? 2 : 1)));
  }
  // When no cell was found the code is still blank and goes through this same test.
  if (!items.holds(code)) return refuse(1736, {Reason::oil_cooler_not_present, Reason::oil_cooler_missing});
  add_order_line(code, unit.stage);
}

void add_oil_cooler_line(const OrderedUnit& unit, const ItemDatabase& items) {
  // Converter sizes get no oil cooler line from here.
  if (is_converter_size(unit.size)) return;
  // Size 202 with injection goes on and is treated like a unit with a cooler.
  if (unit.record.oil_cooling_mode == oil_cooling::injection && unit.size != "202") {
    return add_order_line(unit.code("E901"), unit.stage);
  }
  // Some options have a separate code for units with a converter, built from the model and XR. The
  // caller says whether this option is one of them.
  const auto code_of = [&](bool own_for_converter, const std::string& option) {
    return own_for_converter && unit.compressor.has_converter() ? unit.model() + "XR-" + option : unit.code(option);
  };
  if (unit.record.oil_cooler_selection == records::selection::none) {
    return add_order_line(code_of(unit.size == "110", "E902"), unit.stage);
  }
  const Int place = oil_cooler_place(unit.oil_cooler);
  if (place < 0) return refuse(647, {Reason::no_oil_cooler});
  // Place 0 is E number 101. Among the listed coolers, just `refrigerant_oil_cooler` has a
  // separate code with a converter.
  const auto code = code_of(unit.oil_cooler.type_code == types::refrigerant_oil_cooler, option_code('E', 101 + place));
  if (!items.holds(code)) return refuse(647, {Reason::oil_cooler_missing});
  add_order_line(code, unit.stage);
}

void add_economizer_line(const OrderedUnit& unit, const ItemDatabase& items) {
  if (unit.record.economizer_mode <= records::economizer::none) return;
  // Both conditions are needed: an economizer that was selected but has a blank type goes on to
  // the lookup.
  if (unit.economizer.type_code.blank() && unit.record.economizer_selection == records::selection::none) {
    return add_order_line(unit.code("F900"), unit.stage);
  }
  const std::span names = unit.on_ammonia() ? ammonia_economizers : other_economizers;
  // The lists hold type and model joined into one text, so the entry is joined the same way.
  const auto name = std::ranges::find(names, unit.economizer.type_code.str() + unit.economizer.model.str());
  const auto code = unit.code(option_code('F', (unit.on_ammonia() ? 101 : 201) + Int(name - names.begin())));
  // The end test must stay first. For an unknown name the number computed above lies one past the
  // list, 114 or 214, and must not be looked up.
  if (name == names.end() || !items.holds(code)) return refuse(648, {Reason::no_economizer});
  add_order_line(code, unit.stage);
}

}  // namespace order
