/*
 * Starts the text file of a selection list and condenses the messages of a slot into one remark.
 */
#include "requests/selection_list.h"

#include "platform/channels.h"
#include "platform/files.h"
#include "records/message_register.h"

namespace requests {

bool open_list(Int channel, const Text<256>& file, std::string_view heading) {
  platform::delete_file(file);
  return platform::open_channel(channel, file, platform::Opening::any) == 0 &&
         platform::write_line(channel, heading) == 0;
}

Remark find_remark(Int slot, bool warned) {
  Logical errors, warnings, notes;
  // The gravest kind wins: errors with notes give code 1, notes alone give 3, or 2 when `warned`
  // is set.
  if (records::find_messages(slot, 0, errors, warnings, notes) != 0) return {99, "Flag decode error !"};
  if (errors) return {1, "Error(s)"};
  if (warnings || warned) return {2, "Warning(s)"};
  if (notes) return {3, "NB(s)"};
  return {};
}

}  // namespace requests
