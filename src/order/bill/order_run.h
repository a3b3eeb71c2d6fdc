#pragma once

namespace order {

/// Turns the computed unit into an order in `records::order_input`. The order is priced whole, or it has no amounts
/// and `list_reasons` says why.
void QH0153();
constexpr auto run_order = QH0153;

}  // namespace order
