/*
 * Runs several real server processes against one work folder and judges them by the files, log
 * lines and registry entries they leave. A job goes in as an _INP.XML file, is a _WRK.XML file
 * while a server holds it, and comes out as _OUT.XML. The tests share nothing else with the
 * servers, so they steer them by jobs, start arguments and signals and poll with wait_until before
 * they compare. Jobs differ in title and temperature, which shows afterwards whose answer was
 * written and whether it was computed alike everywhere.
 */
#include <algorithm>
#include <regex>

#include "tests/poller/server_process.h"

// Real servers that share a machine.

class Servers : public ServerTest {
 protected:
  static constexpr int most_servers = 9;  // numbers that the machine has for them

  /// A compressor alone, under a title of its own and at one of twenty evaporating temperatures.
  static std::string job(int number) {
    std::string text = text_of(SOURCE_FOLDER "/tests/xmlio/jobs/reciprocating_unit.xml");
    // Replaces the first occurrence. The old text must be in the example file: find would
    // otherwise give npos, and replace throws on a position behind the end.
    const auto put = [&text](std::string_view old_value, const std::string& value) {
      text.replace(text.find(old_value), old_value.size(), value);
    };
    put("Cold store 3", "Plant " + std::to_string(number));
    // Jobs 7 and 27 both get -7.0 and so differ in their titles alone; the first test relies on
    // this to compare answers of different servers.
    put("<evaporating_temperature>-10.0", "<evaporating_temperature>-" + std::to_string(number % 20) + ".0");
    return text;
  }
  /// The value of an element of an answer.
  static std::string value_of(const std::string& answer, const std::string& element) {
    // The search begins at the output element, so an element of the same name further up in the
    // answer is passed over. The 2 stands for the angle brackets: for project_title the value
    // starts 13 + 2 = 15 characters behind the place found.
    const auto start = answer.find("<" + element + ">", answer.find("<DRAV1_OUTPUT>")) + element.size() + 2;
    return answer.substr(start, answer.find('<', start) - start);
  }
  // Starting at 1000 keeps the names equally long, so their order as text is that of the numbers:
  // JOB1007 comes before JOB1010.
  static std::string name(int number) { return "JOB" + std::to_string(1000 + number); }
  static int count(const std::string& text, std::string_view what) {
    int found = 0;
    // The search goes on one character behind the last find, so overlapping finds count as well:
    // "00" is found twice in "000".
    for (auto at = text.find(what); at != std::string::npos; at = text.find(what, at + 1)) ++found;
    return found;
  }
  // The order matters. A job moves from _INP to _WRK, so once no input is seen, a job still open
  // must show up in the second listing. The other way round, one that is taken between the two
  // listings would be missed.
  bool none_waits() const { return files(work, "_INP.XML").empty() && files(work, "_WRK.XML").empty(); }
};

TEST_F(Servers, answer_every_job_once) {
  constexpr int jobs = 300;
  // The whole queue stands before the first server starts, so that the nine compete for the same
  // files from the beginning.
  for (int i = 0; i < jobs; ++i) add_job(name(i), job(i));
  std::vector<pid_t> servers;
  for (int i = 0; i < most_servers; ++i) servers.push_back(start());
  ASSERT_TRUE(wait_until([&] { return none_waits(); })) << logs();

  // One reference value for each temperature. With 300 jobs and 20 temperatures, 15 jobs share an
  // entry: job 3 fills entry 3, and jobs 23, 43 and so on are compared with it.
  std::string powers[20];
  for (int i = 0; i < jobs; ++i) {
    const std::string text = answer(name(i));
    EXPECT_EQ(value_of(text, "project_title"), "Plant " + std::to_string(i));
    EXPECT_EQ(count(text, "<DRAV1_OUTPUT>"), 1);
    EXPECT_TRUE(text.ends_with("</DRAV1_POLLER>\n"));
    std::string& power = powers[i % 20];
    if (power.empty()) power = value_of(text, "power_consumption");
    EXPECT_EQ(value_of(text, "power_consumption"), power) << "same plant, same answer, whoever computes it";
  }
  EXPECT_EQ(std::set(powers, powers + 20).size(), 20u) << "other plants, other answers";
  // An answer computed twice would look the same in the folder, as the second overwrites the
  // first. The log gives it away: it must tell of exactly 300 completed jobs.
  EXPECT_EQ(count(logs(), "Processing completed"), jobs);
  EXPECT_EQ(files(work / "BUP", "_OUT.XML").size(), std::size_t(jobs));
  EXPECT_TRUE(files(work, ".TMP").empty());

  // Each has a number of its own, and there is none for a tenth.
  std::set<std::string> numbers;
  // An entry takes three characters, of which the first two are the number: the fifth server's is
  // read at 4 * 3 = 12. The set drops duplicates, so nine members mean nine different numbers.
  for (int i = 0; i < most_servers; ++i) numbers.insert(numbers_in_use().substr(std::size_t(i) * 3, 2));
  EXPECT_EQ(numbers.size(), std::size_t(most_servers)) << numbers_in_use();
  EXPECT_EQ(exit_code(start()), 0);
  EXPECT_EQ(count(numbers_in_use(), "00"), 0) << "the living ones keep theirs: " << numbers_in_use();

  // Some are ended by jobs, the others by the machine.
  for (int i = 0; i < 4; ++i) add_job("KILL" + std::to_string(i), example("kill"));
  ASSERT_TRUE(wait_until([&] { return files(work, "alive.001").size() + count(numbers_in_use(), "00") >= 4; }));
  // The signal goes to all nine, whether or not a kill job has already ended them; exit code 0 is
  // expected either way.
  for (const pid_t server : servers) kill(server, SIGTERM);
  for (const pid_t server : servers) EXPECT_EQ(exit_code(server), 0);
  // "00" marks a free entry. Both ways of ending have to give the number back, otherwise later
  // servers would find the machine full.
  EXPECT_EQ(count(numbers_in_use(), "00"), most_servers) << numbers_in_use();
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(is_answered("KILL" + std::to_string(i)));
  for (const auto& file : files(work, "")) EXPECT_FALSE(file.starts_with("Poller_alive")) << file;
}

