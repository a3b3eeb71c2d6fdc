/*
 * Plays the client of a running bridge process: it writes a job file, sends a one-byte command as
 * a peer message, waits for the reply and looks into the answer file. The fixture gives each test
 * an empty client folder and registers the test as the receiver of replies before a bridge starts.
 * After each test it waits until no server is left, since servers outlive the commands that
 * started them.
 */
#include "platform/peers.h"
#include "tests/poller/server_process.h"
#include "tests/virtual_display.h"

// The bridge as its client meets it, with real bridges and servers.

using namespace std::string_literals;

class Bridge : public ServerTest {
 protected:
  static constexpr char query = 1, close = 2, run_job = 3;
  const fs::path home = fs::current_path() / "client";
  // The first byte repeats the command and the last is 0 for success or 1 when the server could
  // not be started. The s suffix keeps the zero bytes, at which a plain C string would end.
  const std::string handed_over = "\3\0\1\0\0"s;

  void SetUp() override {
    ServerTest::SetUp();
    fs::remove_all(home);
    fs::create_directory(home);
    write_file(home / "cancel_inp.xml", example("kill"));
    // Must be set before a bridge starts, because child processes inherit the environment of that
    // moment.
    setenv("QRCROOT", root.c_str(), 1);
    platform::receive_as("");
    ASSERT_EQ(platform::receive_as("Compressor Message Receiver"), 0);
  }
  /// A server that a failed test has left ends too.
  void TearDown() override {
    // A kill job makes a remaining server end. Without the work folder there is nothing to end,
    // and the job is not written.
    if (fs::exists(work) && !no_server_runs()) add_job("END", example("kill"));
    EXPECT_TRUE(wait_until([&] { return no_server_runs(); }));
    ServerTest::TearDown();
  }

  pid_t start_bridge(const std::string& server = "qhpoll", const std::string& display = "") {
    // The job name is relative, so the start callback has to move the bridge into the client
    // folder.
    return start_program({PROGRAM_FOLDER "/jkbridge", server, "JOB_INP.XML", "C:\\WORK\\POLLER\\JOB_OUT.XML"}, display,
                         [&] { fs::current_path(home); });
  }
  // Repeats until the message is accepted, since a bridge just started may not yet receive. A
  // failed assertion here leaves only this function, and the calling test goes on.
  static void send(const platform::PeerData& data) {
    ASSERT_TRUE(wait_until([&] { return platform::send_to_peer("jkbridge", data) == 0; }));
  }
  static std::string next_reply() {
    // Peeks before it fetches, so that a missing reply ends in a timeout. Both texts for failure
    // differ from any reply a test expects.
    if (!wait_until([] { return platform::peek_message().kind == platform::MessageKind::peer_data; })) return "none";
    const auto [kind, bytes] = platform::fetch_peer_data();
    return kind == 4 ? bytes : "another kind";
  }
  static std::string ask(char command) {
    send({2, {command}});
    return next_reply();
  }
  std::string hand_over(const std::string& job) {
    // The file has to be complete before the command that makes the bridge take it.
    write_file(home / "JOB_INP.XML", job);
    return ask(run_job);
  }
  bool answer_has(std::string_view text) const { return answer("JOB").find(text) != std::string::npos; }
  bool no_server_runs() const {
    // A running server is recognised by its .001 or .002 file in the work folder; no folder means
    // no server.
    return !fs::exists(work) || files(work, ".001").size() + files(work, ".002").size() == 0;
  }
};

