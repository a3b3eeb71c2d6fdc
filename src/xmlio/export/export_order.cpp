/*
 * Writes the order part of a job from order_input and unit_order_link as sections within sections.
 * A section is a local JobSection, so the scope it stands in decides what lies inside it.
 * export_order opens the outer one, then come head, addresses, prices, marketing codes and a
 * section for each stage with something to tell. Within a stage, three grids share one loop, which
 * calls back for the content of each row.
 */
#include "xmlio/export/export_order.h"

#include "order/input/header_items.h"
#include "order/items/unit_types.h"
#include "records/order_input.h"
#include "records/unit_order_link.h"
#include "xmlio/export/job_section.h"

namespace xmlio {

namespace {

using records::order_input;
using records::Stage;
using records::unit_order_link;

const auto& options = order_input.options;
const auto& addresses = order_input.addresses;

void put_head() {
  const JobSection section("order"_tag);
  put_text("order_number"_tag, options.order_number);
  put_text("preferred_delivery_date"_tag, options.preferred_delivery_date);
  put_text("reference"_tag, options.reference);
  put_text("responsible"_tag, order_input.saved_prices.responsible);
  put_logical("block_only"_tag, options.block_only == records::order_scope::bare_block);
}

// Lines and tags are paired by position: lines[0] is the company, lines[3] the country. A new tag
// in the list needs a fourth-plus-one line in the array too.
void put_address(Int tag, const Text<60> (&lines)[4]) {
  const JobSection section(tag);
  const Text<60>* line = lines;
  for (const Int part : {"company"_tag, "company_address"_tag, "company_city"_tag, "company_country"_tag}) {
    put_text(part, *line++);
  }
  // Phone, fax and e-mail come from fields of the purchaser alone. The early return still closes
  // the section, as the destructor does that.
  if (tag != "purchaser"_tag) return;
  put_text("company_phone"_tag, addresses.purchaser_phone);
  put_text("company_fax"_tag, addresses.purchaser_fax);
  put_text("company_email"_tag, addresses.purchaser_email);
}

void put_economy() {
  const JobSection section("economy"_tag);
  put_text("currency"_tag, options.currency);
  put("currency_exchange_rate"_tag, order_input.currency_exchange_rate);
  put("general_discount"_tag, order_input.general_discount);
  put("motor_discount"_tag, order_input.motor_discount);
}

void put_marketing() {
  const JobSection section("marketing"_tag);
  // The three codes have no names of their own in the record; their order must stay that of the
  // tags below.
  const Int* value = unit_order_link.marketing;
  for (const Int tag : {"market_segment"_tag, "plant_application"_tag, "mode_of_operation"_tag}) put(tag, *value++);
}

void put_specification(Stage stage) {
  const JobSection section("unit-specification"_tag);
  put("oil_separator_control"_tag, options.oil_separator_choice[stage]);
  put("oil_cooling_selection"_tag, options.oil_cooling_choice[stage]);
  put("top_cooling_selection"_tag, options.top_cooling_choice[stage]);
  put("load-level"_tag, options.load_level[stage]);
}

void put_header_items(Stage stage) {
  order::export_header_items(stage);
  const JobSection section("tec-selection"_tag);
  Int number = 0;
  for (const auto& items : order_input.header_items) {
    const JobSection item("tec-item"_tag);
    put("unit_number"_tag, ++number);
    put("tec-selection-point"_tag, items[stage].selection);
    put_text("tec-selection-data"_tag, items[stage].text);
    put_text("unit-name"_tag, items[stage].name);
  }
}

// The size of document_texts sets the number of rows for all three grids, so the accessories and
// parts need at least as many entries. The callback gets the index from 0, the file the number
// from 1.
template <class PutRow>
void put_grid(Int tag, Int row_tag, PutRow put_row) {
  const JobSection section(tag);
  for (Int row = 0; row < Int(std::size(order_input.document_texts)); ++row) {
    const JobSection open_row(row_tag);
    put("grid-No"_tag, row + 1);
    put_row(row);
  }
}

void put_unit(Stage stage) {
  const JobSection section(stage == Stage::high ? "high_stage"_tag : "low_stage"_tag);
  put_specification(stage);
  if (stage == Stage::low) put("unit-group"_tag, options.unit_type_code.low);
  put_header_items(stage);
  const auto& grids = unit_order_link.selections[stage];
  put_grid("accessories"_tag, "acc-grid"_tag, [&](Int row) { put("grid-select"_tag, grids.accessories[row]); });
  put_grid("parts"_tag, "part-grid"_tag, [&](Int row) { put("grid-select"_tag, grids.parts[row]); });
  put_grid("documents"_tag, "doc-grid"_tag, [&](Int row) {
    // A text that starts with a byte up to '\n' (10) goes out as "?", an empty one stays empty.
    // The cast matters where char is signed: byte 233 would be -23 there and pass for a control
    // code.
    const auto code = order_input.document_texts[row][stage].view();
    put_text("grid-select"_tag, !code.empty() && static_cast<unsigned char>(code.front()) <= '\n' ? "?" : code);
  });
}

}  // namespace

void export_order() {
  const JobSection section("order_data"_tag);
  put_head();
  put_address("purchaser"_tag, addresses.purchaser);
  put_address("delivery"_tag, addresses.delivery);
  put_address("enduser"_tag, addresses.end_user);
  put_economy();
  put_marketing();
  for (const Stage stage : records::both_stages) {
    // A stage without a type code still gets its section when has_choices finds something for it.
    if (options.unit_type_code[stage] > 0 || order::has_choices(stage)) put_unit(stage);
  }
}

}  // namespace xmlio
