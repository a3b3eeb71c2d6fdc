/*
 * Builds message lines from the catalogue and from the failed state points of the cycle.
 * `find_text` puts the prefix of the kind before a record; `find_message_text` also checks that
 * the message is set and lets `handle_message` fill in its values. `report_failed_states` writes
 * lines for failed points or recognises such a line by its prefix and name.
 */
#include "records/message_texts.h"

#include <algorithm>
#include <string>

#include "records/cycle_state.h"
#include "records/message_catalogue.h"
#include "records/message_register.h"
#include "records/unit_results.h"

namespace records {
namespace {

constexpr std::string_view prefix_of_kind[] = {"ERROR - ", "WARNING - ", "NB: "};

Status find_text(Int slot, MessageKind kind, Int number, base::TextSpan text) {
  // Blanked first, so that no early return leaves an old text. An empty table gives a blank text
  // with status 0, a number past the end of a table status 1.
  text.assign("");
  if (number < 1 || number > 1024) return 1;
  const MessageTexts texts = message_texts(slot, kind);
  if (texts.empty()) return 0;
  if (number > Int(texts.size())) return 1;
  const std::string_view record = texts[std::size_t(number - 1)];
  // Only a warning is left blank for an empty record; an error or note becomes its prefix alone.
  if (kind == MessageKind::warning && record.empty()) return 0;
  text.assign(std::string(prefix_of_kind[Int(kind) - 1]).append(record));
  return 0;
}

std::string error_line(std::string_view text) {
  return std::string(prefix_of_kind[0]).append(text);
}

void write_failed_states(MessageSlot& slot) {
  auto& texts = slot.free_text;
  const auto blank = [](const Text<128>& text) { return text.blank(); };
  auto place = std::find_if(std::begin(texts), std::end(texts), blank);
  if (place == std::end(texts)) return;
  // With only index 31 free, the name of the point goes there and the lines after it replace it in
  // turn.
  const auto add = [&](std::string_view text) {
    *place = error_line(text);
    // A full list keeps the latest line in its last place.
    place = std::min(std::find_if(place, std::end(texts), blank), std::end(texts) - 1);
  };
  for (int point = 1; point <= 7; ++point) {
    const auto& failed = cycle_state.member_status[point - 1];
    // A point with no failed step gets no line.
    if (std::all_of(std::begin(failed), std::end(failed), [](Int status) { return status == 0; })) continue;
    add(state_point_name(point));
    unit_results.error_block.refrigerant_error = -1;
    for (int step = 1; step <= 8; ++step) {
      if (failed[step - 1] != 0) add(state_point_step(point, step));
    }
  }
}

/// Number of the step or point whose text this is; 0 when it is none.
int recognised_step(std::string_view text) {
  for (int i = 1; i <= 8; ++i) {
    const std::string_view names[] = {state_point_step(7, i), state_point_step(5, i), state_point_step(2, i),
                                      state_point_name(i), state_point_step(1, i)};
    for (const auto name : names) {
      // `write_failed_states` builds its lines with `error_line` too, so both must keep the same
      // form. Step 3 of point 7 and the name of point 3 both give 3.
      if (text == error_line(name)) return i;
    }
  }
  return 0;
}

}  // namespace

Status find_error_text(Int slot, Int number, base::TextSpan text) {
  return find_text(slot, MessageKind::error, number, text);
}

Status find_warning_text(Int slot, Int number, base::TextSpan text) {
  return find_text(slot, MessageKind::warning, number, text);
}

Status find_note_text(Int slot, Int number, base::TextSpan text) {
  return find_text(slot, MessageKind::note, number, text);
}

Status find_message_text(Int slot, Int kind, Int number, base::TextSpan text) {
  text.assign("");
  Text<128> full;
  Logical is_set;
  if (handle_message(MessageOperation::test, slot, kind, number, no_message_value, full, is_set) != 0) return 1;
  if (!is_set) return 2;
  if (find_text(slot, MessageKind(kind), number, full) != 0) return 1;
  // This call sets `is_set` to false, so the flag has to be read before it.
  if (handle_message(MessageOperation::fill_values, slot, kind, number, no_message_value, full, is_set) != 0) return 1;
  text.assign(full);
  return 0;
}

Status report_failed_states(StatePointOperation operation, Int slot, base::TextSpan text) {
  // Reset ahead of the checks, so a bad slot leaves 0 as well; writing sets -1 when it lists a
  // failed point.
  unit_results.error_block.refrigerant_error = 0;
  if (slot < 1 || slot > 40) return 0;
  if (operation == StatePointOperation::write) write_failed_states(slot_record(slot));
  if (operation != StatePointOperation::recognise) return 0;
  const int step = recognised_step(text.view());
  if (step == 0) return 0;
  text.assign("refrigerant detailed error (" + std::to_string(step) + ") - see QH1249");
  return -1;
}

}  // namespace records
