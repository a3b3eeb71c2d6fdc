/*
 * Searches the motor file from its start for the first record that fits the unit's motor, then
 * reads the item that this record points to. The item, with supply, mounting and speed filled in,
 * becomes the motor of the stage in `records::order_input`. Each failure refuses the order and
 * adds the reason that sends the user back to the selection.
 */
#include "order/items/motor_lookup.h"

#include <cmath>

#include "order/input/reasons.h"
#include "platform/paths.h"
#include "records/unit_results.h"

namespace order {

namespace {

std::string_view mounting_of(std::string_view size) {
  if (size == "110") return "B5";
  return is_second_brand_size(size) && size != "355" ? "B35" : "";
}

/// One supply serves both stages.
std::string_view supply_of(const OrderedUnit& unit) {
  const bool low_voltage = records::unit_results.electrical[records::highest_stage()].voltage == 380;
  if (unit.motor.line_frequency == 60) return low_voltage ? "380/60" : "440/60";
  if (unit.motor.line_frequency != 50) return "";
  return unit.motor.motor_number == high_voltage_maker ? "6kV/50" : low_voltage ? "380/50" : "400/50";
}

void fail(Reason reason) {
  refuse(87, {reason, Reason::return_to_selection});
}

}  // namespace

void find_order_motor(const OrderedUnit& unit, ItemDatabase& items) {
  if (!unit.record.motor_defined) return fail(Reason::no_motor);
  // Only the maker's name is looked up under 1; `supply_of` still sees the original code and asks
  // for "6kV/50" at 50 Hz.
  const Int maker = unit.motor.motor_number == high_voltage_maker ? 1 : unit.motor.motor_number;
  if (maker < 1 || maker > Int(std::size(motor_makers))) {
    return refuse(87, {Reason::data_error, Reason::motor_not_found, Reason::return_to_selection});
  }
  std::ifstream file(platform::host_path(catalogue_path(motor_file)), std::ios::binary);
  if (!file) return fail(Reason::no_motor_file);
  // Placed after the checks, so that a unit with a converter is also refused for an undefined
  // motor, an unknown maker or a motor file that can't be opened.
  if (unit.compressor.has_converter()) return;

  const auto mounting = mounting_of(unit.size), supply = supply_of(unit);
  const std::string_view enclosure = unit.motor.protection_class == 23 ? "IP23" : "IP55";
  // A record with an exclusion mark never matches. B3 in the file counts as blank, which is what
  // `mounting_of` returns for sizes without a mounting of their own.
  const auto matches = [&](const MotorRecord& motor) {
    return motor.power == unit.rated_power() && motor.poles == unit.motor.pole_number && motor.exclusion_mark.blank() &&
           motor.supply == supply && motor.enclosure == enclosure && motor.maker == motor_makers[maker - 1] &&
           (motor.mounting == "B3" ? "" : motor.mounting.view()) == mounting;
  };
  for (MotorRecord motor; file.read(reinterpret_cast<char*>(&motor), sizeof motor);) {
    if (!matches(motor)) continue;
    auto item = items.read(motor.item);
    // The codes are compared because the record number links two separate files and could lead to
    // another item. The search ends here even if a later record would match.
    if (!item || item->list_price <= 0 || item->code_number.view() != motor.code_number.view()) {
      return fail(Reason::motor_not_available);
    }
    item->voltage = supply;
    item->construction = mounting;
    // The catalogue speed is taken as that at 50 Hz: 1480 becomes 1776 at 60 Hz.
    item->rpm = Int(std::lround(item->rpm * (unit.motor.line_frequency / 50.0)));
    records::order_input.units[unit.stage].motor = *item;
    return;
  }
  fail(Reason::motor_not_found);
}

}  // namespace order
