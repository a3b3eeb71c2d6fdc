/*
 * Gathers the texts that a computation left in the register's message slots and writes them as
 * error or comment elements. A slot's texts are cleaned first and then written in two groups. A
 * component's block asks for its own slots, and a separate call writes what the blocks leave over.
 * For that it works out again, by the same tests on slots and stages, which texts the blocks show,
 * so a change in what a block writes has to be made here too.
 */
#include "xmlio/answer/component_messages.h"

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "base/text.h"
#include "records/component_definitions.h"
#include "records/message_register.h"
#include "unit/compressors/compressor_store.h"

namespace xmlio {
namespace {

namespace message_slot = records::message_slot;
using records::component_definitions;
using records::Stage;

// Slots count from 1, so the loops below include this number itself.
constexpr Int slot_count = std::extent_v<decltype(records::MessageRegister::slot)>;

// The search is for capitals: a text with "error" in small letters stays a comment.
bool is_error(const std::string& text) {
  return text.find("ERROR") != std::string::npos;
}

std::vector<std::string> texts_of(const records::MessageSlot& messages) {
  std::vector<std::string> texts;
  for (const auto& text : messages.free_text) {
    Text<128> cleaned;
    if (text.padded() == cleaned.padded()) continue;  // nearly all are blank
    base::copy_printable(text.padded(), cleaned);
    // An entry without anything printable may turn out blank only after the cleaning, hence this
    // second test.
    if (!cleaned.blank()) texts.push_back(cleaned.str());
  }
  return texts;
}

/// Errors come first.
void write_texts(elements::ElementTarget target, const std::vector<std::string>& texts) {
  // Two passes keep the stored order within each group: "a", "ERROR b", "c" come out as "ERROR b",
  // "a", "c".
  for (const bool errors : {true, false}) {
    for (const auto& text : texts) {
      if (is_error(text) != errors) continue;
      elements::write_text(target, errors ? "COMPUTATION_ERROR" : "COMPUTATION_COMMENT", std::string_view(text));
    }
  }
}

/// Whether the slot belongs to a compressor of `stage`, which then shows it unless the slot has its own block.
bool goes_with_compressor(Int slot, Stage stage) {
  return records::has_compressor(stage) &&
         (slot == records::stage_slot(stage) || slot == message_slot::oil_cooler[stage] ||
          slot == message_slot::economizer[stage]);
}

/// Compressors that differ show the messages that are stored with them, in place of those in the register.
bool is_replaced_by_stored(Int slot) {
  return (component_definitions.repeat_switch.high && goes_with_compressor(slot, Stage::high)) ||
         (component_definitions.repeat_switch.low && goes_with_compressor(slot, Stage::low));
}

std::set<std::string> texts_in_blocks() {
  std::set<std::string> shown;
  const auto add = [&shown](const records::MessageSlot& messages) {
    for (auto& text : texts_of(messages)) shown.insert(std::move(text));
  };
  for (Int slot = 1; slot <= slot_count; ++slot) {
    const bool in_block =
        has_block(slot) || goes_with_compressor(slot, Stage::high) || goes_with_compressor(slot, Stage::low);
    // Replaced slots are passed over, since their texts come from the stored compressors in the
    // loop below.
    if (in_block && !is_replaced_by_stored(slot)) add(records::slot_record(slot));
  }
  for (const Stage stage : records::both_stages) {
    if (!records::has_compressor(stage) || !component_definitions.repeat_switch[stage]) continue;
    for (const auto& stored : unit::compressors_stored_for(stage)) {
      add(stored.compressor_messages);
      add(stored.oil_cooler_messages);
      add(stored.economizer_messages);
    }
  }
  return shown;
}

}  // namespace

bool has_block(Int slot) {
  using namespace message_slot;
  const auto& parts = component_definitions;
  if (slot == high_stage) return records::has_compressor(Stage::high);
  if (slot == low_stage) return records::has_compressor(Stage::low);
  const std::pair<Int, const records::ExchangerEntry*> entries[] = {
      {evaporator, &parts.exchanger.evaporator},
      {ice_machine, &parts.exchanger.ice_machine},
      {condenser, &parts.exchanger.condenser},
      {subcooler, &parts.exchanger.subcooler},
      {desuperheater, &parts.exchanger.desuperheater},
      {high_stage_superheater, &parts.exchanger.superheater.high},
      {low_stage_superheater, &parts.exchanger.superheater.low},
      {high_stage_oil_cooler, &parts.oil_cooler.high},
      {low_stage_oil_cooler, &parts.oil_cooler.low},
      {high_stage_economizer, &parts.economizer.high},
      {low_stage_economizer, &parts.economizer.low}};
  for (const auto& [its_slot, entry] : entries) {
    // The first match decides: a listed component with a blank type code has no block.
    if (its_slot == slot) return !entry->type_code.blank();
  }
  // For the interstage cooler the code may also say in words that there is none, so a filled code
  // alone is not enough.
  const auto cooler = parts.interstage_cooler.type_code.view();
  return slot == interstage_cooler && !cooler.empty() && cooler != "none" && cooler != "not.";
}

void write_messages_without_block(elements::ElementTarget target) {
  auto shown = texts_in_blocks();
  std::vector<std::string> texts;
  for (Int slot = 1; slot <= slot_count; ++slot) {
    // Behind the components come the slots of the engines, which also hold remarks on candidates that were rejected.
    const bool errors_only = slot > message_slot::interstage_cooler || is_replaced_by_stored(slot);
    for (const auto& text : texts_of(records::slot_record(slot))) {
      // The insert drops texts already shown and remembers new ones in one step. It runs only for
      // texts that pass the first test, so a remark left out here can still be written from a
      // later slot.
      if ((is_error(text) || !errors_only) && shown.insert(text).second) texts.push_back(text);
    }
  }
  write_texts(target, texts);
}

void write_compressor_messages(elements::ElementTarget target, Stage stage) {
  auto texts = texts_of(records::slot_record(records::stage_slot(stage)));
  for (const Int slot : {message_slot::oil_cooler[stage], message_slot::economizer[stage]}) {
    // With a block of its own the component shows these texts there, and they would appear twice.
    if (has_block(slot)) continue;
    for (const auto& text : texts_of(records::slot_record(slot))) {
      if (std::ranges::count(texts, text) == 0) texts.push_back(text);
    }
  }
  write_texts(target, texts);
}

void write_component_messages(elements::ElementTarget target, Int slot) {
  // A number outside the register writes nothing, which also keeps the lookup within its range.
  if (slot >= 1 && slot <= slot_count) write_texts(target, texts_of(records::slot_record(slot)));
}

}  // namespace xmlio
