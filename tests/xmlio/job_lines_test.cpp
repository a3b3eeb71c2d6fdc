#include "xmlio/job/job_lines.h"

#include "tests/xmlio/job_fixture.h"

using namespace xmlio;

class JobLines : public JobTest {};

TEST_F(JobLines, are_read_as_elements) {
  struct Case {
    const char* line;
    Status status;
    Int number;
    const char* value;
    bool closing;
  };
  const std::string long_value(300, '7'), value_start(48, '7');
  const std::string long_line = "<load>" + long_value + "</load>";
  const Case cases[] = {
      {"<compressor>*start*</compressor>", element_read, 51, "*start*", false},
      {"  <compressor>  ", element_read, 51, "", false},
      {"</compressor>", element_read, 51, "", true},
      {"<Evaporating_Temperature> -10.5 </Evaporating_Temperature>", element_read, 307, " -10.5", false},
      {"<acc-grit>1</acc-grit>", element_read, 78, "1", false},
      {"<grid-No>2</grid-No>", element_read, 547, "2", false},
      {"<name></name>", element_read, 301, "", false},
      {"<name>\xD8l & B\xF8rge</name>", element_read, 301, "\xD8l & B\xF8rge", false},
      {"<load>100", element_read, 306, "", false},
      {long_line.c_str(), element_read, 306, value_start.c_str(), false},
      {"<order_number>24E-31</order_number>", element_read, 501, "24E-31", false},
      {"<project_title>Pump <speed> test</project_title>", element_read, 2, "Pump <speed> test", false},
      {"<speed>1000</speed><number>2</number>", read_error, 316, "", false},
      {"<compressor><speed>1000</speed></compressor>", read_error, 51, "", false},
      {"</compressor> <!-- end -->", element_read, 51, "", true},
      {"", tag_unknown, 0, "", false},
      {"no tag", tag_unknown, 0, "", false},
      {">", tag_unknown, 0, "", false},
      {"<!-- comment -->", tag_unknown, 0, "", false},
      {"<compressors>", tag_unknown, 0, "", false},
      {"</drav1_input>", tag_unknown, 0, "", false},
      {" <x/></DRAV1_INPUT><load>", request_complete, 0, "", true},
  };
  const Int channel = records::poller_state.input_channel;
  platform::open_channel(channel, "lines.xml", platform::Opening::any);
  for (const Case& c : cases) platform::write_line(channel, c.line);
  platform::rewind_channel(channel);
  records::JobElement element;
  Text<256> event;
  for (const Case& c : cases) {
    EXPECT_EQ(read_job_line(element, event), c.status) << c.line;
    EXPECT_EQ(element.number, c.number) << c.line;
    EXPECT_EQ(element.value, c.value) << c.line;
    EXPECT_EQ(bool(element.closing), c.closing) << c.line;
    EXPECT_EQ(event.blank(), c.status == element_read) << c.line;
  }
  records::poller_state.queue_length = 3;
  EXPECT_EQ(read_job_line(element, event), request_complete) << "the end of the file ends the request too";
  EXPECT_FALSE(element.closing);
  EXPECT_EQ(event, "XML file read completed - queue =   3");
  platform::close_channel(channel);
  EXPECT_EQ(read_job_line(element, event), read_error);
}
