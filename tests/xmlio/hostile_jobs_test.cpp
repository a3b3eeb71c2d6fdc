#include <random>

#include "elements/tag_dictionary.h"
#include "tests/xmlio/job_fixture.h"

class HostileJobs : public JobTest {};

TEST_F(HostileJobs, are_read_to_their_end_or_refused) {
  std::string many_lines, many_refrigerants, long_lines;
  for (int i = 0; i < 100'000; ++i) {
    many_lines += "<max_number>7</max_number>\n";
    many_refrigerants += "<refrigerant_designation>R404N</refrigerant_designation>\n";
  }
  for (int i = 0; i < 20; ++i)
    long_lines += "<project_title>" + std::string(10'000, char('a' + i)) + "</project_title>\n";
  struct Case {
    const char* about;
    std::string elements;
    Status status;
  };
  const Case cases[] = {
      {"100,000 lines", many_lines, 0},
      {"as many refrigerants", many_refrigerants, 0},
      {"lines of 10,000 characters", long_lines, 0},
      {"bytes above 127", "<name>\x80\xFF\x91</name>\n<\x80\x81>", xmlio::tag_unknown},
      {"closed before it was opened", "</compressor>\n</evaporator>\n</hot_side>", 0},
      {"opened and never closed", "<hot_side>\n<cold_side>\n<order>\n<hot_side>", 0},
      {"way out of the folder", "<project_title>..\\..\\WINDOWS</project_title>", 0},
  };
  for (const Case& c : cases) EXPECT_EQ(read_job(c.elements), c.status) << c.about;
  platform::open_channel(60, "empty.xml", platform::Opening::any);
  platform::close_channel(60);
  EXPECT_EQ(read_job_file("empty.xml"), 5);
}

TEST_F(HostileJobs, of_any_elements_in_any_order_do_no_harm) {
  const char* const values[] = {"",           "0",          "-1",    "7",    "1e38",        "-1e38",        "nan",
                                "2147483647", "9999999999", "*end*", "TRUE", "-2147483648", "\xFF\x80\x91", "R717",
                                "L",          "H",          "KRD",   "108",  "EFLA",        "50",           "A",
                                "../..",      "200",        "S",     "5"};
  std::mt19937 random(20);
  const auto pick = [&](std::size_t count) { return std::size_t(random() % count); };
  auto& job = records::job_request;
  for (int request = 0; request < 60; ++request) {
    xmlio::start_request();
    for (int i = 0; i < 1000; ++i) {
      job.element = {};
      // Sections are a small part of the dictionary, but everything depends on them.
      job.element.number = pick(3) == 0 ? Int(51 + pick(33)) : elements::tags[pick(std::size(elements::tags))].number;
      job.element.closing = pick(2) == 0;
      job.element.value = values[pick(std::size(values))];
      xmlio::decode_element();
    }
    xmlio::finish_request();
    EXPECT_EQ(records::medium_slots.current_slot, 1);
    EXPECT_LE(records::component_definitions.repeat_count.high, 9);
  }
}
