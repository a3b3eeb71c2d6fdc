/*
 * Collects the distinct reasons for a refusal in a short list, and returns the text of a reason
 * only when it enters that list.
 */
#include "order/input/message_collector.h"

#include <algorithm>

#include "order/input/message_texts.h"
#include "records/order_messages.h"

namespace order {

void report_order_message(Int operation, Int routine, Int number, base::TextSpan text) {
  text.assign("");
  if (operation != 1) return;
  auto& messages = records::order_messages;
  const Int kept = Int(std::size(messages.entry));
  // `count` can exceed the array. Clamped, a count of 7 with 5 entries searches those 5 and no
  // further.
  auto* const end = messages.entry + std::clamp<Int>(messages.count, 0, kept);
  if (std::any_of(messages.entry, end, [&](const auto& entry) { return entry.number == number; })) return;
  ++messages.count;
  if (messages.count < 1 || messages.count > kept) return;
  messages.entry[messages.count - 1] = {routine, number};
  if (number >= 1 && number <= Int(std::size(message_texts))) text.assign(message_texts[number - 1]);
}

}  // namespace order
