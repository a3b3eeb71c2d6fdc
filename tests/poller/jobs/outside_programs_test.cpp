/*
 * Runs a server process against a shell script put in place of an outside program, and keeps a
 * checksum of each input the script gets. A repeated checksum would show that one job asked the
 * same question twice. Swapping the script between two jobs shows that the second asks again.
 */
#include <gtest/gtest.h>

#include <set>
#include <string>

#include "screw/rating/kesto_link.h"
#include "tests/poller/server_process.h"

namespace {

using OutsidePrograms = ServerTest;

// Written under another name and then renamed, so that a server starting the program meanwhile
// finds a whole, executable file.
void put_program(const fs::path& file, const std::string& commands) {
  write_file(file.string() + ".new", "#!/bin/sh\n" + commands);
  fs::permissions(file.string() + ".new", fs::perms::owner_all);
  fs::rename(file.string() + ".new", file);
}

}  // namespace

TEST_F(OutsidePrograms, are_asked_a_question_once_a_job_and_anew_in_the_next) {
  fs::create_directory_symlink(DATA_FOLDER, root / "DATA");
  const fs::path program = root / screw::kesto_file::program, questions = root / "questions";
  const std::string real_program = fs::path(DATA_FOLDER).parent_path() / screw::kesto_file::program;
  // Adds one checksum line per run, then exec hands the same arguments to the real program.
  put_program(program, "cksum <KESTO_IN.XML >>'" + questions.string() + "'\nexec '" + real_program + "' \"$@\"\n");
  start({}, "", [&] { setenv("QRCDATA", (root / "DATA/").c_str(), 1); });

  const std::string job = example("compressor_selection");
  add_job("FIRST", job);
  ASSERT_TRUE(wait_until([&] { return is_answered("FIRST"); }));
  const auto asked = lines_of(questions);
  EXPECT_FALSE(asked.empty());
  EXPECT_EQ(std::set(asked.begin(), asked.end()).size(), asked.size());
  const std::string offer = "<type>193S</type>";
  EXPECT_NE(answer("FIRST").find(offer), std::string::npos);

  // The program that takes its place has no answers.
  put_program(program, "exit 1\n");
  add_job("SECOND", job);
  ASSERT_TRUE(wait_until([&] { return is_answered("SECOND"); }));
  EXPECT_EQ(answer("SECOND").find(offer), std::string::npos);
}
