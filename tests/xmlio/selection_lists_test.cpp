/*
 * Runs the XML writers for selected compressors, chillers and exchangers on small list files and
 * compares parts of their answers. A test first stores its file name and line counts in the shared
 * request structures and writes the list; only then does it call a writer. The list goes out
 * through channel 60 and the answer comes back through channel 61. written() joins that answer
 * into one string, so the expected fragments can run across several elements, and it checks the
 * writer's status on the way.
 */
#include "xmlio/answer/selection_lists.h"

#include "tests/xmlio/job_fixture.h"

using namespace records;

class SelectionLists : public JobTest {
 protected:
  static constexpr Int channel = 61;
  static constexpr elements::ElementTarget target{elements::ElementMode::write, channel};

  // The channel is closed again before the code under test runs, so that code can open the
  // finished file by its name.
  static void write_list(const char* name, std::initializer_list<const char*> lines) {
    platform::open_channel(60, name, platform::Opening::any);
    for (const char* line : lines) platform::write_line(60, line);
    platform::close_channel(60);
  }
  /// The answer's elements without their indentation, in one line.
  template <class Write>
  static std::string written(Write write, Status expected = 0) {
    platform::open_channel(channel, "list_answer.xml", platform::Opening::any);
    EXPECT_EQ(write(), expected);
    // The writer leaves the channel behind its last element, so reading has to start again from
    // the top.
    platform::rewind_channel(channel);
    // Every line of the answer must hold a '<': without one, find gives npos and substr throws.
    std::string text, line;
    while (platform::read_line(channel, line) == 0) text += line.substr(line.find('<'));
    platform::close_channel(channel, platform::Closing::discard);
    return text;
  }
};

TEST_F(SelectionLists, of_compressors) {
  selection_files.compressor_list = "select_001.tmp";
  // The first row of the list has 98.5 percent of this capacity, and 500 · 0.985 gives the 492.50
  // kW expected below.
  job_request.capacity = 500;
  // The heading does not count as a compressor. The type "110LD V" loses its blank in the answer,
  // and the stars in the second row stand where a speed should be, which must come out as 0.
  write_list("select_001.tmp", {"heading", " ABCD 110LD V  2  2950  98.5 4.12", " KRD  104L       1  ****  98.5"});
  unit_order_link.compressor_request.line_count = 2;
  const auto write = [] { return xmlio::write_selected_compressors(target); };
  const std::string text = written(write);
  EXPECT_NE(text.find("<selected_compressor><name>ABCD</name><type>110LDV</type><number>2</number><speed>2950.0</speed>"
                      "<capacity_kW>492.50</capacity_kW><capacity_%>98.500</capacity_%>"
                      "<coefficient_of_performance>4.1200</coefficient_of_performance></selected_compressor>"),
            std::string::npos)
      << text;
  EXPECT_NE(text.find("<speed>0.0000</speed>"), std::string::npos) << "not the speed of the compressor before";
  // One more than the file holds: the status becomes 1, but the elements written before the end of
  // the list stay.
  unit_order_link.compressor_request.line_count = 3;
  EXPECT_EQ(written(write, 1).substr(0, 21), "<selected_compressor>") << "the list is shorter than it should be";
  // No lines asked for is a valid answer with status 0 and a message in place of the elements.
  unit_order_link.compressor_request.line_count = 0;
  EXPECT_EQ(written(write), "<error_none_found>no components selected for current input</error_none_found>");
  selection_files.compressor_list = "missing.tmp";
  written(write, 1);
}

TEST_F(SelectionLists, of_chillers_with_their_errors) {
  selection_files.chiller_answer_list = "poll_001.tmp";
  auto& request = unit_order_link.chiller_request;
  request.refrigerant_name = "717";
  request.side[evaporator_side].name = "ETHYLENE_GLYCOL";
  request.side[evaporator_side].medium = 202;
  request.side[condenser_side].medium = 200;
  // The two error lines count too: two chillers and two errors make 4.
  request.result_count = 4;
  // The second number of the first row has no decimal point and is read in tenths, so 1234 becomes
  // 123.40 percent.
  write_list("poll_001.tmp",
             {" GLC 412            2      1234     400.0      12.0       7.0  0.019100      27.0      32.0  0.024000",
              " GLC 512            1     101.5       0.0", "ERROR - no oil cooler", "ERROR - TC too high"});
  const std::string text = written([] { return xmlio::write_selected_chillers(target); });
  EXPECT_NE(
      text.find("<name>GLC 412</name><number>2</number><capacity_kW>400.00</capacity_kW><capacity_%>123.40</capacity_%>"
                "<evaporator><cold_side><refrigerant>R717</refrigerant></cold_side><hot_side>"
                "<refrigerant>ETHYLENE_GLYCOL</refrigerant><refrigerant_number>202</refrigerant_number>"
                "<refrigerant_volume_percentage>"),
      std::string::npos)
      << text;
  EXPECT_NE(text.find("<refrigerant_number>200</refrigerant_number><inlet_temperature>27.000</inlet_temperature>"),
            std::string::npos);
  // Error lines belong to the chiller above them and keep their order.
  EXPECT_NE(
      text.find("<name>GLC 512</name><ERROR>ERROR - no oil cooler</ERROR><ERROR>ERROR - TC too high</ERROR></selected"),
      std::string::npos);
}

TEST_F(SelectionLists, of_exchangers) {
  selection_files.exchanger_list = "exch_001.tmp";
  unit_order_link.exchanger_result_count = 2;
  unit_order_link.exchanger_request[0].capacity = 200;
  unit_order_link.exchanger_request[0].inlet_temperature = 12;
  // The byte after 322440 must not reach the type in the answer. The text behind the last number
  // of a row becomes its comment.
  write_list("exch_001.tmp",
             {"heading", " EFLA 322440\xE6  2   2.5   0.9 close to the limit", " EFLA 412440   1   2.0   1.2"});
  const std::string text =
      written([] { return xmlio::write_selected_exchangers(target, xmlio::ExchangerKind::evaporator); });
  EXPECT_NE(text.find("<selected_evaporator><name>EFLA</name><type>322440</type><number>2</number>"
                      "<capacity>200.00</capacity><evaporating_temperature>2.5000</evaporating_temperature><hot_side>"
                      "<inlet_temperature>12.000</inlet_temperature>"),
            std::string::npos)
      << text;
  EXPECT_NE(text.find("<pressure_drop>0.90000</pressure_drop></hot_side><comment>close to the limit</comment>"),
            std::string::npos);
  // A row without such text gets no comment element at all.
  EXPECT_NE(text.find("<pressure_drop>1.2000</pressure_drop></hot_side></selected_evaporator>"), std::string::npos);
  EXPECT_EQ(xmlio::write_selected_exchangers(target, xmlio::ExchangerKind::subcooler), 1);
}
