/*
 * Checks the parsing of tables with blank-separated or bar-separated columns, and the report of
 * their first fault.
 */
#include "base/table_file.h"

#include <gtest/gtest.h>

TEST(TableFile, reads_rows_of_both_forms) {
  const auto table = base::parse_table(
      "# comment\n\n"
      "pump  2CR32  \"two words\" 1.5 stages=2  # why\r\n"
      "note | 7 | text with \"#\" and blanks |\n");
  ASSERT_EQ(table.rows.size(), 2u);
  const auto& pump = table.rows[0];
  EXPECT_EQ(pump.kind(), "pump");
  // Comments and empty lines count, so messages name the line as an editor shows it.
  EXPECT_EQ(pump.line(), 3);
  EXPECT_EQ(pump.text(2), "two words");
  EXPECT_EQ(pump.real(3), 1.5);
  EXPECT_EQ(pump.field("stages"), "2");
  EXPECT_EQ(pump.field("size", "none"), "none");
  EXPECT_EQ(pump.text(9), "");
  const auto& note = table.rows[1];
  EXPECT_EQ(note.integer(1), 7);
  EXPECT_EQ(note.text(2), "text with # and blanks");
  EXPECT_EQ(table.error(), "");
}

TEST(TableFile, names_the_first_fault) {
  const auto table = base::parse_table("pump 1x\npump \"open\n");
  EXPECT_EQ(table.error(), "line 2: a quoted text has no end");
  const auto number = base::parse_table("\npump 1x");
  EXPECT_EQ(number.rows[0].integer(1), 0);
  EXPECT_EQ(number.error(), "line 2: column 1 holds no whole number: 1x");
  EXPECT_EQ(base::read_table("/nowhere/table").error(), "can't be read");
}
