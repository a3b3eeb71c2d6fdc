#include "order/input/order_intake.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "base/field_reader.h"
#include "base/text.h"
#include "elements/element_lines.h"
#include "order/input/reasons.h"
#include "records/job_request.h"
#include "records/order_input.h"
#include "records/unit_order_link.h"

namespace order {
namespace {

using records::job_request;
using records::order_input;
using records::Stage;
using records::unit_order_link;

// Numbers of the job's sections and elements.
enum Section : Int {
  order_section = 67,
  purchaser,
  delivery,
  end_user,
  economy,
  high_stage,
  low_stage,
  marketing,
  accessories,
  parts,
  documents,
  accessory_row,
  part_row,
  document_row,
  tec_selection,
  tec_item,
  unit_specification,
};
enum Element : Int {
  order_number = 501,
  preferred_delivery_date,
  reference,
  responsible,
  company,
  company_address,
  company_city,
  company_country,
  company_phone,
  company_fax,
  company_email,
  currency,
  currency_exchange_rate,
  general_discount,
  motor_discount,
  unit_number = 517,
  market_segment = 519,
  plant_application,
  mode_of_operation,
  block_only,
  oil_separator_control,
  oil_cooling_selection,
  top_cooling_selection,
  load_level = 527,
  tec_selection_point = 533,
  tec_selection_data,
  grid_number = 547,
  grid_select = 549,
  unit_name,
};

constexpr Int grid_rows = 25;

struct TextPlace {
  Section section;
  Element element;
  base::TextSpan place;
};

auto& options = order_input.options;
auto& addresses = order_input.addresses;

const TextPlace text_places[] = {
    {order_section, order_number, options.order_number},
    {order_section, preferred_delivery_date, options.preferred_delivery_date},
    {order_section, reference, options.reference},
    {order_section, responsible, order_input.saved_prices.responsible},
    {purchaser, company, addresses.purchaser[0]},
    {purchaser, company_address, addresses.purchaser[1]},
    {purchaser, company_city, addresses.purchaser[2]},
    {purchaser, company_country, addresses.purchaser[3]},
    {purchaser, company_phone, addresses.purchaser_phone},
    {purchaser, company_fax, addresses.purchaser_fax},
    {purchaser, company_email, addresses.purchaser_email},
    {delivery, company, addresses.delivery[0]},
    {delivery, company_address, addresses.delivery[1]},
    {delivery, company_city, addresses.delivery[2]},
    {delivery, company_country, addresses.delivery[3]},
    {end_user, company, addresses.end_user[0]},
    {end_user, company_address, addresses.end_user[1]},
    {end_user, company_city, addresses.end_user[2]},
    {end_user, company_country, addresses.end_user[3]},
    {economy, currency, options.currency},
    {economy, currency, order_input.saved_prices.currency_code},
};

bool is_open(Section section) {
  return job_request.open_section[section - 51];
}

Status report_import_error() {
  refuse(1789, {Reason::import_error});
  return 1;
}

/// A blank is 0. What is no whole number leaves the place as it is, and answers false.
bool note_integer(std::string_view value, Int& place) {
  const auto number = value.find(' ') == value.npos ? base::read_fixed_field<Int>(value) : std::nullopt;
  if (number) place = *number;
  return number.has_value();
}

/// The same for what an order depends on: it would lack something, and is refused.
void store_integer(std::string_view value, Int& place) {
  if (!note_integer(value, place)) report_import_error();
}

/// A row is chosen by a number or by a logical value; a document also by its code number, or by "?" for none.
void store_choice(std::string_view value, bool is_document, Int& place) {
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
    Element element;
    Real &live, &saved;
  };
  const Price prices[] = {
      {currency_exchange_rate, order_input.currency_exchange_rate, order_input.saved_prices.currency_exchange_rate},
      {general_discount, order_input.general_discount, order_input.saved_prices.general_discount},
      {motor_discount, order_input.motor_discount, order_input.saved_prices.motor_discount},
  };
  for (const Price& price : prices) {
    if (price.element != element) continue;
    const auto number = base::read_fixed_field<Real>(value.substr(0, 20));
    const bool is_discount = element != currency_exchange_rate;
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

Stage open_unit() {
  return is_open(low_stage) ? Stage::low : Stage::high;
}
bool is_grid_open() {
  return is_open(accessories) || is_open(parts) || is_open(documents);
}
bool is_choice_open() {
  return is_open(tec_selection) && is_open(tec_item);
}

void take_grid_element(Int element, std::string_view value) {
  const Stage unit = open_unit();
  if (element == grid_number) store_integer(value, order_input.grid_row);
  if (element != grid_select) return;
  Int chosen = 0;
  store_choice(value, is_open(documents), chosen);
  const Int row = order_input.grid_row;
  if (row < 1 || row > grid_rows) {
    if (chosen != 0) refuse(1789, {Reason::parts_not_supported});
    return;
  }
  if (is_open(accessories)) unit_order_link.selections[unit].accessories[row - 1] = chosen;
  if (is_open(parts)) unit_order_link.selections[unit].parts[row - 1] = chosen;
  if (!is_open(documents)) return;
  order_input.document_texts[row - 1][unit] = elements::fitting_start(value, 10);
  unit_order_link.document_selection[unit][row - 1] = chosen;
}

void take_choice_element(Int element, std::string_view value) {
  if (element == unit_number) store_integer(value, order_input.current_header_item);
  const Int number = order_input.current_header_item;
  if (number < 1 || number > Int(std::size(order_input.header_items))) {
    if (element == tec_selection_data && !value.empty()) report_import_error();
    return;
  }
  records::HeaderItem& item = order_input.header_items[number - 1][open_unit()];
  if (element == tec_selection_point) store_integer(value, item.selection);
  if (element == tec_selection_data) item.text = elements::fitting_start(value, item.text.width());
  if (element == unit_name) item.name = elements::fitting_start(value, item.name.width());
}

void take_row_element(Int element, std::string_view value) {
  if (is_grid_open()) take_grid_element(element, value);
  if (is_choice_open()) take_choice_element(element, value);
}

bool is_row_number(const RowElement& row_element) {
  return row_element.element == grid_number || row_element.element == unit_number;
}

void take_unit_element(Int element, std::string_view value) {
  const Stage unit = open_unit();
  if (is_open(accessory_row) || is_open(part_row) || is_open(document_row) || is_open(tec_item)) {
    // A second number begins another row.
    if (is_row_number({element, value}) && std::ranges::any_of(row_elements, is_row_number)) finish_order_row();
    row_elements.push_back({element, value});
  } else {
    take_row_element(element, value);
  }
  if (!is_open(unit_specification)) return;
  if (element == oil_separator_control) store_integer(value, options.oil_separator_choice[unit]);
  if (element == oil_cooling_selection) store_integer(value, options.oil_cooling_choice[unit]);
  if (element == top_cooling_selection) store_integer(value, options.top_cooling_choice[unit]);
  if (element == load_level) note_integer(value, options.load_level[unit]);
}

}  // namespace

void start_order_intake() {
  for (auto& units : order_input.header_items) units = {};
  for (auto& row : order_input.document_texts) row = {};
  order_input.current_header_item = 0;
  order_input.grid_row = 1;
  row_elements.clear();
}

void finish_order_row() {
  if (row_elements.empty()) return;
  order_input.current_header_item = 0;
  order_input.grid_row = 1;
  auto row = std::exchange(row_elements, {});
  std::ranges::stable_partition(row, is_row_number);
  for (const auto& [element, value] : row) take_row_element(element, value);
}

Status take_order_element(Int element, std::string_view value) {
  value = without_padding(value);
  for (const TextPlace& text : text_places) {
    if (text.element != element || !is_open(text.section)) continue;
    text.place.assign(elements::fitting_start(value, std::size_t(text.place.width())));
  }
  if (is_open(order_section) && element == block_only) {
    const bool complete = base::upper_case(value) == "FALSE";
    options.block_only = complete ? records::order_scope::complete_unit : records::order_scope::bare_block;
  }
  if (is_open(marketing) && element >= market_segment && element <= mode_of_operation) {
    note_integer(value, unit_order_link.marketing[element - market_segment]);
  }
  if (is_open(economy) && take_economy(element, value) != 0) return 1;
  if (is_open(high_stage) && is_open(low_stage)) return report_import_error();
  if (is_open(high_stage) || is_open(low_stage)) take_unit_element(element, value);
  return 0;
}

}  // namespace order
