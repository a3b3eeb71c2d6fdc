/*
 * Runs a real server against work folders and jobs that are malformed, locked, owned by others or
 * too big for the disk, and checks that it goes on answering and leaves the rest of the machine
 * alone. A test prepares the folder, starts the server, adds jobs and waits for their answers; the
 * two sides meet only in files below root. Where access rights matter the server starts with
 * give_up_rights, since the superuser would pass over them. Rights taken from a folder are given
 * back before a fatal assertion can end the test.
 */
#include <algorithm>

#include "tests/poller/server_process.h"

// Work folders and jobs that a server must survive.

class HostileFolder : public ServerTest {
 protected:
  static std::string unit_job() { return text_of(SOURCE_FOLDER "/tests/xmlio/jobs/reciprocating_unit.xml"); }
  // The title in the sample, "Cold store 3", is 12 characters long. Without it in the sample, find
  // gives npos and replace throws.
  static std::string titled(const std::string& title) {
    std::string text = unit_job();
    return text.replace(text.find("Cold store 3"), 12, title);
  }
  /// Everything on the machine but the log and what a server writes for each job.
  std::set<std::string> strange_files() const {
    // Names are relative to root, such as C/WORK/POLLER/A_OUT.XML, and folders are left out.
    // Anything a server writes in a new place shows up here until it is added to the usual names.
    std::set<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(root)) {
      const auto name = entry.path().lexically_relative(root).string();
      const bool own_file = name.starts_with("C/WORK/POLLER_001/KESTO_") || name.ends_with("/0_untouched.tmp");
      const bool usual = name.starts_with("C/WORK/POLLER/") || name.starts_with("registry.") || own_file;
      if (!usual && entry.is_regular_file()) names.insert(name);
    }
    return names;
  }
  /// Takes the rights of the superuser over other people's files from the process.
  static void give_up_rights() {
    // These are Linux capability numbers. Dropping them from the bounding set limits what the next
    // exec can grant, so this has to run in the child before the server program starts. An
    // ordinary user's prctl call fails, which does not matter, as there is nothing to give up.
    constexpr int override_access = 1, search_all = 2, own_all = 3, lease_all = 28;
    for (const int right : {override_access, search_all, own_all, lease_all}) prctl(PR_CAPBSET_DROP, right);
  }
};

