#pragma once
#include "order/items/ordered_unit.h"

namespace order {

// The lines of a screw unit itself, by its size. What has no code refuses the order.

/// Sizes 110, 128, 163 and 202: unit, automatic volume ratio, oil separator and motor base. A unit with a converter has
/// all of them in its drive line.
void add_unit_110_to_202(const OrderedUnit& unit);
constexpr auto QH0645 = add_unit_110_to_202;

/// The second brand's sizes: unit, second and booster code.
void add_unit_120_to_355(const OrderedUnit& unit);
constexpr auto QH0646 = add_unit_120_to_355;

/// Their oil pump, where the rating warned of low oil pressure; a high discharge pressure refuses them.
void add_low_oil_pressure_line(const OrderedUnit& unit);
constexpr auto QH1888 = add_low_oil_pressure_line;

/// Sizes 109, 133 and 159: unit with its motor, oil cooling and economizer.
void add_unit_109_to_159(const OrderedUnit& unit);
constexpr auto QH1754 = add_unit_109_to_159;
constexpr auto QH0505 = add_unit_109_to_159, QH0514 = add_unit_109_to_159;

}  // namespace order
