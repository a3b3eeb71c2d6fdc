/*
 * Reads a job's order elements one at a time into the records. What an element means depends on
 * the sections open at that moment, so `take_order_element` asks `is_open` before it stores
 * anything. Elements of a row are held back in `row_elements` until `finish_order_row` can put the
 * row's number first. `start_order_intake` has to run before the first element, or rows of the
 * last job would mix with the new ones. Header items are only gathered here; `copy_header_items`
 * moves them into the order's own values afterwards.
 */
#include "order/input/order_intake.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "base/field_reader.h"
#include "base/text.h"
#include "elements/element_lines.h"
#include "elements/tag_dictionary.h"
#include "order/input/header_items.h"
#include "order/input/reasons.h"
#include "records/job_request.h"
#include "records/order_input.h"
#include "records/unit_order_link.h"

namespace order {
namespace {

using elements::operator""_tag;
using records::job_request;
using records::order_input;
using records::Stage;
using records::unit_order_link;

constexpr Int grid_rows = 25;
constexpr std::string_view no_value = "NA";  // so forms say that they have none: it is as good as no element

struct TextPlace {
  Int section, element;
  base::TextSpan place;
};

auto& options = order_input.options;
auto& addresses = order_input.addresses;

// One element may have several entries, as `currency` has for its live and its saved copy. The
// section tells apart elements of the same name, such as the three `company` entries.
const TextPlace text_places[] = {
    {"order"_tag, "order_number"_tag, options.order_number},
    {"order"_tag, "preferred_delivery_date"_tag, options.preferred_delivery_date},
    {"order"_tag, "reference"_tag, options.reference},
    {"order"_tag, "responsible"_tag, order_input.saved_prices.responsible},
    {"purchaser"_tag, "company"_tag, addresses.purchaser[0]},
    {"purchaser"_tag, "company_address"_tag, addresses.purchaser[1]},
    {"purchaser"_tag, "company_city"_tag, addresses.purchaser[2]},
    {"purchaser"_tag, "company_country"_tag, addresses.purchaser[3]},
    {"purchaser"_tag, "company_phone"_tag, addresses.purchaser_phone},
    {"purchaser"_tag, "company_fax"_tag, addresses.purchaser_fax},
    {"purchaser"_tag, "company_email"_tag, addresses.purchaser_email},
    {"delivery"_tag, "company"_tag, addresses.delivery[0]},
    {"delivery"_tag, "company_address"_tag, addresses.delivery[1]},
    {"delivery"_tag, "company_city"_tag, addresses.delivery[2]},
    {"delivery"_tag, "company_country"_tag, addresses.delivery[3]},
    {"enduser"_tag, "company"_tag, addresses.end_user[0]},
    {"enduser"_tag, "company_address"_tag, addresses.end_user[1]},
    {"enduser"_tag, "company_city"_tag, addresses.end_user[2]},
    {"enduser"_tag, "company_country"_tag, addresses.end_user[3]},
    {"economy"_tag, "currency"_tag, options.currency},
    {"economy"_tag, "currency"_tag, order_input.saved_prices.currency_code},
};

constexpr Int marketing_codes[] = {"market_segment"_tag, "plant_application"_tag, "mode_of_operation"_tag};

bool is_open(Int section) {
  return job_request.open_section[section - elements::first_section];
}

Status report_import_error() {
  refuse(1789, {Reason::import_error});
  return 1;
}

/// A blank is 0. What is no whole number leaves the place as it is, and answers false.
bool note_integer(std::string_view value, Int& place) {
  // A blank within the value, as in "1 2", makes it unreadable before the field reader sees it.
  // Callers pass values without padding, so blanks around a number do no harm.
  const auto number = value.find(' ') == value.npos ? base::read_fixed_field<Int>(value) : std::nullopt;
  if (number) place = *number;
  return number.has_value();
}

/// The same for what an order depends on: it would lack something, and is refused.
void store_integer(std::string_view value, Int& place) {
  if (!note_integer(value, place)) report_import_error();
}

/// A variant that can't be read. The code numbers that depend on it refuse the order, and no others.
constexpr Int no_variant = -1;

void store_variant(std::string_view value, Int& place) {
  if (!note_integer(value, place)) place = no_variant;
}

/// A row is chosen by a number or by a logical value; a document also by its code number, or by "?" for none.
void store_choice(std::string_view value, bool is_document, Int& place) {
  // The order of the tests matters: "FALSE" also begins with a letter and would otherwise choose a
  // document. For a document, "KRDXX-G200" gives 1. For an accessory the same text goes on to
  // `store_integer` and refuses the order.
  const std::string word = base::upper_case(value);
  const bool is_code = !word.empty() && word[0] >= 'A' && word[0] <= 'Z';
  if (word == "FALSE" || (is_document && word == "?")) {
    place = 0;
  } else if (word == "TRUE" || (is_document && is_code)) {
    place = 1;
  } else {
    store_integer(value, place);
  }
}

/// The order is priced with the saved copies, so both are written.
Status take_economy(Int element, std::string_view value) {
  struct Price {
    Int element;
    Real &live, &saved;
  };
  const Price prices[] = {
      {"currency_exchange_rate"_tag, order_input.currency_exchange_rate,
       order_input.saved_prices.currency_exchange_rate},
      {"general_discount"_tag, order_input.general_discount, order_input.saved_prices.general_discount},
      {"motor_discount"_tag, order_input.motor_discount, order_input.saved_prices.motor_discount},
  };
  for (const Price& price : prices) {
    if (price.element != element) continue;
    const auto number = base::read_fixed_field<Real>(value.substr(0, 20));
    const bool is_discount = element != "currency_exchange_rate"_tag;
    // A discount of 100 passes and 101 doesn't; negative discounts have no limit. The size of an
    // exchange rate isn't judged here, as `settle_economy` replaces one that is out of range.
    if (!number || !std::isfinite(*number) || (is_discount && *number > 100)) return report_import_error();
    price.live = price.saved = *number;
  }
  return 0;
}

// --- Rows: the accessories, parts and documents of a grid, and the numbered choices ---

struct RowElement {
  Int element;
  Text<48> value;
};
std::vector<RowElement> row_elements;  // of the open row, whose number may stand behind the others

// High is the answer also when neither stage is open. Both open at once never gets here from
// `take_order_element`, which refuses that first.
Stage open_unit() {
  return is_open("low_stage"_tag) ? Stage::low : Stage::high;
}
bool is_grid_open() {
  return is_open("accessories"_tag) || is_open("parts"_tag) || is_open("documents"_tag);
}
bool is_choice_open() {
  return is_open("tec-selection"_tag) && is_open("tec-item"_tag);
}

void take_grid_element(Int element, std::string_view value) {
  const Stage unit = open_unit();
  // The row number stays in the record for the elements that follow, so it must be taken before
  // `grid-select`.
  if (element == "grid-No"_tag) store_integer(value, order_input.grid_row);
  if (element != "grid-select"_tag) return;
  Int chosen = 0;
  store_choice(value, is_open("documents"_tag), chosen);
  const Int row = order_input.grid_row;
  // A row outside 1 to 25 matters only if it is chosen: row 30 with "0" is passed over, with "1"
  // it refuses the order. The test also guards the array indexes below.
  if (row < 1 || row > grid_rows) {
    if (chosen != 0) refuse(1789, {Reason::parts_not_supported});
    return;
  }
  if (is_open("accessories"_tag)) unit_order_link.selections[unit].accessories[row - 1] = chosen;
  if (is_open("parts"_tag)) unit_order_link.selections[unit].parts[row - 1] = chosen;
  if (!is_open("documents"_tag)) return;
  // The start of the value is kept beside the 0 or 1, because a document can be chosen by its code
  // and the number alone would lose that.
  order_input.document_texts[row - 1][unit] = elements::fitting_start(value, 10);
  unit_order_link.document_selection[unit][row - 1] = chosen;
}

void take_choice_element(Int element, std::string_view value) {
  if (element == "unit_number"_tag) store_integer(value, order_input.current_header_item);
  const Int number = order_input.current_header_item;
  if (number < 1 || number > Int(std::size(order_input.header_items))) {
    // An item without a usable number may come with empty data. Data that says something would be
    // lost, so it refuses the order.
    const bool says_nothing = value.empty() || value == "0" || value == no_value;
    if (element == "tec-selection-data"_tag && !says_nothing) report_import_error();
    return;
  }
  records::HeaderItem& item = order_input.header_items[number - 1][open_unit()];
  // For items 15 to 17 an unreadable number becomes -1, which `copy_header_items` passes on. For
  // any other item it leaves the selection as it was.
  if (element == "tec-selection-point"_tag && !note_integer(value, item.selection) && is_chosen_by_number(number)) {
    item.selection = no_variant;
  }
  if (element == "tec-selection-data"_tag) item.text = elements::fitting_start(value, item.text.width());
  if (element == "unit-name"_tag) item.name = elements::fitting_start(value, item.name.width());
}

void take_row_element(Int element, std::string_view value) {
  if (is_grid_open()) take_grid_element(element, value);
  if (is_choice_open()) take_choice_element(element, value);
}

bool is_row_number(const RowElement& row_element) {
  return row_element.element == "grid-No"_tag || row_element.element == "unit_number"_tag;
}

void take_unit_element(Int element, std::string_view value) {
  const bool is_text = element == "tec-selection-data"_tag || element == "unit-name"_tag;
  if (value == no_value && !is_text) {
    // "NA" is dropped like a missing element, except in the two text elements, where it is kept as
    // text. For a row number it becomes blank, which reads as 0 and so matches no row.
    if (!is_row_number({element, value})) return;
    value = "";  // a row without a number would be row 1
  }
  const Stage unit = open_unit();
  if (is_open("acc-grid"_tag) || is_open("part-grid"_tag) || is_open("doc-grid"_tag) || is_open("tec-item"_tag)) {
    // A second number begins another row.
    if (is_row_number({element, value}) && std::ranges::any_of(row_elements, is_row_number)) finish_order_row();
    // Nothing is stored in the records yet, as the number that says where this belongs may still
    // come.
    row_elements.push_back({element, value});
  } else {
    take_row_element(element, value);
  }
  if (!is_open("unit-specification"_tag)) return;
  // The three variants turn into -1 when unreadable, but an unreadable load level just leaves the
  // old one in place.
  if (element == "oil_separator_control"_tag) store_variant(value, options.oil_separator_choice[unit]);
  if (element == "oil_cooling_selection"_tag) store_variant(value, options.oil_cooling_choice[unit]);
  if (element == "top_cooling_selection"_tag) store_variant(value, options.top_cooling_choice[unit]);
  if (element == "load-level"_tag) note_integer(value, options.load_level[unit]);
}

}  // namespace

// Clears what is gathered row by row. The values in `options` and the grid selections are not
// reset here.
void start_order_intake() {
  for (auto& units : order_input.header_items) units = {};
  for (auto& row : order_input.document_texts) row = {};
  order_input.current_header_item = 0;
  order_input.grid_row = 1;
  row_elements.clear();
}

// Has to run while the sections of the row are still open: `take_row_element` asks for them again
// to tell grid from choice and one unit from the other. Calling it with no row pending is
// harmless.
void finish_order_row() {
  if (row_elements.empty()) return;
  // Without a number of its own, a grid row counts as row 1, while a choice gets item 0, which
  // doesn't exist. Neither inherits the number of the row before.
  order_input.current_header_item = 0;
  order_input.grid_row = 1;
  auto row = std::exchange(row_elements, {});
  // Brings the number to the front and keeps the others in their order. If `grid-select` "1" came
  // before `grid-No` "3", row 3 is chosen; unsorted, the choice would land in row 1.
  std::ranges::stable_partition(row, is_row_number);
  for (const auto& [element, value] : row) take_row_element(element, value);
}

// Answers 1 only for a bad economy value or for two stages open at once. Other unreadable values
// may refuse the order but still answer 0, so the status alone doesn't tell whether the order
// stands.
Status take_order_element(Int element, std::string_view value) {
  value = without_padding(value);
  // The loop runs on after a match, since a value can have more than one place.
  for (const TextPlace& text : text_places) {
    if (text.element != element || !is_open(text.section)) continue;
    text.place.assign(elements::fitting_start(value, std::size_t(text.place.width())));
  }
  if (is_open("order"_tag) && element == "block_only"_tag) {
    // Only "FALSE", in upper or lower case, means a complete unit; any other value, a blank one
    // included, asks for the bare block.
    const bool complete = base::upper_case(value) == "FALSE";
    options.block_only = complete ? records::order_scope::complete_unit : records::order_scope::bare_block;
  }
  const auto code = std::ranges::find(marketing_codes, element);
  if (is_open("marketing"_tag) && code != std::end(marketing_codes)) {
    // These codes don't decide about the order, so an unreadable one is passed over without a
    // refusal.
    note_integer(value, unit_order_link.marketing[code - marketing_codes]);
  }
  if (is_open("economy"_tag) && take_economy(element, value) != 0) return 1;
  if (is_open("high_stage"_tag) && is_open("low_stage"_tag)) return report_import_error();
  if (is_open("high_stage"_tag) || is_open("low_stage"_tag)) take_unit_element(element, value);
  return 0;
}

}  // namespace order
