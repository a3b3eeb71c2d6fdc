/*
 * Times the reading of one job file and the writing of its answer as two benchmarks. The write run
 * loads the job once before its timed loop, so the reading is not counted there.
 */
#include <benchmark/benchmark.h>

#include "bench/job_file.h"
#include "records/instances.h"
#include "xmlio/answer/result_blocks.h"

// What a job costs besides its computation; the server allows 5 ms for all of it.

namespace {

void read_job() {
  read_job_file(SOURCE_FOLDER "/tests/xmlio/jobs/chiller_unit.xml");
}

void read_unit(benchmark::State& state) {
  setenv("QRCDATA", DATA_FOLDER "/", 1);
  for (auto _ : state) read_job();
}
BENCHMARK(read_unit)->Unit(benchmark::kMicrosecond);

void write_unit(benchmark::State& state) {
  setenv("QRCDATA", DATA_FOLDER "/", 1);
  read_job();
  platform::open_channel(61, "/tmp/answer_bench.xml", platform::Opening::any);
  for (auto _ : state) {
    // Each pass overwrites the answer before it; otherwise the file would grow with the
    // iterations.
    platform::rewind_channel(61);
    xmlio::write_result_blocks({elements::ElementMode::write, 61});
  }
  platform::close_channel(61, platform::Closing::discard);
}
BENCHMARK(write_unit)->Unit(benchmark::kMicrosecond);

}  // namespace
