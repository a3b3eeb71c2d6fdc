/*
 * Times a complete batch call in a temporary folder that stands in for the drives. The example is
 * copied to the place of the input file, then the call is repeated over that same input. Success
 * is judged once, from the cooling capacity left in the shared stage data.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "batch/batch_run.h"
#include "records/stage_data.h"

// A batch call of a screw unit has to take less than 5 ms, its files included.

namespace {

void batch_call(benchmark::State& state, const std::string& example) {
  char folder[] = "/tmp/refrigeration_bench_XXXXXX";
  const std::filesystem::path root = mkdtemp(folder);
  // `mkdtemp` has replaced the X's in place, so `folder` now holds the real path.
  setenv("QRCROOT", folder, 1);
  setenv("QRCDATA", DATA_FOLDER "/", 1);
  std::filesystem::current_path(root);
  std::filesystem::create_directories("C/WORK/BATCHINPUT");
  std::filesystem::copy(SOURCE_FOLDER "/examples/batch/" + example, "C/WORK/BATCHINPUT/DRAV1_BATCH.IN");
  std::ofstream("registry.txt") << "[HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera]\n";
  batch::hand_in_library_steps();
  for (auto _ : state) batch::run_batch();
  // Written as a negation so that NaN fails too.
  if (!(records::stage_data.stage.high.cooling_capacity > 0)) state.SkipWithError("the unit was not computed");
  std::filesystem::current_path("/");
  std::filesystem::remove_all(root);
}

BENCHMARK_CAPTURE(batch_call, screw, "screw_unit.in")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(batch_call, reciprocating, "reciprocating_unit.in")->Unit(benchmark::kMillisecond);

}  // namespace
