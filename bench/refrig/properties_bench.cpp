#include <benchmark/benchmark.h>

#include "refrig/saturation.h"
#include "refrig/vapour.h"

namespace {

constexpr Int ammonia = 21;

/// Sweeps 80 K, so that no search starts on its own answer.
Real next(Real& celsius) {
  celsius = celsius >= 60 ? -19.9f : celsius + 0.1f;
  return celsius;
}

void saturation_pressure(benchmark::State& state) {
  Status status = 0, reason = 0;
  Real celsius = -20;
  for (auto _ : state) benchmark::DoNotOptimize(refrig::saturation_pressure(ammonia, next(celsius), status, reason));
}
BENCHMARK(saturation_pressure);

void vapour_enthalpy_with_its_volume(benchmark::State& state) {
  Status status = 0;
  Real celsius = -20;
  for (auto _ : state) benchmark::DoNotOptimize(refrig::vapour_enthalpy(ammonia, 190000, next(celsius), status));
}
BENCHMARK(vapour_enthalpy_with_its_volume);

}  // namespace