TEST_F(Bridge, replies_when_the_whole_answer_is_there_on_a_new_machine) {
  fs::remove_all(root / "C");
  fs::remove(root / "registry.txt");
  const pid_t bridge = start_bridge();
  ASSERT_EQ(hand_over(example("ammonia_screw_unit")), handed_over);
  EXPECT_TRUE(answer_has("</DRAV1_OUTPUT>"));
  // A faulty job is handed over like a good one; its error appears in the answer, not in the
  // reply.
  ASSERT_EQ(hand_over("<DRAV1_INPUT>\n<no_such_tag>1</no_such_tag>\n</DRAV1_INPUT>\n"), handed_over);
  EXPECT_TRUE(answer_has("input_error"));
  EXPECT_EQ(ask(query), "\1\0\1\0\0"s);
  // No close is sent: the bridge is expected to end with 0 once it has answered the query.
  EXPECT_EQ(exit_code(bridge), 0);
  EXPECT_TRUE(wait_until([&] { return no_server_runs(); }));
  EXPECT_EQ(text_of(home / "jkbridge.log"), "CmdLine: qhpoll JOB_INP.XML C:\\WORK\\POLLER\\JOB_OUT.XML\n");
}

TEST_F(Bridge, keeps_the_job_when_its_server_does_not_exist) {
  start_bridge("no_such_program");
  EXPECT_EQ(hand_over("job"), "\3\0\1\0\1"s);
  EXPECT_EQ(text_of(home / "JOB_INP.XML"), "job");
}

TEST_F(Bridge, never_takes_a_late_answer_for_the_answer_to_the_next_job) {
  start_bridge("/bin/true");  // a server that dies at once
  EXPECT_EQ(hand_over(example("ammonia_screw_unit")), handed_over);
  EXPECT_FALSE(is_answered("JOB"));
  EXPECT_TRUE(text_of(home / "jkbridge.log").ends_with("\nWait timeout.\n"));

  write_file(home / "JOB_INP.XML", example("r134a_heat_pump"));
  // The request goes out before a server is started by hand, so the bridge is already waiting when
  // an answer comes. An answer to the first job would lack R134a.
  send({2, {run_job}});
  start();
  EXPECT_EQ(next_reply(), handed_over);
  EXPECT_TRUE(answer_has("R134a"));
  EXPECT_FALSE(fs::exists(home / "JOB_INP.XML"));
}

TEST_F(Bridge, leaves_the_first_bridge_and_its_server_alone) {
  start_bridge();
  ASSERT_EQ(hand_over(example("ammonia_screw_unit")), handed_over);
  // Waits for the second bridge to give up before the next job, which the first bridge and its
  // server must still serve.
  EXPECT_EQ(exit_code(start_bridge()), 1);
  ASSERT_EQ(hand_over(example("r134a_heat_pump")), handed_over);
  EXPECT_TRUE(answer_has("R134a"));
}

TEST_F(Bridge, leaves_no_server_behind_when_it_is_restarted_at_once) {
  write_file(work / "JOB_WRK.XML", "left by a server that died");
  for (int round = 0; round < 3; ++round) {
    const pid_t bridge = start_bridge();
    send({2, {close}});
    ASSERT_EQ(exit_code(bridge), 0);
    EXPECT_TRUE(answer_has("program_killed"));
    // Without this the next round could pass on the answer of the round before.
    fs::remove(work / "JOB_OUT.XML");
  }
  EXPECT_TRUE(wait_until([&] { return numbers_in_use() == "00_00_00_00_00_00_00_00_00"; }));
}

TEST_F(Bridge, passes_over_what_is_no_request) {
  start_bridge("no_such_program");
  // Wrong kinds, an empty request, an unknown command and one of 256 bytes. Most carry close, so a
  // bridge that obeyed one would end and could not send the reply expected below.
  const platform::PeerData ignored[] = {
      {1, {close}}, {7, {close}}, {2, ""}, {2, "\11"}, {2, std::string(256, close)},
  };
  for (const auto& data : ignored) send(data);
  // 255 bytes are the longest request shown to be accepted.
  send({2, std::string(255, run_job)});
  EXPECT_EQ(next_reply(), "\3\0\1\0\1"s);
}

