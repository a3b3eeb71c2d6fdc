/*
 * Puts together the order lines of one screw unit from what the computation chose. A unit without
 * an oil cooler, or whose compressors share a cooler or an economizer, is refused before a line is
 * added. After that the size decides the path: converter sizes are finished by a single call, the
 * others get unit, drive or control, oil cooling and economizer in that order.
 */
#include "order/screw/screw_unit_bill.h"

#include "exchanger/catalogue/type_tables.h"
#include "order/input/reasons.h"
#include "order/items/order_lines.h"
#include "order/screw/screw_drives.h"
#include "order/screw/screw_oil_coolers.h"
#include "order/screw/screw_units.h"

namespace order {

namespace {

/// Each unit is sold with equipment of its own.
Reason find_shared_equipment(const OrderedUnit& unit) {
  const records::StageRecord& stage = unit.record;
  // Injection has no cooler to share, so the flag for a common cooler counts only in the other
  // modes.
  const bool has_cooler = stage.oil_cooling_mode != records::oil_cooling::injection;
  if (stage.number_of_compressors <= 1) return Reason::none;
  if (has_cooler && stage.common_oil_cooler) return Reason::oil_cooler_count;
  if (!unit.economizer.type_code.blank() && stage.common_economizer) return Reason::economizer_count;
  return Reason::none;
}

}  // namespace

bool make_screw_unit_lines(const OrderedUnit& unit, const ItemDatabase& items) {
  const bool injects = unit.record.oil_cooling_mode == records::oil_cooling::injection;
  // With injection the type code alone is enough; the other modes need a model as well.
  if (unit.oil_cooler.type_code.blank() || (!injects && unit.oil_cooler.model.blank())) {
    refuse(83, {Reason::no_oil_cooler});
    return false;
  }
  if (const Reason reason = find_shared_equipment(unit); reason != Reason::none) {
    refuse(83, {reason});
    return false;
  }
  // From here on the result stays true: a refusal inside the functions called below doesn't change
  // it.
  if (is_converter_size(unit.size)) {
    add_unit_109_to_159(unit);
    return true;
  }

  const bool second_brand = is_second_brand_size(unit.size);
  if (second_brand) {
    add_unit_120_to_355(unit);
    add_low_oil_pressure_line(unit);
  } else {
    add_unit_110_to_202(unit);
  }
  if (unit.compressor.has_converter()) {
    add_order_line(find_drive_code(unit), unit.stage);
  } else {
    add_control_line(unit);
  }
  // Without their maker's program the second brand's sizes get the coolers of the others.
  const bool own_cooler = is_one_of(unit.oil_cooler.type_code.view(), {exchanger::types::liquid_plate_and_shell,
                                                                       exchanger::types::plate_and_shell_evaporator});
  (second_brand && (injects || own_cooler) ? add_oil_cooling_120_to_355 : add_oil_cooler_line)(unit, items);
  add_economizer_line(unit, items);
  return true;
}

}  // namespace order
