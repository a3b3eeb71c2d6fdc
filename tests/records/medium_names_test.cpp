#include "records/medium_names.h"

#include <gtest/gtest.h>

using records::MediumClass;
using records::MediumOperation;

TEST(MediumNames, find_codes) {
  struct Case {
    const char* name;
    MediumClass medium_class;
    Int code;
  };
  const Case cases[] = {
      {"717", MediumClass::all, 21},
      {"r 717", MediumClass::refrigerants, 21},
      {"LPG", MediumClass::all, 30},
      {"318", MediumClass::all, 998},
      {"R11", MediumClass::all, 998},
      {"ethylene_glycol", MediumClass::all, 202},
      {"SEA_WATER", MediumClass::brines, 998},
      {"Kesto_2a", MediumClass::compressor_oils, 371},
      {"old_oil_system", MediumClass::all, 399},
      {" M   46", MediumClass::graded_oils, 301},
      {" M   46", MediumClass::all, 998},
      {"air", MediumClass::air, 400},
      {"", MediumClass::all, 998},
  };
  for (const auto& c : cases) EXPECT_EQ(records::medium_code(c.name, c.medium_class), c.code) << c.name;
  EXPECT_EQ(records::medium_code({"R717\0\0", 6}), 21) << "outside programs close their texts by NULs";
}

TEST(MediumNames, name_codes) {
  struct Case {
    Int code;
    const char* name;
  };
  const Case cases[] = {{121, " R 717"},           {68, " R 290"},           {4, "**NOT DEFINED***"},
                        {369, " old_oil_system"},  {399, " old_oil_system"}, {400, "AIR"},
                        {250, "**NOT DEFINED***"}, {1, "**NOT DEFINED***"},  {360, "**NOT DEFINED***"},
                        {-7, "**NOT DEFINED***"}};
  for (const auto& c : cases) EXPECT_EQ(records::medium_name(c.code), c.name) << c.code;
}

TEST(MediumNames, convert_in_the_callers_records) {
  Text<4> name;
  Int code = 21, first = 0, count = 0;
  const auto convert = [&](MediumOperation operation, Int flag, Int medium_class) {
    records::convert_medium_name(operation, flag, medium_class, name, code, first, count);
  };
  convert(MediumOperation::name_of_code, -1, 0);
  EXPECT_EQ(name, "717");
  convert(MediumOperation::code_of_name, 0, 1);
  EXPECT_EQ(code, 121);
  code = 30;
  convert(MediumOperation::name_of_code, -1, 0);
  EXPECT_EQ(name, "LPG");
  code = 1;
  convert(MediumOperation::name_of_code, 0, 0);
  EXPECT_EQ(code, 998);
  EXPECT_EQ(name, "LPG") << "an even flag keeps the name";
  code = 4;
  convert(MediumOperation::name_of_code, 0, 0);
  EXPECT_EQ(code, 4);
  EXPECT_EQ(name, "**NO");
  convert(MediumOperation::codes_of_class, 0, 1);
  EXPECT_EQ(first, 101);
  EXPECT_EQ(count, 73);
  convert(MediumOperation::codes_of_class, 0, 0);
  EXPECT_EQ(first, 999);
  EXPECT_EQ(count, 0);
}
