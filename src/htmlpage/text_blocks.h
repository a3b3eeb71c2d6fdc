#pragma once
#include <string_view>

#include "base/text.h"

// Lines of a page that are collected in a text of fixed width, and their way into a file.

namespace htmlpage {

/// Appends `text` to the block, behind "<BR>" when the block holds something. What has no room is dropped whole.
void add_to_text_block(base::TextSpan block, std::string_view text);
constexpr auto ADDTOHTMLTEXTBLOCK = add_to_text_block;

/// Puts `html` into the element `id` of a file; a blank text does nothing, one NUL empties the element. A file that
/// can't be read or written gives a message box and stays as it was.
void replace_in_file(std::string_view html, std::string_view id, std::string_view file);
constexpr auto REPLACEHTMLINFILE = replace_in_file;

}  // namespace htmlpage
