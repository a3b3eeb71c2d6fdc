#pragma once
#include "order/items/ordered_unit.h"

namespace order {

// What a reciprocating unit has besides its compressor. Each `find_` answers a code number, blank for no line; what
// has no code refuses the order.

/// The panel, or with variable speed the converter. Heat pumps have their control in the compressor's code.
std::string find_control_code(const OrderedUnit& unit);
constexpr auto QH0640 = find_control_code;

constexpr Int converter_powers[] = {30, 37, 45, 55, 75, 90, 110, 132, 160, 200, 250, 315};  // kW
std::string find_converter_code(const OrderedUnit& unit);
constexpr auto QH0629 = find_converter_code;

/// Extended unloading, and the parts of coupling or belt.
void add_drive_parts(const OrderedUnit& unit);
constexpr auto QH0641 = add_drive_parts;

/// Of a two-stage compressor whose interstage cooling is not open.
std::string find_interstage_cooler_code(const OrderedUnit& unit);
constexpr auto QH0643 = find_interstage_cooler_code;

/// A unit for which no separator is listed has its own, and no line.
void add_separator_line(const OrderedUnit& unit);
constexpr auto QH0364 = add_separator_line;

}  // namespace order
