#pragma once
#include <fcntl.h>
#include <signal.h>
#include <stdlib.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <string>
#include <vector>

#include "platform/events.h"
#include "platform/programs.h"

// A real display without a screen, for tests that look at windows and click into them.

struct DisplayServer {
  pid_t process = -1;
  std::string name;  // such as ":1"; empty when the machine has no such display server
};

/// Starts a display on a free number. It ends with the process, also when a test crashes.
inline DisplayServer start_display_server() {
  int number[2];
  if (pipe(number) != 0) return {};
  const pid_t parent = getpid();
  const pid_t server = fork();
  if (server == 0) {
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    if (getppid() != parent) _exit(1);
    dup2(number[1], 3);
    const int nothing = open("/dev/null", O_RDWR);
    for (const int stream : {0, 1, 2}) dup2(nothing, stream);
    execl("/usr/bin/Xvfb", "Xvfb", "-displayfd", "3", "-screen", "0", "1280x1024x24", "-nolisten", "tcp", nullptr);
    _exit(1);
  }
  close(number[1]);
  std::string display = ":";
  for (char c; read(number[0], &c, 1) == 1 && c != '\n';) display += c;
  close(number[0]);
  if (display != ":") return {server, display};
  waitpid(server, nullptr, 0);
  return {};
}

/// Makes one display the process's own, at the first call. False when there can be none.
inline bool start_virtual_display() {
  static const std::string display = start_display_server().name;
  if (!display.empty()) setenv("DISPLAY", display.c_str(), 1);
  return !display.empty();
}

/// Runs a program that works with the display while the windows stay alive. True when it ended well.
inline bool use_display(const std::string& program, const std::vector<std::string>& arguments) {
  Int exit_code;
  const platform::ProgramCall call{.path = "/usr/bin/" + program, .arguments = arguments, .time_limit = 20000};
  return platform::run_program(call, exit_code) == 0 && exit_code == 0;
}

/// Moves the real pointer to a place of the screen and clicks.
inline bool click_at(Int x, Int y) {
  return use_display("xdotool", {"mousemove", std::to_string(x), std::to_string(y), "click", "1"});
}

/// Types on the real keyboard, into the field that has the focus.
inline bool type_text(const std::string& text) {
  return use_display("xdotool", {"type", "--delay", "5", text});
}

/// Writes what the screen shows into a picture file when TEST_PICTURES names a folder for it.
inline void keep_picture(const std::string& name) {
  const char* folder = getenv("TEST_PICTURES");
  if (!folder) return;
  platform::wait_milliseconds(100);
  use_display("import", {"-window", "root", std::string(folder) + "/" + name + ".png"});
}

/// Has the person of the display do something a moment later, while the program waits for it: "click 1" or "key Escape"
/// at this place. Before that the picture is taken.
inline void act_soon(Int x, Int y, const std::string& action, const std::string& name) {
  const char* folder = getenv("TEST_PICTURES");
  const std::string picture =
      folder ? "sleep 1; import -window root '" + std::string(folder) + "/" + name + ".png'; " : "";
  const std::string act = "xdotool sleep 0.3 mousemove " + std::to_string(x) + " " + std::to_string(y) + " " + action;
  platform::start_program({.path = "/bin/sh", .arguments = {"-c", picture + act}, .time_limit = 20000});
}
