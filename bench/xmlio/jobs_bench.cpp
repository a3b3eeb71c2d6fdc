#include <benchmark/benchmark.h>

#include "platform/channels.h"
#include "records/instances.h"
#include "xmlio/answer/result_blocks.h"
#include "xmlio/job/job_lines.h"
#include "xmlio/job/request_sections.h"

// What a job costs besides its computation; the server allows 5 ms for all of it.

namespace {

void read_job() {
  auto& job = records::job_request;
  const Int channel = records::poller_state.input_channel;
  platform::open_channel(channel, SOURCE_FOLDER "/tests/xmlio/jobs/chiller_unit.xml", platform::Opening::read_only);
  std::string line;
  platform::read_line(channel, line);
  xmlio::start_request();
  while (xmlio::read_job_line(job.element, job.log_line) == xmlio::element_read) xmlio::decode_element();
  platform::close_channel(channel);
  xmlio::finish_request();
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
    platform::rewind_channel(61);
    xmlio::write_result_blocks({elements::ElementMode::write, 61});
  }
  platform::close_channel(61, platform::Closing::discard);
}
BENCHMARK(write_unit)->Unit(benchmark::kMicrosecond);

}  // namespace
