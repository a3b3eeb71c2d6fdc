#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Messages of the order run.

namespace records {

/// order_messages.entry[5]
struct OrderMessage {
  Int routine = 0;  // routine number
  Int number = 0;   // message number
};
static_assert(std::is_trivially_copyable_v<OrderMessage>);
static_assert(sizeof(OrderMessage) == 8);
static_assert(offsetof(OrderMessage, number) == 4);

/// order_messages
struct OrderMessages {
  Int count = 0;  // may pass 5
  OrderMessage entry[5];
};
static_assert(std::is_trivially_copyable_v<OrderMessages>);

extern OrderMessages order_messages;

}  // namespace records
