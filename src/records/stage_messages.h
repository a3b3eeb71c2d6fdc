#pragma once
#include <initializer_list>

#include "records/message_register.h"

// Messages of the stage in hand, which is the current message slot.

namespace records {

/// Raises a message; one with several values in its text is raised once for each.
inline void raise(MessageKind kind, Int number, std::initializer_list<Real> values = {}) {
  if (values.size() == 0) set_message(message_slot::current, kind, number);
  for (const Real value : values) set_message(message_slot::current, kind, number, value);
}

inline void clear(MessageKind kind, std::initializer_list<Int> numbers) {
  for (const Int number : numbers) clear_message(message_slot::current, kind, number);
}

/// Raises the message or clears it.
inline void raise_if(bool condition, MessageKind kind, Int number) {
  if (condition) {
    raise(kind, number);
  } else {
    clear(kind, {number});
  }
}

}  // namespace records
