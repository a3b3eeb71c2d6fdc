#pragma once

namespace order {

/// Replaces "C:\NRVPrices\Price.txt" as a whole by the quantities and code numbers of the priced order. A file that
/// can't be written leaves the last one.
void write_price_file();

}  // namespace order