TEST_F(HostileFolder, of_strange_jobs_is_answered_to_the_last) {
  std::string many_lines = "<DRAV1_INPUT>\n", order_lines = "<DRAV1_INPUT>\n<order_data>\n";
  for (int i = 0; i < 100'000; ++i) many_lines += "<max_number>7</max_number>\n";
  for (int i = 0; i < 2'000; ++i) order_lines += "<no_such_element>x</no_such_element>\n";
  const std::string good = unit_job();
  struct Case {
    const char* about;
    std::string text;
    const char* answer;  // that the client finds
  };
  // The expected answer is only a part of the text. The three odd titles must still give the full
  // result, 66.685, because a title is data and no path.
  const Case cases[] = {
      {"empty", "", "non-DRAV1 input file encountered"},
      {"cut off", good.substr(0, good.size() / 2), "<DRAV1_OUTPUT>"},
      {"100,000 lines", many_lines, "computation mode unknown"},
      {"lines of 10,000 characters", "<DRAV1_INPUT>\n<" + std::string(10'000, 'x') + ">\n", "found XML tag unknown"},
      {"bytes above 127", "<DRAV1_INPUT>\n<name>\xFF\x80</name>\n<\x80\x81>\n", "found XML tag unknown"},
      {"zero bytes", std::string(5000, '\0'), "non-DRAV1 input file encountered"},
      {"unknown element", "<DRAV1_INPUT>\n<pump>7</pump>\n", "found XML tag unknown - PUMP"},
      {"repeated elements", "<DRAV1_INPUT>\n<DRAV1_INPUT>\n" + good, "found XML tag unknown"},
      {"a number that is none", "<DRAV1_INPUT>\n<max_number>two</max_number>\n", "tag = 202 - two"},
      {"a compressor that is none", std::string(good).replace(good.find(">108<"), 5, ">777<"), "<input_error>"},
      {"unknown order data", order_lines + "</DRAV1_INPUT>\n", "computation mode unknown"},
      {"a way out of the folder", titled(R"(..\..\WINDOWS\SYSTEM)"), "<power_consumption>66.685"},
      {"another one", titled("../../../etc/x"), "<power_consumption>66.685"},
      {"and a drive", titled("D:*.*"), "<power_consumption>66.685"},
  };
  // The fourteen cases become J100 to J113 and all wait in the folder before the server starts.
  for (std::size_t i = 0; i < std::size(cases); ++i) add_job("J" + std::to_string(100 + i), cases[i].text);
  // These are no jobs, or not the server's.
  fs::create_directory(work / "FOLDER_INP.XML");
  // A server that followed the link below could change this file, so its text is compared at the
  // end.
  write_file(root / "outside.xml", good);
  fs::create_symlink(root / "outside.xml", work / "LINK_INP.XML");
  write_file(work / "_INP.XML", good);
  write_file(work / "ZZZ*_INP.XML", good);

  const pid_t server = start();
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    const std::string name = "J" + std::to_string(100 + i);
    ASSERT_TRUE(wait_until([&] { return is_answered(name); })) << cases[i].about << logs();
    // An answer can repeat its job, here up to 100,000 lines, so the message is cut to 3000
    // characters.
    EXPECT_NE(answer(name).find(cases[i].answer), std::string::npos)
        << cases[i].about << ": " << answer(name).substr(0, 3000);
  }
  add_job("last one, ok", good);
  add_job("last one, wrong", "");
  for (const char* name : {"last one, ok", "last one, wrong"}) {
    ASSERT_TRUE(wait_until([&] { return is_answered(name); })) << "in the client's spelling";
  }
  stop(server);
  EXPECT_EQ(strange_files(), std::set<std::string>{"outside.xml"});
  EXPECT_EQ(text_of(root / "outside.xml"), good);
}

TEST_F(HostileFolder, that_is_read_only_keeps_its_jobs) {
  const pid_t server = start({}, "", give_up_rights);
  ASSERT_TRUE(wait_until([&] { return !files(work, "001").empty(); }));
  add_job("A", unit_job());
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); }));
  // The server is halted while job B arrives and the folder is locked. Otherwise it could claim B
  // before the write right is gone.
  kill(server, SIGSTOP);
  add_job("B", unit_job());
  // Renaming a file needs the write right on its folder, so B can be seen but not claimed.
  fs::permissions(work, fs::perms::owner_write, fs::perm_options::remove);
  kill(server, SIGCONT);
  const std::string event = "rename failed - C:\\WORK\\POLLER\\B_INP.XML";
  const bool said = wait_until([&] { return logs().find(event) != std::string::npos; });
  // Gives the server time to meet B again; a message repeated on each round would then be in the
  // log twice.
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  // Looked up before the rights return, because after that the server may claim B at any moment.
  const bool waits = fs::exists(work / "B_INP.XML");
  fs::permissions(work, fs::perms::owner_write, fs::perm_options::add);
  EXPECT_TRUE(said);
  EXPECT_TRUE(waits);
  ASSERT_TRUE(wait_until([&] { return is_answered("B"); })) << logs();
  const std::string log = logs();
  EXPECT_EQ(log.find(event), log.rfind(event)) << "said once";
  stop(server);
}

