/*
 * Checks durations written as dotted groups and read back into seconds, stamps held against the
 * running clock, and thousands separators. Most expected texts include their padding, so alignment
 * counts as much as digits.
 */
#include "base/date_time.h"

#include <gtest/gtest.h>

#include "base/grouped_number.h"

TEST(DateTime, writes_durations) {
  struct Case {
    Int seconds;
    const char* text;
  };
  const Case cases[] = {{0, "       00.00"}, {59, "       00.59"}, {3725, "     1.02.05"}, {90061, "  1.01.01.01"}};
  for (const auto& c : cases) {
    Text<12> text;
    base::write_duration(c.seconds, text);
    EXPECT_EQ(text.padded(), c.text);
  }
  // The text is filled from the right, so a narrow target loses its front groups: 90061 s is 1
  // day, 1 h, 1 min and 1 s, and eight characters leave out the day.
  Text<8> narrow;
  base::write_duration(90061, narrow);
  EXPECT_EQ(narrow.padded(), "01.01.01");
}

TEST(DateTime, reads_durations) {
  EXPECT_EQ(base::seconds_of_duration("14.03.07"), 50587);
  EXPECT_EQ(base::seconds_of_duration("01.00.00.10"), 86410);
  EXPECT_EQ(base::seconds_of_duration("aa.bb.00.10 "), 10);
  EXPECT_EQ(base::seconds_of_duration(""), 0);
}

TEST(DateTime, stamps_belong_together) {
  Text<10> date;
  Text<8> short_date, time;
  // Taken before the stamp, so the written time can lie below it only by the fraction that whole
  // seconds drop, hence `before - 1`.
  const Real before = base::seconds_of_day();
  base::write_date_and_time(date, time);
  base::write_date_and_time(short_date, time);
  Int year, month, day;
  base::find_date(year, month, day);
  char expected[32];
  snprintf(expected, sizeof expected, "%04d/%02d/%02d", year, month, day);
  EXPECT_EQ(date, expected);
  EXPECT_EQ(short_date, expected + 2);
  // Midnight may pass between the two looks.
  const Real seconds = Real(base::seconds_of_duration(time));
  EXPECT_TRUE(seconds >= before - 1 || before > 86390) << time.view();
}

TEST(GroupedNumber, separates_thousands) {
  struct Case {
    Int value;
    const char* text;
  };
  const Case cases[] = {{0, "0"},
                        {123, "123"},
                        {1234, " 1,234"},
                        {12345, "12,345"},
                        {123456, "123,456"},
                        {1234567, " 1,234,567"},
                        {-123, "-123"},
                        {-123456, "-123,456"},
                        {-1234567, "-1,234,567"},
                        {2147483647, " 2,147,483,647"}};
  // A single digit before the first comma gets a blank in front (" 1,234") unless a minus sign
  // stands there.
  for (const auto& c : cases) EXPECT_EQ(base::grouped_number(c.value, 15), Text<15>(c.text).padded());
  EXPECT_EQ(base::grouped_number(12345, 4), "12,3");
}
