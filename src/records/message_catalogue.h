#pragma once
#include <span>
#include <string_view>

#include "base/types.h"
#include "records/message_register.h"

// Every text that a message number can stand for, from catalogue/messages.txt. Text n of a section is that of message
// n; a blank one has no text.

namespace records {

using MessageTexts = std::span<const std::string_view>;

struct MessageSection {
  Int slot;
  MessageKind kind;
  MessageTexts texts;
};

/// The texts for the messages of one kind in a slot; empty when the slot has none.
MessageTexts message_texts(Int slot, MessageKind kind);

/// Names of the refrigerant state points 1 to 7, and of the steps 1 to 8 that each is computed in.
std::string_view state_point_name(int point);
std::string_view state_point_step(int point, int step);

}  // namespace records
