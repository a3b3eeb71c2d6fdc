/*
 * Times single property calls for ammonia and the whole set of cycle properties for four
 * refrigerants. The temperature moves a little before each call, so that successive calls differ.
 * The single calls name their fluid directly, while the cycle sets it up once before the loop.
 */
#include <benchmark/benchmark.h>
#include <stdlib.h>

#include "refrig/common/fluid_slots.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/vapour.h"

namespace {

constexpr Int ammonia = 21;

/// Sweeps 80 K, so that no search starts on its own answer.
Real next(Real& celsius) {
  // Changes the caller's variable, which carries the sweep from pass to pass. From -20 it goes to
  // -19.9 and on in steps of 0.1; once it has reached 60 it returns to -19.9.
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

/// All properties around a cycle, for ammonia, R404A by fits, propane and R407A by the reference equations.
void cycle_properties(benchmark::State& state) {
  setenv("QRCDATA", DATA_FOLDER "/", 1);
  const Int medium = Int(state.range(0));
  Status status = 0;
  refrig::set_up_fluid(medium, status);
  Real limit = 0, te = -20;
  for (auto _ : state) {
    // Runs from -20 up to about 0 and starts again. The suction follows 8 K above: -19.9 gives
    // -11.9.
    te = te >= 0 ? -20 : te + 0.1f;
    refrig::compute_cycle_properties(
        medium, {.mode = refrig::CycleMode::everything, .te = te, .tc = 35, .liquid = 32, .suction = te + 8}, limit,
        status);
    if (status != 0) state.SkipWithError("the cycle failed");
  }
}
BENCHMARK(cycle_properties)->Arg(ammonia)->Arg(15)->Arg(68)->Arg(64);

}  // namespace
