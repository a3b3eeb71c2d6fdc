#pragma once
#include <gtest/gtest.h>

#include <string>

#include "platform/channels.h"
#include "records/instances.h"
#include "xmlio/job/job_lines.h"
#include "xmlio/job/request_sections.h"

/// Reads jobs as the server does, on a project that has just been started.
class JobTest : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    records::poller_state.program_name = "Kivanta";
  }
  void TearDown() override { platform::close_channel(records::poller_state.input_channel); }

  /// 0, or the status of the line or element that ended the request.
  static Status read_job_file(const std::string& path) {
    const Int channel = records::poller_state.input_channel;
    EXPECT_EQ(platform::open_channel(channel, path, platform::Opening::read_only), 0) << path;
    std::string line;
    while (line.find("<DRAV1_INPUT>") == std::string::npos) {
      if (platform::read_line(channel, line) != 0) return 5;
    }
    auto& job = records::job_request;
    xmlio::start_request();
    for (;;) {
      const Status status = xmlio::read_job_line(job.element, job.log_line);
      if (status == xmlio::request_complete) break;
      if (status != xmlio::element_read) return status;
      const Status decoded = xmlio::decode_element();
      if (decoded == xmlio::request_refused || decoded == xmlio::compressor_refused) return decoded;
    }
    return xmlio::finish_request();
  }
  static Status read_example(const std::string& name) {
    return read_job_file(SOURCE_FOLDER "/tests/xmlio/jobs/" + name + ".xml");
  }
  /// The same for elements that stand in the test; the root lines are added, the last one unless the job is cut off.
  static Status read_job(const std::string& elements, bool cut_off = false) {
    const std::string path = "job.xml";
    platform::open_channel(60, path, platform::Opening::any);
    platform::write_line(60, "<DRAV1_INPUT>");
    for (std::size_t at = 0; at < elements.size();) {
      const auto end = std::min(elements.find('\n', at), elements.size());
      platform::write_line(60, elements.substr(at, end - at));
      at = end + 1;
    }
    if (!cut_off) platform::write_line(60, "</DRAV1_INPUT>");
    platform::close_channel(60);
    return read_job_file(path);
  }
};
