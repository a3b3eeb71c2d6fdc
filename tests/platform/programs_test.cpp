/*
 * Starts real programs, mostly small shell scripts, and checks their arguments, exit codes, time
 * limits and end. The scripts write their words or process numbers into files, which the tests
 * read to see what happened to processes they did not start themselves. The last test covers the
 * program's own arguments and environment.
 */
#include "platform/programs.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "platform/process.h"
#include "tests/file_texts.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

ProgramCall shell(std::string script, Int time_limit = 0) {
  return {.path = "/bin/sh", .arguments = {"-c", std::move(script)}, .time_limit = time_limit};
}

/// Whether the process of a number in this file is gone, or goes within two seconds.
bool ends_soon(const std::string& file) {
  const int process = std::atoi(text_of(file).c_str());
  // An empty or missing file gives 0 here. Numbers up to 1 cannot belong to a started script.
  EXPECT_GT(process, 1);
  for (int i = 0; i < 200; ++i) {
    const auto stat = lines_of("/proc/" + std::to_string(process) + "/stat");  // as a file it has no size
    // Z marks a process that has ended but has not been collected by its parent, so it counts as
    // gone.
    if (stat.empty() || stat[0].find(") Z") != std::string::npos) return true;
    usleep(10000);
  }
  return false;
}

}  // namespace

TEST(Programs, get_their_words_as_they_are) {
  std::filesystem::create_directory("inner");
  // The shell takes the word after the script as $0, so that is printed first. The bars show that
  // the empty word survives and that $HOME;* is passed on without being expanded.
  const std::string script = "printf '%s|' \"$0\" \"$@\" > words; pwd > place; exit 3";
  const ProgramCall call{
      .path = "/bin/sh", .arguments = {"-c", script, "a b", "$HOME;*", "", "\"q\""}, .folder = "INNER"};
  Int exit_code;
  EXPECT_EQ(run_program(call, exit_code), 0);
  EXPECT_EQ(exit_code, 3);
  EXPECT_EQ(text_of("inner/words"), "a b|$HOME;*||\"q\"|");
  EXPECT_TRUE(text_of("inner/place").ends_with("/inner\n"));
}

TEST(Programs, that_cannot_start_are_told) {
  std::ofstream("text.exe") << "no program";
  Int exit_code;
  // In turn: a missing file, a text.exe that is no program, no name, a folder, and a name that
  // only a search through PATH would find.
  for (const char* path : {"/bin/no such program", "text", "", "/tmp", "ls"}) {
    EXPECT_EQ(run_program({.path = path}, exit_code), 1) << path;
    EXPECT_EQ(start_program({.path = path}), 0) << path;
  }
  auto call = shell("exit 0");
  call.folder = "nowhere";
  EXPECT_EQ(run_program(call, exit_code), 1);
  std::filesystem::copy_file("/bin/true", "truth.exe");
  EXPECT_EQ(run_program({.path = "truth"}, exit_code), 0) << "the extension may be left out";
}

TEST(Programs, end_with_all_they_started_when_their_time_is_over) {
  const auto start = std::chrono::steady_clock::now();
  Int exit_code;
  // The shell ignores the polite signals and waits for its child, so only a forced end of both
  // works. Status 2 says that the limit of 300 ms was reached.
  EXPECT_EQ(run_program(shell("sleep 60 & echo $! > child; trap '' TERM ALRM; wait", 300), exit_code), 2);
  EXPECT_LT(std::chrono::steady_clock::now() - start, 2s);
  EXPECT_TRUE(ends_soon("child"));
}

TEST(Programs, run_beside_the_caller_until_they_are_ended) {
  const Int process = start_program(shell("echo $$ > own; sleep 60"));
  ASSERT_GT(process, 0);
  EXPECT_TRUE(program_runs(process));
  while (text_of("own").empty()) wait_seconds(0.01f);
  end_program(process);
  EXPECT_FALSE(program_runs(process));
  EXPECT_TRUE(ends_soon("own"));
  // Ending a program twice must do no harm, and the number of a process that was not started here
  // must be ignored, or the test would end itself.
  end_program(process);
  end_program(getpid());  // not one of ours to end
}

TEST(Programs, end_with_the_caller_that_waits_for_them) {
  const pid_t caller = fork();
  if (caller == 0) {
    Int exit_code;
    // With exec the sleep takes over the shell's process, so the number in the file is its own.
    // SIGKILL leaves the caller no chance to clean up, yet the program must end.
    run_program(shell("echo $$ > orphan; exec sleep 60"), exit_code);
    _exit(0);
  }
  while (text_of("orphan").empty()) usleep(5000);
  kill(caller, SIGKILL);
  waitpid(caller, nullptr, 0);
  EXPECT_TRUE(ends_soon("orphan"));
}

TEST(Process, reads_its_arguments_and_environment) {
  set_command_line({"poller_runmode=transient", "a", "b c", "", "d"});
  // The first word is not returned, and the list ends at the first empty one, so d is missing. The
  // limit of 2 below cuts each argument to two characters.
  EXPECT_EQ(command_arguments(10), (std::vector<std::string>{"a", "b c"}));
  EXPECT_EQ(command_arguments(1), (std::vector<std::string>{"a"}));
  EXPECT_EQ(command_arguments(10, 2)[1], "b ");
  std::string value = "old";
  // A variable of blanks only counts as not set, and the old value is cleared. Blanks before other
  // text are kept.
  setenv("SOME_SETTING", "   ", 1);
  EXPECT_EQ(read_environment("SOME_SETTING", value), 1);
  EXPECT_EQ(value, "");
  setenv("SOME_SETTING", " x", 1);
  EXPECT_EQ(read_environment("SOME_SETTING", value), 0);
  EXPECT_EQ(value, " x");
  EXPECT_TRUE(system_kind().starts_with("WIN32-GUI"));
}
