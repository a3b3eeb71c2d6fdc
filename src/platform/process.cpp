#include "platform/process.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "platform/console.h"

namespace platform {

namespace {

std::vector<std::string>& command_line() {
  static std::vector<std::string> words = [] {
    std::vector<std::string> found;
    std::ifstream file("/proc/self/cmdline");
    for (std::string word; std::getline(file, word, '\0');) found.push_back(word);
    return found;
  }();
  return words;
}

}  // namespace

const char* system_name = "WIN32-GUI";

std::string_view system_kind() {
  return system_name;
}

Status read_environment(std::string_view name, std::string& value) {
  const char* found = std::getenv(std::string(name).c_str());
  value = found ? found : "";
  if (!without_padding(value).empty()) return 0;
  value.clear();
  return 1;
}

void set_command_line(std::vector<std::string> words) {
  command_line() = std::move(words);
}

std::vector<std::string> command_arguments(Int most, Int width) {
  std::vector<std::string> arguments;
  const auto& words = command_line();
  for (std::size_t i = 1; i < words.size() && Int(arguments.size()) < most && !words[i].empty(); ++i) {
    arguments.push_back(words[i].substr(0, std::size_t(width)));
  }
  return arguments;
}

std::string program_file() {
  std::error_code unknown;
  return std::filesystem::read_symlink("/proc/self/exe", unknown).string();
}

Int key_waits() {
  return console_key_waits() ? 255 : 0;
}

void clear_keyboard() {}

void wait_seconds(Real seconds) {
  // In single precision 0.01 s is a slice of 9 ms, which callers that count their waits rely on.
  const Int slice = Int(std::min(seconds * 1000.0f, 1000.0f));
  Real elapsed = 0;
  do {
    std::this_thread::sleep_for(std::chrono::milliseconds(std::max(slice, 0)));
    if (key_waits() != 0) return;
    elapsed = std::min(elapsed + Real(slice) / 1000.0f, seconds);
  } while (elapsed < seconds - 0.01f);
}

}  // namespace platform
