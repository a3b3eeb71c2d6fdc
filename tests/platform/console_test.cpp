/*
 * Runs the console functions in a forked child while the parent checks what comes out. The first
 * test puts a pseudo-terminal between them, the second plain pipes. The child hands back its
 * findings as screen text or as an exit code, as failed expectations in a forked copy would not
 * count in the parent.
 */
#include "platform/console.h"

#include <gtest/gtest.h>
#include <pty.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "platform/process.h"

using namespace platform;

TEST(Console, shows_texts_and_reads_keys) {
  int terminal;
  const pid_t program = forkpty(&terminal, nullptr, nullptr, nullptr);
  if (program == 0) {
    // What the keys gave goes out as text, so that the other side can look at it.
    set_console_cursor(11, 0);
    // Colour 2 with 8 for bright comes out as 92, and 16 as the background 44.
    set_console_colours(2 + 8 + 16);
    write_console("\xC9\x9B");
    for (int i = 0; i < 500 && key_waits() == 0; ++i) usleep(10000);
    std::string codes;
    for (int i = 0; i < 5; ++i) codes += std::to_string(read_console_key()) + " ";
    write_console(codes + "end");
    _exit(0);
  }
  std::string shown;
  const auto read_until = [&](std::string_view wanted) {
    char buffer[200];
    while (shown.find(wanted) == std::string::npos) {
      const auto count = read(terminal, buffer, sizeof buffer);
      if (count <= 0) return;
      shown.append(buffer, std::size_t(count));
    }
  };
  read_until("ø");
  EXPECT_EQ(shown, "\x1b[12;1H\x1b[92;44m╔ø");
  // Seven bytes make three keys: a gives 97, while F1 and the up arrow give two codes each, 0 59
  // and 0 72.
  ASSERT_GT(write(terminal, "a\x1bOP\x1b[A", 7), 0);
  read_until("end");
  EXPECT_TRUE(shown.ends_with("97 0 59 0 72 end")) << shown;
  waitpid(program, nullptr, 0);
  close(terminal);
}

TEST(Console, is_silent_without_a_terminal) {
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  const pid_t program = fork();
  if (program == 0) {
    dup2(ends[0], STDIN_FILENO);
    dup2(ends[1], STDOUT_FILENO);
    write_console("lost");
    _exit(set_console_cursor(1, 1) == 1 && read_console_key() == -1 && key_waits() == 0 ? 0 : 1);
  }
  int result = -1;
  waitpid(program, &result, 0);
  EXPECT_EQ(result, 0);
}
