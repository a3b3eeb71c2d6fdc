/*
 * Tests the numbered text file through which a plate-and-shell duty is handed over and its answer
 * read back. The writer combines the duty with the condenser's shared records and marks what is to
 * be found as 0.1E+36 or leaves it blank. The reader takes the same line format and needs results
 * or an error text among the lines.
 */
#include "olderdata/plate_and_shell_input.h"

#include "tests/olderdata/data_base_fixture.h"

using namespace olderdata;
using exchanger::Position;

namespace {

class KeywordFile : public DataBaseTest {
 protected:
  void SetUp() override {
    // Has to run first, because it resets the records that the lines below fill.
    DataBaseTest::SetUp();
    records::component_definitions.exchanger.condenser.model = "5";
    record.pass_number[0] = 1, record.pass_number[1] = 2;
    record.channel_number[0] = 40;
    record.inlet_connections[1] = 1;
    record.max_pressure_loss[1] = 5;
    record.refrigerant_inlet_temperature = 160;
    duty.position = Position::condenser;
    duty.capacity = 500;
    duty.saturation_temperature = 35;
    duty.subcooling = 2;
    duty.side[0] = {
        .unknown = records::unknown::flow, .flow = 24, .inlet = 25, .outlet = 30, .fluid = {996, 4.18f, 0, 0}};
  }

  /// The values of these lines of a newly written file.
  std::string written(std::initializer_list<int> numbers) {
    // The writer refuses to write over an existing file, so the one from an earlier call must go.
    // Values are returned in the order of the file, whatever the order of the numbers asked for.
    std::filesystem::remove("in.dat");
    EXPECT_EQ(write_plate_and_shell_file("in.dat", duty), 0);
    std::string values;
    for (const auto& line : lines_of("in.dat")) {
      EXPECT_EQ(line.size(), 80u);
      if (std::ranges::count(numbers, std::stoi(line.substr(0, 3)))) values += Text<15>(line.substr(5)).str() + "|";
    }
    return values;
  }

  records::ExchangerRecord& record = records::exchanger_data.position.condenser;
  exchanger::PlateDuty duty;
};

TEST_F(KeywordFile, LeavesOpenWhatTheProgramIsToFind) {
  record.selection_letter = records::PlateTask::design;
  EXPECT_EQ(written({1, 2, 3, 4, 5, 7, 8, 9, 11}), "2|1|500.00|5||02|01|48.837|0.1E+36|");
  // The inlet temperature of 160 is written as 150.0, and 33.0 is the saturation temperature less
  // the subcooling, 35 − 2.
  EXPECT_EQ(written({23, 24, 25, 26, 41, 47, 74}), "150.0|35.0|33.0|25.0|02|2|0.1E+36|");
  EXPECT_EQ(Text<80>(lines_of("in.dat")[2]), "003  500.00         Capacity (kW)");

  record.selection_letter = records::PlateTask::rating;
  duty.side[0].unknown = records::unknown::capacity;
  // A rating knows the plates, 80 for 40 channels on a side, and leaves capacity and refrigerant
  // temperatures open.
  EXPECT_EQ(written({2, 3, 5, 11, 24, 25}), "2|0.1E+36|80|24.00000|0.1E+36|0.1E+36|");
}

TEST_F(KeywordFile, IsNotWrittenForAnUnknownRefrigerantOrOverAnother) {
  written({});
  EXPECT_EQ(write_plate_and_shell_file("in.dat", duty), 1);
  records::refrigerant_selection.code = records::medium::r12;
  EXPECT_EQ(write_plate_and_shell_file("other.dat", duty), 2);
}

TEST_F(KeywordFile, AnAnswerNeedsResultsOrAnError) {
  exchanger::PlateAndShellAnswer answer;
  EXPECT_EQ(read_plate_and_shell_file("in.dat", answer), 1);
  written({});
  EXPECT_EQ(read_plate_and_shell_file("in.dat", answer), 1) << "the question itself";

  std::ofstream("in.dat", std::ios::app) << "062  31.5\r\n064  34.2\r\n065  30.1\r\n066  510.0\r\n069  82\r\n";
  ASSERT_EQ(read_plate_and_shell_file("in.dat", answer), 0);
  EXPECT_EQ(answer.error, "");
  // No appended line gives this value; it comes from the question at the head of the same file.
  EXPECT_FLOAT_EQ(answer.inlet_temperature, 25);
  EXPECT_FLOAT_EQ(answer.saturation_temperature, 34.2f);
  EXPECT_FLOAT_EQ(answer.pressure_drop[1], 31.5f);
  EXPECT_EQ(answer.plates, 82);

  std::ofstream("out.dat") << "073  too small      Error text\n";
  ASSERT_EQ(read_plate_and_shell_file("out.dat", answer), 0);
  EXPECT_EQ(answer.error, "too small");
}

}  // namespace
