#include <benchmark/benchmark.h>

#include <filesystem>

#include "hxcore/common/hxcore.h"

// One rating as the plate library asks for it, the reading of the cards included. A rating writes no file.

namespace {

void rate(benchmark::State& state, const char* duty) {
  std::filesystem::current_path(std::filesystem::path(SOURCE_FOLDER "/tests/hxcore/cards") / duty);
  for (auto _ : state)
    if (CalculateW4K(nullptr) != hxcore::status::ok) state.SkipWithError("not rated");
}

BENCHMARK_CAPTURE(rate, flooded_evaporator, "flooded-ammonia-evaporator")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(rate, condenser, "ammonia-condenser-with-desuperheating")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(rate, dry_evaporator, "dry-expansion-r134a-evaporator")->Unit(benchmark::kMillisecond);

}  // namespace
