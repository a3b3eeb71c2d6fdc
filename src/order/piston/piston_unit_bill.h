#pragma once
#include "order/items/ordered_unit.h"

namespace order {

/// The unit lines of a reciprocating compressor: compressor, control, drive parts, interstage cooler, oil separator;
/// and the data of its belt drive. A bare block has the first line only.
void make_piston_unit_lines(const OrderedUnit& unit);
constexpr auto QH1862 = make_piston_unit_lines;

}  // namespace order
