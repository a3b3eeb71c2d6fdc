/*
 * Times whole requests as a server gets them: units, orders, compressor selections and exchangers
 * with plates. `read_job` restores the default project and reads a job file into the shared
 * records, from which the request functions take their input and where they leave results. Reading
 * is kept out of the measured time. For plates, the processor time of the started programs is
 * reported beside the elapsed time.
 */
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <filesystem>
#include <functional>

#include "bench/job_file.h"
#include "elements/document.h"
#include "order/bill/order_block.h"
#include "order/bill/order_run.h"
#include "order/input/reasons.h"
#include "project/default_project.h"
#include "records/data_folder.h"
#include "records/instances.h"
#include "records/selection_files.h"
#include "requests/chiller_selection.h"
#include "requests/compressor_selection.h"
#include "requests/exchanger_selection.h"
#include "requests/unit_computation.h"

// A unit with two exchangers has to be computed in less than 0.5 s, a compressor selected in less than 5 s. With
// plates: a unit in 0.6 s, an exchanger selected in 1.5 s, a chiller in 3 s. An order adds less than 10 ms.

namespace {

/// Drives of its own, as the server has them.
class WorkFolder {
 public:
  // The order matters: the environment is set before the data folder is settled, and the records
  // are reset before the project and the file names are put into them. The names are relative, so
  // the files land in the work folder that has just become the current one.
  WorkFolder() {
    char folder[] = "/tmp/refrigeration_bench_XXXXXX";
    root_ = mkdtemp(folder);
    setenv("QRCROOT", folder, 1);
    setenv("QRCDATA", DATA_FOLDER "/", 1);
    std::filesystem::create_directories(root_ / "C/WORK");
    std::filesystem::current_path(root_ / "C/WORK");
    records::reset_records();
    records::settle_data_folder();
    project::load_default_project(project::LogoSettings::keep);
    records::unit_run_flags.resumable_run = true;
    records::selection_files.compressor_list = "compressors.tmp";
    records::selection_files.compressor_details = "details.tmp";
    records::selection_files.exchanger_list = "exchangers.tmp";
    records::selection_files.exchanger_totals = "totals.tmp";
    records::selection_files.chiller_list = "chillers.tmp";
    records::selection_files.chiller_details = "chiller_details.tmp";
    records::selection_files.chiller_answer_list = "chiller_answer.tmp";
    records::selection_files.chiller_project = "chiller_project.tmp";
  }
  ~WorkFolder() { std::filesystem::remove_all(root_); }

