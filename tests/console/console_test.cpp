/*
 * Checks the console at two levels: the bytes that reach a terminal, and the characters and
 * colours kept in the screen store. For the first, the work runs in a child process on a pseudo
 * terminal with keys typed in advance, and the parent collects what arrives. What the child
 * changes in the store is lost with it, so tests that look at stored rows call the console in
 * their own process.
 */
#include "console/console.h"

#include <gtest/gtest.h>
#include <pty.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>

#include "console/console_pages.h"
#include "console/console_progress.h"
#include "platform/console.h"
#include "platform/process.h"

using namespace console;

namespace {

/// All that `work` sends to a terminal of its own, whose user has typed `keys` before.
std::string on_terminal(const std::function<void()>& work, const std::string& keys = "") {
  int user, program;
  // Raw mode hands over keys singly and adds no echo of its own, so all that is read back comes
  // from the work.
  termios single_keys = {};
  cfmakeraw(&single_keys);
  if (openpty(&user, &program, nullptr, &single_keys, nullptr) != 0) return "no terminal";
  EXPECT_EQ(write(user, keys.data(), keys.size()), ssize_t(keys.size()));
  const pid_t process = fork();
  if (process == 0) {
    setsid();
    ioctl(program, TIOCSCTTY, 0);
    dup2(program, STDIN_FILENO);
    dup2(program, STDOUT_FILENO);
    // Ends a child that hangs, so that the parent's read comes to an end too.
    alarm(30);
    while (!keys.empty() && !platform::console_key_waits()) usleep(1000);
    work();
    // Skips the exit handlers and stream buffers that the child inherited from the test process.
    _exit(0);
  }
  // While the parent held this end open, its read would not see the end of the output.
  close(program);
  std::string shown;
  char bytes[4096];
  for (ssize_t count; (count = read(user, bytes, sizeof bytes)) > 0;) shown.append(bytes, std::size_t(count));
  close(user);
  waitpid(process, nullptr, 0);
  return shown;
}

std::string stored_row(Int row) {
  std::string text;
  for (const auto& cell : screen_store.pages[0][std::size_t(row - 1)]) text += cell.character;
  return std::string(without_padding(text));
}

class Console : public testing::Test {
  void SetUp() override {
    platform::system_name = "WIN32-CONSOLE";
    screen_store = {};
    display_on = true;
  }
};

}  // namespace

TEST_F(Console, shows_texts_at_their_place_and_obeys_their_sequences) {
  const struct {
    const char* about;
    Int colour;
    Record record;
    std::string text, ending;
  } cases[] = {
      {"trailing blanks are dropped", 2, Record::in_store, "Esc  ", "\33[37;41mEsc"},
      {"but not at full length", 102, Record::in_store, "Esc  ", "\33[37;41mEsc  "},
      {"cursor", 0, Record::screen_only, "AB\33[01;05HCD", "AB\33[1;5H\33[37;40mCD"},
      {"background alone", 20, Record::screen_only, "\33[44mX", "\33[93;44mX"},
      {"black letters need the store", 0, Record::screen_only, "\33[00;30;44mX", "\33[37;44mX"},
      {"and have it", 0, Record::in_store, "\33[00;30;44mX", "\33[30;44mX"},
      {"no sequence", 0, Record::in_store, "\33 and on", "\33\33[37;40m and on"},
  };
  for (const auto& c : cases) {
    const auto shown = on_terminal([&] { write_console_text(3, 7, c.colour, c.record, c.text); });
    EXPECT_TRUE(shown.starts_with("\33[3;7H") && shown.ends_with(c.ending))
        << c.about << ": " << testing::PrintToString(shown);
  }
  platform::system_name = "";
  EXPECT_EQ(on_terminal([] { write_console_text(3, 7, 1, Record::in_store, "X "); }), "\33[03;07H\33[00;37m\33[44mX");
  // Row 30 and column 100 lie off the screen: the message comes out at 25 and 80, and the X is not
  // shown.
  EXPECT_EQ(on_terminal([] { write_console_text(30, 100, 1, Record::in_store, "X"); }),
            "\33[25;80HQH1374/QH1377-buffer storage error - kom = 2");
}

