#include "order/bill/unit_bill.h"

#include <algorithm>
#include <limits>

#include "drives/motors.h"
#include "order/bill/document_index.h"
#include "order/input/header_items.h"
#include "order/input/reasons.h"
#include "order/items/motor_lookup.h"
#include "order/items/order_lines.h"
#include "order/items/unit_types.h"
#include "order/piston/piston_unit_bill.h"
#include "order/screw/screw_unit_bill.h"
#include "records/job_request.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"
#include "unit/compressors/compressor_rating.h"
#include "unit/equipment/refrigerant_sides.h"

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

/// K by which the temperature between two stages may rise until the low one runs fully. The high one takes in gas by
/// its density, and gets at most as much more as the load tells.
Real intermediate_rise() {
  if (!records::has_compressor(Stage::high) || !records::has_compressor(Stage::low)) return 0;
  const unit::RefrigerantOnBothSides refrigerant(Stage::high);
  const auto& stages = records::stage_data.stage;
  const Int medium = records::refrigerant_of(Stage::high);
  const Real now = stages.high.evaporating_temperature;
  const auto pressure = refrig::pressure_at(refrig::Side::dew, medium, now);
  if (!pressure) return 0;
  return refrig::temperature_at(refrig::Side::dew, medium, *pressure * 100 / stages.low.load).value_or(now) - now;
}

/// kW that one compressor takes when the unit runs fully; infinite when it can't be rated there.
Real full_load_power(const OrderedUnit& unit) {
  const auto rated_stages = records::stage_data;
  const auto results = records::unit_results;
  const auto oil_equipment = records::oil_equipment_results;
  const auto messages = records::message_register;
  auto& record = records::stage_data.stage[unit.stage];
  auto& cycle = records::stage_data.cycle[unit.stage];
  (unit.stage == Stage::low ? record.condensing_temperature : record.evaporating_temperature) += intermediate_rise();
  record.load = 100;
  const unit::RefrigerantOnBothSides refrigerant(unit.stage);
  records::message_register.current_message_slot = records::stage_slot(unit.stage);
  constexpr Real no_line_drop = 0;  // the evaporating temperature of a rated stage has it already
  Status status = 0;
  unit::rate_compressor(unit.compressor, record, cycle, records::stage_aux_records[unit.stage], unit.stage,
                        no_line_drop, true, status);
  const Real power = status == 0 ? unit::running_power(record, cycle) : std::numeric_limits<Real>::infinity();
  records::stage_data = rated_stages;
  records::unit_results = results;
  records::oil_equipment_results = oil_equipment;
  records::message_register = messages;
  return power;
}

/// A motor that the job left to the server need not do for more than the load that was computed, which is that of the
/// lowest stage.
bool has_motor_for_part_load(const OrderedUnit& unit) {
  namespace message = records::message::stage;
  const records::Messages messages{records::stage_slot(unit.stage)};
  const bool is_given = records::job_request.stage_motor_given[unit.stage] && !messages.has(message::motor_enlarged) &&
                        !messages.has(message::motor_enlarged_for_torque);
  return !is_given && records::is_part_load(records::stage_data.stage[records::lowest_stage()].load) &&
         unit.motor.rated_power < full_load_power(unit) * (1 + unit.motor.margin / 100);
}

/// The catalogue would deliver a motor that can't drive the compressor, or one for another voltage.
void check_motor(const OrderedUnit& unit) {
  if (!unit.record.motor_defined) return;
  if (has_motor_for_part_load(unit)) {
    refuse(completeness, {unit.stage == Stage::high ? Reason::high_stage_part_load : Reason::low_stage_part_load});
  }
  if (unit.compressor.has_converter()) return;
  const bool direct = unit.motor.drive_letter != records::transmission::belt;
  if (direct && unit.motor.pole_number != drives::direct_poles(unit.motor.line_frequency, unit.record.shaft_speed)) {
    refuse(completeness, {Reason::motor_cannot_run});
  }
  const Int voltage = records::unit_results.electrical[unit.stage].voltage;
  const bool listed = voltage < 500 || (voltage > 1000 && unit.motor.line_frequency != 60);
  if (!listed) refuse(completeness, {Reason::motor_not_found});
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
  check_motor(unit);
  if (!is_refused()) find_order_motor(unit, items);
}

}  // namespace order
