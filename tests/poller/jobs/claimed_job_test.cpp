/*
 * Follows a job through a folder that clients and several servers share. claim_job turns its
 * _INP.XML into a _WRK.XML and holds the text, keep_copies saves copies in the backup folder,
 * hand_over_answer puts the _OUT.XML in place and removes the work file, and answer_left_over_jobs
 * finishes what a dead server left. The program defines fdatasync, unlinkat and renameat2 itself,
 * so that machine can let a flush fail, slow down a deletion or have something happen right before
 * or after a rename.
 */
#include "poller/jobs/claimed_job.h"

#include <errno.h>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <filesystem>
#include <functional>
#include <utility>

#include "platform/disk_room.h"
#include "platform/folders.h"
#include "platform/paths.h"
#include "platform/shared_folder.h"
#include "poller/jobs/poll_loop.h"
#include "records/instances.h"
#include "tests/file_texts.h"
#include "tests/processes.h"

namespace fs = std::filesystem;
using namespace poller;
using records::poller_state;

namespace {

/// What happens on the machine at some calls of the server.
struct {
  std::function<int()> at_flush = {};  // answers the error, 0 for none
  std::function<void()> before_rename = {}, after_rename = {};
  bool removes_late = false;  // others come in between
} machine;

}  // namespace

extern "C" int fdatasync(int file) {
  // An error from at_flush is reported as the system does it, by errno and -1, and the disk is
  // then not asked. With 0 the real flush follows, and its own result counts.
  errno = machine.at_flush ? machine.at_flush() : 0;
  return errno == 0 ? int(syscall(SYS_fdatasync, file)) : -1;
}

extern "C" int unlinkat(int folder, const char* name, int flags) noexcept {
  // Widens the gap between the decision to delete a name and the deletion, so that another process
  // can put a new file there.
  if (machine.removes_late) usleep(300);
  return int(syscall(SYS_unlinkat, folder, name, flags));
}

extern "C" int renameat2(int old_folder, const char* old_name, int new_folder, const char* new_name,
                         unsigned flags) noexcept {
  // The hook is taken out before it runs, so it acts at one rename only and must be set again for
  // the next.
  if (const auto act = std::exchange(machine.before_rename, {})) act();
  const long status = syscall(SYS_renameat2, old_folder, old_name, new_folder, new_name, flags);
  if (const auto act = std::exchange(machine.after_rename, {})) act();
  return int(status);
}

namespace {

class ClaimedJobs : public testing::Test {
 protected:
  void SetUp() override {
    records::reset_records();
    poller_state.work_dir = R"(C:\CLAIMS\)";
    poller_state.backup_dir = R"(C:\CLAIMS\BUP\)";
    fs::remove_all(folder());
    // The parent folder was removed just before, so this has to create both levels.
    platform::make_folder(poller_state.backup_dir);
  }
  // The hooks refer to local variables of their test and must not outlive it.
  void TearDown() override { machine = {}; }
  static fs::path folder() { return platform::host_path(R"(C:\CLAIMS)"); }
  static void make_older(const fs::path& file, int seconds) {
    fs::last_write_time(file, fs::file_time_type::clock::now() - std::chrono::seconds(seconds));
  }
};

}  // namespace

TEST_F(ClaimedJobs, are_answered_under_their_own_names) {
  // Names that are easily mixed up or misread: two that differ only in case, one with the ending
  // in its middle, one that looks like a work file, and some with characters that mean something
  // in paths or patterns.
  const std::string names[] = {"A", "a", "A_INP.XML_2", "A_WRK", "2026-12-26T23:20:05", "..\\..\\x", "*"};
  for (const auto& name : names) {
    write_file(folder() / (name + "_INP.XML"), "job " + name);
    ASSERT_EQ(claim_job(name + "_INP.XML"), Claim::taken) << name;
    EXPECT_EQ(hand_over_answer("answer to " + job_text()), answer_status::written);
  }
  for (const auto& name : names) EXPECT_EQ(text_of(folder() / (name + "_OUT.XML")), "answer to job " + name);
}

