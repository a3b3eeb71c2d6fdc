/*
 * Operates a real server through its window on a virtual display: xdotool sends clicks and keys,
 * and the effect is read from answers, logs, the registry and /proc. SetUp starts a server for
 * each test; tests that need other arguments or another display stop it and start their own. Jobs
 * handed in before and after a dialog show whether the server kept working.
 */
#include "tests/poller/server_process.h"
#include "tests/virtual_display.h"

// The server as a person at the machine sees it.

class ServerWindow : public ServerTest {
 protected:
  void SetUp() override {
    ServerTest::SetUp();
    ASSERT_TRUE(start_virtual_display());
    server = start({}, getenv("DISPLAY"));
  }

  /// Runs a script on the display; `$main` is the server's main window, with its WIDTH and HEIGHT. False when it fails.
  static bool act(const std::string& script) {
    // With -e the shell gives up at the first command that fails, which is how act comes to return
    // false. The search waits for the window to appear, and eval turns xdotool's output into the
    // variables WIDTH and HEIGHT.
    return use_display("sh", {"-ec",
                              "main=$(xdotool search --sync --onlyvisible --name Kivanta | tail -1); "
                              "eval $(xdotool getwindowgeometry --shell $main); " +
                                  script});
  }
  // Gives a piece of script that ends in a semicolon, so that further commands can follow. The
  // coordinates are text because they may be shell arithmetic, relative to the window's corner.
  static std::string click(const std::string& x, const std::string& y) {
    return "xdotool mousemove --window $main " + x + " " + y + " click 1; ";
  }
  /// Waits for another window with this in its title, takes its picture and presses a key in it.
  static bool answer_window(const std::string& title, const std::string& key) {
    const bool shown = act("xdotool search --sync --onlyvisible --name '" + title + "' > /dev/null");
    // The picture is taken even when the window did not come, to show what was there instead. The
    // key is sent only if it came; the text may hold several keys, such as "Tab Tab ctrl+a 3".
    keep_picture("server_" + key);
    return shown && act("w=$(xdotool search --onlyvisible --name '" + title + "' | tail -1); " +
                        "xdotool windowfocus --sync $w key " + key);
  }

  pid_t server = 0;
};

