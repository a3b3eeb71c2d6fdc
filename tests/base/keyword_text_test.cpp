/*
 * Checks case change, word splitting and right alignment on texts of fixed width.
 */
#include "base/keyword_text.h"

#include <gtest/gtest.h>

TEST(KeywordText, LowerCaseKnowsTheNationalLetters) {
  Text<8> text = "AZ 1[\x92\x9D\x8F";
  base::turn_into_lower_case(text);
  EXPECT_EQ(text.view(), "az 1[\x91\x9B\x86");
}

TEST(KeywordText, TheLastPartTakesTheRest) {
  Text<5> first, second, third = "old";
  const base::TextSpan parts[] = {first, second, third};
  // Neighbouring separators count as one, and a word too long for its part is cut. Parts for which
  // no word is left are cleared, as the second call shows.
  base::split_words(" a,;toolong c d", parts);
  EXPECT_EQ(first.str() + "|" + second.str() + "|" + third.str(), "a|toolo|c d");
  base::split_words("a", parts);
  EXPECT_EQ(first.str() + "|" + second.str() + "|" + third.str(), "a||");
}

TEST(KeywordText, ShiftsToTheRightEnd) {
  Text<6> text = "abc";
  base::align_right(text);
  EXPECT_EQ(text.padded(), "   abc");
}
