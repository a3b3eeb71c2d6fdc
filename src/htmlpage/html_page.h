#pragma once
#include <string>
#include <string_view>

#include "base/types.h"

// An HTML page whose elements are edited by their `id`. What is not edited stays byte for byte.

namespace htmlpage {

/// What every operation answers for a file or an id that is not there. The page then stays as it was.
constexpr Status failed = -1;

/// `text` as it has to stand in a page to be read as text, in an element or in an attribute.
std::string escaped(std::string_view text);

class HtmlPage {
 public:
  std::string html;

  Status load(std::string_view file);
  /// Replaces the file as a whole.
  Status save(std::string_view file) const;

  bool has(std::string_view id) const;
  /// What stands between the element's tags.
  Status replace_inner(std::string_view id, std::string_view new_html);
  /// The element with its tags.
  Status replace_outer(std::string_view id, std::string_view new_html);
  Status add_after(std::string_view id, std::string_view new_html);
  /// Puts `count` copies, at most 10000, behind the element.
  Status copy_row(std::string_view id, Int count);
  /// `value` is plain text.
  Status set_attribute(std::string_view id, std::string_view name, std::string_view value);
};

}  // namespace htmlpage
