#pragma once
#include <initializer_list>

#include "message_names.h"
#include "records/message_register.h"

// How a calculation tells the user something: `stage_messages.raise(message::stage::load_corrected)`.
// The names and their texts stand in catalogue/messages.txt.
//
// A unit is computed in many passes. So that its messages outlive them, a step clears only those that it raises itself,
// when it starts, and set-up defers what it has to say.

namespace records {

/// The messages of one slot of the register.
struct Messages {
  Int slot;

  /// The values take the places of the "xxx" in the text. Those of an earlier call stay in front of them.
  void raise(Message message, Real value = no_message_value) const;
  void raise(Message message, std::initializer_list<Real> values) const;
  /// Raises the message, with this value alone, or clears it.
  void raise_if(bool condition, Message message, Real value = no_message_value) const;
  /// Has the message raised when the unit computation ends, so that nothing clears it meanwhile.
  void defer(Message message) const;

  /// Raises, with their values, the messages of `other` that this slot does not have yet.
  void take_over(const MessageSlot& other) const;

  void clear(Message message) const;
  void clear(std::initializer_list<Message> messages) const;
  /// Clears two messages of one kind and all that stand between them in the catalogue.
  void clear_range(Message first, Message last) const;
  /// The free texts go with the notes.
  void clear_all(MessageKind kind) const;
  void clear_all() const;

  bool has(Message message) const;
};

/// Those of the stage in hand, which is the current message slot.
constexpr Messages stage_messages{message_slot::current};
constexpr Messages unit_messages{message_slot::unit};

}  // namespace records
