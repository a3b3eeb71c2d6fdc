/*
 * Gathers pieces of markup in a text of fixed width and puts finished markup into one element of a
 * file, which is loaded, edited and saved within a single call.
 */
#include "htmlpage/text_blocks.h"

#include <string>

#include "htmlpage/html_page.h"
#include "kestofluids/message_box.h"

namespace htmlpage {

void add_to_text_block(base::TextSpan block, std::string_view text) {
  std::string joined(block.view());
  if (!joined.empty()) joined += "<BR>";
  joined += without_padding(text);
  // The four characters of "<BR>" count too: at width 10, "abc" still takes "def" but not "defg".
  if (int(joined.size()) <= block.width()) block.assign(joined);
}

void replace_in_file(std::string_view html, std::string_view id, std::string_view file) {
  const auto complain = [](const char* text) { kestofluids::show_message("Error in ReplaceHtmlInFile", text); };
  if (without_padding(html).empty()) return;
  HtmlPage page;
  // To save a page that was not read would empty the file.
  if (page.load(file) < 0) return complain("Error in LoadHtmlTemplate");
  page.replace_inner(without_padding(id), without_padding(html));
  if (page.save(file) < 0) complain("Error in SaveHtmlFile");
}

}  // namespace htmlpage
