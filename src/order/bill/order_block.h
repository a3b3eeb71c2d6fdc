#pragma once
#include "elements/element_lines.h"

namespace order {

/// Writes the order, priced or refused, as the block VURORUVI of an answer.
void write_order_block(elements::ElementTarget target);
constexpr auto QH1740 = write_order_block;

}  // namespace order
