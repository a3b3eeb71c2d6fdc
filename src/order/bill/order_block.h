#pragma once
#include "elements/element_lines.h"

namespace order {

/// Writes the order, priced or refused, as the block VURORUVI of an answer.
void QH1740(elements::ElementTarget target);
constexpr auto write_order_block = QH1740;

}  // namespace order
