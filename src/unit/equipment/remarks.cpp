/*
 * Collects remark lines from plate exchangers, plate oil coolers and an outside program into the
 * free texts of message slots. collect_remarks() decides which positions and texts take part, and
 * add_texts() appends them behind those already there, so texts that share a slot stand in the
 * order of the calls.
 */
#include "unit/equipment/remarks.h"

#include <algorithm>
#include <span>

#include "exchanger/common/positions.h"
#include "records/message_register.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "unit/setup/setup_parts.h"

namespace unit {

namespace {

using exchanger::Position;
using records::Stage;

std::span<Text<128>> free_texts(Int slot) {
  return records::slot_record(slot).free_text;
}

/// Adds `lines` behind the texts of a slot. What has no room there overwrites the last one.
template <class Lines>
void add_texts(Int slot, const Lines& lines) {
  const auto texts = free_texts(slot);
  auto place = std::ranges::find_if(texts, &Text<128>::blank);
  if (place == texts.end()) return;
  for (const auto& line : lines) {
    *place = line.view();
    if (place + 1 != texts.end()) ++place;
  }
}

void add_remarks(Position position) {
  const auto& row = *exchanger::find_position(position);
  add_texts(row.message_slot, row.record->remark_lines);
}

/// Plate exchangers and the plates of packages.
bool is_rated_by_plate_route(Position position) {
  const auto& entry = *exchanger::find_position(position)->entry;
  return !entry.type_code.blank() && entry.route == records::Route::plate && entry.is_plate_kind();
}

bool has_plate_oil_cooler(Stage stage, Position position) {
  return is_screw(stage) && records::stage_data.stage[stage].oil_cooler_selection > records::selection::none &&
         exchanger::find_position(position)->entry->construction == records::Construction::plate;
}

}  // namespace

void collect_remarks() {
  if (has_plate_oil_cooler(Stage::high, Position::high_oil_cooler)) add_remarks(Position::high_oil_cooler);
  if (has_plate_oil_cooler(Stage::low, Position::low_oil_cooler)) add_remarks(Position::low_oil_cooler);
  for (const Position position : {Position::evaporator, Position::condenser, Position::subcooler})
    if (is_rated_by_plate_route(position)) add_remarks(position);
  constexpr int shown_texts = 5;
  const auto& outside = records::unit_results;
  if (outside.outside_text_switch) {
    // The first text names the stage that the others are about.
    const bool low = outside.outside_texts[0].view().starts_with(records::letter_of(Stage::low));
    // The first text is among the five shown, and any start other than the low stage's letter
    // files them under the high stage.
    add_texts(records::stage_slot(low ? Stage::low : Stage::high), std::span(outside.outside_texts).first(shown_texts));
  }
}

}  // namespace unit
