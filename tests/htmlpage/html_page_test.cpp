/*
 * Tests edits of HTML elements found by their id, first on pages in memory and then through a
 * file. Successful edits are compared with the complete resulting text, so damage elsewhere in the
 * page shows too.
 */
#include "htmlpage/html_page.h"

#include <gtest/gtest.h>

#include "htmlpage/text_blocks.h"
#include "platform/files.h"
#include "tests/kestofluids/boxes.h"

using htmlpage::HtmlPage;

TEST(HtmlPage, finds_an_element_and_its_end) {
  // A null pointer in edited marks a page where the edit must fail and leave the text untouched.
  const struct {
    const char *about, *page, *edited;
  } cases[] = {
      {"nested tags of one name", "<div id=\"a\"><div>1</div>2</div><div>3</div>", "<div id=\"a\">X</div><div>3</div>"},
      {"no quotes, other case", "<TD ID=a>1<br></td>", "<TD ID=a>X</td>"},
      {"a longer id in front", "<p id='ab'>1</p><p id = 'a'>2</p>", "<p id='ab'>1</p><p id = 'a'>X</p>"},
      {"the id in a value", "<p title='> id=a'>1</p><p id=a></p>", "<p title='> id=a'>1</p><p id=a>X</p>"},
      {"in a comment only", "<!-- <p id=a>1</p> -->", nullptr},
      {"another attribute", "<p data-id=a>1</p>", nullptr},
      {"never closed", "<p id=a>1", nullptr},
      {"cut off", "<p id=\"a", nullptr},
  };
  for (const auto& c : cases) {
    HtmlPage page{c.page};
    EXPECT_EQ(page.replace_inner("a", "X"), c.edited ? 0 : htmlpage::failed) << c.about;
    EXPECT_EQ(page.html, c.edited ? c.edited : c.page) << c.about;
  }
}

TEST(HtmlPage, edits_rows_and_attributes) {
  HtmlPage page{"<tr id=r><td>1</td></tr><img id=i SRC=old><b id=b>2</b>"};
  page.copy_row("r", 1);
  // The attribute is found in spite of its case, and its value is escaped, so the quote cannot end
  // it early.
  page.set_attribute("i", "src", "a\"><b");
  page.set_attribute("i", "alt", "c");
  page.add_after("i", "3");
  page.replace_outer("b", "4");
  // A name with a space would become two attributes, so it is refused.
  EXPECT_EQ(page.set_attribute("i", "x onload", "y"), htmlpage::failed);
  EXPECT_EQ(page.html,
            "<tr id=r><td>1</td></tr><tr id=r><td>1</td></tr><img alt=\"c\" id=i src=\"a&quot;&gt;&lt;b\">34");
}

TEST(TextBlock, drops_a_line_that_has_no_room) {
  // "one<BR>two" fills the 10 characters exactly. With "four" it would be 11, so that line is
  // dropped whole, and the shorter one after it still gets in.
  Text<10> block;
  for (const char* line : {"one  ", "four", "two"}) htmlpage::add_to_text_block(block, line);
  EXPECT_EQ(block.view(), "one<BR>two");
}

TEST(TextBlock, goes_into_a_file) {
  HtmlPage page{"<p id=a>1</p><p id=b>2</p><p id=c>3</p>"};
  ASSERT_EQ(page.save("page.htm"), 0);
  // Blanks around the text, the id and the file name are ignored; a text of blanks alone leaves
  // its element as it was.
  htmlpage::replace_in_file("new  ", "a ", "page.htm ");
  htmlpage::replace_in_file("   ", "b", "page.htm");
  htmlpage::replace_in_file({"", 1}, "c", "page.htm");
  ASSERT_EQ(page.load("page.htm"), 0);
  EXPECT_EQ(page.html, "<p id=a>new</p><p id=b>2</p><p id=c></p>");

  const test::Boxes boxes;
  htmlpage::replace_in_file("new", "a", "missing.htm");
  // A missing file is reported, and no new one is created in its place.
  EXPECT_EQ(boxes.all(), "Error in ReplaceHtmlInFile: Error in LoadHtmlTemplate\n");
  EXPECT_FALSE(platform::file_exists("missing.htm"));
}
