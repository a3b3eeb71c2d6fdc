/*
 * Checks the reader of the user's own list of oil cooler sizes. The helper writes a list into the
 * working folder, has it read from there and deletes it, so that each call starts without a file.
 */
#include "unit/equipment/oil_cooler_sizes.h"

#include <gtest/gtest.h>

#include <fstream>

#include "records/instances.h"
#include "unit/run_state.h"

namespace {

Status read(const char* content, std::vector<unit::SizeRow>& rows, std::string& message) {
  records::reset_records();
  unit::forget_run_state();
  records::poller_state.data_path = "./";
  // Null content writes nothing and so gives the case of a missing file. The stream is a temporary
  // that closes at the end of the statement, before the reader opens the file.
  if (content) std::ofstream("boilcool.vs2") << content;
  Status status = -1;
  unit::read_oil_cooler_sizes(unit::SizeFile::oil_coolers, rows, message, status);
  std::remove("boilcool.vs2");
  return status;
}

TEST(OilCoolerSizes, AreReadByCompressorAndRefrigerant) {
  std::vector<unit::SizeRow> rows;
  std::string message;
  ASSERT_EQ(read("* own coolers\n"
                 "Compressor NRV-163\n"
                 "r717 xocs 212440 273040\n"
                 "REST XOAS 323040\n"
                 "hello\n"
                 "\n"
                 "COMPRESSOR 89\n"
                 "R717 XOCS 413040 413020 413040 413020 413040 413020 413040 413020 413040",
                 rows, message),
            0);
  // The comment, the word "hello" and the empty line give no rows. Letter case does not matter,
  // "NRV-163" is reduced to "163", R717 fills column 0 and REST column 1.
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0].compressor, "163");
  EXPECT_EQ(rows[0].column[0].type_code, "XOCS");
  EXPECT_EQ(rows[0].column[0].sizes[1], "273040");
  EXPECT_TRUE(rows[0].column[0].sizes[2].blank());
  EXPECT_EQ(rows[0].column[1].type_code, "XOAS");
  EXPECT_EQ(rows[1].compressor, "89");
  EXPECT_EQ(rows[1].column[0].sizes[7], "413020");
}

TEST(OilCoolerSizes, SayWhatIsWrong) {
  std::vector<unit::SizeRow> rows;
  std::string message;
  EXPECT_EQ(read(nullptr, rows, message), 2);
  EXPECT_EQ(message, "open or I/O error in file: ./boilcool.vs2");
  EXPECT_EQ(read("COMPRESSOR 999\n", rows, message), 3);
  EXPECT_EQ(message, "decode error in data file: ./boilcool.vs2");
  Status status;
  unit::read_oil_cooler_sizes(unit::SizeFile(4), rows, message, status);
  EXPECT_EQ(status, 1);
}

}  // namespace
