#pragma once

namespace order {

/// Turns the catalogue prices of all lines and motors into amounts of the order's currency and adds them up for each
/// unit and for the order. An amount that outgrows 32 bits refuses the order; a refused order has no amounts.
void price_order();
constexpr auto QH0508 = price_order;

/// Sets all amounts and totals to 0. The lines keep their catalogue prices.
void withdraw_prices();
constexpr auto QH1075 = withdraw_prices;

}  // namespace order