TEST_F(ClaimedJobs, stay_what_they_were_whatever_becomes_of_their_files) {
  write_file("secret", "order of another customer");
  write_file(folder() / "A_INP.XML", "job");
  ASSERT_EQ(claim_job("A_INP.XML"), Claim::taken);
  fs::remove(folder() / "A_WRK.XML");
  // The work file's name now leads to somebody else's text. The answer and the copies must still
  // come from the job as it was claimed, and keep_copies has to make the backup folder again.
  fs::create_symlink(fs::absolute("secret"), folder() / "A_WRK.XML");
  fs::remove(folder() / "BUP");
  keep_copies();
  EXPECT_EQ(hand_over_answer(job_text()), answer_status::written);
  EXPECT_EQ(text_of(folder() / "A_OUT.XML"), "job");
  EXPECT_EQ(text_of(folder() / "BUP/A_WRK.XML"), "job");
  EXPECT_EQ(text_of(folder() / "BUP/A_OUT.XML"), "job");
  EXPECT_EQ(text_of("secret"), "order of another customer");
}

TEST_F(ClaimedJobs, are_deleted_when_the_disk_has_their_answers) {
  const struct {
    const char *name, *about;
    int error;
    Status status;
  } cases[] = {
      {"A", "a sound disk", 0, answer_status::written},
      {"B", "a damaged one", EIO, answer_status::no_room},
      {"C", "a folder that can't be asked to", EINVAL, answer_status::written},
  };
  for (const auto& c : cases) {
    const fs::path stem = folder() / c.name;
    write_file(stem.string() + "_INP.XML", "job");
    ASSERT_EQ(claim_job(std::string(c.name) + "_INP.XML"), Claim::taken);
    int flushes = 0;
    machine.at_flush = [&] {
      ++flushes;
      // While the answer is being flushed, it must not be visible under its name and the job must
      // still be there, so that a crash at this point loses neither.
      EXPECT_TRUE(fs::exists(stem.string() + "_WRK.XML") && !fs::exists(stem.string() + "_OUT.XML")) << c.about;
      return c.error;
    };
    keep_copies();
    EXPECT_EQ(hand_over_answer("answer"), c.status) << c.about;
    EXPECT_EQ(flushes, 1) << "nobody waits for the copies";
    const bool is_answered = c.status == answer_status::written;
    EXPECT_EQ(text_of(stem.string() + "_OUT.XML"), is_answered ? "answer" : "") << c.about;
    // Without a written answer the job goes back to its first name, where it can be claimed again.
    EXPECT_EQ(text_of(stem.string() + "_INP.XML"), is_answered ? "" : "job") << c.about;
  }
}

TEST_F(ClaimedJobs, that_were_replaced_while_they_were_taken_are_out_of_date) {
  // Renaming a finished draft replaces the job in one step, so that no half-written text is ever
  // seen under its name.
  const auto hand_in = [](const char* text) {
    write_file(folder() / "draft", text);
    fs::rename(folder() / "draft", folder() / "A_INP.XML");
  };
  hand_in("first");
  // The server has opened "first", but its rename then catches "second". It must notice the
  // difference and give the file back.
  machine.before_rename = [&] { hand_in("second"); };
  EXPECT_EQ(claim_job("A_INP.XML"), Claim::waits);
  EXPECT_EQ(text_of(folder() / "A_INP.XML"), "second");
  machine.before_rename = [&] { hand_in("third"); };
  // Here "third" is caught, and "fourth" already stands in its place before it can be given back.
  // The newer job must win.
  machine.after_rename = [&] { hand_in("fourth"); };
  EXPECT_EQ(claim_job("A_INP.XML"), Claim::waits);
  ASSERT_EQ(claim_job("A_INP.XML"), Claim::taken);
  EXPECT_EQ(job_text(), "fourth");
}

TEST_F(ClaimedJobs, keep_their_files_whatever_other_servers_do) {
  constexpr int servers = 6, attempts = 500;
  run_in_processes(servers, [] {
    // EINVAL counts as written, as the test of the flushes shows, and spares the 500 rounds of
    // each process the real flush.
    machine = {.at_flush = [] { return EINVAL; }, .removes_late = true};
    const fs::path draft = folder() / std::to_string(getpid());
    for (int i = 0; i < attempts; ++i) {
      if (i % 3 == 0) {  // the client replaces its job, taken or not
        write_file(draft, "job");
        fs::rename(draft, folder() / "A_INP.XML");
      }
      if (claim_job("A_INP.XML") != Claim::taken) continue;
      usleep(100);
      // The processes share no memory with the test, so what they find is left behind as files and
      // checked at the end.
      if (!fs::exists(folder() / "A_WRK.XML")) write_file(folder() / "lost", "if its server dies now");
      if (job_text() != "job") write_file(folder() / "unread", missing_text_reason());
      hand_over_answer("answer");
    }
  });
  EXPECT_FALSE(fs::exists(folder() / "lost"));
  EXPECT_EQ(text_of(folder() / "unread"), "");
  EXPECT_TRUE(fs::exists(folder() / "A_OUT.XML"));
}

