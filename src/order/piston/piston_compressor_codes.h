#pragma once
#include "order/items/ordered_unit.h"

namespace order {

// The code number of a reciprocating compressor, by its refrigerant and the cooling of heads and oil that the order
// chooses. Blank, and the order is refused, when it is not built so.

std::string QH0632(const OrderedUnit& unit);
constexpr auto find_vln_code = QH0632;
std::string QH0633(const OrderedUnit& unit);
constexpr auto find_krd_code = QH0633;
std::string QH0638(const OrderedUnit& unit);
constexpr auto find_tvln_code = QH0638;
std::string QH0639(const OrderedUnit& unit);
constexpr auto find_tkrd_code = QH0639;
std::string QH0634(const OrderedUnit& unit);
constexpr auto find_heat_pump_code = QH0634;

/// R22, R134a, R404A or R407C.
bool on_usual_halocarbon(const OrderedUnit& unit);

}  // namespace order
