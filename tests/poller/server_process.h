#pragma once
#include <gtest/gtest.h>
#include <signal.h>
#include <stdlib.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "tests/file_texts.h"

namespace fs = std::filesystem;

/// A machine of its own for real servers: drives, registry, and a work folder that they share.
class ServerTest : public testing::Test {
 protected:
  const fs::path root = fs::current_path() / "machine";
  const fs::path work = root / "C/WORK/POLLER";

  void SetUp() override {
    fs::remove_all(root);
    fs::create_directories(work / "BUP");
    // Servers look for jobs more often than once a second, so that tests are short.
    write_file(root / "registry.txt",
               "[HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera\\Poller]\n"
               "Workdir = \"C:\\WORK\\POLLER\\\"\n"
               "Bupdir = \"C:\\WORK\\POLLER\\BUP\\\"\n"
               "Poller_nos = \"00_00_00_00_00_00_00_00_00\"\n"
               "poll_time = \"0.002\"\n");
  }
  void TearDown() override {
    for (const pid_t server : std::set(running_)) stop(server, SIGKILL);
  }

  static std::string example(const std::string& name) { return text_of(SOURCE_FOLDER "/examples/" + name + ".xml"); }

  /// A client hands in its jobs like this: no server sees a half-written one.
  void add_job(const std::string& name, std::string_view text) const {
    write_file(work / (name + ".tmp"), text);
    fs::rename(work / (name + ".tmp"), work / (name + "_INP.XML"));
  }
  bool is_answered(const std::string& name) const { return fs::exists(work / (name + "_OUT.XML")); }
  std::string answer(const std::string& name) const { return text_of(work / (name + "_OUT.XML")); }

  /// Names of the files whose names end so.
  std::set<std::string> files(const fs::path& folder, std::string_view ending) const {
    std::set<std::string> names;
    for (const auto& entry : fs::directory_iterator(folder)) {
      const auto name = entry.path().filename().string();
      if (name.ends_with(ending)) names.insert(name);
    }
    return names;
  }
  std::string logs() const {
    std::string text;
    for (const auto& name : files(work, ".txt")) text += text_of(work / name);
    return text;
  }
  std::string numbers_in_use() const {
    const std::string registry = text_of(root / "registry.txt");
    return registry.substr(registry.find("Poller_nos") + 14, 26);
  }

  /// Starts a server, hidden unless a display is named. `prepare` runs in its process before.
  pid_t start(std::vector<std::string> arguments = {}, const std::string& display = "",
              const std::function<void()>& prepare = {}) {
    if (display.empty()) arguments.push_back("poller_visibility=hidden");
    arguments.insert(arguments.begin(), PROGRAM_FOLDER "/qhpoll");
    return start_program(arguments, display, prepare);
  }
  /// Starts any program on this machine; the first argument is its path.
  pid_t start_program(std::vector<std::string> arguments, const std::string& display,
                      const std::function<void()>& prepare) {
    std::vector<char*> words;
    for (auto& argument : arguments) words.push_back(argument.data());
    words.push_back(nullptr);
    const pid_t server = fork();
    if (server != 0) {
      running_.insert(server);
      return server;
    }
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    setenv("QRCROOT", root.c_str(), 1);
    if (display.empty()) {
      unsetenv("DISPLAY");
    } else {
      setenv("DISPLAY", display.c_str(), 1);
    }
    if (prepare) prepare();
    execv(words[0], words.data());
    _exit(127);
  }

  /// Waits until `reached` answers true; false after `seconds`.
  static bool wait_until(const std::function<bool()>& reached, int seconds = 60) {
#ifdef __SANITIZE_ADDRESS__
    seconds *= 5;  // the programs that a server starts take many times as long
#endif
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    while (!reached()) {
      if (std::chrono::steady_clock::now() > end) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
  }
  /// The exit code of a server that ends by itself; -1 when it does not, or a signal ended it.
  int exit_code(pid_t server) {
    int status = 0;
    const bool ended = wait_until([&] { return waitpid(server, &status, WNOHANG) == server; });
    if (!ended) return -1;
    running_.erase(server);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }
  void stop(pid_t server, int signal = SIGTERM) {
    kill(server, signal);
    exit_code(server);
  }

 private:
  std::set<pid_t> running_;
};
