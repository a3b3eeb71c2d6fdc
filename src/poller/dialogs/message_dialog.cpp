/*
 * Gathers the texts that the components of a unit left in their message slots and puts them into
 * numbered dialog fields, and writes refusal reasons into a compressor panel. The unit's messages
 * are first cut to nine, then filtered, and an emptied line keeps its place, so position and field
 * number stay in step. The message dialog is loaded and unloaded here, whereas the panel for
 * refusals is only selected.
 */
#include "poller/dialogs/message_dialog.h"

#include <algorithm>

#include "platform/dialogs.h"
#include "poller/windows/window_geometry.h"
#include "records/message_register.h"
#include "records/unit_results.h"

namespace poller {

namespace {

constexpr std::size_t most_lines = 9;
constexpr Int first_line = 1001;
namespace message_slot = records::message_slot;
// The order decides which messages come first and which ones give way when there are more than
// nine.
constexpr Int shown_slots[] = {message_slot::unit,
                               message_slot::high_stage,
                               message_slot::low_stage,
                               message_slot::evaporator,
                               message_slot::ice_machine,
                               message_slot::condenser,
                               message_slot::subcooler,
                               message_slot::desuperheater,
                               message_slot::high_stage_superheater,
                               message_slot::low_stage_superheater,
                               message_slot::interstage_cooler};

}  // namespace

std::vector<std::string> list_unit_messages() {
  std::vector<std::string> lines;
  for (const Int slot : shown_slots) {
    for (const auto& text : records::slot_record(slot).free_text) {
      if (text.blank()) continue;
      // From the tenth on each takes the last line.
      if (lines.size() == most_lines) lines.pop_back();
      lines.push_back(text.str());
    }
  }
  // The other program's own texts hold no "ERROR".
  const auto& warnings = records::unit_results.second_brand_warnings;
  // One stage with warnings from the second brand is enough to let the lines without "ERROR"
  // through for the whole unit.
  const bool errors_only = !warnings.high && !warnings.low;
  for (auto line = lines.begin(); line != lines.end(); ++line) {
    const bool left_out = errors_only && line->find("ERROR") == std::string::npos;
    // Only the lines before this one are searched, so the first of several equal texts stays and
    // the later ones are emptied.
    if (left_out || std::find(lines.begin(), line, *line) != line) line->clear();
  }
  return lines;
}

void show_unit_messages() {
  if (platform::WDialogLoad(message_dialog) != 0) return;
  Int field = first_line;
  for (const auto& line : list_unit_messages()) platform::WDialogPutString(field++, line);
  show_centred(platform::ShowKind::modal, 1);
  platform::WDialogUnload();
}

void show_refusals(const records::PerStage<Text<60>>& reasons) {
  constexpr records::PerStage<Int> lines = {1975, 1875};
  constexpr records::PerStage<const char*> heads = {"HP - ", "LP - "};
  constexpr Int first_input = 1764;
  platform::WDialogSelect(compressor_panel);
  for (const records::Stage stage : records::both_stages) {
    // A stage without a reason leaves its line in the panel as it was.
    if (!reasons[stage].blank())
      platform::WDialogPutString(lines[stage], Text<60>(heads[stage] + reasons[stage].str()));
  }
  platform::WDialogSetField(first_input);
}

}  // namespace poller
