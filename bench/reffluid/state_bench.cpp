#include <benchmark/benchmark.h>

#include "load.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/state_properties.h"

// Properties at given temperature and density. Every pass has a new temperature and a new density, so that nothing is
// left over from the last one.

namespace reffluid {
namespace {

template <class Evaluate>
void run(benchmark::State& state, Evaluate evaluate) {
  double t = 300, d = 0.5;
  for (auto _ : state) {
    t = t < 350 ? t + 0.01 : 300;
    d = d < 0.9 ? d + 0.001 : 0.5;
    benchmark::DoNotOptimize(evaluate(t, d));
  }
}

void all_properties_of_r134a(benchmark::State& state) {
  load({"R134A"});
  run(state, [](double t, double d) { return full_thermal_state(t, d, {1}); });
}
BENCHMARK(all_properties_of_r134a);

void all_properties_of_r407c(benchmark::State& state) {
  load({"R32", "R125", "R134A"});
  run(state, [](double t, double d) { return full_thermal_state(t, d, {0.381, 0.18, 0.439}); });
}
BENCHMARK(all_properties_of_r407c);

void pressure_and_slope_of_r134a(benchmark::State& state) {
  load({"R134A"});
  run(state, [](double, double d) { return pressure_slope(300, d, {1}); });
}
BENCHMARK(pressure_and_slope_of_r134a);

void fugacities_of_r407c(benchmark::State& state) {
  load({"R32", "R125", "R134A"});
  run(state, [](double t, double d) { return fugacities(t, d, {0.381, 0.18, 0.439}); });
}
BENCHMARK(fugacities_of_r407c);

void set_up_of_r407c(benchmark::State& state) {
  for (auto _ : state) load({"R32", "R125", "R134A"});
}
BENCHMARK(set_up_of_r407c);

}  // namespace
}  // namespace reffluid
