/*
 * Turns the active slots of an error table into text, which is either shown through the host's
 * relay or written to a file that can be read back and relayed line by line.
 */
#include "hxcore/common/error_table.h"

#include <fstream>

namespace hxcore {

constexpr const char* error_file = "FEL.DAT";

int ReportErrors(const ErrorTable& errors, const DutyRelay& relay) {
  // Doubles as the flag that the heading is still due. Slot 0 is the ok status, so the loop starts
  // at 1.
  int last = status::ok;
  for (int slot = 1; slot < ErrorTable::slots; ++slot) {
    if (!errors.active(slot)) continue;
    if (last == status::ok) relay.DutyShowText("\n Error Report \n");
    relay.DutyShowText(formatted("%2i  %s\n", slot, std::string(errors.text(slot)).c_str()));
    last = slot;
  }
  if (last != status::ok) relay.DutyShowText(" End Error Report");
  return last;
}

void WriteErrorFile(const ErrorTable& errors) {
  std::string lines;
  for (int slot = 1; slot < ErrorTable::slots; ++slot)
    if (errors.active(slot)) lines += formatted(" %i     %s\n", slot, std::string(errors.text(slot)).c_str());
  write_file(error_file, lines.empty() ? " No Errors" : " Error Report\n" + lines);
}

bool RelayErrorFile(const DutyRelay& relay) {
  std::ifstream file(error_file);
  bool names_error = false, is_title = true;
  for (std::string line; std::getline(file, line); is_title = false) {
    // Tested before the title is skipped, because a file without failures holds these words in its
    // first line.
    if (!names_error && line.find("No Errors") != line.npos) return false;
    if (!is_title) relay.DutyShowText(line + "\n");
    names_error = names_error || line.find("ERROR") != line.npos;
  }
  return names_error;
}

}  // namespace hxcore
