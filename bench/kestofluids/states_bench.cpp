#include <benchmark/benchmark.h>

#include "kestofluids/fluid_dispatch.h"
#include "kestofluids/ruroduru_files.h"

namespace {

using namespace kestofluids;

/// Ammonia at a screw's discharge, found again from the pair of values that the argument names.
void discharge_state(benchmark::State& timer) {
  own_data_folder = DATA_FOLDER;
  RurodUruState known{.t = 170, .p = 196};
  complete_state(refrigerant::r717, Given::gas_tp, known);
  for (auto _ : timer) {
    RurodUruState state = known;
    benchmark::DoNotOptimize(complete_state(refrigerant::r717, Given(timer.range()), state));
  }
}
BENCHMARK(discharge_state)->DenseRange(Int(Given::dew_t), Int(Given::gas_vs));

void change_of_refrigerant(benchmark::State& timer) {
  own_data_folder = DATA_FOLDER;
  for (auto _ : timer) benchmark::DoNotOptimize(Load_Ref_Cons(refrigerant::r717));
}
BENCHMARK(change_of_refrigerant);

}  // namespace