TEST_F(Servers, lose_no_job_when_one_is_killed) {
  constexpr int jobs = 200;
  for (int i = 0; i < jobs; ++i) add_job(name(i), job(i));
  const std::vector<pid_t> servers = {start(), start(), start()};
  // It dies with a job in its hands.
  ASSERT_TRUE(wait_until([&] { return files(work, "_OUT.XML").size() > 20; }));
  kill(servers[0], SIGSTOP);
  // The server is frozen while the folder is looked at and runs on for a millisecond at a time
  // until a work file is seen. That file may belong to one of the other two, which is why the
  // checks below accept one lost job or none. The limit of 100 answers ends the loop if no work
  // file is ever caught.
  while (files(work, "_WRK.XML").empty() && files(work, "_OUT.XML").size() < jobs / 2) {
    kill(servers[0], SIGCONT);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    kill(servers[0], SIGSTOP);
  }
  stop(servers[0], SIGKILL);
  ASSERT_TRUE(wait_until([&] { return files(work, "_INP.XML").empty(); })) << logs();
  ASSERT_TRUE(wait_until([&] { return files(work, "_WRK.XML").size() <= 1; }));
  EXPECT_GE(files(work, "_OUT.XML").size(), std::size_t(jobs - 1));

  // The client hands the lost job in again. While its work file is young, it could still be in somebody's hands.
  add_job("LOST", job(1));
  // Answer and work file do not vanish and appear in one step. Both are awaited, so that the
  // server is done with LOST before the test puts files of its own in their place.
  ASSERT_TRUE(wait_until([&] { return is_answered("LOST") && !fs::exists(work / "LOST_WRK.XML"); }));
  // With the old answer gone, is_answered("LOST") can become true again only through a new one.
  fs::remove(work / "LOST_OUT.XML");
  write_file(work / "LOST_WRK.XML", "left by a server that died");
  add_job("LOST", job(1));
  add_job("NEXT", job(2));
  ASSERT_TRUE(wait_until([&] { return is_answered("NEXT"); })) << "others are not held up";
  // NEXT is answered by now; the pause gives the servers further rounds in which they could
  // wrongly take LOST.
  std::this_thread::sleep_for(std::chrono::milliseconds(200));
  EXPECT_FALSE(is_answered("LOST"));
  EXPECT_TRUE(fs::exists(work / "LOST_INP.XML"));
  EXPECT_LE(count(logs(), "rename failed"), 2) << "once for each server" << logs();
  // The file is made 301 seconds old instead of waiting that long. From then on the job may be
  // taken, and the title "Plant 1" shows that the answer comes from the job handed in, not from
  // the text in the old work file.
  fs::last_write_time(work / "LOST_WRK.XML", fs::file_time_type::clock::now() - std::chrono::seconds(301));
  ASSERT_TRUE(wait_until([&] { return is_answered("LOST"); }));
  EXPECT_EQ(value_of(answer("LOST"), "project_title"), "Plant 1");
}

