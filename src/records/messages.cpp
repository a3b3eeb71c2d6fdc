#include "records/messages.h"

#include <cassert>

namespace records {

void Messages::raise(Message message, Real value) const {
  set_message(slot, message.kind, message.number, value);
}

void Messages::raise(Message message, std::initializer_list<Real> values) const {
  if (values.size() == 0) raise(message);
  for (const Real value : values) raise(message, value);
}

void Messages::raise_if(bool condition, Message message, Real value) const {
  clear(message);  // an earlier pass may have left its value
  if (condition) raise(message, value);
}

void Messages::defer(Message message) const {
  defer_message(slot, Int(message.kind), message.number, no_message_value);
}

void Messages::take_over(const MessageSlot& other) const {
  for (const MessageKind kind : {MessageKind::error, MessageKind::warning, MessageKind::note}) {
    const MessageKindBlock& block = other.kind[Int(kind) - 1];
    for (Int index = 0; index < 32 * Int(std::size(block.flag_word)); ++index) {
      const Message message = {kind, index + 1};
      const bool raised = (unsigned(block.flag_word[index / 32]) >> index % 32) & 1;
      if (!raised || has(message)) continue;
      for (std::size_t cell = 0; cell < std::size(block.owner); ++cell) {
        if (block.owner[cell] == message.number) raise(message, block.value[cell]);
      }
      if (!has(message)) raise(message);
    }
  }
}

void Messages::clear(Message message) const {
  clear_message(slot, message.kind, message.number);
}

void Messages::clear(std::initializer_list<Message> messages) const {
  for (const Message message : messages) clear(message);
}

void Messages::clear_range(Message first, Message last) const {
  assert(first.kind == last.kind && first.number <= last.number);
  for (Int number = first.number; number <= last.number; ++number) clear_message(slot, first.kind, number);
}

void Messages::clear_all(MessageKind kind) const {
  clear_messages(ClearOperation::kind, slot, Int(kind), 0);
}

void Messages::clear_all() const {
  for (const MessageKind kind : {MessageKind::error, MessageKind::warning, MessageKind::note}) clear_all(kind);
}

bool Messages::has(Message message) const {
  return message_is_set(slot, message.kind, message.number);
}

}  // namespace records
