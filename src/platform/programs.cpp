#include "platform/programs.h"

#include <errno.h>
#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "platform/disk_room.h"
#include "platform/paths.h"

namespace platform {

void (*while_waiting)(Int milliseconds) = [](Int milliseconds) {
  std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
};

namespace {

constexpr Int usual_time_limit = 60000;  // ms

/// Programs that were started and whose end nobody has seen yet.
std::vector<pid_t> running;

bool is_program(const std::string& path) {
  struct stat about;
  return stat(path.c_str(), &about) == 0 && S_ISREG(about.st_mode) && access(path.c_str(), X_OK) == 0;
}

std::string find_program(const std::string& name) {
  const auto path = host_path(name);
  if (path.empty() || is_program(path)) return path;
  const auto with_extension = host_path(std::string(without_padding(name)) + ".exe");
  return is_program(with_extension) ? with_extension : "";
}

/// What the new process does until it becomes the program; on failure it tells the number of the error.
[[noreturn]] void become(const char* path, char* const words[], const char* folder, bool is_waited_for, int failure) {
  setpgid(0, 0);  // so that it can be ended with everything that it starts
  sigset_t none;
  sigemptyset(&none);
  sigprocmask(SIG_SETMASK, &none, nullptr);
  signal(SIGXFSZ, SIG_DFL);
  signal(SIGPIPE, SIG_DFL);
  // A server that follows a killed one in its folder would take the late answer for the one to its own question.
  if (is_waited_for) prctl(PR_SET_PDEATHSIG, SIGKILL);
  const int nothing = open("/dev/null", O_RDONLY);
  dup2(nothing, STDIN_FILENO);
  dup2(STDERR_FILENO, STDOUT_FILENO);  // our own output is for answers only
  if (failure != 3) dup2(failure, 3);
  fcntl(3, F_SETFD, FD_CLOEXEC);
  close_range(4, ~0u, 0);
  if (!*folder || chdir(folder) == 0) execv(path, words);
  const int error = errno;
  [[maybe_unused]] const auto told = write(3, &error, sizeof error);
  _exit(127);
}

/// The program has ended, or was never ours; its exit code is -1 when it was ended by force.
bool has_ended(pid_t process, Int& exit_code) {
  int result = 0;
  const pid_t ended = waitpid(process, &result, WNOHANG);
  if (ended == 0 || (ended < 0 && errno == EINTR)) return false;
  exit_code = ended == process && WIFEXITED(result) ? WEXITSTATUS(result) : -1;
  std::erase(running, process);
  return true;
}

/// Waits until the process ends, at most `milliseconds`.
void wait_for_end(pid_t process, int milliseconds) {
  const int handle = int(syscall(SYS_pidfd_open, process, 0));
  pollfd end = {handle, POLLIN, 0};
  if (handle < 0) {
    usleep(useconds_t(std::min(milliseconds, 5)) * 1000);
    return;
  }
  poll(&end, 1, milliseconds);
  close(handle);
}

}  // namespace

Int start_program(const ProgramCall& call) {
  Int ignored;
  for (const auto process : std::vector<pid_t>(running)) has_ended(process, ignored);

  const auto path = find_program(call.path);
  if (path.empty()) return 0;
  std::vector<char*> words;
  auto first_word = call.first_word.empty() ? path : call.first_word;
  auto arguments = call.arguments;
  words.push_back(first_word.data());
  for (auto& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);
  const auto folder = host_path(call.folder);

  int failure[2];
  if (pipe2(failure, O_CLOEXEC) != 0) return 0;
  // A selection starts a hundred programs: to copy our page tables for each would take longer than they run.
  const pid_t process = vfork();
  if (process == 0) become(path.c_str(), words.data(), folder.c_str(), call.time_limit > 0, failure[1]);
  close(failure[1]);
  int error = 0;
  // The pipe closes when the process has become the program.
  ssize_t told;
  do told = read(failure[0], &error, sizeof error);
  while (told < 0 && errno == EINTR);
  const bool failed = process < 0 || told > 0;
  close(failure[0]);
  if (!failed) {
    running.push_back(process);
    return process;
  }
  if (process > 0) waitpid(process, nullptr, 0);
  return 0;
}

bool program_runs(Int process) {
  Int ignored;
  return std::find(running.begin(), running.end(), process) != running.end() && !has_ended(process, ignored);
}

void end_program(Int process) {
  if (!program_runs(process)) return;
  kill(-process, SIGKILL);
  waitpid(process, nullptr, 0);
  std::erase(running, process);
}

Status run_program(const ProgramCall& call, Int& exit_code) {
  using Clock = std::chrono::steady_clock;
  exit_code = -1;
  auto limited = call;
  if (limited.time_limit <= 0) limited.time_limit = usual_time_limit;
  const auto end = Clock::now() + std::chrono::milliseconds(limited.time_limit);
  watch_disk_room();
  const Int process = start_program(limited);
  if (process == 0) return 1;

  while (!has_ended(process, exit_code)) {
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Clock::now()).count();
    if (left <= 0) {
      end_program(process);
      return 2;
    }
    wait_for_end(process, int(std::min<long long>(left, 50)));
    while_waiting(0);
  }
  watch_disk_room();
  return 0;
}

}  // namespace platform
