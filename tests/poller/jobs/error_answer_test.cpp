/*
 * Checks how an error text becomes the answer to a claimed job: on disk, in the poller's counters
 * and in the log. Each test starts from SetUp, which resets the global records and run state and
 * empties the folder, then claims a job and calls write_error_answer once. That order matters,
 * because the call takes no job name and relies on the state that the claim left behind.
 */
#include "poller/jobs/error_answer.h"

#include <gtest/gtest.h>

#include "platform/channels.h"
#include "platform/folders.h"
#include "platform/paths.h"
#include "poller/jobs/claimed_job.h"
#include "records/instances.h"
#include "tests/file_texts.h"
#include "unit/run_state.h"

using namespace records;

namespace {

class ErrorAnswer : public testing::Test {
 protected:
  void SetUp() override {
    reset_records();
    unit::forget_run_state();
    poller_state.work_dir = R"(C:\ERRORS\)";
    poller_state.backup_dir = R"(C:\ERRORS\)";
    std::filesystem::remove_all(folder());
    platform::make_folder(poller_state.work_dir);
  }
  static std::filesystem::path folder() { return platform::host_path(R"(C:\ERRORS)"); }
  static void claim(const std::string& job, const std::string& text) {
    write_file(folder() / job, text);
    ASSERT_EQ(poller::claim_job(job), poller::Claim::taken);
  }
};

}  // namespace

// The job's last line has no line end, so one is put in before the answer. The angle brackets in
// the message come out as LT and GT, as they would otherwise read as a tag.
TEST_F(ErrorAnswer, stands_behind_the_job) {
  claim("job7_inp.xml", "<DRAV1_INPUT>\r\n  the last line");
  EXPECT_EQ(poller::write_error_answer(poller::JobError::killed, "-999: Kill <command> encountered"), 0);
  EXPECT_EQ(text_of(folder() / "job7_OUT.XML"),
            "<DRAV1_INPUT>\r\n  the last line\n<DRAV1_OUTPUT>\n"
            "  <program_killed>-999: Kill LTcommandGT encountered</program_killed>\n</DRAV1_OUTPUT>\n");
  EXPECT_FALSE(std::filesystem::exists(folder() / "job7_WRK.XML"));
  EXPECT_EQ(poller_state.requests_handled, 1);
  EXPECT_EQ(poller_state.progress_value, 0);
}

TEST_F(ErrorAnswer, of_a_failed_computation_has_its_reason_in_the_log) {
  claim("A_INP.XML", "job\n");
  poller_state.log_channel = 111;
  ASSERT_EQ(platform::open_channel(111, (folder() / "log").string(), platform::Opening::fresh), 0);
  // The two blanks at the end of the reason must not reach the log.
  poller::write_error_answer(poller::JobError::computation, "selection stopped  ");
  platform::close_channel(111);
  EXPECT_NE(text_of(folder() / "log").find(": selection stopped\n"), std::string::npos);
}

// When the output name is taken, the answer stays in the work file and the request is not counted.
TEST_F(ErrorAnswer, never_takes_the_place_of_another_file) {
  claim("A_INP.XML", "job\n");
  write_file(folder() / "A_OUT.XML", "somebody else's");
  EXPECT_EQ(poller::write_error_answer(poller::JobError::input, "x"), poller::answer_status::no_name);
  EXPECT_EQ(text_of(folder() / "A_OUT.XML"), "somebody else's");
  EXPECT_NE(text_of(folder() / "A_WRK.XML").find("<input_error>x<"), std::string::npos) << "it can be found there";
  EXPECT_EQ(poller_state.requests_handled, 0);
}
