// QH0065W.exe INPUT_FILE WORKDIR=FOLDER: rates the second brand's compressor of that file and ends.
// QH0065W.exe START WORKDIR=FOLDER: takes every KESTO_IN.XML that turns up, until it is told to end or its parent is
// gone. The answer is KESTO_OUT.XML in the folder, a failure KESTO_ERROR_OUT.XML. The data lie in DATA beside the
// program.

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/whole_file.h"
#include "kesto/file_rating.h"
#include "kestofluids/ruroduru_files.h"
#include "platform/paths.h"

namespace {

using kesto::FileAnswer;

constexpr const char* input_file = "KESTO_IN.XML";
constexpr const char* taken_file = "KESTO_IN.RUN";
constexpr const char* work_file = "KESTO_OUT.WRK";
constexpr const char* answer_file = "KESTO_OUT.XML";
constexpr const char* error_file = "KESTO_ERROR_OUT.XML";

std::string text_of(const std::string& path) {
  return base::read_whole_file(path).value_or("");
}

/// The caller has put an error file there for the case that we don't get this far. It sees a file whole or not at all.
bool deliver(const FileAnswer& answer) {
  if (answer.text.empty()) return true;
  if (answer.kind == FileAnswer::rating) std::remove(error_file);
  std::ofstream file(work_file, std::ios::binary);
  file << answer.text;
  file.close();
  return file.good() && std::rename(work_file, answer.kind == FileAnswer::error ? error_file : answer_file) == 0;
}

void serve(pid_t parent) {
  constexpr useconds_t interval = 10000;
  for (; getppid() == parent; usleep(interval)) {
    // Taken by a new name, so that what we delete is not the next input already.
    if (std::rename(input_file, taken_file) != 0) continue;
    const std::string input = text_of(taken_file);
    std::remove(taken_file);
    const FileAnswer answer = kesto::answer_input_file(input);
    if (answer.kind == FileAnswer::stop) return;
    deliver(answer);
  }
}

}  // namespace

int main(int argc, char** argv) {
  const pid_t parent = getppid();
  constexpr std::string_view folder_option = "WORKDIR=";
  if (argc < 2) {
    std::fputs("usage: QH0065W.exe INPUT_FILE|START [WORKDIR=FOLDER]\n", stderr);
    return 2;
  }
  std::error_code error;
  kestofluids::own_data_folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "DATA/";
  const bool kept_running = std::string_view(argv[1]) == "START";
  const std::string input = kept_running ? "" : text_of(platform::host_path(argv[1]));
  for (int i = 2; i < argc; ++i) {
    if (!std::string_view(argv[i]).starts_with(folder_option)) continue;
    if (chdir(platform::host_path(argv[i] + folder_option.size()).c_str()) == 0) continue;
    std::perror(argv[i]);
    return 1;
  }
  if (kept_running) {
    serve(parent);
    return 0;
  }
  const FileAnswer answer = kesto::answer_input_file(input);
  return deliver(answer) && answer.kind != FileAnswer::error && !input.empty() ? 0 : 1;
}
