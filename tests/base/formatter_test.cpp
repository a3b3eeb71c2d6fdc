/*
 * Checks the writing of values by format descriptors, from one value with one descriptor up to
 * whole formats with groups, literals and line breaks. A value that doesn't fit its width shows as
 * asterisks, while `write_formatted` also reports by status whether the format itself or its match
 * with the values failed.
 */
#include "base/formatter.h"

#include <gtest/gtest.h>

#include <cmath>

using base::format_line;
using base::format_value;

TEST(Formatter, writes_one_value) {
  struct Case {
    const char* about;
    base::FormatItem value;
    const char* descriptor;
    const char* text;
  };
  // Five characters wide, so a plain `A` prints two blanks after the three letters.
  const Text<5> code = "KPT";
  // Rounding looks at the stored binary value: 0.125 is an exact half and goes up to 0.13, but
  // 0.15 is stored slightly below and gives 0.1. Width is checked after rounding, so 99.96 becomes
  // 100.0 and overflows F4.1. G picks its form after rounding too: 0.0999999 rounds to 0.10000 and
  // stays without an exponent.
  const Case cases[] = {
      {"rounded, right-aligned", 12.345, "F8.2", "   12.35"},
      {"record values are 32-bit", 980.0f, "F5.0", " 980."},
      {"negative", -3.14159f, "f7.1", "   -3.1"},
      {"halves go up", 0.125, "F6.2", "  0.13"},
      {"halves go up without decimals", 2.5, "F4.0", "  3."},
      {"just below a half", 0.15, "F4.1", " 0.1"},
      {"shown as zero: no sign", -0.04f, "F6.1", "   0.0"},
      {"no room for the leading zero", 0.5, "F2.1", ".5"},
      {"nor with a sign", -0.25, "F4.2", "-.25"},
      {"too wide", 12345.678f, "F7.2", "*******"},
      {"rounds into one more digit", 99.96, "F4.1", "****"},
      {"whole number in a real field", 7, "F5.1", "  7.0"},
      {"integer", -42, "I5", "  -42"},
      {"leading zeros", 7, "I3.2", " 07"},
      {"negative with leading zeros", -7, "I4.3", "-007"},
      {"zero as blanks", 0, "I3.0", "   "},
      {"too wide integer", -999, "I2", "**"},
      {"smallest integer", std::numeric_limits<Int>::min(), "I11", "-2147483648"},
      {"exponent", 1234.56f, "E10.4", "0.1235E+04"},
      {"small", -0.00012347, "E12.4", " -0.1235E-03"},
      {"exponent of three digits", 1e-120, "E11.3", "  0.100-119"},
      {"half in an exponent form", 2.5, "E7.1", "0.3E+01"},
      {"zero", 0.0, "E10.3", " 0.000E+00"},
      {"general", 12.5f, "G20.5", "          12.500    "},
      {"general zero", 0.0f, "G11.5", " 0.0000    "},
      {"general at its lower end", 0.0999999f, "G11.5", "0.10000    "},
      {"general, all digits in front", 12345.6f, "G12.5", "  12346.    "},
      {"general, too large", 123456.0f, "G12.5", " 0.12346E+06"},
      {"general, too small", 0.05f, "G12.5", " 0.50000E-01"},
      {"text cut", "KPT55", "A3", "KPT"},
      {"text on the right", "KPT", "A5", "  KPT"},
      {"record text keeps its width", code, "A", "KPT  "},
      {"not a number", NAN, "F5.1", "  NaN"},
      {"text in a number field", "abc", "F4.1", "****"},
  };
  for (const auto& c : cases) EXPECT_EQ(format_value(c.value, c.descriptor), c.text) << c.about;
}

TEST(Formatter, follows_a_format) {
  EXPECT_EQ(format_line("(10x, 'speed   RPM ' , f7.1)", {2950.0f}), "          speed   RPM  2950.0");
  EXPECT_EQ(format_line("(1X,A,1X,2(F5.1, ','), I2, ',')", {"R717", -10.0, 35.0, 3}), " R717 -10.0, 35.0, 3,");
  // The outer brackets may be missing, and a doubled quote inside a literal stands for one quote.
  EXPECT_EQ(format_line("2I3,'it''s',2X,\"end\"", {1, 2}), "  1  2it's  end");
  EXPECT_EQ(format_line("('next',I3,' more')", {}), "next") << "stops at a descriptor without a value";
  EXPECT_EQ(format_line("('a'/'b',I2)", {1}), "a\nb 1");
  // The first pass uses up four values; the last two start a new line at the group, so 'n=' isn't
  // written again.
  EXPECT_EQ(format_line("('n=',2(I2,F4.1))", {1, 1.5, 2, 2.5, 3, 3.5}), "n= 1 1.5 2 2.5\n 3 3.5")
      << "values left over go on with the last group";
  EXPECT_EQ(format_line("(F7.1  )", {1.0}), "    1.0") << "descriptors may be padded";
}

TEST(Formatter, tells_what_is_wrong_with_a_format) {
  const base::FormatItem value[] = {1.5f};
  const base::FormatItem text[] = {"abc"};
  EXPECT_TRUE(base::write_formatted("(F7.1,$)", value).unfinished);
  EXPECT_EQ(base::write_formatted("(F7.1)", value).status, 0);
  // Status 1 means that the format can't be read: an unknown letter, a missing width or decimals,
  // an open literal, or a count with nothing to repeat.
  for (const char* format : {"(Q7)", "(F7)", "('text", "(F)", "(3)"}) {
    EXPECT_EQ(base::write_formatted(format, value).status, 1) << format;
  }
  EXPECT_EQ(base::write_formatted("(F7.1)", text).status, 2);
  // Without a descriptor, going through the format again could never use up the value, so this has
  // to end with a status.
  EXPECT_EQ(base::write_formatted("('no place for it')", value).status, 2);
}
