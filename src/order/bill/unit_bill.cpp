#include "order/bill/unit_bill.h"

#include <algorithm>

#include "order/bill/document_index.h"
#include "order/bill/motor_check.h"
#include "order/input/header_items.h"
#include "order/input/reasons.h"
#include "order/items/motor_lookup.h"
#include "order/items/order_lines.h"
#include "order/items/unit_types.h"
#include "order/piston/piston_unit_bill.h"
#include "order/screw/screw_unit_bill.h"
#include "records/unit_order_link.h"

namespace order {

namespace {

using records::unit_order_link;

constexpr Int completeness = 1894;  // the routine under which what the job asks for in vain is reported

void add_approval(const OrderedUnit& unit, ItemDatabase& items) {
  for (const auto& approval : items.approvals(unit)) {
    if (approval.description != chosen_text(header_item::approval, unit.stage)) continue;
    return add_order_line(approval.code_number, unit.stage);
  }
  refuse(completeness, {Reason::no_approval});
}

/// A line for each row of a job's grid that is selected.
void add_selected(std::span<const Int> grid, const std::vector<std::string>& offered, Stage stage, LineKind kind) {
  for (std::size_t row = 0; row < grid.size(); ++row) {
    if (grid[row] == 0) continue;
    // An accessory is there or not: nobody can order two of one.
    if (row >= offered.size() || grid[row] != 1) return refuse(completeness, {Reason::parts_not_supported});
    add_order_line(offered[row], stage, kind);
  }
}

void add_accessories(const OrderedUnit& unit, ItemDatabase& items) {
  const auto& grids = unit_order_link.selections[unit.stage];
  const auto offered = is_block_order() ? std::vector<std::string>() : items.accessories(unit);
  add_selected(grids.accessories, offered, unit.stage, LineKind::accessory);
  add_selected(grids.parts, {}, unit.stage, LineKind::accessory);  // the catalogue has no loose parts
}

/// The documents that the unit's grid offers. They go with the highest stage.
std::vector<std::string> prepare_documents(const OrderedUnit& unit, ItemDatabase& items) {
  return unit.stage == records::highest_stage() ? select_documents(unit.family, items) : std::vector<std::string>();
}
constexpr auto QH1738 = prepare_documents;

/// What every order gets unasked.
void add_documentation_line(const OrderedUnit& unit) {
  if (unit.stage == records::highest_stage())
    add_order_line(std::string(unit.family) + "XX-G200", unit.stage, LineKind::document);
}
constexpr auto QH1739 = add_documentation_line;

void add_documents(const OrderedUnit& unit, ItemDatabase& items) {
  const auto offered = prepare_documents(unit, items);
  add_selected(unit_order_link.document_selection[unit.stage], offered, unit.stage, LineKind::document);
  add_documentation_line(unit);
}

/// Lines of one position keep their order.
void sort_order_lines(std::span<records::OrderLine> lines) {
  std::ranges::stable_sort(lines, {}, &records::OrderLine::sort_position);
}
constexpr auto QH0040 = sort_order_lines;

void take_items(Stage stage, LineKind kind, ItemDatabase& items) {
  const auto lines = lines_of(stage, kind);
  for (records::OrderLine& line : lines) {
    const auto item = items.find(line.code_number);
    if (!item || item->list_price < 0) {
      if (kind == LineKind::unit) refuse(1861, {Reason::lines_error, Reason::return_to_selection, Reason::data_error});
      return refuse(91, {Reason::version_not_included});
    }
    line = {.cost_price = item->cost_price,
            .net_price = item->net_price,
            .list_price = item->list_price,
            .quantity = 1,
            .sort_position = item->sort_key,
            .code_number = item->code_number,
            .text = item->description,
            .amounts = {}};
  }
  if (kind != LineKind::document) sort_order_lines(lines);
}

}  // namespace

void make_unit_lines(const OrderedUnit& unit, ItemDatabase& items) {
  // With a converter the motor is a part of the unit's code, which would be called a data error.
  const bool lacks_motor = unit.compressor.has_converter() && !unit.record.motor_defined;
  if (lacks_motor && !is_block_order()) return refuse(83, {Reason::no_motor, Reason::return_to_selection});
  if (unit_type::is_piston(unit.type)) {
    make_piston_unit_lines(unit);
  } else if (!make_screw_unit_lines(unit, items)) {
    return;
  }
  if (!is_block_order()) add_approval(unit, items);
}

void complete_bill_of_material(const OrderedUnit& unit, ItemDatabase& items) {
  add_accessories(unit, items);
  add_documents(unit, items);
  for (const LineKind kind : line_kinds) take_items(unit.stage, kind, items);
  if (is_block_order()) return;
  for (const Reason reason : find_motor_faults(unit)) refuse(completeness, {reason});
  if (!is_refused()) find_order_motor(unit, items);
}

}  // namespace order
