/*
 * Translates between the numbered header items of a job and the places where the order keeps the
 * same values. `places_of` is the one map for both directions: `copy_header_items` writes through
 * its pointers and `export_header_items` reads through them. A null pointer means that the order
 * has no such value, and each user has to test for it. An item that gets a place in `places_of` is
 * therefore exported too, and also copied if its number isn't above `unit`.
 */
#include "order/input/header_items.h"

#include "base/one_of.h"
#include "records/poller_state.h"

namespace order {

namespace {

using base::is_one_of;
using records::order_input;
using records::Stage;
using namespace header_item;

auto& options = order_input.options;

constexpr std::string_view item_names[] = {"Relief valve",
                                           "Language Manual",
                                           "Language Label",
                                           "Heating voltage",
                                           "By Pass valve set",
                                           "Aux.Voltage",
                                           "Capacity Control",
                                           "RFI Filter",
                                           "LT Safety Valve Setting",
                                           "HT Safety Valve Setting",
                                           "Manual Binding",
                                           "Number of units",
                                           "Approval",
                                           "Volumen Control",
                                           "Oil seperator",
                                           "Top Cooling",
                                           "Cooling",
                                           "Unit",
                                           "Version of DRAV1",
                                           "Version of price list",
                                           "Unit name",
                                           "Oz-lek"};

/// First of the two text lines (first unit, second unit) of items 1 to 14; 0 = none.
constexpr Int text_line_of_item[] = {19, 3, 5, 7, 9, 11, 1, 21, 23, 25, 0, 0, 13, 15};

/// Where the order keeps the values of an item; null for those that it has not.
struct Places {
  // These point into `order_input` and own nothing.
  Int *selection = nullptr, *extra_value = nullptr;
  Text<100>* text = nullptr;
};

/// The order keeps a value of the two units side by side.
template <class Value>
Value& of_stage(Value* pair, Stage stage) {
  return pair[stage == Stage::low];
}

Places places_of(Int item, Stage stage) {
  Places places;
  const Int line = item <= Int(std::size(text_line_of_item)) ? text_line_of_item[item - 1] : 0;
  if (line != 0) places.text = &of_stage(order_input.text_lines + line - 1, stage);
  if (item <= last_with_selection) places.selection = &of_stage(order_input.header_selections + 2 * (item - 1), stage);
  if (item == manual_language) places.extra_value = &manual_copies(stage);
  if (item == manual_binding) places.selection = &options.manual_binding_choice[stage];
  if (item == approval) places.selection = &options.selected_option_line[stage];
  if (item == volume_control) places.selection = &options.vi_choice[stage];
  if (item == oil_separator) places.selection = &options.oil_separator_choice[stage];
  if (item == top_cooling) places.selection = &options.top_cooling_choice[stage];
  if (item == oil_cooling) places.selection = &options.oil_cooling_choice[stage];
  // This replaces the whole of `places`, which loses nothing as item 18 has no text line and lies
  // above `last_with_selection`.
  if (item == unit) places = {&options.unit_type_code[stage], &options.unit_number[stage]};
  return places;
}

/// A name alone chooses nothing.
bool was_sent(const records::HeaderItem& item) {
  // A job can't set a selection back by sending 0 alone, as that counts as not sent.
  return item.selection != 0 || item.extra_value != 0 || !item.text.blank();
}

std::string_view name_of(Int item, Stage stage) {
  // The last name holds for the first unit only: item 22 is "Oz-lek" there and "NA" for the
  // second.
  const Int named = Int(std::size(item_names)) - (stage == Stage::low ? 1 : 0);
  if (item == number_of_units && stage == Stage::low) return "Number of manuals";
  return item <= named ? item_names[item - 1] : "NA";
}

// Texts for the items without a text place. The second unit gets "NA" where the first shows the
// versions, since both belong to the order as a whole.
std::string_view fixed_text_of(Int item, Stage stage) {
  if (item != number_of_units && item < program_version) return "";
  if (stage == Stage::low) return "NA";
  if (item == number_of_units) return "unit number";
  if (item == program_version) return records::poller_state.program_version.view().substr(0, 4);
  return item == price_list_version ? options.price_list_version.view() : "NA";
}

}  // namespace

bool is_chosen_by_number(Int item) {
  return is_one_of(item, {oil_separator, top_cooling, oil_cooling});
}

std::string_view chosen_text(Int item, Stage stage) {
  const Text<100>* text = places_of(item, stage).text;
  return text ? text->view() : "";
}

Int& manual_copies(Stage stage) {
  // The ten items with a selection fill places 0 to 19 of the array, so 24 and 25 are clear of
  // them. A new item with a selection must not reach these two.
  constexpr Int place = 24;
  return of_stage(order_input.header_selections + place, stage);
}

void copy_header_items() {
  for (const Stage stage : records::both_stages) {
    for (Int number = 1; number <= unit; ++number) {
      const records::HeaderItem& item = order_input.header_items[number - 1][stage];
      if (!was_sent(item)) continue;
      const Places places = places_of(number, stage);
      // The variants of these three also have elements of their own: an item that gives none takes nothing back.
      const bool is_given = item.selection != 0 || !is_chosen_by_number(number);
      // An unreadable variant arrives as -1, which isn't 0, and so is stored. For other items 0 is
      // stored as well: an approval sent as text only sets `selected_option_line` to 0, which
      // `select_unit_options` turns into 1 for the highest stage.
      if (places.selection && is_given) *places.selection = item.selection;
      if (places.text) *places.text = item.text.view();
      // No job sends an extra value; 0 units would price nothing.
      if (places.extra_value && item.extra_value != 0) *places.extra_value = item.extra_value;
    }
  }
  // Number 20 lies beyond the loop, which ends at 18. The order has a single version, taken from
  // the first unit's item.
  const records::HeaderItem& version = order_input.header_items[price_list_version - 1].high;
  if (was_sent(version)) options.price_list_version = version.text.view();
}

void export_header_items(Stage stage) {
  for (Int number = 1; number <= Int(std::size(order_input.header_items)); ++number) {
    records::HeaderItem& item = order_input.header_items[number - 1][stage];
    item.name = name_of(number, stage);
    // The name is already set at this point; the item's numbers and text stay untouched.
    if (number == free_item) continue;
    const Places places = places_of(number, stage);
    const bool is_kept = number == number_of_units && stage == Stage::high;
    if (!is_kept) item.selection = places.selection ? *places.selection : 0;
    item.extra_value = places.extra_value ? *places.extra_value : 0;
    item.text = places.text ? places.text->view() : fixed_text_of(number, stage);
  }
}

}  // namespace order
