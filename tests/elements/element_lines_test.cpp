/*
 * Checks the lines that carry one XML element each, in both directions: values turned into text
 * lines, and lines read back into text, numbers and logicals. It also covers where a finished line
 * goes, either to an open channel or to the document in memory, and how sections set the indent
 * that both share. Unreadable input yields an empty line or a zero instead of an error.
 */
#include "elements/element_lines.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "platform/channels.h"
#include "records/xml_queue_state.h"

using elements::ElementMode;

namespace {

// Also checks for each text that the reported length is the size of the line in bytes.
std::string text_line(std::string value) {
  std::string line;
  Int length;
  elements::transfer_text(ElementMode::write, "tag", 0, 4, value, line, length);
  EXPECT_EQ(length, Int(line.size()));
  return line;
}

std::string real_line(Real value) {
  std::string line;
  Int length;
  elements::transfer_real(ElementMode::write, "p", 0, 0, value, line, length);
  return line;
}

}  // namespace

TEST(ElementLines, write_texts) {
  struct Case {
    const char *value, *line;
  };
  // The marks *start* and *end* give a lone tag only when they open the value; trailing blanks do
  // no harm, but a leading blank makes the mark plain text. The literal with the degree byte is
  // split in two, because the C after it would otherwise be read as a further hex digit.
  const Case cases[] = {
      {"H", "<tag>H</tag>"},
      {"", "<tag> </tag>"},
      {"*start*  ", "<tag>"},
      {"*end*", "</tag>"},
      {" *start*", "<tag> *start*</tag>"},
      {"T < 5 \xB0"
       "C",
       "<tag>T LT 5 DG-C</tag>"},
      {"a<=b>=c", "<tag>aLEbGEc</tag>"},
      {"a<b<c", "<tag>aLTbLTc</tag>"},
      {"\xB0<<\xB0<", "<tag>DG-LTLTDG-LT</tag>"},
      {"a\tb\r", "<tag>a b</tag>"},
      // The degree sign's byte is a part of these letters.
      {"Завод ð, 5 °C", "<tag>Завод ð, 5 DG-C</tag>"},
  };
  for (const auto& c : cases) EXPECT_EQ(text_line(c.value), c.line) << c.value;
  EXPECT_EQ(text_line(std::string(400, 'x')).size(), 255u) << "a line has its limit";
}

TEST(ElementLines, end_a_long_text_before_what_does_not_fit) {
  struct Case {
    const char* text;
    std::size_t width;
    const char* start;
  };
  // The width counts bytes, and neither a letter nor an entity is cut in half. In UTF-8 "Kü" takes
  // 3 bytes, so a width of 2 leaves only "K". "A &amp;" takes 7, so at 6 the whole entity goes. A
  // bare ampersand is ordinary text and may stay.
  const Case cases[] = {
      {"Frost", 5, "Frost"},       {"Frost", 4, "Fros"},    {"Kühl", 2, "K"},
      {"Kühl", 3, "Kü"},           {"K\xFChl", 2, "K\xFC"}, {"A &amp; B", 6, "A "},
      {"A &amp; B", 7, "A &amp;"}, {"A & B; C", 4, "A & "}, {"Склад", 9, "Скла"},
      {"&#176;C", 3, ""},
  };
  for (const auto& c : cases) EXPECT_EQ(elements::fitting_start(c.text, c.width), c.start) << c.text << c.width;
}

TEST(ElementLines, write_reals_with_five_digits) {
  struct Case {
    Real value;
    const char* line;
  };
  // Five significant digits are kept: 12345.6 becomes 12346. with nothing behind the point. Values
  // such as 0.02 and 150000 switch to an exponent with a leading zero, 0.20000E-01 and
  // 0.15000E+06, and 1e-11 is written as zero.
  const Case cases[] = {
      {0, "<p>0.0000</p>"},          {1e-11f, "<p>0.0000</p>"},      {12.5f, "<p>12.500</p>"},
      {0.25f, "<p>0.25000</p>"},     {-3.5f, "<p>-3.5000</p>"},      {12345.6f, "<p>12346.</p>"},
      {0.02f, "<p>0.20000E-01</p>"}, {150000, "<p>0.15000E+06</p>"},
  };
  for (const auto& c : cases) EXPECT_EQ(real_line(c.value), c.line);
  EXPECT_EQ(real_line(std::nanf("")), "") << "what no reader could take is left out";
  EXPECT_EQ(real_line(std::numeric_limits<Real>::infinity()), "");
}