TEST_F(Servers, that_are_transient_leave_after_one_job) {
  add_job("A", job(1));
  add_job("B", job(2));
  // Both jobs wait before the start, so the server has a reason to go on after A. That it ends by
  // itself and leaves B alone is what makes it transient.
  EXPECT_EQ(exit_code(start({"poller_runmode=transient"})), 0);
  EXPECT_TRUE(is_answered("A"));
  EXPECT_FALSE(is_answered("B"));
  EXPECT_EQ(count(numbers_in_use(), "00"), most_servers);
  // The log has moved to the backup folder by the time the process has ended, and the number is
  // free again.
  const auto backups = files(work / "BUP", ".txt");
  ASSERT_EQ(backups.size(), 1u);
  EXPECT_TRUE(backups.begin()->starts_with("poller_log_001_2")) << *backups.begin();
}

TEST_F(Servers, answer_a_job_the_same_whatever_came_before) {
  std::vector<fs::path> jobs;
  for (const auto folder : {SOURCE_FOLDER "/examples", SOURCE_FOLDER "/tests/xmlio/jobs"}) {
    for (const auto& entry : fs::directory_iterator(folder)) {
      // The kill job is left out because it would end the server in the middle of the queue.
      if (entry.path().extension() == ".xml" && entry.path().stem() != "kill") jobs.push_back(entry.path());
    }
  }
  // A directory_iterator gives its entries in no specified order; sorting fixes one, so that the
  // second run is truly the reverse of the first.
  std::sort(jobs.begin(), jobs.end());
  // Two digits keep text order and number order the same for up to 90 jobs, 10 to 99.
  const auto name = [](std::size_t i) { return std::to_string(10 + i); };  // a server takes them by their names
  const auto answer_all = [&] {
    for (std::size_t i = 0; i < jobs.size(); ++i) add_job(name(i), text_of(jobs[i]));
    const pid_t server = start();
    EXPECT_TRUE(wait_until([&] { return none_waits(); }));
    stop(server);
    std::vector<std::string> answers;
    for (std::size_t i = 0; i < jobs.size(); ++i) {
      // Takes out the opening tag with its text up to the next "<", since time and date differ
      // between two runs of the same job.
      const std::regex clock("<order_(time|date)>[^<]*");
      const std::string text = std::regex_replace(answer(name(i)), clock, "");
      // What stands before the end of the version information is cut off. If that tag is missing,
      // min turns npos into the length and the result is empty, where substr(npos) would throw.
      answers.push_back(text.substr(std::min(text.find("</version_info>"), text.size())));
    }
    return answers;
  };
  const auto in_order = answer_all();
  // Names are given by position, so the file that was last is now called "10" and is taken first.
  // The answers are turned round afterwards so that index i means the same file in both lists.
  std::reverse(jobs.begin(), jobs.end());
  auto in_reverse = answer_all();
  std::reverse(jobs.begin(), jobs.end());
  std::reverse(in_reverse.begin(), in_reverse.end());
  for (std::size_t i = 0; i < jobs.size(); ++i) {
    EXPECT_EQ(in_order[i], in_reverse[i]) << jobs[i];
  }
}

TEST_F(Servers, lose_no_input_and_take_no_text_for_an_element) {
  // Each case changes the first occurrence of one text in a good job and names a piece that must
  // appear in the answer. In the title case each "<" becomes LT and each ">" becomes GT, so
  // "<><error/>" ends as LTGTLTerror/GT. The degree sign's string is split before the C because a
  // hexadecimal escape would otherwise take that C as another digit.
  const struct {
    const char *about, *old, *by, *expected;
  } cases[] = {
      {"decimal comma", ">-30<", ">-30,9<", "<input_error>"},
      {"two elements in one line", "</length>\n", "</length>", "two elements in one line"},
      {"a comment behind one", "</length>\n", "</length> <!-- <speed> -->\n", "<power_consumption>"},
      {"signs in a title", "Cold store", "<><error/>", "<project_title>LTGTLTerror/GT<"},
      {"a mark as a title", "Cold store", "*end*", "  <project_title>*end*</project_title>\n    </version_info>"},
      {"UTF-8 degree sign", "Cold store",
       "5 \xC2\xB0"
       "C",
       "<project_title>5 DG-C<"},
  };
  // With the backups in the work folder the older copy of a job is the job itself.
  std::string registry = text_of(root / "registry.txt");
  // Takes the four characters of the backup folder's name out of the path. It has to happen before
  // the start, so that the server finds the changed registry.
  write_file(root / "registry.txt", registry.erase(registry.find("BUP\\"), 4));
  // One server handles the cases in turn, so an odd job must also leave it fit for the next.
  start();
  int number = 0;
  for (const auto& c : cases) {
    std::string job = example("ammonia_screw_unit");
    const std::string name = "JOB" + std::to_string(++number);
    add_job(name, job.replace(job.find(c.old), std::string_view(c.old).size(), c.by));
    ASSERT_TRUE(wait_until([&] { return is_answered(name); }, 20)) << c.about;
    EXPECT_NE(answer(name).find(c.expected), std::string::npos) << c.about << answer(name);
  }
}
