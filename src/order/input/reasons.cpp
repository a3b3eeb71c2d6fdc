/*
 * Collects the refusals of an order in `records::order_messages`, where one entry is enough to
 * count the order as refused.
 */
#include "order/input/reasons.h"

#include <algorithm>

#include "order/input/message_collector.h"
#include "order/input/message_texts.h"
#include "records/order_messages.h"

namespace order {

void refuse(Int routine, std::initializer_list<Reason> reasons) {
  Text<60> unused;
  for (const Reason reason : reasons) report_order_message(1, routine, Int(reason), unused);
}

bool is_refused() {
  return records::order_messages.count > 0;
}

std::vector<std::string> list_reasons() {
  const auto& [count, entries] = records::order_messages;
  std::vector<std::string> texts;
  // The cap keeps the loop inside the entries; message numbers start at 1, the texts at 0.
  for (Int i = 0; i < std::min(count, Int(std::size(entries))); ++i) {
    texts.emplace_back(message_texts[entries[i].number - 1]);
  }
  return texts;
}

}  // namespace order
