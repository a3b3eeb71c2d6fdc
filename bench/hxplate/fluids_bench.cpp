#include <benchmark/benchmark.h>

#include "hxplate/design/property_cards.h"
#include "hxplate/fluids/fluid_file.h"

namespace hxplate {
namespace {

constexpr int r407c = 16, r717 = 21, ethylene_glycol = 202;

Fluid from_database(int id) {
  FluidDataFile file;
  std::string message;
  file.Open(DATA_FOLDER, message);
  return Fluid(file.FindById(id).value(), phase_code::free);
}

/// Once for each side of every rating.
void FluidFromDatabase(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(SideFluid({{from_database(int(state.range(0)))}}).density(0));
}
BENCHMARK(FluidFromDatabase)->Arg(ethylene_glycol)->Arg(r407c);

/// Once for each side of every run of the channel model. The temperatures move, as in a search.
void PropertyCard(benchmark::State& state) {
  const SideFluid fluid({{from_database(int(state.range(0)))}});
  int trial = 0;
  for (auto _ : state) {
    const float T = 0.01f * float(trial++ % 500);
    const SideRanges ranges{{T - 10, T, T + 10}, {T - 3, T, T + 3}, {T, T + 3, T + 6}, 3e5f};
    benchmark::DoNotOptimize(FysCard(FillPhysTable(fluid, ranges).value()));
  }
}
BENCHMARK(PropertyCard)->Arg(ethylene_glycol)->Arg(r717)->Arg(r407c);

}  // namespace
}  // namespace hxplate
