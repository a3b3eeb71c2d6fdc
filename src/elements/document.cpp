/*
 * Opens and closes XML documents: it sets the file name and writes the declaration and the root's
 * first and last line, while callers add the elements between. A document is either collected as
 * lines in `xml_queue_state` and written out when finished, or written straight to
 * `document_channel`. Both ways share the file name, the channel and the nesting level. A direct
 * start therefore saves the level, and its finish restores it for a document that is still growing
 * in memory.
 */
#include "elements/document.h"

#include <algorithm>
#include <string>

#include "elements/element_lines.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "records/project_data.h"
#include "records/xml_queue_state.h"

namespace elements {

namespace {

// Without angle brackets, because `write_section_line` adds them.
constexpr std::string_view declaration = "?xml version=\"1.0\" encoding=\"utf-8\" ?";
constexpr Int first_level = 2;

// Takes the operation without its 100. Start and finish of a pair get the same root, so the two
// tags match.
std::string_view root_of(Int operation) {
  if (operation <= 4) return "CALVERA_OUTPUT";
  return operation <= 6 ? "DRAV1_INPUT" : "VAHTERUS_INPUT";
}

/// The title comes from jobs: it must neither lead into another folder nor match other files.
std::string file_name_of(std::string_view title) {
  std::string name(title.empty() ? " " : title);
  std::replace_if(
      name.begin(), name.end(),
      [](char c) {
        // The cast keeps bytes from 0x80 up, as in UTF-8 letters, from counting as negative and so
        // as blanks. "Plant 3/B" becomes "Plant_3_B".
        return static_cast<unsigned char>(c) <= ' ' ||
               std::string_view("\\/:*?\"<>|").find(c) != std::string_view::npos;
      },
      '_');
  return name;
}

void name_document(bool work_extension) {
  char drive;
  std::string folder;
  platform::find_current_folder(drive, folder);
  const auto name = folder + file_name_of(records::project_data.project_title) + (work_extension ? ".WRK" : ".XML");
  // A name that doesn't fit would be another file's.
  auto& document_file = records::xml_queue_state.document_file;
  document_file = Int(name.size()) <= document_file.width() ? name : "";
}

/// Replaces the document file by a new one, open on the document channel. 0 or 1.
Status create_document() {
  const auto& name = records::xml_queue_state.document_file;
  // An earlier document may still be open on this channel.
  platform::close_channel(document_channel);
  platform::delete_file(name);
  return platform::open_channel(document_channel, name, platform::Opening::fresh);
}

Status start_direct(std::string_view root) {
  if (create_document() != 0) return 1;
  auto& state = records::xml_queue_state;
  // Saved only once the file is open, so a failed start leaves the level alone. There is one place
  // for it: a second start before the finish overwrites the first value.
  state.saved_level = state.nesting_level;
  state.nesting_level = 0;
  const ElementTarget target{ElementMode::write, document_channel};
  write_section_line(target, declaration, SectionLine::first);
  write_section_line(target, root, SectionLine::first);
  state.nesting_level = first_level;
  return 0;
}

Status finish_direct(std::string_view root) {
  if (!platform::channel_is_open(document_channel)) return 1;
  auto& state = records::xml_queue_state;
  state.nesting_level = 0;
  write_section_line({ElementMode::write, document_channel}, root, SectionLine::last);
  state.nesting_level = state.saved_level;
  return platform::close_channel(document_channel);
}

void start_in_memory() {
  auto& state = records::xml_queue_state;
  platform::close_channel(document_channel);
  // Removes an earlier file of this name at once, so that no old document stands there until the
  // new one is finished.
  platform::delete_file(state.document_file);
  state.line_count = 0;
  state.nesting_level = 0;
  state.component_counter = 0;
  state.saved_level = 0;
  for (auto& ids : state.exchanger_ids) std::fill(std::begin(ids), std::end(ids), Text<20>());
  write_section_line({ElementMode::append}, declaration, SectionLine::first);
  write_section_line({ElementMode::append}, root_of(1), SectionLine::first);
  state.nesting_level = first_level;
}

Status finish_in_memory() {
  auto& state = records::xml_queue_state;
  state.nesting_level = 0;
  write_section_line({ElementMode::append}, root_of(2), SectionLine::last);
  Status status = create_document();
  if (status == 0) {
    for (Int i = 0; i < state.line_count; ++i) platform::write_line(document_channel, state.lines[i]);
    status = platform::close_channel(document_channel);
  }
  // Without its last line the document can grow and be written again.
  --state.line_count;
  return status;
}

}  // namespace

void open_or_close_document(DocumentOperation operation, Status& status) {
  const Int code = Int(operation);
  const bool work_extension = code > 100;
  // 103 becomes action 3 with the extension .WRK. From action 5 up the name stays as the caller
  // has set it.
  const Int action = work_extension ? code - 100 : code;
  status = 0;
  if (action <= 4) name_document(work_extension);
  switch (action) {
    case 1:
      return start_in_memory();
    case 2:
      status = finish_in_memory();
      return;
    case 3:
    case 5:
    case 7:
      status = start_direct(root_of(action));
      return;
    case 4:
    case 6:
    case 8:
      status = finish_direct(root_of(action));
      return;
  }
}

}  // namespace elements
