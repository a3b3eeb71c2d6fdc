/*
 * Turns each line of a job into one JobElement with its tag, number, value and closing mark. The
 * tag is looked up in a compacted copy of the line, while the value comes from the line as it was
 * read. Since an element is all that a line can yield, a second one in the same line is an error
 * and not skipped. read_job_line clears the element, lets read_element fill it and words the
 * result for the log.
 */
#include "xmlio/job/job_lines.h"

#include <algorithm>
#include <limits>
#include <string>

#include "base/formatter.h"
#include "elements/element_lines.h"
#include "elements/tag_dictionary.h"
#include "platform/channels.h"
#include "records/poller_state.h"

namespace xmlio {
namespace {

constexpr Int longest_line = std::numeric_limits<Int>::max();  // a line that is cut has lost its value

/// Both spellings of the grid elements are in use.
void replace_first(std::string& text, std::string_view old_part, std::string_view new_part) {
  const auto at = text.find(old_part);
  if (at != std::string::npos) text.replace(at, old_part.size(), new_part);
}

/// The line in upper case and without blanks, as tags are looked up in it.
std::string compact(const std::string& line) {
  // Blanks inside the value vanish too, so this copy serves for finding tags, not for values. Tabs
  // stay.
  std::string text = base::upper_case(line);
  std::erase(text, ' ');
  replace_first(text, "-GRIT", "-GRID");
  replace_first(text, "GRIT-", "GRID-");
  return text;
}

bool is_section(Int tag) {
  return tag >= elements::first_section && tag <= elements::last_section;
}

/// Whether another element stands behind the tag of the first one, which ends at `end`. It would be lost.
bool has_second_element(std::string_view text, std::size_t end, const records::JobElement& first) {
  text = text.substr(0, text.find("<!--"));
  if (!is_section(first.number)) {
    // What an element's own value holds is text.
    const std::string closing = "</" + first.tag.str() + ">";
    // In <FLOW>3</FLOW> the search goes on behind the < of the closing tag and finds nothing more.
    // The std::min keeps substr from throwing when there is no closing tag at all.
    if (const auto at = text.find("</", end); text.substr(std::min(at, text.size())).starts_with(closing)) end = at + 1;
  }
  for (auto at = text.find('<', end); at != text.npos; at = text.find('<', at + 1)) {
    const std::string_view name = text.substr(at + 1, text.find('>', at) - at - 1);
    const bool closes = name.starts_with('/');
    const Int tag = elements::find_tag(name.substr(closes));
    // Unknown names pass as text. A closing tag counts only when it ends another section, so
    // <DOCUMENTS></DOCUMENTS> is one element.
    if (tag != 0 && (!closes || (tag != first.number && is_section(tag)))) return true;
  }
  return false;
}

Status read_element(records::JobElement& element) {
  std::string line;
  const Status status = platform::read_line(records::poller_state.input_channel, line, longest_line);
  if (status == platform::end_of_file) return request_complete;
  if (status != 0) return read_error;
  // The mark is what tells a complete request from one that ended with the file, where closing
  // stays false; finish_request relies on it.
  element.closing = line.find("</DRAV1_INPUT>") != std::string::npos;
  if (element.closing) return request_complete;

  const std::string text = compact(line);
  element.line = text;
  const auto end = text.find('>');
  // An end below 2 means that nothing stands between the brackets, as in <>.
  if (end == std::string::npos || end < 2) return tag_unknown;
  std::string_view tag = std::string_view(text).substr(1, end - 1);
  if (tag.starts_with('/')) tag.remove_prefix(1);
  // Kept before the lookup, because the log names the tag when it is unknown.
  element.tag = tag;
  element.number = elements::find_tag(tag);
  if (element.number == 0) return tag_unknown;
  if (has_second_element(text, end, element)) return read_error;
  element.closing = text.starts_with("</");
  element.value = elements::fitting_start(elements::text_of(line), element.value.width());
  return element_read;
}

}  // namespace

Status read_job_line(records::JobElement& element, base::TextSpan event) {
  // The number must be 0 before the read: a read error with a number other than 0 is reported as
  // two elements in one line.
  element = {};
  event.assign("");
  const Status status = read_element(element);
  switch (status) {
    case read_error:
      event.assign(element.number == 0 ? "XML file read error"
                                       : "XML file read error - two elements in one line - " + element.tag.str());
      break;
    case tag_unknown:
      event.assign("found XML tag unknown - " + element.tag.str());
      break;
    case request_complete:
      event.assign("XML file read completed - queue =" + base::format_value(records::poller_state.queue_length, "I4"));
      break;
    default:
      break;
  }
  return status;
}

bool is_empty_section(const records::JobElement& element) {
  const std::string_view line = element.line;
  // Without any > the end is the line's length, the rest is empty and the answer is false.
  const auto end = std::min(line.find('>'), line.size());
  return is_section(element.number) && !element.closing && line.substr(end).starts_with("></");
}

}  // namespace xmlio
