/*
 * Checks how print formats and their values are turned into the units of the active system. The
 * conversion finds a unit inside the format text, replaces it, scales the value and may change the
 * descriptor; the result is then printed through the formatter, so both have to match. The active
 * system is shared by all calls, therefore the fixture resets it after each test.
 */
#include "base/quantity_units.h"

#include <gtest/gtest.h>

#include "base/formatter.h"
#include "base/quantity_label.h"
#include "base/quantity_table.h"

namespace {

class QuantityUnits : public testing::Test {
 protected:
  void TearDown() override { base::active_unit_system = 0; }

  /// Converts for display and keeps what came back.
  void convert(int system, const char* format, Real value, int placement = 1, const char* mode_word = "") {
    base::active_unit_system = system;
    // `mode` goes in as a request and may come back holding a descriptor, so it is set anew for
    // each conversion.
    mode = mode_word;
    base::convert_quantity(1, placement, format, value, text, shown, length, mode);
  }
  // Only the first `length` characters belong to the format; the rest of the text is padding.
  std::string printed() const { return base::format_line(text.padded().substr(0, std::size_t(length)), {shown}); }

  Text<70> text, mode;
  Real shown = 0;
  Int length = 0;
};

}  // namespace

TEST_F(QuantityUnits, print_in_the_system_of_the_user) {
  struct Case {
    int system;
    const char* format;
    Real value;
    const char* line;
  };
  // A descriptor directly after the comma is fitted to the value: 1013250 Pa is 10.1325 bar and
  // prints as 10.13, while the same format with blanks around the comma keeps f6.1 and prints
  // 10.1. Temperatures get an offset (20 becomes 68), differences only the factor (10 K becomes
  // 18). The dots before a unit matter too: "..kW" turns into BHP, ".kW" into kBTU/h.
  const Case cases[] = {
      {0, "(10x, 'discharge pressure        Pa  ' , f6.1)", 1013250, "          discharge pressure     bar_a    10.1"},
      {0, "(10x, 'discharge pressure        Pa  ',f6.1)", 1013250, "          discharge pressure     bar_a    10.13"},
      {2, "('T-cond.(d.C)',f6.1)", 10, "T-cond.(d.F)   50.0"},
      {2, "('evaporating deg.C ',f6.1)", 20, "evaporating deg.F    68.0"},
      {1, "('line loss  K  ',f6.1)", 10, "line loss   F    18.0"},
      {2, "('shaft power (..kW) ',f6.1)", 100, "shaft power  (BHP)   134.0"},
      {2, "('(.kW)   ', f6.1)", 100, "(kBTU/h) 341.2"},
      {0, "('drive shaft speed (.s-1): ',f7.1)", 25, "drive shaft speed  (RPM):  1500.0"},
      {0, "('flow (kg/s)',F7.1)", -0.5f, "flow (kg/s) -0.500"},
      {0, "('flow (kg/s)',F7.1)", 123456, "flow (kg/s)123456."},
      {1, "('surface of a tube    m2/m',F7.4)", 0.3f, "surface of a tube  ft2/ft 0.9843"},
      {0, "('no quantity',F7.1)", 3, "no quantity    3.0"},
      {3, "('unknown system (deg.C)',F7.1)", 3, "unknown system (deg.C)    3.0"},
  };
  for (const auto& c : cases) {
    convert(c.system, c.format, c.value);
    EXPECT_EQ(printed(), c.line) << c.format;
  }
}

TEST_F(QuantityUnits, give_descriptors_and_continue_lines) {
  convert(0, "('pressure    Pa',f6.1)", 1e5f, 1, "format");
  EXPECT_EQ(mode, "(F7.2)");
  convert(0, "('pressure    Pa',f6.1)", 1e5f, 1, "G");
  // The longer unit takes three of the blanks in front of it, so the descriptor stays in its
  // column.
  EXPECT_EQ(text, "('pressure bar_a',G7.2)");
  convert(0, "('n',f6.1)", 1, 1, "format");
  EXPECT_EQ(mode, "(F6.1)") << "of a format without a quantity";
  convert(0, "('pressure    Pa',f6.1)", 1e5f, 1, "form");
  EXPECT_EQ(text, "('pressure bar_a',F7.2,$)");
  EXPECT_EQ(length, 25);

  Text<40> result;
  base::write_open_ended_format("(F7.1)   ", result, length);
  EXPECT_EQ(result, "(F7.1,$)");
  EXPECT_EQ(length, 8);
  Text<8> narrow;
  // The open-ended format would fill all eight characters, but the function asks for more room and
  // writes a message format instead, cut here to the width.
  base::write_open_ended_format("(F7.1)   ", narrow, length);
  EXPECT_EQ(narrow, "(1x,'NO ");
}

TEST_F(QuantityUnits, convert_back_with_the_last_quantity) {
  convert(1, "('p  Pa',f7.1)", 1e5f);
  EXPECT_NEAR(shown, 14.5038, 1e-4);
  // Operation 2 goes from the user's unit back to the stored one; `shown` is both the input and
  // the target.
  base::convert_quantity(2, 1, "('p  Pa',f7.1)", shown, text, shown, length, mode);
  EXPECT_NEAR(shown, 1e5, 0.1);
  Text<10> narrow;
  base::convert_quantity(1, 1, "('p  Pa',f7.1)", 1e5f, narrow, shown, length, mode);
  EXPECT_EQ(shown, -99.9f) << "no room for the format";
}

TEST_F(QuantityUnits, write_values) {
  Text<40> line;
  Real pressure = 1013250;
  // Placement 2 belongs to a format whose descriptor stands before its text.
  base::write_quantity(2, "(f10.2 , ' Pa ')", pressure, line);
  EXPECT_EQ(line, "     10.13 bar_a");
  Real tiny = 1e-12f;
  base::active_unit_system = 1;
  base::write_quantity(1, "('t deg.C',f6.1)", tiny, line);
  EXPECT_EQ(line, "t deg.F   32.0");
  // The call also sets the caller's own variable to zero, not just the printed value.
  EXPECT_EQ(tiny, 0);
  for (const char* format : {"('t deg.C',f6)", "('t deg.C and a label that is wider than the text',f6.1)"}) {
    base::write_quantity(1, format, pressure, line);
    EXPECT_EQ(line, "output conversion error (QH1572)") << format;
  }
}

TEST_F(QuantityUnits, label_input_fields) {
  const char* const format = "('drive shaft speed (.s-1): ',f7.1)";
  Text<40> label = "before";
  Real value = -1;
  base::convert_labelled_value(4, "", 25, label, value);
  EXPECT_EQ(label, "before");
  // Operation 3 gives label and value for display, 25 per second becoming 1500 RPM; operation 2
  // turns an entered value back and restores the unit of the format.
  base::convert_labelled_value(3, format, 25, label, value);
  EXPECT_EQ(label, "drive shaft speed  (RPM):");
  EXPECT_EQ(value, 1500);
  base::convert_labelled_value(2, format, 3000, label, value);
  EXPECT_EQ(label, "drive shaft speed (.s-1)");
  EXPECT_EQ(value, 50);
}

TEST(QuantityTable, finds_the_longest_key) {
  // Every key finds itself, so no shorter one stands in front of it.
  for (int code = 1; code <= base::quantity_count; ++code) {
    EXPECT_EQ(base::find_quantity(base::quantity(code).key), code) << base::quantity(code).key;
  }
}
