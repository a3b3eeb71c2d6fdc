#pragma once

namespace order {

/// Turns the catalogue prices of all lines and motors into amounts of the order's currency and adds them up for each
/// unit and for the order. An amount that outgrows 32 bits refuses the order; a refused order has no amounts.
void QH0508();
constexpr auto price_order = QH0508;

/// Sets all amounts and totals to 0. The lines keep their catalogue prices.
void QH1075();
constexpr auto withdraw_prices = QH1075;

}  // namespace order
