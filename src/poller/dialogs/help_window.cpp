/*
 * Copies the lines of one help section, or of the whole help text, into a temporary text file and
 * shows that file in a child window. The index file turns the section key into a range of line
 * numbers, and the data file is then read over that range through the same source channel. Errors
 * of either file are written into the text itself, so the text channel has to be open before the
 * search begins. It is closed again before the window loads the file.
 */
#include "poller/dialogs/help_window.h"

#include <string>

#include "base/text.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "platform/windows.h"
#include "poller/windows/child_windows.h"
#include "poller/windows/window_geometry.h"
#include "records/poller_state.h"

namespace poller {

Text<10> help_section;

namespace {

constexpr Int text_channel = 30, source_channel = 31;
constexpr const char* text_file = "helptemp.tmp";
// Ten entries of 18 bytes fill an index record of 180. Record 1 holds the head, so the entries
// start in record 2.
constexpr Int index_record = 180, line_record = 78;

struct IndexHead {
  Int last_record, line_count;
};
struct IndexEntry {
  Text<10> key;
  char first_line[4], last_line[4];  // whole numbers, not aligned
};
// The numbers are kept as bytes so that no padding gets in: 10 + 4 + 4 = 18, and an array of ten
// matches one record.
static_assert(sizeof(IndexEntry) == 18);

Int number_of(const char (&bytes)[4]) {
  Int number;
  std::memcpy(&number, bytes, sizeof number);
  return number;
}

/// Lines of the help text, counted from 1.
struct Section {
  Int first = 0, last = 0;
  bool found = false;
};

void write_error(const std::string& what, const std::string& file) {
  platform::write_line(text_channel, (what + " ! - " + file).substr(0, std::size_t(line_record)));
}

/// The lines of all keys that begin with `key`; they stand together in the index.
Section find_lines(std::string_view key, const IndexHead& head, Status& status) {
  Section section;
  bool matched = false;
  for (Int record = 2; record <= head.last_record && status == 0; ++record) {
    IndexEntry entries[10];
    status = platform::read_record(source_channel, record, entries);
    for (const auto& entry : entries) {
      if (status != 0) break;
      const bool matches = entry.key.padded().starts_with(key);
      // The first key that differs after a match ends the search. With "2" the range runs from the
      // first line of 2.1 to the last line of the last key that begins with "2".
      if (matched && !matches) return section;
      if (!matches) continue;
      if (!matched) section.first = number_of(entry.first_line);
      section.last = number_of(entry.last_line);
      matched = true;
    }
  }
  return section;
}

/// Reads the index; false when there is none, which is written into the text then.
bool find_section(const std::string& file, std::string_view key, Section& section) {
  if (platform::open_record_channel(source_channel, file, platform::Opening::read_only, index_record) != 0) {
    write_error("Error opening help index file", file);
    return false;
  }
  IndexHead head{};
  Status status = platform::read_record(source_channel, 1, head);
  // An empty key skips the search and leaves the range at 0, which selects the whole text below.
  if (status == 0 && !key.empty()) section = find_lines(key, head, status);
  platform::close_channel(source_channel);
  if (status != 0) {
    write_error("Error reading help index file", file);
    return false;
  }
  section.found = section.first != 0 && section.last > section.first;
  // The whole text stands in for a missing section: with a line count of 400 the range becomes 1
  // to 400, and `found` stays false for the title.
  if (!section.found) section = {1, head.line_count, false};
  return true;
}

void copy_lines(const std::string& file, const Section& section) {
  if (platform::open_record_channel(source_channel, file, platform::Opening::read_only, line_record) != 0) {
    return write_error("Error opening help data file", file);
  }
  for (Int number = section.first; number <= section.last; ++number) {
    Text<line_record> line;
    if (platform::read_record(source_channel, number, line) != 0) {
      // The lines copied so far stay in the text, with the error after them.
      write_error("Error reading help data file", file);
      break;
    }
    platform::write_line(text_channel, line);
  }
  platform::close_channel(source_channel);
}

/// Writes the section into the text file. True when it was found.
bool write_text(std::string_view key) {
  std::string stem = records::poller_state.product_file_stem.str();
  // A point counts as the start of an extension only behind the last separator. In "C:\A.B\HELP"
  // the point is at 4 and the name starts at 7, so nothing is cut off. Without a separator the
  // name starts at 0.
  const auto point = stem.rfind('.'), name = stem.find_last_of("\\/") + 1;
  if (point != std::string::npos && point >= name) stem.resize(point);
  Section section;
  if (find_section(stem + ".HL1", key, section)) copy_lines(stem + ".HL2", section);
  return section.found;
}

}  // namespace

void show_help(platform::Message& message) {
  base::copy_printable(help_section.padded(), help_section);
  // Taken before the default is set: the title then names 1.1, while the empty key still selects
  // the whole text.
  const bool asked = !help_section.blank();
  if (!asked) help_section = "1.1";
  platform::delete_file(text_file);
  if (platform::open_channel(text_channel, text_file, platform::Opening::fresh) != 0) return;
  const bool found = write_text(asked ? help_section.view() : std::string_view());
  platform::close_channel(text_channel);

  constexpr Int slot = 20, background = 170;
  std::string title = records::poller_state.program_name.str() + " - help display - section ";
  title += help_section.view();
  if (!found) title += " - No help found !";
  const Int handle =
      open_child_window(slot, ChildWindowKind::owned, std::string_view(title).substr(0, 60), 0, background);
  if (handle == 0) return;
  platform::WEditFile(text_file);
  for (bool open = true; open;) {
    using platform::MessageKind;
    message = platform::wait_for_message();
    const bool resized = message.kind == MessageKind::exposed || message.kind == MessageKind::resized;
    if (resized) remember_window(WindowChoice::handle, handle);
    // These messages are used up here whatever window they belong to, so the caller doesn't get
    // them back.
    if (resized || message.kind == MessageKind::timer) continue;
    open = message.window == handle && message.kind != MessageKind::close;
  }
  close_windows(handle);
}

}  // namespace poller
