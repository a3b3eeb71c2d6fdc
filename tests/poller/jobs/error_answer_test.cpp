#include "poller/jobs/error_answer.h"

#include <gtest/gtest.h>

#include "platform/channels.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "records/instances.h"
#include "unit/run_state.h"

using namespace records;

namespace {

class ErrorAnswer : public testing::Test {
 protected:
  void SetUp() override {
    reset_records();
    unit::forget_run_state();
    platform::MDFOR(R"(C:\ERRORS\)");
    poller_state.work_file = R"(c:\errors\job7_wrk.xml)";
    platform::delete_file(R"(C:\ERRORS\JOB7_OUT.XML)");
    platform::open_channel(60, poller_state.work_file, platform::Opening::any);
    platform::write_line(60, "<DRAV1_INPUT>");
    platform::close_channel(60);
  }
  static std::vector<std::string> lines_of(const char* file) {
    std::vector<std::string> lines;
    std::string line;
    platform::open_channel(60, file, platform::Opening::read_only);
    while (platform::read_line(60, line) == 0) lines.push_back(line);
    platform::close_channel(60);
    return lines;
  }
};

}  // namespace

TEST_F(ErrorAnswer, stands_behind_the_job) {
  EXPECT_EQ(poller::write_error_answer(poller::JobError::killed, "-999: Kill <command> encountered"), 0);
  EXPECT_EQ(lines_of(R"(C:\ERRORS\JOB7_OUT.XML)"),
            (std::vector<std::string>{"<DRAV1_INPUT>", "<DRAV1_OUTPUT>",
                                      "  <program_killed>-999: Kill LTcommandGT encountered</program_killed>",
                                      "</DRAV1_OUTPUT>"}));
  EXPECT_EQ(poller_state.requests_handled, 1);
  EXPECT_EQ(poller_state.progress_value, 0);
}

TEST_F(ErrorAnswer, of_a_job_that_has_the_mark_in_its_own_name) {
  platform::delete_file(R"(C:\ERRORS\NET_WRK2_OUT.XML)");
  platform::RENAME(poller_state.work_file, R"(C:\ERRORS\NET_WRK2_WRK.XML)");
  poller_state.work_file = R"(C:\ERRORS\NET_WRK2_WRK.XML)";
  EXPECT_EQ(poller::write_error_answer(poller::JobError::input, "x"), 0);
  EXPECT_TRUE(platform::file_exists(R"(C:\ERRORS\NET_WRK2_OUT.XML)"));
}

TEST_F(ErrorAnswer, never_takes_the_place_of_another_file) {
  platform::open_channel(60, R"(C:\ERRORS\JOB7_OUT.XML)", platform::Opening::fresh);
  platform::close_channel(60);
  EXPECT_EQ(poller::write_error_answer(poller::JobError::input, "x"), 6);
  EXPECT_TRUE(platform::file_exists(poller_state.work_file));

  poller_state.work_file = R"(C:\ERRORS\JOB7.XML)";
  EXPECT_EQ(poller::write_error_answer(poller::JobError::input, "x"), 1) << "no such work file";
  EXPECT_EQ(poller_state.requests_handled, 0);
}
