/*
 * Checks that each name in the tag table leads to its number in either case and with trailing
 * blanks, and that unknown names give 0.
 */
#include "elements/tag_dictionary.h"

#include <gtest/gtest.h>

using namespace elements;

TEST(TagDictionary, finds_every_name_in_any_case) {
  for (const Tag& tag : tags) EXPECT_EQ(find_tag(tag.name), tag.number) << tag.name;
  EXPECT_EQ(find_tag("Compressor  "), 51);
  EXPECT_EQ(find_tag("REFRIGERANT_DESIGNATION"), 11);
  EXPECT_EQ(find_tag("refrigerant_designation_low_stage"), 12);
  EXPECT_EQ(find_tag("compressors"), 0);
  EXPECT_EQ(find_tag(""), 0);
}
