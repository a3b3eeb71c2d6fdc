#pragma once
#include <algorithm>
#include <cstddef>
#include <string_view>
#include <type_traits>

#include "base/text.h"
#include "base/types.h"

// Errors, warnings and notes that a computation collects for the user.

namespace records {

/// The value of a message that has none.
constexpr Real no_message_value = -9999.0f;

/// message_register.deferred[100]
struct DeferredMessage {
  Logical set;
  Int slot = 0;
  Int kind = 0;
  Int number = 0;
  Real value = 0;
};
static_assert(std::is_trivially_copyable_v<DeferredMessage>);
static_assert(sizeof(DeferredMessage) == 20);
static_assert(offsetof(DeferredMessage, kind) == 8);
static_assert(offsetof(DeferredMessage, value) == 16);

/// Member of the records below.
struct MessageKindBlock {
  Real value[16];          // `no_message_value` = empty
  Int owner[16] = {};      // message number of the cell
  Int flag_word[32] = {};  // message n: word (n−1)/32, bit (n−1) mod 32

  MessageKindBlock() { std::ranges::fill(value, no_message_value); }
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

/// What the register holds for `slot`, 1 to 40.
inline MessageSlot& slot_record(Int slot) {
  return message_register.slot[slot - 1];
}

/// The kinds of message as the register numbers them.
enum class MessageKind : Int { error = 1, warning = 2, note = 3 };

/// A message of some slot's table. Those that the code raises have names: see records/messages.h.
struct Message {
  MessageKind kind;
  Int number;

  bool operator==(const Message&) const = default;
};

/// The register's slots that components and callers name.
namespace message_slot {
constexpr Int main_components = -2;  // for `find_messages`: from the unit to the superheaters
constexpr Int all = 0;               // for `find_messages` and `report_messages`
constexpr Int current = -1;          // the one that `current_message_slot` names
constexpr Int unit = 1;
constexpr Int high_stage = 2;
constexpr Int low_stage = 3;
constexpr Int evaporator = 4;
constexpr Int ice_machine = 5;
constexpr Int condenser = 6;
constexpr Int subcooler = 7;
constexpr Int desuperheater = 8;
constexpr Int high_stage_superheater = 9;
constexpr Int low_stage_superheater = 10;
constexpr Int high_stage_oil_cooler = 11;
constexpr Int low_stage_oil_cooler = 12;
constexpr Int high_stage_economizer = 13;
constexpr Int low_stage_economizer = 14;
constexpr Int interstage_cooler = 15;
// Where the engines report what they rate for a component. These texts are filed under that component.
constexpr Int high_stage_oil_cooler_by_refrigerant = 16;
constexpr Int low_stage_oil_cooler_by_refrigerant = 17;
constexpr Int high_stage_oil_cooler_by_water = 18;
constexpr Int low_stage_oil_cooler_by_water = 19;
constexpr Int desuperheater_condensing_zone = 20;
constexpr Int desuperheater_gas_zone = 21;
constexpr Int high_stage_economizer_rating = 22;
constexpr Int low_stage_economizer_rating = 23;
constexpr Int evaporator_oil_rectifier = 28;
constexpr Int condenser_oil_rectifier = 29;
constexpr Int interstage_oil_rectifier = 30;
}  // namespace message_slot

// Messages by their numbers; calculations use `Messages` and names. Slot -1 is the current slot; a bad slot or
// number changes nothing.

/// Raises message `number`. A message with two values in its text is raised twice, first with the first value.
void set_message(Int slot, MessageKind kind, Int number, Real value = no_message_value);
void clear_message(Int slot, MessageKind kind, Int number);
bool message_is_set(Int slot, MessageKind kind, Int number);

enum class ClearOperation : Int { whole_register = 1, kind = 2, message = 3 };

/// Clears the whole register (at the start of a request), one kind of a slot, or one message.
/// Status 1: no such slot, kind or number.
Status clear_messages(ClearOperation operation, Int slot, Int kind, Int number);
constexpr auto QH0214 = clear_messages;

enum class MessageOperation : Int { set = 1, test = 2, store_text = 3, fill_values = 4 };

/// Sets a message, tests it (`flag`), stores `text` among the slot's free texts with the message's values in place of
/// its "xxx" runs, or fills the values into `text` itself. Status 1: no such slot, kind, number or operation, or a
/// value that can't be written.
Status handle_message(MessageOperation operation, Int slot, Int kind, Int number, Real value, base::TextSpan text,
                      Logical& flag);
constexpr auto QH0202 = handle_message;

/// Which kinds of message are set. Slot 1 to 40: that one; -2: slots 1 to 10; any other: all. Number 0: any message.
Status find_messages(Int slot, Int number, Logical& errors, Logical& warnings, Logical& notes);
constexpr auto QH0501 = find_messages;

enum class FreeTextOperation : Int { add = 1, remove = 2 };

/// Tells the log of a text that finds no place among the free texts of its slot. The server hands its log in.
void log_lost_text(std::string_view text);
extern void (*lost_text_log)(std::string_view line);

/// Adds `text` to the slot's free texts, unless it stands there, or removes all texts that hold it.
/// Status 1: no such slot; 2: no room.
Status edit_free_texts(FreeTextOperation operation, Int slot, base::PaddedText text);
constexpr auto QH0259 = edit_free_texts;

/// Notes a message that is raised when the unit computation ends. The 101st and later ones replace the 100th.
void defer_message(Int slot, Int kind, Int number, Real value);
constexpr auto QH0750 = defer_message;

}  // namespace records
