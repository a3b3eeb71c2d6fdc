/*
 * Gives access to the three lists of lines that a stage's unit has in `records::order_input`, and
 * appends to them up to their fixed size.
 */
#include "order/items/order_lines.h"

#include "order/input/reasons.h"

namespace order {

namespace {

records::OrderLines& list_of(records::Stage stage, LineKind kind) {
  auto& unit = records::order_input.units[stage];
  return kind == LineKind::unit ? unit.unit_lines : kind == LineKind::accessory ? unit.accessories : unit.documents;
}

}  // namespace

std::span<records::OrderLine> lines_of(records::Stage stage, LineKind kind) {
  auto& [count, lines] = list_of(stage, kind);
  return {lines, std::size_t(count)};
}

void add_order_line(std::string_view code, records::Stage stage, LineKind kind) {
  if (code.empty() || code.front() <= ' ') return;
  auto& [count, lines] = list_of(stage, kind);
  if (count == Int(std::size(lines))) return refuse(111, {Reason::too_many_lines});
  // Only the count tells which lines are in use, so whatever this place held before is cleared
  // first.
  lines[count] = {};
  lines[count++].code_number = code;
}

}  // namespace order
