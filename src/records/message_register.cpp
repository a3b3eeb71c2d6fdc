/*
 * Keeps messages of three kinds in numbered slots: a flag bit for each message number, sixteen
 * value cells shared by one kind in a slot, and a list of raised error numbers. Calls such as
 * `set_message` and `handle_message` build an `Entry`, which checks slot, kind and number once,
 * and go on only when its block is not null. Values enter through `set` and come out in
 * `fill_values`, which writes them over the "xxx" runs of a text. The state is the shared
 * `message_register`, used without a lock.
 */
#include "records/message_register.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"

namespace records {
namespace {

constexpr Int slot_count = 40;
constexpr Int last_message = 1024;
// Separates `no_message_value` (-9999) from the values that are kept. `set` does not store a value
// of -9000 or less.
constexpr Real lowest_value = -9000.0f;  // a cell below it is empty

bool inside(Int value, Int first, Int last) {
  return value >= first && value <= last;
}

/// One message of the register, checked; `block` is null when there is no such slot, kind or number.
struct Entry {
  MessageSlot* slot = nullptr;
  MessageKindBlock* block = nullptr;
  Int kind = 0;
  Int number = 0;

  // A negative slot stands for the current one. That may itself be 0, as after clearing the whole
  // register; the range check then fails and `block` stays null. `flags` and `is_set` read through
  // `block`, so test it first.
  Entry(Int slot_number, Int kind, Int number) : kind(kind), number(number) {
    if (slot_number < 0) slot_number = message_register.current_message_slot;
    if (!inside(slot_number, 1, slot_count) || !inside(kind, 1, 3) || !inside(number, 1, last_message)) return;
    slot = &slot_record(slot_number);
    block = &slot->kind[kind - 1];
  }
  // Message 33 is in word 1, bit 0: 32 / 32 = 1 and 32 % 32 = 0.
  Int& flags() const { return block->flag_word[(number - 1) / 32]; }
  // Shifted unsigned because bit 31 is the sign bit of `Int`. The mask of message 32 is negative,
  // so `is_set` compares with `!=` and not with `>`.
  Int bit() const { return Int(1u << ((number - 1) % 32)); }
  bool is_error() const { return MessageKind(kind) == MessageKind::error; }
  bool is_set() const { return (flags() & bit()) != 0; }
};

// Raising a message again takes a further cell for its value, which is how one text gets two
// values. When all sixteen cells are taken, the flag is still set but the value is dropped.
void set(const Entry& message, Real value) {
  message.flags() |= message.bit();
  auto& block = *message.block;
  if (value > lowest_value) {
    const auto cell =
        std::find_if(std::begin(block.value), std::end(block.value), [](Real v) { return v < lowest_value; });
    if (cell != std::end(block.value)) {
      *cell = value;
      block.owner[cell - block.value] = message.number;
    }
  }
  if (!message.is_error()) return;
  // Stops at the first place that holds this number or 0. If all 32 places hold other numbers,
  // only the flag records the error.
  for (Int& entry : message.slot->error_order) {
    if (entry == message.number) return;
    if (entry > 0) continue;
    entry = message.number;
    return;
  }
}

void clear(const Entry& message) {
  if (message.is_error()) {
    auto& order = message.slot->error_order;
    const auto entry = std::find(std::begin(order), std::end(order), message.number);
    // The later places do not move up; `set` can use the freed one again.
    if (entry != std::end(order)) *entry = 0;
  }
  message.flags() &= ~message.bit();
  // All of its values: one that stayed would stand in the text when the message is set again.
  for (int cell = 0; cell < 16; ++cell) {
    if (message.block->owner[cell] != message.number) continue;
    message.block->value[cell] = no_message_value;
    message.block->owner[cell] = 0;
  }
}

/// Writes `value` over the first run of "xxx" in the text; false when the run describes no format.
bool fill_value(base::TextSpan text, Real value) {
  const auto whole = text.padded();
  // Successive values fill successive runs, because a written run is no longer found. A run that
  // can't be written stays and is met again by the next value.
  const auto start = whole.find("xxx");
  if (start == std::string_view::npos) return true;
  const auto blank = std::min(whole.find(' ', start), whole.size());
  const auto point = whole.find('.', start);
  const int first = int(start) + 1;
  // In "at xxxx.x bar" the run starts at 3 and the blank is at 9: width 6, one decimal behind the
  // point at 7, so "F6.1" over characters 4 to 9. Everything up to the blank counts as part of the
  // run.
  const int width = int(blank - start);
  if (width > 99) return false;
  if (point >= blank) {
    // The cast drops the fraction, so 12.7 is written as 12. The clamp comes first because casting
    // a float beyond the range of `long long` is undefined.
    text.put_characters(
        first, int(blank),
        base::format_value(static_cast<long long>(std::clamp(value, -1e15f, 1e15f)), "I" + std::to_string(width)));
    return true;
  }
  const auto decimals = blank - point - 1;
  if (decimals > 9) return false;
  const std::string behind_width = "." + std::to_string(decimals);
  if (value <= 9999.0f) {
    text.put_characters(first, int(blank), base::format_value(value, "F" + std::to_string(width) + behind_width));
    return true;
  }
  // Large numbers need more room than the run has; what follows them is given up.
  text.put_characters(first, text.width(), base::format_value(value, "F12" + behind_width));
  const int used = base::text_length(text.padded());
  text.put_characters(used + 1, used + 1, ")");
  return true;
}

// `set` takes the lowest empty cell, so reading from cell 0 gives two values in the order they
// were raised, if no cell was freed in between. After a failure the remaining values are still
// tried.
Status fill_values(const Entry& message, base::TextSpan text) {
  Status status = 0;
  for (int cell = 0; cell < 16; ++cell) {
    if (message.block->owner[cell] != message.number) continue;
    if (!fill_value(text, message.block->value[cell])) status = 1;
  }
  base::shorten_blanks(text, 1);
  return status;
}

/// Status 2: there is no place.
Status add_text(const Text<128>& text, MessageSlot& slot) {
  const auto free =
      std::find_if(std::begin(slot.free_text), std::end(slot.free_text), [](const auto& t) { return t.blank(); });
  if (free == std::end(slot.free_text)) {
    log_lost_text(text.view());
    return 2;
  }
  *free = text;
  return 0;
}

}  // namespace

void (*lost_text_log)(std::string_view line) = nullptr;

void log_lost_text(std::string_view text) {
  if (lost_text_log) lost_text_log("no place for message - " + std::string(text));
}

void set_message(Int slot, MessageKind kind, Int number, Real value) {
  const Entry message(slot, Int(kind), number);
  if (message.block) set(message, value);
}

void clear_message(Int slot, MessageKind kind, Int number) {
  const Entry message(slot, Int(kind), number);
  if (message.block) clear(message);
}

bool message_is_set(Int slot, MessageKind kind, Int number) {
  const Entry message(slot, Int(kind), number);
  // `block` is tested first, as `is_set` would otherwise read through a null pointer.
  return message.block && message.is_set();
}

Status clear_messages(ClearOperation operation, Int slot, Int kind, Int number) {
  if (operation == ClearOperation::whole_register) {
    // The deferred messages and their count stay as they are.
    for (auto& each : message_register.slot) each = MessageSlot();
    message_register.current_message_slot = 0;
    return 0;
  }
  const bool one_message = operation == ClearOperation::message;
  // Clearing a kind ignores `number`; the 1 lets `Entry` judge slot and kind alone.
  const Entry message(slot, kind, one_message ? number : 1);
  if (!message.block) return 1;
  if (one_message) {
    clear(message);
  } else if (operation == ClearOperation::kind) {
    *message.block = MessageKindBlock();
    // The error list and the free texts lie outside the kind block, so they need emptying of their
    // own: the list with the errors, the texts with the notes.
    if (message.is_error()) std::fill(std::begin(message.slot->error_order), std::end(message.slot->error_order), 0);
    if (MessageKind(kind) == MessageKind::note)
      std::fill(std::begin(message.slot->free_text), std::end(message.slot->free_text), Text<128>());
  }
  return 0;
}

Status handle_message(MessageOperation operation, Int slot, Int kind, Int number, Real value, base::TextSpan text,
                      Logical& flag) {
  flag = false;
  const Entry message(slot, kind, number);
  if (!message.block) return 1;
  switch (operation) {
    case MessageOperation::set:
      set(message, value);
      return 0;
    case MessageOperation::test:
      flag = message.is_set();
      return 0;
    case MessageOperation::store_text: {
      // Works on a copy, so the caller's text keeps its runs. A full list is logged and gives
      // status 0; `store_errors` takes any other status for a text that could not be completed.
      Text<128> filled = text.padded();
      const Status status = fill_values(message, filled);
      return add_text(filled, *message.slot) == 0 ? status : 0;
    }
    case MessageOperation::fill_values:
      return fill_values(message, text);
    default:
      return 1;
  }
}

Status find_messages(Int slot, Int number, Logical& errors, Logical& warnings, Logical& notes) {
  errors = warnings = notes = false;
  if (slot > slot_count || number > last_message) return 1;
  const Int first = slot >= 1 ? slot : 1;
  // Here -1 does not mean the current slot: it searches all 40.
  const Int last = slot >= 1                               ? slot
                   : slot == message_slot::main_components ? message_slot::low_stage_superheater
                                                           : slot_count;
  Logical* const found[] = {&errors, &warnings, &notes};
  for (Int kind = 1; kind <= 3; ++kind) {
    for (Int s = first; s <= last && !*found[kind - 1]; ++s) {
      const auto& words = slot_record(s).kind[kind - 1].flag_word;
      *found[kind - 1] = number >= 1 ? Entry(s, kind, number).is_set()
                                     : std::any_of(std::begin(words), std::end(words), [](Int w) { return w != 0; });
    }
  }
  return 0;
}

Status edit_free_texts(FreeTextOperation operation, Int slot, base::PaddedText text) {
  // A negative slot is refused here and not replaced by the current one.
  if (!inside(slot, 1, slot_count)) return 1;
  MessageSlot& messages = slot_record(slot);
  if (operation == FreeTextOperation::remove) {
    const auto searched = text.substr(0, std::size_t(base::text_length(text)));
    // An empty search text is found at position 0 of every text, so it blanks the whole list.
    for (auto& stored : messages.free_text) {
      if (stored.padded().find(searched) != std::string_view::npos) stored = "";
    }
    return 0;
  }
  const Text<128> added = std::string_view(text);
  const auto& texts = messages.free_text;
  if (std::find(std::begin(texts), std::end(texts), added) != std::end(texts)) return 0;
  return add_text(added, messages);
}

void defer_message(Int slot, Int kind, Int number, Real value) {
  Int& count = message_register.deferred_count;
  // The count rises before the write: the first message goes to index 0, and from 100 on the index
  // stays 99. Slot, kind and number are stored unchecked, a negative slot as it is.
  count = std::min(count + 1, 100);
  message_register.deferred[count - 1] = {true, slot, kind, number, value};
}

}  // namespace records