TEST_F(Bridge, touches_no_file_without_an_answer_path) {
  write_file(home / "JOB_INP.XML", "job");
  const pid_t bridge =
      start_program({PROGRAM_FOLDER "/jkbridge", "/bin/true", "JOB_INP.XML"}, "", [&] { fs::current_path(home); });
  // The reply is the usual one although the job stays where it is, which the last check confirms.
  EXPECT_EQ(ask(run_job), handed_over);
  send({2, {close}});
  EXPECT_EQ(exit_code(bridge), 0);
  EXPECT_EQ(text_of(home / "JOB_INP.XML"), "job");
}

TEST_F(Bridge, leaves_a_job_that_waits_in_the_folder_of_its_client) {
  // The answer path has no folder, so job and answer both belong to the client's own folder.
  // Closing must not sweep up the job lying there.
  const pid_t bridge = start_program({PROGRAM_FOLDER "/jkbridge", "/bin/true", "JOB_INP.XML", "JOB_OUT.XML"}, "",
                                     [&] { fs::current_path(home); });
  write_file(home / "JOB_INP.XML", "job");
  send({2, {close}});
  EXPECT_EQ(exit_code(bridge), 0);
  EXPECT_EQ(text_of(home / "JOB_INP.XML"), "job");
}

TEST_F(Bridge, serves_the_sample_client) {
  const pid_t client = start_program({SOURCE_FOLDER "/examples/bridge/client.py", PROGRAM_FOLDER "/jkbridge",
                                      SOURCE_FOLDER "/examples/ammonia_screw_unit.xml"},
                                     "", [&] {
                                       fs::current_path(home);
                                       // The folder is changed first, so that the output lands in
                                       // the client folder, where it is read below.
                                       dup2(creat("printed", 0600), STDOUT_FILENO);
                                     });
  EXPECT_EQ(exit_code(client), 0);
  EXPECT_NE(text_of(home / "printed").find("<power_consumption>"), std::string::npos);
  EXPECT_TRUE(wait_until([&] { return no_server_runs(); }));
}

TEST_F(Bridge, runs_a_job_and_ends_by_real_clicks) {
  ASSERT_TRUE(start_virtual_display());
  const pid_t bridge = start_bridge("qhpoll", getenv("DISPLAY"));
  // The dialog of 227 x 93 units lies below the menu bar; the buttons' middles are 77 units down.
  const auto click_button = [](int x) {
    return use_display("sh", {"-ec",
                              "w=$(xdotool search --sync --onlyvisible --name '^jkbridge$' | tail -1); "
                              "eval $(xdotool getwindowgeometry --shell $w); "
                              "xdotool mousemove --window $w $((WIDTH * " +
                                  std::to_string(x) + " / 227)) $((25 + (HEIGHT - 25) * 77 / 93)) click 1"});
  };
  write_file(home / "JOB_INP.XML", example("ammonia_screw_unit"));
  ASSERT_TRUE(click_button(80));
  EXPECT_TRUE(wait_until([&] { return answer_has("</DRAV1_OUTPUT>"); }));
  keep_picture("bridge");
  ASSERT_TRUE(
      use_display("sh", {"-ec",
                         "xdotool mousemove --window $(xdotool search --name '^jkbridge$' | tail -1) 40 12 click 1; "
                         "xdotool search --sync --onlyvisible --name 'About jkbridge' > /dev/null"}));
  EXPECT_EQ(hand_over(example("ammonia_screw_unit")), handed_over) << "the box keeps no client waiting";
  ASSERT_TRUE(
      use_display("sh", {"-ec",
                         "xdotool windowfocus --sync $(xdotool search --name 'About jkbridge' | tail -1) key Return; "
                         "xdotool windowfocus --sync $(xdotool search --name '^jkbridge$' | tail -1) key Escape"}));
  EXPECT_EQ(exit_code(bridge), 0);
  EXPECT_TRUE(wait_until([&] { return no_server_runs(); }));
}