TEST_F(HostileFolder, of_jobs_that_belong_to_others_answers_every_one) {
  if (geteuid() != 0) GTEST_SKIP() << "only the administrator can give files away";
  const std::string good = unit_job();
  const struct {
    const char *name, *answer;
    std::string text;
    fs::perms rights;
  } cases[] = {
      {"GOOD", "<power_consumption>", good, fs::perms(0644)},
      {"WRONG", "found XML tag unknown - PUMP", "<DRAV1_INPUT>\n<pump>7</pump>\n</DRAV1_INPUT>\n", fs::perms(0644)},
      {"PRIVATE", "no read permission", good, fs::perms(0200)},
      {"KILL", "<program_killed>", example("kill"), fs::perms(0644)},
  };
  // One server takes all four jobs. KILL must stay the last case, since it ends the server, whose
  // exit code is checked below.
  const pid_t server = start({}, "", give_up_rights);
  for (const auto& c : cases) {
    // The draft gets its text, rights, age and owner under a name that is no job. The rename then
    // shows it to the server complete, in one step. With rights 0200 nobody may read it, and the
    // server has given up the means to do so regardless.
    const fs::path draft = work / "draft";
    write_file(draft, c.text);
    fs::permissions(draft, c.rights);
    fs::last_write_time(draft, fs::file_time_type::clock::now() - std::chrono::seconds(60));
    ASSERT_EQ(chown(draft.c_str(), 4711, 4711), 0);
    fs::rename(draft, work / (std::string(c.name) + "_INP.XML"));
    ASSERT_TRUE(wait_until([&] { return is_answered(c.name); })) << c.name << logs();
    EXPECT_NE(answer(c.name).find(c.answer), std::string::npos) << c.name << answer(c.name);
  }
  EXPECT_NE(logs().find("no read permission"), std::string::npos) << "the log tells the reason too";
  EXPECT_EQ(exit_code(server), 0);
  EXPECT_TRUE(files(work, "_WRK.XML").empty());
}

TEST_F(HostileFolder, of_a_client_leads_no_server_to_closed_files) {
  if (geteuid() != 0) GTEST_SKIP() << "only the administrator can give files away";
  fs::remove(work / "BUP");
  fs::create_directory(root / "private");
  fs::create_symlink(root / "private", work / "BUP");
  // lchown changes the owner of the link BUP itself; chown would change the folder behind it.
  for (const auto& path : {work, work / "BUP"}) ASSERT_EQ(lchown(path.c_str(), 4711, 4711), 0);
  const pid_t server = start();
  add_job("A", unit_job());
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); })) << logs();
  stop(server);
  EXPECT_TRUE(fs::is_empty(root / "private"));
  EXPECT_NE(logs().find("folder not usable - C:\\WORK\\POLLER\\BUP\\"), std::string::npos);
}

TEST_F(HostileFolder, in_a_machine_that_is_closed_serves_all_jobs) {
  // Nothing can be created directly in C/WORK now, while the folders already in it keep their own
  // rights.
  fs::permissions(root / "C/WORK", fs::perms::owner_write, fs::perm_options::remove);
  const pid_t server = start({}, "", give_up_rights);
  add_job("SELECTION", example("compressor_selection"));
  add_job("UNIT", example("second_brand_screw_unit"));
  const bool answered = wait_until([&] { return is_answered("SELECTION") && is_answered("UNIT"); });
  fs::permissions(root / "C/WORK", fs::perms::owner_write, fs::perm_options::add);
  ASSERT_TRUE(answered) << logs();
  EXPECT_NE(answer("SELECTION").find("<selected_compressor>"), std::string::npos);
  EXPECT_EQ(answer("UNIT").find("ERROR"), std::string::npos);
  stop(server);
}

TEST_F(HostileFolder, on_a_full_disk_loses_nothing) {
  // No file of the server can grow beyond this: to it the disk is full.
  constexpr rlim_t room = 12'000;
  const pid_t server = start({}, "", [] {
    // Set in the child only, so the test itself can still write the long job. Programs that the
    // server starts inherit the limit.
    const rlimit small = {room, room};
    setrlimit(RLIMIT_FSIZE, &small);
  });
  std::string long_job = unit_job();
  // Each line has 47 characters, so 300 of them add 14,100, which is more than the 12,000 allowed
  // for an answer that repeats its job.
  for (int i = 0; i < 300; ++i) long_job = "<!-- a line that only makes the job longer -->\n" + long_job;
  add_job("LONG", long_job);
  const std::string event = "answer can not be written, disk full ? - C:\\WORK\\POLLER\\LONG_OUT.XML";
  ASSERT_TRUE(wait_until([&] { return logs().find(event) != std::string::npos; }));
  add_job("SHORT", unit_job());
  ASSERT_TRUE(wait_until([&] { return is_answered("SHORT"); })) << "the server goes on";
  EXPECT_FALSE(is_answered("LONG")) << "no part of an answer is shown as a whole one";
  EXPECT_EQ(text_of(work / "LONG_INP.XML"), long_job) << "it waits for room";
  EXPECT_TRUE(files(work, ".tmp").empty());
  stop(server);
}
