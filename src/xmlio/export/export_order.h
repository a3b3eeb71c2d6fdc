#pragma once

namespace xmlio {

/// Writes the `order_data` section, with the choices of each stage that has a unit type code.
void QH1621();
constexpr auto export_order = QH1621;

}  // namespace xmlio
