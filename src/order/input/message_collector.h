#pragma once
#include "base/text.h"
#include "base/types.h"

namespace order {

/// Reports why the current unit can't be ordered: `routine` is the number of the routine that found it, `number` that
/// of the message. `text` receives the message when it is one of the first five that differ, else it becomes blank.
/// `records::order_messages.count` counts all that differ.
void report_order_message(Int operation, Int routine, Int number, base::TextSpan text);
constexpr auto QH0657 = report_order_message;

}  // namespace order
