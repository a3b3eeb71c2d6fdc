/*
 * Sets or clears numbered messages in one slot of the message register, with a shorthand for each
 * kind.
 */
#pragma once
#include "records/message_register.h"

namespace exchanger {

/// Raises and clears messages of one slot.
struct SlotMessages {
  Int slot;

  // Passing the condition itself as `on` also removes a message that an earlier pass raised.
  // `error` has no such switch and only raises.
  void show(records::MessageKind kind, Int number, bool on, Real value = records::no_message_value) const {
    if (on) {
      records::set_message(slot, kind, number, value);
    } else {
      records::clear_message(slot, kind, number);
    }
  }
  void error(Int number, Real value = records::no_message_value) const {
    records::set_message(slot, records::MessageKind::error, number, value);
  }
  void warn(Int number, bool on, Real value = records::no_message_value) const {
    show(records::MessageKind::warning, number, on, value);
  }
  void note(Int number, bool on, Real value = records::no_message_value) const {
    show(records::MessageKind::note, number, on, value);
  }
};

}  // namespace exchanger
