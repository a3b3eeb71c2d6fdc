#pragma once

namespace xmlio {

/// Writes the `order_data` section, with the choices of each stage that has a unit type code.
void export_order();
constexpr auto QH1621 = export_order;

}  // namespace xmlio
