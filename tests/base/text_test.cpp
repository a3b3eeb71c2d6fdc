/*
 * Checks the basic services for fixed-width texts: used length, number test, case, blanks, control
 * characters, searching and copying. Most of them keep the width and fill up with blanks, and
 * positions start at 1.
 */
#include "base/text.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(TextServices, find_used_length_and_leading_blanks) {
  // The length is never below 1, even for an empty text; trailing NULs count as unused, like
  // blanks.
  EXPECT_EQ(base::text_length("    "), 1);
  EXPECT_EQ(base::text_length("AB\0\0"s), 2);
  EXPECT_EQ(base::text_length(""), 1);
  EXPECT_EQ(base::leading_blanks("  X "), 2);
  EXPECT_EQ(base::leading_blanks(Text<4>()), 4);
}

TEST(TextServices, tell_whole_numbers) {
  // Blanks are allowed anywhere but a sign only as the very first character, so true doesn't
  // promise that there is a digit.
  for (const char* text : {"", "   ", "-", "+12", "12 34"}) EXPECT_TRUE(base::is_numeric(text)) << text;
  for (const char* text : {" -1", "1-2", "1.5", "+-1", "1E3"}) EXPECT_FALSE(base::is_numeric(text)) << text;
}

TEST(TextServices, change_case_of_code_page_letters) {
  EXPECT_EQ(base::upper_case("q\x91\x9B\x86\x84"), "Q\x92\x9D\x8F\x84");
}

TEST(TextServices, remove_blanks) {
  std::string text = " A B ";
  EXPECT_EQ(base::remove_blanks(text), 2);
  EXPECT_EQ(text, "AB   ");
  std::string wide(1030, 'x');
  base::remove_blanks(wide);
  // Only the first 1024 characters are worked on; the six beyond come back as blanks.
  EXPECT_EQ(wide, std::string(1024, 'x') + "      ");

  struct Case {
    const char *text, *result;
    int keep;
  };
  const Case cases[] = {{"A   B  C", "A B C   ", 1},
                        {"A   B  C", "ABC     ", 0},
                        {"   A  ", " A    ", 1},
                        {"A\xE6"
                         "B",
                         "A B", 1},
                        {"A    B", "A  B  ", 2},
                        {"A\x80 ", "A\x80 ", 1}};
  for (const auto& c : cases) {
    std::string changed = c.text;
    base::shorten_blanks(changed, c.keep);
    EXPECT_EQ(changed, c.result) << c.text;
  }
}

TEST(TextServices, clean_control_characters) {
  Text<6> target;
  base::copy_printable("A\tB\r\x7F\xC8"s, target);
  EXPECT_EQ(target.padded(), "A B \x7F\xC8");
  // The `s` suffix keeps what follows the NUL; a plain literal would end there.
  EXPECT_EQ(base::without_nuls("AB\0CD"s, 7), "AB CD  ");
}

TEST(TextServices, find_the_last_occurrence) {
  EXPECT_EQ(base::last_occurrence("A.B.C   ", "."), 4);
  EXPECT_EQ(base::last_occurrence("ABC", "X"), 0);
  EXPECT_EQ(base::last_occurrence("AB", "ABC"), -1);
  // The padding takes part in the search, so "C " is found at the end of the used text.
  EXPECT_EQ(base::last_occurrence(Text<5>("ABC"), "C "), 3);
  EXPECT_EQ(base::last_occurrence("AB  ", "B  X"), 0);
}

TEST(TextSpan, cuts_pads_and_moves_within_itself) {
  Text<6> text = "ABCDEF";
  base::TextSpan span = text;
  // Source and target overlap, so the characters have to be moved before the rest is blanked.
  span.assign(text.characters(3, 5));
  EXPECT_EQ(text.padded(), "CDE   ");
  span.put_characters(5, 9, "12345");
  EXPECT_EQ(text.padded(), "CDE 12");
}
