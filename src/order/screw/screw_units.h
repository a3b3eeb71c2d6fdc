#pragma once
#include "order/items/ordered_unit.h"

namespace order {

// The lines of a screw unit itself, by its size. What has no code refuses the order.

/// Sizes 110, 128, 163 and 202: unit, automatic volume ratio, oil separator and motor base. A unit with a converter has
/// all of them in its drive line.
void QH0645(const OrderedUnit& unit);
constexpr auto add_unit_110_to_202 = QH0645;

/// The second brand's sizes: unit, second and booster code.
void QH0646(const OrderedUnit& unit);
constexpr auto add_unit_120_to_355 = QH0646;

/// Their oil pump, where the rating warned of low oil pressure; a high discharge pressure refuses them.
void QH1888(const OrderedUnit& unit);
constexpr auto add_low_oil_pressure_line = QH1888;

/// Sizes 109, 133 and 159: unit with its motor, oil cooling and economizer.
void QH1754(const OrderedUnit& unit);
constexpr auto add_unit_109_to_159 = QH1754;
constexpr auto QH0505 = QH1754, QH0514 = QH1754;

}  // namespace order
