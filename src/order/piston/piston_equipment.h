#pragma once
#include "order/items/ordered_unit.h"

namespace order {

// What a reciprocating unit has besides its compressor. Each `find_` answers a code number, blank for no line; what
// has no code refuses the order.

/// The panel, or with variable speed the converter. Heat pumps have their control in the compressor's code.
std::string QH0640(const OrderedUnit& unit);
constexpr auto find_control_code = QH0640;

constexpr Int converter_powers[] = {30, 37, 45, 55, 75, 90, 110, 132, 160, 200, 250, 315};  // kW
std::string QH0629(const OrderedUnit& unit);
constexpr auto find_converter_code = QH0629;

/// Extended unloading, and the parts of coupling or belt.
void QH0641(const OrderedUnit& unit);
constexpr auto add_drive_parts = QH0641;

/// Of a two-stage compressor whose interstage cooling is not open.
std::string QH0643(const OrderedUnit& unit);
constexpr auto find_interstage_cooler_code = QH0643;

/// A unit for which no separator is listed has its own, and no line.
void QH0364(const OrderedUnit& unit);
constexpr auto add_separator_line = QH0364;

}  // namespace order