TEST_F(ClaimedJobs, wait_until_their_client_has_written_them) {
  std::ofstream client(folder() / "A_INP.XML");
  client << "<DRAV1_INPUT>\n</DRAV1_INPUT>\n" << std::flush;
  // The text is complete and flushed, but the client still has the file open.
  EXPECT_EQ(claim_job("A_INP.XML"), Claim::waits);
  client.close();
  EXPECT_EQ(claim_job("A_INP.XML"), Claim::taken);
}

TEST_F(ClaimedJobs, wait_for_a_work_file_of_their_name_that_may_be_in_use) {
  const fs::path work_file = folder() / "A_WRK.XML";
  write_file(folder() / "A_INP.XML", "job");
  write_file(work_file, "of another server");
  EXPECT_EQ(claim_job("A_INP.XML"), Claim::blocked) << "young";
  {
    const auto other_server = platform::SharedFolder(poller_state.work_dir).open("A_WRK.XML");
    ASSERT_EQ(other_server.lock(), true);
    make_older(work_file, 400);
    // Old enough to count as left over, at 400 seconds, but the lock shows that its server is
    // alive.
    EXPECT_EQ(claim_job("A_INP.XML"), Claim::blocked) << "a job that has waited long";
  }
  // A negative age puts the time a day ahead of the clock. Such a file must not block the job
  // until the clock has caught up.
  make_older(work_file, -86400);
  EXPECT_EQ(claim_job("A_INP.XML"), Claim::taken) << "left over, before the clock was set back";
  EXPECT_EQ(job_text(), "job");
}

TEST_F(ClaimedJobs, that_are_far_too_long_are_not_read) {
  write_file(folder() / "A_INP.XML", "job");
  fs::resize_file(folder() / "A_INP.XML", std::uintmax_t(1) << 40);  // with a hole, which costs its sender nothing
  // The job is taken all the same, and missing_text_reason then says why it has no text.
  ASSERT_EQ(claim_job("A_INP.XML"), Claim::taken);
  EXPECT_EQ(missing_text_reason(), "job is longer than 16 MB");
  EXPECT_EQ(job_text(), "");
}

TEST_F(ClaimedJobs, of_a_dead_server_are_answered_by_the_next) {
  write_file(folder() / "YOUNG_WRK.XML", "job\n");
  for (const auto* name : {"OLD_WRK.XML", "DONE_WRK.XML", "DONE_OUT.XML", "REPLACED_WRK.XML"}) {
    write_file(folder() / name, "job\n");
    // Past the age at which a work file without a lock counts as left over; YOUNG_WRK.XML keeps
    // its fresh time and must be left alone.
    make_older(folder() / name, 400);
  }
  write_file(folder() / "REPLACED_inp.xml", "a new job");
  // A write lost earlier must not be held against the answers that follow.
  platform::note_lost_write();  // long before
  answer_left_over_jobs();
  EXPECT_TRUE(text_of(folder() / "OLD_OUT.XML").starts_with("job\n<DRAV1_OUTPUT>\n  <compute_error>the server ended"));
  EXPECT_FALSE(fs::exists(folder() / "OLD_WRK.XML"));
  EXPECT_FALSE(fs::exists(folder() / "DONE_WRK.XML")) << "its client would get a second answer";
  EXPECT_EQ(text_of(folder() / "DONE_OUT.XML"), "job\n");
  EXPECT_TRUE(fs::exists(folder() / "YOUNG_WRK.XML"));
  EXPECT_FALSE(fs::exists(folder() / "REPLACED_OUT.XML")) << "it would pass for the answer to the new job";
  EXPECT_EQ(claim_job("REPLACED_inp.xml"), Claim::taken);
}
