/*
 * Measures what the poller spends on a job apart from computing it. A server is set up once on
 * temporary drives; each pass then drops a job file into its work folder and takes one poll step.
 * The time reported is that of the whole step less the growth of the poller's own computing time.
 */
#include <benchmark/benchmark.h>
#include <stdlib.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>

#include "platform/channels.h"
#include "platform/process.h"
#include "poller/jobs/command_line.h"
#include "poller/jobs/poll_loop.h"
#include "poller/server/log.h"
#include "poller/windows/status_window.h"
#include "project/default_project.h"
#include "records/poller_state.h"

// What a job costs besides its computation: claim, reading, answer, and the copies in the backup folder.

namespace {

/// A hidden server on drives of its own.
class Server {
 public:
  Server() {
    char folder[] = "/tmp/refrigeration_bench_XXXXXX";
    root_ = mkdtemp(folder);
    setenv("QRCROOT", folder, 1);
    setenv("QRCDATA", DATA_FOLDER "/", 1);
    platform::set_command_line({"qhpoll"});
    records::poller_state.program_name = "Kivanta";
    poller::read_command_line("");
    project::load_default_project(project::LogoSettings::keep);
    poller::open_status_window(true);
    poller::open_log(poller::LogStart::program);
    poller::start_running_time();
  }
  // The log lies on the temporary drives, so its channel is closed before they are removed.
  ~Server() {
    platform::close_channel(records::poller_state.log_channel);
    std::filesystem::remove_all(root_);
  }
  std::filesystem::path work_folder() const { return root_ / "C/WORK/POLLER"; }

 private:
  std::filesystem::path root_;
};

/// Argument: how many other jobs wait.
void cost_beside_the_computation(benchmark::State& state) {
  // Built in the first run and kept until the program ends, so both arguments share one server.
  static const Server server;
  const auto folder = server.work_folder();
  const std::filesystem::path job = SOURCE_FOLDER "/examples/reciprocating_chiller_unit.xml";
  for (int i = 0; i < state.range(0); ++i) {
    // The library may call the function several times for one argument, so files that are already
    // there are overwritten.
    std::filesystem::copy(job, folder / ("WAIT" + std::to_string(i) + "_INP.XML"),
                          std::filesystem::copy_options::overwrite_existing);
  }
  // A reference, so that it shows the new value after the step.
  const Real& computing = records::poller_state.work_time;
  for (auto _ : state) {
    // Copied before the clock starts. Without leave to overwrite, the copy throws if the last job
    // file still lies there.
    std::filesystem::copy(job, folder / "JOB_INP.XML");
    const Real computed_before = computing;
    const auto start = std::chrono::steady_clock::now();
    poller::take_poll_step();
    const std::chrono::duration<double> whole = std::chrono::steady_clock::now() - start;
    // If the step takes 0.30 s and the computing time grows from 2.00 to 2.25 s, 0.05 s is
    // reported.
    state.SetIterationTime(whole.count() - (computing - computed_before));
  }
  for (int i = 0; i < state.range(0); ++i) std::filesystem::remove(folder / ("WAIT" + std::to_string(i) + "_INP.XML"));
}
BENCHMARK(cost_beside_the_computation)->Arg(0)->Arg(300)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