 private:
  std::filesystem::path root_;
};

void read_job(const std::string& path) {
  // Made at the first job and shared by all benchmarks; its folder is removed when the program
  // ends.
  static const WorkFolder folder;
  // Each job starts from the default project, so that what the last job or its computation left
  // there does not mix with the new one.
  project::restore_default_project();
  read_job_file(path);
}

void unit_of(benchmark::State& state, const std::string& name) {
  for (auto _ : state) {
    // A computation changes the records, so the job is read again for each pass, with the clock
    // stopped.
    state.PauseTiming();
    read_job(SOURCE_FOLDER "/tests/" + name + ".xml");
    state.ResumeTiming();
    if (requests::compute_unit(requests::RunMode::server) != 0) state.SkipWithError("not computed");
  }
}
BENCHMARK_CAPTURE(unit_of, two_exchangers, "xmlio/jobs/chiller_unit")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(unit_of, dry_evaporator, "unit/jobs/dry_expansion")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(unit_of, economizer_and_oil_cooler, "xmlio/jobs/screw_unit_with_exchangers")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(unit_of, two_stages, "unit/jobs/two_stages")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(unit_of, cascade, "unit/jobs/cascade")->Unit(benchmark::kMillisecond);

/// The bill, its prices, the price file and the block of the answer. A server's first order also lists the documents.
void order_of(benchmark::State& state, const std::string& example, bool is_first) {
  constexpr elements::ElementTarget answer{.channel = elements::document_channel};
  read_job(SOURCE_FOLDER "/examples/" + example + ".xml");
  // Computed once, before the loop: the orders all build on this one unit.
  requests::compute_unit(requests::RunMode::server);
  for (auto _ : state) {
    // Removed in every pass, or only the first would have to list the documents again. The removal
    // itself is timed.
    if (is_first) std::filesystem::remove("indoc.dat");
    order::run_order();
    platform::open_channel(answer.channel, "order.tmp", platform::Opening::any);
    order::write_order_block(answer);
    // The block is written to a channel only to measure the writing; closing with discard leaves
    // no file behind.
    platform::close_channel(answer.channel, platform::Closing::discard);
    if (order::is_refused()) state.SkipWithError("not priced");
  }
}
BENCHMARK_CAPTURE(order_of, screw, "screw_unit_order", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(order_of, piston, "reciprocating_unit_order", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(order_of, first_of_a_server, "screw_unit_order", true)->Unit(benchmark::kMillisecond);

void select_among_all_compressors(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    read_job(SOURCE_FOLDER "/tests/xmlio/jobs/compressor_selection.xml");
    // Has to follow the reading, which would otherwise decide these switches. All four kinds are
    // turned on, whatever the job asks for.
    auto& request = records::unit_order_link.compressor_request;
    request.single_recip = request.compound_recip = request.screw = request.variable_speed = true;
    state.ResumeTiming();
    if (requests::select_compressors() != 0) state.SkipWithError("nothing selected");
  }
}
BENCHMARK(select_among_all_compressors)->Unit(benchmark::kMillisecond);

/// It starts the second brand's program for each of its models.
void select_as_in_the_example(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    read_job(SOURCE_FOLDER "/examples/compressor_selection.xml");
    state.ResumeTiming();
    if (requests::select_compressors() != 0) state.SkipWithError("nothing selected");
  }
}
// Elapsed time, because the processor time of this process leaves out what the started programs
// use.
BENCHMARK(select_as_in_the_example)->Unit(benchmark::kMillisecond)->UseRealTime();

double seconds_of_started_programs() {
  rusage used;
  // Counts user and system time of child programs that have ended and been waited for. It is a
  // running total for the process, so callers take a difference.
  getrusage(RUSAGE_CHILDREN, &used);
  return double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) +
         1e-6 * double(used.ru_utime.tv_usec + used.ru_stime.tv_usec);
}

/// Most of the work is done by the plate program: its processor time is a counter of its own.
void with_plates(benchmark::State& state, const std::string& example, const std::function<bool()>& answered) {
  const double before = seconds_of_started_programs();
  for (auto _ : state) {
    state.PauseTiming();
    read_job(SOURCE_FOLDER "/examples/" + example + ".xml");
    // The file is named in the records as the chiller project. It is removed so that no pass finds
    // the one left by the pass before.
    std::filesystem::remove("chiller_project.tmp");
    state.ResumeTiming();
    // The call of `answered` is the timed work itself, not just a check after it.
    if (!answered()) state.SkipWithError("no result");
  }
  // The library divides by the number of passes: 6 s of child time over 10 passes is shown as 600.
  state.counters["qh0980_ms"] = {1000 * (seconds_of_started_programs() - before), benchmark::Counter::kAvgIterations};
}
// A good status is not enough: the condenser must also have plates, which shows that a plate
// exchanger was really rated.
bool compute_plate_unit() {
  return requests::compute_unit(requests::RunMode::server) == 0 &&
         records::exchanger_data.position.condenser.number_of_plates > 0;
}
// An empty list counts as a failure too, even when the selection reports no error.
bool select_plates() {
  return requests::select_exchangers(exchanger::Position::evaporator, {}) == 0 &&
         records::unit_order_link.exchanger_result_count > 0;
}
bool select_plate_chillers() {
  // The callback does nothing here. The count of plates is read only if the selection succeeded.
  return requests::select_chillers({}, [] {}) == 0 && records::exchanger_data.position.condenser.number_of_plates > 0;
}
// Elapsed time again, so that waiting for the plate program is included.
BENCHMARK_CAPTURE(with_plates, unit, "plate_chiller_unit", compute_plate_unit)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK_CAPTURE(with_plates, selection, "plate_evaporator_selection", select_plates)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK_CAPTURE(with_plates, chillers, "plate_chiller_selection", select_plate_chillers)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace
