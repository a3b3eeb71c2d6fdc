/*
 * Turns the set messages into lines in the free-text lists of `message_register`.
 * `report_messages` goes over its slots in passes: it stores the texts of their own messages,
 * files them under the components where they are shown, adds failed state points if there was an
 * error, and blanks repeats. The order matters, because the unit's texts are placed by what the
 * component lists already hold. A list has 32 places; filing logs a text that finds none or is
 * pushed out.
 */
#include "records/message_report.h"

#include <algorithm>

#include "records/component_definitions.h"
#include "records/message_texts.h"
#include "records/messages.h"
#include "records/stage_data.h"

namespace records {
namespace {

// Length of `free_text` and of `error_order` alike; it has to follow both.
constexpr int text_count = 32;

struct SlotRange {
  Int first, last;
};

struct Found {
  bool errors = false, warnings = false, notes = false;
};

// Returns a reference to the array and not a pointer, so that range loops and `insert_text` know
// its length.
Text<128> (&free_texts(Int slot))[text_count] {
  return slot_record(slot).free_text;
}

/// Stores the text of message `number` with its values among the slot's free texts.
Status store_message(Int slot, MessageKind kind, Int number) {
  // The status of the search is not used: a text that isn't found is blank, and storing a blank
  // text leaves its place free.
  Text<128> text;
  Logical unused;
  switch (kind) {
    case MessageKind::error:
      find_error_text(slot, number, text);
      break;
    case MessageKind::warning:
      find_warning_text(slot, number, text);
      break;
    case MessageKind::note:
      find_note_text(slot, number, text);
      break;
  }
  return handle_message(MessageOperation::store_text, slot, Int(kind), number, no_message_value, text, unused);
}

/// The last error raised comes first.
bool store_errors(Int slot) {
  bool found = false;
  const auto& order = slot_record(slot).error_order;
  // Walks from the last place to the first. A 0 marks an unused place, and the flag decides
  // whether a listed number still counts.
  for (int entry = text_count - 1; entry >= 0; --entry) {
    if (order[entry] == 0 || !message_is_set(slot, MessageKind::error, order[entry])) continue;
    found = true;
    // A failure puts an error text into the unit's list but does not set the flag of that message.
    if (store_message(slot, MessageKind::error, order[entry]) != 0) {
      store_message(message_slot::unit, MessageKind::error, message::unit::text_not_decoded.number);
    }
  }
  return found;
}

bool store_all(Int slot, MessageKind kind) {
  bool found = false;
  const auto& words = slot_record(slot).kind[Int(kind) - 1].flag_word;
  for (Int number = 1; number <= 1024; ++number) {
    // A zero word rules out its 32 numbers without a lookup.
    if (words[(number - 1) / 32] == 0 || !message_is_set(slot, kind, number)) continue;
    found = true;
    store_message(slot, kind, number);
  }
  return found;
}

void add_text(Int slot, const Text<128>& text) {
  for (auto& place : free_texts(slot)) {
    if (!place.blank()) continue;
    place = text;
    return;
  }
  log_lost_text(text.view());
}

// The source list keeps its texts; its gaps are not carried over.
void add_texts(Int from, Int to) {
  for (const auto& text : free_texts(from)) {
    if (!text.blank()) add_text(to, text);
  }
}

void add_oil_rectifier(Int from, Int to) {
  const auto& texts = free_texts(from);
  // Without this check the heading would stand alone when the rectifier has no texts.
  if (std::all_of(std::begin(texts), std::end(texts), [](const auto& text) { return text.blank(); })) return;
  add_text(to, "Oil rectifier:");
  add_texts(from, to);
}

/// Puts `text` at `place` (from 0); the texts from there on move one place down and the last one is lost.
void insert_text(Text<128> (&texts)[text_count], int place, const Text<128>& text) {
  if (!texts[text_count - 1].blank()) log_lost_text(texts[text_count - 1].view());
  // Copied from the end because source and target overlap. `text` must not be an element of
  // `texts`: the shift could overwrite it before it is written to its place.
  std::copy_backward(texts + place, texts + text_count - 1, texts + text_count);
  texts[place] = text;
}

/// Warnings of the unit come on top of a component's texts, its notes behind the component's last warning.
void insert_unit_texts(Int slot) {
  auto& texts = free_texts(slot);
  for (const auto& text : free_texts(message_slot::unit)) {
    // "WARN" and "NB" match the prefixes set in records/message_texts.cpp; change them together.
    // Each warning goes in at 0 and pushes the one before it down, so A, B end up as B, A.
    if (text.view().starts_with("WARN")) insert_text(texts, 0, text);
  }
  for (const auto& text : free_texts(message_slot::unit)) {
    if (!text.view().starts_with("NB")) continue;
    // Looks upward from the end for the last warning. In a list of error, warning, note the place
    // is 2, ahead of the note; without a warning it is 0.
    int place = text_count - 1;
    while (place > 0 && !texts[place - 1].view().starts_with("WARN")) --place;
    insert_text(texts, place, text);
  }
}

/// The unit has no place of its own in the lists: its texts go to the first component that exists.
void file_unit_texts() {
  // The check for a stage comes one slot after the stage's own list is served. With a high stage
  // compressor only slot 2 gets the texts, with just a low stage one slots 2 and 3, with neither
  // slots 2 to 8.
  for (Int slot = message_slot::high_stage; slot <= message_slot::desuperheater; ++slot) {
    if (slot == message_slot::low_stage && has_compressor(Stage::high)) return;
    if (slot == message_slot::evaporator && has_compressor(Stage::low)) return;
    insert_unit_texts(slot);
  }
}

/// Where the texts of auxiliary exchangers are shown. Those of oil coolers count only in their mode of oil cooling.
struct Filing {
  Int from, to;
  Stage stage = Stage::high;
  Int oil_cooling_mode = 0;  // 0 = any
};
// No `to` is also a `from`, so a text is not passed on twice. Slots 16 and 18 both lead to 11, but
// need modes 3 and 2 of the high stage, so one mode admits only one of them.
constexpr Filing filings[] = {
    {message_slot::high_stage_oil_cooler_by_refrigerant, message_slot::high_stage_oil_cooler, Stage::high, 3},
    {message_slot::low_stage_oil_cooler_by_refrigerant, message_slot::low_stage_oil_cooler, Stage::low, 3},
    {message_slot::high_stage_oil_cooler_by_water, message_slot::high_stage_oil_cooler, Stage::high, 2},
    {message_slot::low_stage_oil_cooler_by_water, message_slot::low_stage_oil_cooler, Stage::low, 2},
    {message_slot::desuperheater_condensing_zone, message_slot::desuperheater},
    {message_slot::desuperheater_gas_zone, message_slot::desuperheater},
    {message_slot::high_stage_economizer_rating, message_slot::high_stage_economizer},
    {message_slot::low_stage_economizer_rating, message_slot::low_stage_economizer},
};

/// Files the texts of a slot without a place of its own under the component where they are shown.
void file_texts(Int slot) {
  using namespace message_slot;
  for (const Filing& filing : filings) {
    // Read for each row, but it matters only where the row names a mode.
    const Int mode = stage_data.stage[filing.stage].oil_cooling_mode;
    if (filing.from == slot && (filing.oil_cooling_mode == 0 || filing.oil_cooling_mode == mode)) {
      return add_texts(slot, filing.to);
    }
  }

  const auto& definitions = component_definitions;
  const auto &evaporator_entry = definitions.exchanger.evaporator, &condenser_entry = definitions.exchanger.condenser;
  const auto& cooler = definitions.interstage_cooler;
  const bool two_stages = has_compressor(Stage::high) && has_compressor(Stage::low);
  switch (slot) {
    case unit:
      return file_unit_texts();
    case evaporator_oil_rectifier:
      // Texts of a rectifier that fails its test stay in their own slot. The type code is tested
      // first, so an entry without one is not judged by its other fields.
      if (!evaporator_entry.type_code.blank() && evaporator_entry.is_flooded()) {
        add_oil_rectifier(slot, evaporator);
      }
      return;
    case condenser_oil_rectifier:
      if (!condenser_entry.type_code.blank() && condenser_entry.route == Route::cascade)
        add_oil_rectifier(slot, condenser);
      return;
    case interstage_oil_rectifier:
      if (two_stages && !cooler.type_code.blank() && cooler.route == Route::cascade)
        add_oil_rectifier(slot, interstage_cooler);
      return;
  }
}

void blank_repeated_texts(Int slot) {
  auto& texts = free_texts(slot);
  // The first of equal texts stays. Gaps are not closed, so the other texts keep their places.
  for (int i = 0; i < text_count - 1; ++i) {
    if (texts[i].blank()) continue;
    for (int later = i + 1; later < text_count; ++later) {
      if (texts[later] == texts[i]) texts[later] = "";
    }
  }
}

}  // namespace

Status report_messages(Int slot, ReportOption option) {
  // Only 0 means all slots here; other values outside 1 to 40, -1 included, end with status 0 and
  // no change.
  const SlotRange range = slot == message_slot::all ? SlotRange{1, 40} : SlotRange{slot, slot};
  if (range.first < 1 || range.last > 40) return 0;
  if (option == ReportOption::clear_texts) {
    for (Int s = range.first; s <= range.last; ++s) std::fill_n(free_texts(s), text_count, Text<128>());
    return 0;
  }

  Found found;
  for (Int s = range.first; s <= range.last; ++s) {
    // `|=` calls the function even when an error was found before; with `||` the texts of later
    // slots would not be stored.
    found.errors |= store_errors(s);
    if (option != ReportOption::all_messages) continue;
    found.warnings |= store_all(s, MessageKind::warning);
    found.notes |= store_all(s, MessageKind::note);
  }
  // Needs a loop of its own: slot 1 comes first and inserts into the lists of later slots, which
  // must be filled by then. For a single slot, filing can reach a list outside the range, where
  // repeats are not blanked.
  for (Int s = range.first; s <= range.last; ++s) file_texts(s);
  if (found.errors) {
    Text<1> unused;
    // Runs after filing, so these lines are not copied from an auxiliary slot to a component.
    // `unused` only fills a parameter that writing does not touch.
    for (Int s = range.first; s <= range.last; ++s) report_failed_states(StatePointOperation::write, s, unused);
  }
  for (Int s = range.first; s <= range.last; ++s) blank_repeated_texts(s);

  // The gravest kind decides. With `errors_only` the other two were not looked at, so the result
  // is 1 or 0.
  if (found.errors) return 1;
  if (found.warnings) return 2;
  return found.notes ? 3 : 0;
}

}  // namespace records
