/*
 * Finds elements of a page by scanning its text for tags, and edits them by cutting and inserting
 * at the places found. No tree is built: next_tag() reads one tag with its attributes, and
 * find_element() walks from tag to tag until the id matches and then to the closing tag that
 * belongs to it. Each edit searches afresh, because places and attribute values refer to the text
 * as it was before the last change. When several elements share an id, the first one is meant.
 */
#include "htmlpage/html_page.h"

#include <algorithm>
#include <cctype>
#include <optional>
#include <vector>

#include "base/text.h"
#include "base/whole_file.h"
#include "platform/paths.h"
#include "platform/replace_file.h"

namespace htmlpage {
namespace {

constexpr auto npos = std::string_view::npos;
constexpr std::string_view blanks = " \t\r\n";
// In capitals, because next_tag() compares them with names that it has converted. Such an element
// ends with its own tag, so no closing tag is looked for.
constexpr std::string_view tags_without_content[] = {"AREA", "BASE",  "BR",   "COL",  "EMBED",  "HR",
                                                     "IMG",  "INPUT", "LINK", "META", "SOURCE", "WBR"};

/// Places count from the start of the page; an end lies behind the last character.
struct Attribute {
  std::string name;  // in capitals
  // Points into the page and is void once the page's text changes.
  std::string_view value;
  std::size_t begin, end;
};

struct Tag {
  std::string name;  // in capitals
  std::size_t begin = 0, name_end = 0, end = 0;
  bool closes = false, stands_alone = false;
  std::vector<Attribute> attributes;