TEST_F(Console, keeps_characters_and_colours_and_gives_them_back) {
  Int used;
  std::string text = "AB\33[01;33;44mCD", back(40, ' ');
  ASSERT_EQ(exchange_page_text(PageOperation::clear, 1, 1, 0, back, used), 0);
  ASSERT_EQ(exchange_page_text(PageOperation::store, 3, 78, 0, text, used), 0);
  EXPECT_EQ(screen_store.colour, 164);
  ASSERT_EQ(exchange_page_text(PageOperation::read_back, 3, 78, 3, back, used), 0);
  EXPECT_EQ(back.substr(0, std::size_t(used)), "\33[00;37m\33[40mAB\33[01;33;44mC");

  // With its sequences the text to give back takes 8 + 5 + 2 + 11 + 1 = 27 characters, so 20 are
  // too few.
  back.resize(20);
  EXPECT_EQ(exchange_page_text(PageOperation::read_back, 3, 78, 3, back, used), page_status::text_too_short);
  EXPECT_EQ(used, 20);
  text = "\33[12mX";
  EXPECT_EQ(exchange_page_text(PageOperation::store, 3, 1, 0, text, used), page_status::bad_sequence);
  screen_store.page = 2;
  ASSERT_EQ(exchange_page_text(PageOperation::copy_page_before, 1, 1, 0, back, used), 0);
  EXPECT_EQ(screen_store.pages[1][2][79].character, 'C');
}

TEST_F(Console, lays_out_banner_and_messages) {
  const auto shown = on_terminal([] { show_console_progress("SELECT  "); });
  EXPECT_NE(shown.find("╔═════"), std::string::npos);

  for (const char* text : {"", "1.", "2.", "evaporator", "//", "3."}) show_console_progress(text);
  EXPECT_EQ(stored_row(1), std::string(27, ' ') + "Hit ESC to break computing");
  EXPECT_EQ(stored_row(9), std::string(24, ' ') + "\xBA  *** C O M P U T I N G ***  \xBA");
  // The texts 1. and 2. share a row, while evaporator and the 3. after // each begin a new one.
  EXPECT_EQ(stored_row(12) + "|" + stored_row(13) + "|" + stored_row(14), "1.2.|evaporator|3.");
  for (Int row = 15; row <= 26; ++row) show_console_progress("row " + std::to_string(row));
  // Twelve more messages run past the end of the message rows, and the last of them stands in row
  // 12 again.
  EXPECT_EQ(stored_row(12), "row 26");

  write_key_labels("0199", Alignment::right);
  // Two digits make one label; 99 has none and shows question marks. The 17 characters end at
  // column 80.
  EXPECT_EQ(stored_row(1), std::string(63, ' ') + "Esc=exit - ??????");
}

TEST_F(Console, is_broken_off_by_escape_and_paused_by_f1) {
  const auto step = [] { platform::write_console(show_console_progress("step") ? "goes on" : "ends"); };
  EXPECT_TRUE(on_terminal(step).ends_with("goes on"));
  EXPECT_TRUE(on_terminal(step, "x").ends_with("goes on"));
  EXPECT_TRUE(on_terminal(step, "\33").ends_with("ends"));
  // Escape with O and P behind it is F1; the lone Escape that follows ends both pause and work.
  const auto paused = on_terminal(step, "\33OP\33");
  EXPECT_TRUE(paused.find("paused...") != std::string::npos && paused.ends_with("ends"));
}

TEST_F(Console, a_trace_stays_at_its_place) {
  show_console_progress("");
  for (const char* pass : {"ite.: 01", "ite.: 02"}) show_console_trace(pass, 2, 5);
  EXPECT_EQ(stored_row(2), "    ite.: 02");
}

TEST_F(Console, a_cursor_sequence_stays_on_the_screen_and_in_its_text) {
  Text<10> roomy;
  Text<6> narrow;
  EXPECT_EQ(write_cursor_sequence(30, 99, roomy), 8);
  EXPECT_EQ(roomy, "\33[25;80H");
  // The 8 characters of a sequence do not fit into 6, so the start of a notice fills the text.
  EXPECT_EQ(write_cursor_sequence(1, 0, narrow), 6);
  EXPECT_EQ(narrow, "NO ROO");
}

TEST_F(Console, keys_come_with_their_scan_codes_and_only_letters_are_echoed) {
  const auto read_keys = [] {
    for (int i = 0; i < 3; ++i) {
      const Key key = wait_for_key(true);
      const std::string codes = "(" + std::to_string(key.code) + " " + std::to_string(key.scan) + ")";
      constexpr Int standard_output = 2;
      if (write(standard_handle(standard_output), codes.data(), codes.size()) < 0) return;
    }
  };
  // The first a is the echo, as the raw terminal adds none; tab and F2 give codes but no echo.
  EXPECT_EQ(on_terminal(read_keys, "a\t\33OQ"), "a(97 999)(9 15)(0 60)");
}

TEST_F(Console, is_silent_while_the_display_is_off) {
  display_on = false;
  const auto steps = [] {
    show_console_trace("ite.: 01", 2, 1);
    if (show_console_progress("") && show_console_progress("step") && platform::console_key_waits())
      write_character('.');
  };
  // The point shows that progress told its caller to go on and left the Escape unread.
  EXPECT_EQ(on_terminal(steps, "\33"), ".");
}
