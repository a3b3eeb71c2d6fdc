/*
 * Pins down how fixed-length texts pad, cut and compare, and how a logical value sits in its word.
 */
#include "base/types.h"

#include <gtest/gtest.h>

TEST(Text, pads_cuts_and_compares_without_padding) {
  Text<4> code = "717";
  EXPECT_EQ(code.padded(), "717 ");
  EXPECT_EQ(code, "717");
  EXPECT_EQ(code, Text<10>("717"));
  code = "R404A";
  EXPECT_EQ(code, "R404");
  // Places count from 1; the last one, left over, becomes blank.
  code.put_characters(2, 4, "22");
  EXPECT_EQ(code.padded(), "R22 ");
  EXPECT_TRUE(Text<8>().blank());
}

TEST(Logical, is_stored_as_minus_one_and_read_by_bit_0) {
  EXPECT_EQ(Logical(true).word, -1);
  Logical stored;
  stored.word = 1;
  EXPECT_TRUE(stored);
  stored.word = 2;
  EXPECT_FALSE(stored);
}
