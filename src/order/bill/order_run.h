#pragma once

namespace order {

/// Turns the computed unit into an order in `records::order_input`. The order is priced whole, or it has no amounts
/// and `list_reasons` says why.
void run_order();
constexpr auto QH0153 = run_order;

}  // namespace order
