/*
 * Checks two ways of reading numbers from text: fixed fields, where blanks inside are skipped and
 * a blank field is zero, and free values, which end at a blank, comma or tab. Both answer with an
 * empty optional when the text is no number of the wanted type.
 */
#include "base/field_reader.h"

#include <gtest/gtest.h>

using base::read_fixed_field;
using base::read_free_value;

TEST(FieldReader, reads_fixed_fields) {
  struct Case {
    const char* field;
    int implied_decimals;
    std::optional<Real> value;
  };
  // Implied decimals count only without a point in the field: "1234" with 1 gives 123.4, but
  // "12.34" stays. An exponent may lack its letter, so "1.5-2" is 0.015. Too small a value becomes
  // zero, too large a one is refused.
  const Case cases[] = {
      {"  12.5", 0, 12.5f},      {"1234", 1, 123.4f},        {"12.34", 1, 12.34f},     {" 1 2 3 ", 2, 1.23f},
      {"      ", 2, 0.0f},       {"-.5", 0, -0.5f},          {"+7.", 0, 7.0f},         {"0.12E-03", 0, 0.12e-3f},
      {"1.5D2", 0, 150.0f},      {"1.5-2", 0, 0.015f},       {"1e-60", 0, 0.0f},       {"1E60", 0, std::nullopt},
      {"abc", 0, std::nullopt},  {"1.2.3", 0, std::nullopt}, {".", 0, std::nullopt},   {"-", 0, std::nullopt},
      {"****", 0, std::nullopt}, {"1E", 0, std::nullopt},    {"nan", 0, std::nullopt}, {"0x10", 0, std::nullopt},
  };
  for (const auto& c : cases) EXPECT_EQ(read_fixed_field<Real>(c.field, c.implied_decimals), c.value) << c.field;
  EXPECT_EQ(read_fixed_field<Double>("0.1E999"), std::nullopt);
  EXPECT_EQ(read_fixed_field<Double>("12.5E-999"), 0.0);
  EXPECT_EQ(read_fixed_field<Int>(" 1 042"), 1042);
  EXPECT_EQ(read_fixed_field<Int>("+-4"), std::nullopt);
  EXPECT_EQ(read_fixed_field<Int>("4.0"), std::nullopt);
  EXPECT_EQ(read_fixed_field<Int>("2147483648"), std::nullopt);
}

TEST(FieldReader, reads_the_first_free_value) {
  EXPECT_EQ(read_free_value<Real>("  35.5 deg.C"), 35.5f);
  EXPECT_EQ(read_free_value<Real>("1,5"), 1.0f) << "a comma separates";
  EXPECT_EQ(read_free_value<Int>("3\t4"), 3);
  for (const char* text : {"", "   ", "two", ",5", "5a", "/", "1..2"}) {
    EXPECT_EQ(read_free_value<Real>(text), std::nullopt) << text;
  }
  EXPECT_EQ(read_free_value<Int>("12.0"), std::nullopt);
}

TEST(FieldReader, takes_values_one_by_one) {
  // Each call removes what it has read from `rest`; "2*7" is a repeat count and yields 7 twice
  // before the 9.
  std::string rest = " 1.5 , 2*7, 9 !comment";
  EXPECT_EQ(base::take_free_value<Double>(rest), 1.5);
  EXPECT_EQ(base::take_free_value<Int>(rest), 7);
  EXPECT_EQ(base::take_free_value<Int>(rest), 7);
  EXPECT_EQ(base::take_free_value<Int>(rest), 9);
  EXPECT_EQ(base::take_free_value<Int>(rest), std::nullopt) << "a text is no number and stays";
  EXPECT_EQ(rest, "!comment");
}
