#pragma once
#include "order/items/ordered_unit.h"

namespace order {

// The code number of a reciprocating compressor, by its refrigerant and the cooling of heads and oil that the order
// chooses. Blank, and the order is refused, when it is not built so.

std::string find_vln_code(const OrderedUnit& unit);
constexpr auto QH0632 = find_vln_code;
std::string find_krd_code(const OrderedUnit& unit);
constexpr auto QH0633 = find_krd_code;
std::string find_tvln_code(const OrderedUnit& unit);
constexpr auto QH0638 = find_tvln_code;
std::string find_tkrd_code(const OrderedUnit& unit);
constexpr auto QH0639 = find_tkrd_code;
std::string find_heat_pump_code(const OrderedUnit& unit);
constexpr auto QH0634 = find_heat_pump_code;

/// R22, R134a, R404A or R407C.
bool on_usual_halocarbon(const OrderedUnit& unit);

}  // namespace order
