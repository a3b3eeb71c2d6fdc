/*
 * Times searches for saturation states, flashes and transport properties, for pure R134A and for
 * the mixture R407C. Each benchmark loads its fluids, then hands a search to `run`, which moves
 * one input through a range and ends the benchmark at the first error. `run_saturation` fits the
 * saturation searches, which share one signature, to that scheme.
 */
#include <benchmark/benchmark.h>

#include "load.h"
#include "reffluid/flash/flash_pressure_caloric.h"
#include "reffluid/flash/flash_temperature_pressure.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/transport/transport.h"

// Searches for states. Every pass asks for another state, so that nothing is left over from the last one. Those that
// fail would be cheap, so they end the benchmark.

namespace reffluid {
namespace {

// The fractions stand in the order in which the fluids are loaded: R32, R125, R134A. They add up
// to 1.
constexpr Composition pure = {1}, r407c = {0.3811094, 0.1795589, 0.4393317};

/// Calls `search` with values that walk through [`low`, `high`].
template <class Search>
void run(benchmark::State& state, double low, double high, Search search) {
  // The step is 0.00137 of the range, so a walk has 729 steps before it starts again at `low`.
  // From 230 to 350 a step is 0.1644, and the first value asked for is 230.1644, not 230.
  double at = low;
  ErrorReport report;
  for (auto _ : state) {
    at += 0.00137 * (high - low);
    if (at > high) at = low;
    search(at, report);
    // The return is needed: `SkipWithError` does not leave a range-based loop by itself.
    if (report.number != 0) return state.SkipWithError(report.message().data());
  }
}

template <class Search>
void run_saturation(benchmark::State& state, double low, double high, const Composition& x, Int side, Search search) {
  // One result serves all passes; the lambda holds it by reference, which is sound because `run`
  // ends before this function does.
  SaturationState found;
  run(state, low, high, [&](double at, ErrorReport& report) { search(at, x, side, found, report); });
}

void r134a_saturation_at_temperature(benchmark::State& state) {
  load({"R134A"});
  run_saturation(state, 230, 350, pure, liquid_phase, find_saturation_at_temperature);
}
BENCHMARK(r134a_saturation_at_temperature);

void r134a_saturation_at_pressure(benchmark::State& state) {
  load({"R134A"});
  run_saturation(state, 50, 2500, pure, liquid_phase, find_saturation_at_pressure);
}
BENCHMARK(r134a_saturation_at_pressure);

/// From the subcooled liquid through both phases to the superheated vapour.
void r134a_flash_from_pressure_and_enthalpy(benchmark::State& state) {
  load({"R134A"});
  FlashState found;
  run(state, 18000, 45000, [&](double enthalpy, ErrorReport& report) {
    // Set anew in every pass, so that the flash starts from 800 even if it writes to its argument.
    double pressure = 800;
    flash_ph(pressure, enthalpy, pure, found, report);
  });
}
BENCHMARK(r134a_flash_from_pressure_and_enthalpy);

void r134a_flash_from_temperature_and_pressure(benchmark::State& state) {
  load({"R134A"});
  FlashState found;
  run(state, 230, 350, [&](double t, ErrorReport& report) { flash_tp(t, 800, pure, found, report); });
}
BENCHMARK(r134a_flash_from_temperature_and_pressure);

void r407c_bubble_point_at_temperature(benchmark::State& state) {
  load({"R32", "R125", "R134A"});
  // The side decides which point is sought: the liquid side gives the bubble point, the vapour
  // side the dew point.
  run_saturation(state, 230, 340, r407c, liquid_phase, find_saturation_at_temperature);
}
BENCHMARK(r407c_bubble_point_at_temperature);

void r407c_dew_point_at_pressure(benchmark::State& state) {
  load({"R32", "R125", "R134A"});
  run_saturation(state, 100, 2500, r407c, vapour_phase, find_saturation_at_pressure);
}
BENCHMARK(r407c_dew_point_at_pressure);

void r407c_flash_from_pressure_and_enthalpy(benchmark::State& state) {
  load({"R32", "R125", "R134A"});
  FlashState found;
  run(state, 15000, 42000, [&](double enthalpy, ErrorReport& report) {
    double pressure = 800;
    flash_ph(pressure, enthalpy, r407c, found, report);
  });
}
BENCHMARK(r407c_flash_from_pressure_and_enthalpy);

void r407c_liquid_transport(benchmark::State& state) {
  load({"R32", "R125", "R134A"});
  double viscosity, conductivity;
  // Only the temperature moves; the density stays at 14.
  run(state, 230, 300,
      [&](double t, ErrorReport& report) { find_transport_properties(t, 14, r407c, viscosity, conductivity, report); });
}
BENCHMARK(r407c_liquid_transport);

}  // namespace
}  // namespace reffluid