TEST(ElementLines, read_values_back) {
  using namespace elements;
  struct TextCase {
    const char *line, *value;
  };
  // In a text that is a number the exponent is rewritten: E-5 gets two digits, and E-40 comes back
  // as E-10, while E-25 stays.
  const TextCase texts[] = {
      {"    <name>ABC</name>", "ABC"},
      {"<name>", ""},
      {"<name></name>", ""},
      {"x>1.5E-40</x>", "1.5E-10"},
      {"<x>3E-5</x>", "3E-05"},
      {"<x>1.2E-25</x>", "1.2E-25"},
      // Designations are no numbers.
      {"<order>SE-45</order>", "SE-45"},
      {"<order>12E-45A</order>", "12E-45A"},
      {"<order>TYPE 3 E-45</order>", "TYPE 3 E-45"},
  };
  for (const auto& c : texts) EXPECT_EQ(read_text(c.line), c.value) << c.line;

  // Blanks inside the number are dropped and a comma counts as the decimal point.
  EXPECT_EQ(read_real("<p> 1 234,5 </p>"), 1234.5f);
  EXPECT_EQ(read_real("<p>2</p>"), 2.0f);
  // D is the exponent letter of Fortran's double precision.
  EXPECT_EQ(read_real("<p>1.5D-3</p>"), 1.5e-3f);
  // All of these give 0, so a caller can't tell them from a true zero.
  for (const char* line : {"<p>abc</p>", "<p></p>", "<p>", "", "<p>nan</p>", "<p>1e999</p>"}) {
    EXPECT_EQ(read_real(line), 0.0f) << line;
  }
  EXPECT_EQ(read_integer("<n> 4 2</n>"), 42);
  EXPECT_EQ(read_integer("<n>-17</n>"), -17);
  // A decimal point makes it no integer, and a number too big for the type also gives 0 rather
  // than a cut-off value.
  EXPECT_EQ(read_integer("<n>4.0</n>"), 0);
  EXPECT_EQ(read_integer("<n>99999999999</n>"), 0);

  EXPECT_TRUE(read_logical("<flag>true</flag>"));
  EXPECT_FALSE(read_logical("<flag> TRUE</flag>"));
  // The second argument counts only for an empty element; any other text that is not true gives
  // false in spite of it.
  EXPECT_FALSE(read_logical("<flag>yes</flag>", true));
  EXPECT_TRUE(read_logical("<flag></flag>", true));
}

TEST(ElementLines, go_to_a_channel_or_to_the_document_in_memory) {
  using namespace elements;
  auto& document = records::xml_queue_state;
  // The level is the number of blanks before a line. Opening a section adds 2 and closing takes
  // them off again, so the second target also starts at 4.
  document.nesting_level = 4;
  document.line_count = 0;
  ASSERT_EQ(platform::open_channel(12, "lines.xml", platform::Opening::fresh), 0);
  for (const ElementTarget target : {ElementTarget{ElementMode::write, 12}, ElementTarget{ElementMode::append}}) {
    open_section(target, "stage  ");
    write_logical(target, "on", true);
    write_integer(target, "ports", -3);
    close_section(target, "stage");
  }
  const char* expected[] = {"    <stage>", "      <on>True</on>", "      <ports>-3</ports>", "    </stage>"};
  ASSERT_EQ(platform::rewind_channel(12), 0);
  ASSERT_EQ(document.line_count, 4);
  for (int i = 0; i < 4; ++i) {
    std::string line;
    EXPECT_EQ(platform::read_line(12, line), 0);
    EXPECT_EQ(line, expected[i]);
    EXPECT_EQ(document.lines[i], expected[i]);
  }
  platform::close_channel(12, platform::Closing::discard);

  // Pretends that the document is full; the next line then replaces the last one and the count
  // stays.
  document.line_count = 25000;
  write_text({ElementMode::append}, "last", "one");
  EXPECT_EQ(document.line_count, 25000) << "a full document keeps its newest line last";
  EXPECT_EQ(document.lines[24999], "    <last>one</last>");
  // The record is global and no fixture resets it, so it is emptied for the tests that follow.
  document.line_count = document.nesting_level = 0;
}