  const Attribute* find(std::string_view wanted) const {
    const auto found = std::ranges::find(attributes, wanted, &Attribute::name);
    return found == attributes.end() ? nullptr : &*found;
  }
};

struct Element {
  Tag start;
  std::size_t inner_end, end;
};

bool is_name_character(unsigned char c) {
  return std::isalnum(c) || c == '-' || c == '_' || c == ':';
}

std::size_t end_of_name(std::string_view html, std::size_t at) {
  while (at < html.size() && is_name_character(html[at])) ++at;
  return at;
}

Attribute read_attribute(std::string_view html, std::size_t begin) {
  const auto name_end = end_of_name(html, begin);
  Attribute attribute{base::upper_case(html.substr(begin, name_end - begin)), {}, begin, name_end};
  const auto sign = html.find_first_not_of(blanks, name_end);
  // An attribute without a value, such as `checked`, ends behind its name; the blanks after it are
  // not part of it.
  if (sign == npos || html[sign] != '=') return attribute;
  auto first = html.find_first_not_of(blanks, sign + 1);
  if (first == npos) return attribute;
  const bool quoted = html[first] == '"' || html[first] == '\'';
  // A quoted value runs to the same kind of quote and may hold blanks and `>`; a bare one ends at
  // either of these.
  const auto last = quoted ? html.find(html[first], first + 1) : html.find_first_of(" \t\r\n>", first);
  if (last == npos) return attribute;
  first += quoted;
  attribute.value = html.substr(first, last - first);
  // Covers the closing quote, so that replacing from begin to end takes the whole setting, and
  // next_tag() goes on behind it.
  attribute.end = last + quoted;
  return attribute;
}

/// The first tag from `at` on that stands in no comment.
std::optional<Tag> next_tag(std::string_view html, std::size_t at) {
  for (at = html.find('<', at); at != npos; at = html.find('<', at + 1)) {
    if (html.substr(at).starts_with("<!--")) {
      // Markup in a comment is passed over. A comment that never ends hides the rest of the page.
      at = html.find("-->", at);
      if (at == npos) break;
      continue;
    }
    Tag tag;
    tag.begin = at;
    tag.closes = html.substr(at).starts_with("</");
    const auto name = at + 1 + tag.closes;
    tag.name_end = end_of_name(html, name);
    // A `<` without a name behind it, as in `a < b` or `<!DOCTYPE`, is no tag.
    if (tag.name_end == name) continue;
    tag.name = base::upper_case(html.substr(name, tag.name_end - name));
    // Attributes are read whole, so a `>` within quotes doesn't end the tag. Every turn moves on
    // by at least one character.
    for (at = tag.name_end; at < html.size() && html[at] != '>';)
      at = is_name_character(html[at]) ? tag.attributes.emplace_back(read_attribute(html, at)).end : at + 1;
    // The page ends inside the tag.
    if (at == html.size()) break;
    tag.end = at + 1;
    tag.stands_alone = html[at - 1] == '/' || std::ranges::count(tags_without_content, tag.name) > 0;
    return tag;
  }
  return std::nullopt;
}

std::optional<Element> find_element(std::string_view html, std::string_view id) {
  auto start = next_tag(html, 0);
  for (; start; start = next_tag(html, start->end)) {
    const Attribute* own = start->find("ID");
    if (own && own->value == id) break;
  }
  if (!start) return std::nullopt;
  if (start->stands_alone) return Element{*start, start->end, start->end};
  // Only tags of the same name are counted, so unclosed elements of other names do no harm. In
  // `<div id=a><div></div></div>` the depth goes 1, 2, 1, 0, and the last tag is the end.
  int depth = 1;
  for (auto tag = next_tag(html, start->end); tag; tag = next_tag(html, tag->end)) {
    if (tag->name != start->name || tag->stands_alone) continue;
    depth += tag->closes ? -1 : 1;
    if (depth == 0) return Element{*start, tag->begin, tag->end};
  }
  return std::nullopt;
}

/// Callers whose texts are padded with blanks say "nothing" with one NUL.
std::string_view content(std::string_view html) {
  return html.size() == 1 && html[0] == '\0' ? std::string_view() : html;
}

}  // namespace

// Each character is looked at once, so the `&` of an inserted entity is not converted again.
std::string escaped(std::string_view text) {
  std::string result;
  for (const char c : text) {
    if (c == '&')
      result += "&amp;";
    else if (c == '<')
      result += "&lt;";
    else if (c == '>')
      result += "&gt;";
    else if (c == '"')
      result += "&quot;";
    else
      result += c;
  }
  return result;
}

Status HtmlPage::load(std::string_view file) {
  const auto whole = base::read_whole_file(platform::host_path(file));
  if (!whole) return failed;
  // Assigned only after the file was read; a failed load keeps the former page.
  html = *whole;
  return 0;
}

Status HtmlPage::save(std::string_view file) const {
  const std::string path = platform::host_path(file);
  return !path.empty() && platform::replace_file(path, html) == 0 ? 0 : failed;
}

bool HtmlPage::has(std::string_view id) const {
  return find_element(html, id).has_value();
}

Status HtmlPage::replace_inner(std::string_view id, std::string_view new_html) {
  const auto element = find_element(html, id);
  // An element without content has no inside that could be replaced.
  if (!element || element->start.stands_alone) return failed;
  html.replace(element->start.end, element->inner_end - element->start.end, content(new_html));
  return 0;
}

Status HtmlPage::replace_outer(std::string_view id, std::string_view new_html) {
  const auto element = find_element(html, id);
  if (!element) return failed;
  html.replace(element->start.begin, element->end - element->start.begin, content(new_html));
  return 0;
}

Status HtmlPage::add_after(std::string_view id, std::string_view new_html) {
  const auto element = find_element(html, id);
  if (!element) return failed;
  html.insert(element->end, content(new_html));
  return 0;
}

Status HtmlPage::copy_row(std::string_view id, Int count) {
  constexpr Int most_copies = 10000;
  const auto element = find_element(html, id);
  if (!element || count < 0 || count > most_copies) return failed;
  std::string copies;
  while (count-- > 0) copies.append(html, element->start.begin, element->end - element->start.begin);
  html.insert(element->end, copies);
  return 0;
}

Status HtmlPage::set_attribute(std::string_view id, std::string_view name, std::string_view value) {
  const auto element = find_element(html, id);
  // Any other character in the name, such as a blank or `=`, would break up the tag.
  if (!element || name.empty() || end_of_name(name, 0) != name.size()) return failed;
  const std::string setting = std::string(name) + "=\"" + escaped(content(value)) + "\"";
  // Names are compared in capitals, but the caller's spelling is what gets written.
  if (const Attribute* old = element->start.find(base::upper_case(name))) {
    html.replace(old->begin, old->end - old->begin, setting);
  } else {
    // A new attribute goes directly behind the tag's name: `<TD id=a>` becomes `<TD class="x"
    // id=a>`.
    html.insert(element->start.name_end, " " + setting);
  }
  return 0;
}

}  // namespace htmlpage
