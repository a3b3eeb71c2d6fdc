#pragma once
#include <sys/wait.h>
#include <unistd.h>

#include <vector>

/// Runs `work` in `count` processes at once and waits for all of them.
template <class Work>
void run_in_processes(int count, Work work) {
  std::vector<pid_t> processes;
  for (int i = 0; i < count; ++i) {
    processes.push_back(fork());
    if (processes.back() != 0) continue;
    // An exception must not lead back into the tests.
    [&]() noexcept { work(); }();
    _exit(0);
  }
  for (const pid_t process : processes) waitpid(process, nullptr, 0);
}