TEST_F(ServerWindow, shows_its_jobs_settings_and_log_and_is_stopped_by_its_button) {
  add_job("A", example("ammonia_screw_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); })) << logs();
  keep_picture("server");
  ASSERT_TRUE(act(click("65", "12")));
  ASSERT_TRUE(answer_window("poller settings", "Return"));
  ASSERT_TRUE(act(click("120", "12")));
  ASSERT_TRUE(answer_window("About", "Return"));
  ASSERT_TRUE(act(click("20", "12") + "xdotool key Down Return"));
  ASSERT_TRUE(answer_window("Event log", "Escape"));
  add_job("B", example("ammonia_screw_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("B"); })) << "it works on after its dialogs" << logs();
  // The status dialog of 300 x 240 units lies below the menu bar; this is the middle of its button.
  ASSERT_TRUE(act(click("$((WIDTH * 180 / 300))", "$((25 + (HEIGHT - 25) * 217 / 240))")));
  EXPECT_EQ(exit_code(server), 0);
  EXPECT_EQ(numbers_in_use().substr(0, 2), "00");
}

TEST_F(ServerWindow, that_is_given_another_number_leaves_log_and_folder_of_the_old_one) {
  ASSERT_TRUE(wait_until([&] { return fs::exists(work / "Poller_alive.001"); }));
  ASSERT_TRUE(act(click("65", "12")));
  // Ctrl+a selects the old number, so that the 3 replaces it and is not added to it.
  ASSERT_TRUE(answer_window("poller settings", "Tab Tab ctrl+a 3 Tab Tab"));
  ASSERT_TRUE(answer_window("poller settings", "Return"));
  // The new folder shows that the change has taken effect. Before that, LATER could still be
  // written to the old log.
  ASSERT_TRUE(wait_until([&] { return fs::exists(root / "C/WORK/POLLER_003"); }, 20)) << numbers_in_use();
  add_job("LATER", example("ammonia_screw_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("LATER"); }));
  EXPECT_NE(text_of(work / "poller_log_003.txt").find("LATER"), std::string::npos);
  // On Linux this link leads to the working directory of the process; a server that stayed in its
  // old folder would be seen here.
  EXPECT_EQ(fs::read_symlink("/proc/" + std::to_string(server) + "/cwd").filename(), "POLLER_003");
}

TEST_F(ServerWindow, of_a_number_above_nine_is_the_same_after_a_look_into_its_settings) {
  // The server from SetUp has to go first, as it could answer the job in place of number 42.
  stop(server);
  server = start({"POLLER_NUMBER=42"}, getenv("DISPLAY"));
  ASSERT_TRUE(act(click("65", "12")));
  ASSERT_TRUE(answer_window("poller settings", "Tab Tab Tab Tab Tab Tab"));  // through all fields
  ASSERT_TRUE(answer_window("poller settings", "Return"));
  add_job("A", example("ammonia_screw_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); })) << text_of(root / "registry.txt");
  // Asks for the same number again. The newcomer can turn up as 001 only because the first server
  // still holds 42 after its settings were looked at.
  start({"POLLER_NUMBER=42"});
  EXPECT_TRUE(wait_until([&] { return fs::exists(work / "Poller_alive.001"); }, 20)) << "42 is taken" << logs();
}

TEST_F(ServerWindow, keeps_no_job_waiting_while_a_menu_is_open_and_ignores_return) {
  ASSERT_TRUE(act(click("20", "12")));  // "File", and the person goes away
  add_job("A", example("ammonia_screw_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("A"); }, 30)) << logs();
  // Return must neither press the stop button nor open anything. The steps that follow prove it,
  // since they need a living server with a working menu.
  ASSERT_TRUE(act("xdotool windowfocus --sync $main key Return key Return"));
  ASSERT_TRUE(act("xdotool key alt+s"));
  ASSERT_TRUE(answer_window("poller settings", "Escape"));
  add_job("B", example("ammonia_screw_unit"));
  ASSERT_TRUE(wait_until([&] { return is_answered("B"); })) << logs();
  stop(server);
}

TEST_F(ServerWindow, that_loses_its_display_answers_its_job_and_leaves_in_good_order) {
  stop(server);
  // A display of its own, because it is ended below and the shared one is needed by other tests.
  const auto display = start_display_server();
  server = start({}, display.name);
  for (const char* name : {"A", "B"}) add_job(name, example("compressor_selection"));
  // The job may be finished before the work file is noticed, so an answer counts too.
  ASSERT_TRUE(wait_until([&] { return fs::exists(work / "A_WRK.XML") || is_answered("A"); })) << logs();
  kill(display.process, SIGTERM);
  EXPECT_EQ(exit_code(server), 0);
  EXPECT_TRUE(is_answered("A"));
  // B need not be answered, but it must not be left behind as taken.
  EXPECT_FALSE(fs::exists(work / "B_WRK.XML"));
  EXPECT_EQ(numbers_in_use().substr(0, 2), "00");
}

TEST_F(ServerWindow, whose_display_is_lost_before_it_opens_ends_as_well) {
  stop(server);
  const auto display = start_display_server();
  write_file(root / "BAD_INP.XML", "no job");
  server = start({(root / "BAD_INP.XML").string()}, display.name);
  const std::string find = " xdotool search --sync --onlyvisible --name 'Project import'";
  // The variable is set for this one command, so the search looks at the private display. It waits
  // until the import window is open, which is the moment at which the display has to disappear.
  ASSERT_TRUE(use_display("sh", {"-c", "DISPLAY=" + display.name + find}));
  kill(display.process, SIGTERM);
  EXPECT_EQ(exit_code(server), 0);
}

TEST_F(ServerWindow, of_a_transient_server_is_still_open_at_a_good_end) {
  stop(server);
  add_job("A", example("ammonia_screw_unit"));
  // The setting is written in capitals here and in small letters in the test without a window;
  // both must work.
  EXPECT_EQ(exit_code(start({"POLLER_RUNMODE=TRANSIENT"}, getenv("DISPLAY"))), 0);
}
