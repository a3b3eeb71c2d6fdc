#pragma once
#include <string_view>

#include "base/text.h"

// Lines of a page that are collected in a text of fixed width, and their way into a file.

namespace htmlpage {

/// Appends `text` to the block, behind "<BR>" when the block holds something. What has no room is dropped whole.
void ADDTOHTMLTEXTBLOCK(base::TextSpan block, std::string_view text);

/// Puts `html` into the element `id` of a file; a blank text does nothing, one NUL empties the element. A file that
/// can't be read or written gives a message box and stays as it was.
void REPLACEHTMLINFILE(std::string_view html, std::string_view id, std::string_view file);

}  // namespace htmlpage
