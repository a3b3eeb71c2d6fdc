#pragma once
#include <span>
#include <string_view>

#include "records/order_input.h"
#include "records/stage.h"

namespace order {

enum class LineKind { unit, accessory, document };
constexpr LineKind line_kinds[] = {LineKind::unit, LineKind::accessory, LineKind::document};

/// The lines of the stage's unit in `order_input`.
std::span<records::OrderLine> lines_of(records::Stage stage, LineKind kind);

/// Appends a line that has nothing but its code yet; a blank code is none. The 26th of a kind refuses the order.
void add_order_line(std::string_view code, records::Stage stage, LineKind kind = LineKind::unit);
constexpr auto QH0111 = add_order_line;

}  // namespace order
