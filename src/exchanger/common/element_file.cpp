/*
 * Reads files of element lines one tag at a time and writes new ones under a single root section.
 * An `ElementFile` borrows the global nesting level: the constructor notes the old value, sets 0,
 * and writes the header line and the root. What `write` adds lands inside that root, and closing
 * an open file ends the root and restores the level.
 */
#include "exchanger/common/element_file.h"

#include <fstream>

#include "platform/channels.h"
#include "platform/files.h"
#include "platform/paths.h"
#include "records/xml_queue_state.h"

namespace exchanger {
namespace {

constexpr Int own_channel = 48;

}  // namespace

bool read_elements(std::string_view file, const std::function<void(std::string_view, std::string_view)>& take) {
  std::ifstream stream(platform::host_path(file));
  if (!stream) return false;
  for (std::string line; std::getline(stream, line);) {
    // The line `<a>5</a>` gives the tag `a`; a line without a `<` and a later `>` is skipped.
    const auto start = line.find('<'), end = line.find('>');
    if (start == std::string::npos || end == std::string::npos || end < start) continue;
    take(std::string_view(line).substr(start + 1, end - start - 1), line);
  }
  return !stream.bad();
}

ElementFile::ElementFile(std::string_view name, std::string_view root)
    : target_{elements::ElementMode::write, own_channel},
      root_(root),
      level_before_(records::xml_queue_state.nesting_level) {
  platform::delete_file(name);
  open_ = platform::open_channel(own_channel, name, platform::Opening::fresh) == 0;
  records::xml_queue_state.nesting_level = 0;
  elements::write_section_line(target_, "?xml version=\"1.0\" encoding=\"utf-8\" ?", elements::SectionLine::first);
  elements::open_section(target_, root_);
}

ElementFile::~ElementFile() {
  close();
}

Status ElementFile::close() {
  // A second call, as by the destructor after an explicit close, stops here and answers 1.
  if (!open_) return 1;
  elements::close_section(target_, root_);
  records::xml_queue_state.nesting_level = level_before_;
  open_ = false;
  return platform::close_channel(own_channel);
}

}  // namespace exchanger
