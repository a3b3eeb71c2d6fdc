#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Errors, warnings and notes that a computation collects for the user.

namespace records {

/// message_register.deferred[100]
struct DeferredMessage {
  Logical set;
  Int slot = 0;
  Int kind = 0;
  Int number = 0;
  Real value = 0;  // −9999.0 = none
};
static_assert(std::is_trivially_copyable_v<DeferredMessage>);
static_assert(sizeof(DeferredMessage) == 20);
static_assert(offsetof(DeferredMessage, kind) == 8);
static_assert(offsetof(DeferredMessage, value) == 16);

/// Member of the records below.
struct MessageKindBlock {
  Real value[16] = {-9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f,
                    -9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f, -9999.0f};  // −9999.0 = empty
  Int owner[16] = {};      // message number of the cell
  Int flag_word[32] = {};  // message n: word (n−1)/32, bit (n−1) mod 32
};
static_assert(std::is_trivially_copyable_v<MessageKindBlock>);
static_assert(sizeof(MessageKindBlock) == 256);
static_assert(offsetof(MessageKindBlock, owner) == 64);
static_assert(offsetof(MessageKindBlock, flag_word) == 128);

/// message_register.slot[40]
struct MessageSlot {
  MessageKindBlock kind[3];  // error, warning, note
  Int error_order[32] = {};
  Text<128> free_text[32];
};
static_assert(std::is_trivially_copyable_v<MessageSlot>);
static_assert(sizeof(MessageSlot) == 4992);
static_assert(offsetof(MessageSlot, error_order) == 768);
static_assert(offsetof(MessageSlot, free_text) == 896);

/// message_register
struct MessageRegister {
  DeferredMessage deferred[100];
  Int deferred_count = 0;  // stops at 100
  MessageSlot slot[40];
  Int current_message_slot = 0;  // slot −1 in a call means this one
};
static_assert(std::is_trivially_copyable_v<MessageRegister>);

extern MessageRegister message_register;

}  // namespace records
