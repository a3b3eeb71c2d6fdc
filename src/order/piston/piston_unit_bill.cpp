/*
 * Assembles the order lines of one reciprocating unit in a fixed sequence that starts with the
 * compressor. The codes come from the family searches and the equipment helpers, and what is
 * present depends on block order, converter, drive and interstage cooling. For belt drives it also
 * stores speed and belt count in the order input.
 */
#include "order/piston/piston_unit_bill.h"

#include "order/input/reasons.h"
#include "order/items/order_lines.h"
#include "order/items/unit_types.h"
#include "order/piston/piston_compressor_codes.h"
#include "order/piston/piston_equipment.h"

namespace order {

namespace {

std::string compressor_code(const OrderedUnit& unit) {
  if (unit.family == "VLN") return find_vln_code(unit);
  if (unit.family == "KRD") return find_krd_code(unit);
  if (unit.family == "TVLN") return find_tvln_code(unit);
  return unit.family == "TKRD" ? find_tkrd_code(unit) : find_heat_pump_code(unit);
}

// A speed of 16.666666 gives 999.99996 rpm, which would be cut to 999 without the small addition.
// Belt number 250 gives 3 * 2 = 6 belts.
void note_belt_drive(const OrderedUnit& unit) {
  auto& belt = records::order_input.units[unit.stage].belt_drive;
  belt.compressor_rpm = Int(unit.record.shaft_speed * 60.0 + 0.01);  // 1000 rpm is stored as 16.666666 1/s
  // The hundreds of the pulley code count the belts in threes.
  belt.belt_count = unit.record.belt_number < 100 ? 0 : 3 * (unit.record.belt_number / 100);
}

}  // namespace

void make_piston_unit_lines(const OrderedUnit& unit) {
  add_order_line(compressor_code(unit), unit.stage);
  if (is_block_order()) return;
  add_order_line(find_control_code(unit), unit.stage);
  // Types below 10 have no converter of their own type, and just these get coupling or belt parts.
  if (unit.type < unit_type::converter_nrv) add_drive_parts(unit);
  if (unit.motor.drive_letter == records::transmission::belt) note_belt_drive(unit);
  if (unit.compressor.is_compound() && records::unit_definition.head.interstage_kind != records::Interstage::open) {
    const std::string code = find_interstage_cooler_code(unit);
    const std::string_view cooler = records::component_definitions.interstage_cooler.type_code.view();
    // A blank code is right when there is no cooler. For any other cooler type it means the search
    // failed, and the bill stops before the separator.
    if (code.empty() && !is_one_of(cooler, {"none", "not"})) return refuse(1862, {Reason::data_error});
    add_order_line(code, unit.stage);
  }
  add_separator_line(unit);
}

}  // namespace order
