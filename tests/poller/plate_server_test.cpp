/*
 * Lets real servers compute jobs that need the plate program qh0980. Answers are compared from the
 * end of their head on, and jobs are told apart by their names in the common work folder. The
 * tests cover many servers working at once, a plate program that fails in several ways, and
 * selections of chillers with plates.
 */
#include "tests/poller/server_process.h"

#include "tests/file_texts.h"

// Real servers with the real plate program beside them.

namespace {

class PlateServers : public ServerTest {
 protected:
  /// Without the head, which tells the time.
  std::string results(const std::string& name) const {
    const std::string text = answer(name);
    // A missing tag gives npos, which `substr` would answer with an exception; limited to the size
    // it gives an empty text.
    return text.substr(std::min(text.find("</version_info>"), text.size()));
  }
  // Counts all answers in the work folder, including those of earlier steps, so callers pass the
  // running total.
  void await_answers(std::size_t count) const {
    ASSERT_TRUE(wait_until([&] { return files(work, "_OUT.XML").size() == count; }, 200)) << logs();
  }
};

TEST_F(PlateServers, nine_side_by_side_answer_as_one_alone) {
  constexpr int kinds = 3, servers = 9;
  const auto job = [](int i) {
    // Three kinds of job with the numbers 39, 40 and 41; job 5, for example, has 39 + 5 % 3 = 41
    // and must be answered like ALONE2.
    return replaced(example("plate_chiller_unit"), "number>41<", "number>" + std::to_string(39 + i % kinds) + "<");
  };
  for (int i = 0; i < kinds; ++i) add_job("ALONE" + std::to_string(i), job(i));
  start();
  await_answers(kinds);
  // If the kinds had equal results, an answer mixed up between servers would go unnoticed.
  ASSERT_NE(results("ALONE0"), results("ALONE1"));
  ASSERT_EQ(results("ALONE0").find("ERROR"), std::string::npos);

  for (int i = 1; i < servers; ++i) start();
  // The list has nine places, and 00 marks a free one. Once none is left, all nine servers have
  // registered and the jobs meet all of them.
  ASSERT_TRUE(wait_until([&] { return numbers_in_use().find("00") == std::string::npos; }));
  for (int i = 0; i < 2 * servers; ++i) add_job("AMONG" + std::to_string(i), job(i));
  await_answers(kinds + 2 * servers);
  for (int i = 0; i < 2 * servers; ++i)
    EXPECT_EQ(results("AMONG" + std::to_string(i)), results("ALONE" + std::to_string(i % kinds))) << i;
  EXPECT_TRUE(files(work, ".INP").empty());
}

TEST_F(PlateServers, a_plate_program_that_is_missing_or_dies_gives_an_error_whatever_it_left) {
  const fs::path folder = root / "programs";
  fs::create_directories(folder);
  fs::copy(PROGRAM_FOLDER "/qhpoll", folder);
  // Runs the real program first, so the cases that add a line to it do their damage after results
  // have been written.
  const std::string real = "#!/bin/sh\n" PROGRAM_FOLDER "/qh0980 \"$1\"\n";
  struct Case {
    std::string name, script, message;
  };
  // MISSING has to stay first: the script of any other case remains in the folder for those that
  // follow.
  const Case cases[] = {
      {"MISSING", "", "qh0980 did not start"},
      {"KILLED", real + "kill -KILL $$\n", "did not come to its end"},
      {"HALF", real + "truncate -s 3000 HXRATE.OUT\n", "Output file read error"},
      {"NODATA", "#!/bin/sh\n" PROGRAM_FOLDER "/qh0980 /nowhere\n", "Could not open"},
  };
  for (const Case& c : cases) {
    if (!c.script.empty()) {
      write_file(folder / "qh0980", c.script);
      fs::permissions(folder / "qh0980", fs::perms::owner_all);
    }
    add_job(c.name, example("plate_chiller_unit"));
    // A transient server ends by itself, and waiting for that makes sure that the next case does
    // not change the script under it.
    exit_code(start_program({folder / "qhpoll", "poller_visibility=hidden", "poller_runmode=transient"}, "", {}));
    EXPECT_NE(answer(c.name).find(c.message), std::string::npos) << c.name << answer(c.name);
    // KILLED leaves the results of a full run behind; they must not get into the answer.
    EXPECT_EQ(answer(c.name).find("<number_of_plates>82"), std::string::npos) << c.name;
  }
}

TEST_F(PlateServers, chillers_with_plates_are_selected) {
  struct Case {
    std::string family, refrigerant, capacity, compressor;
  };
  const Case cases[] = {
      {"GLC", "R717", "450", "KRD 108S"}, {"MEQT", "R410A", "150", "GZA 24"}, {"MEQT", "R717", "100", "GZA 24"}};
  for (const Case& c : cases) {
    std::string job = replaced(example("chiller_selection"), "GLACORIN", c.family);
    job = replaced(replaced(replaced(job, "R717", c.refrigerant), ">450<", ">" + c.capacity + "<"), ">120<", ">130<");
    // The family alone would not do as a name, since MEQT occurs twice.
    add_job(c.family + c.refrigerant, job);
  }
  start();
  await_answers(std::size(cases));
  for (const Case& c : cases) {
    const std::string text = results(c.family + c.refrigerant);
    EXPECT_NE(text.find(c.family + " " + c.compressor), std::string::npos) << text;
    // Finds both "Error" and "error"; capitals need the search below.
    EXPECT_EQ(text.find("rror"), std::string::npos) << text;
    EXPECT_EQ(text.find("ERROR"), std::string::npos) << text;
  }
}

}  // namespace
