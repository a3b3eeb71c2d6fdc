/*
 * Times ratings of evaporators and condensers, the check of the expansion feed, and a
 * selection-like run that loads and rates many models. `use_refrigerant` resets the shared records
 * and therefore comes before `load`, which adds the model to them. The inner `rate` makes one
 * rating and keeps an evaporator's result in the records; the outer one prepares the records and
 * repeats the inner one.
 */
#include <benchmark/benchmark.h>

#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "exchanger/vessels/expansion_feed.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

// One exchanger has to be rated in less than 20 ms, 100 candidates with their loading in less than 2 s.

using namespace exchanger;

namespace {

constexpr Int r717 = 21, r404a = 61;

void load(Position position, std::string_view type, std::string_view model) {
  Text<20> class_code;
  LoadFailure detail;
  Status status;
  load_model(position, type, model, class_code, detail, status);
}

// Call it before `load`: it starts with a reset of the records.
void use_refrigerant(Int code) {
  records::reset_records();
  records::poller_state.data_path = DATA_FOLDER "/";
  records::refrigerant_selection.code = code;
  Status status;
  refrig::set_up_fluid(code, status);
}

records::TwoPhaseDuty duty_of(Real capacity, Real inlet, Real outlet) {
  records::TwoPhaseDuty duty;
  duty.number = 1;
  duty.medium = 200;
  duty.fouling = 0.0001f;
  duty.capacity = capacity;
  duty.flow_kind = records::flow_kind::volume;
  duty.inlet_temperature = inlet;
  duty.outlet_temperature = outlet;
  duty.liquid_temperature = 33;
  duty.superheat = 5;
  return duty;
}

Status rate(Position position, const records::TwoPhaseDuty& duty) {
  // A copy, so that the caller's duty stays as it was for the next pass.
  records::TwoPhaseDuty rated = duty;
  MediumLimits limits;
  Status status;
  rate_two_phase_exchanger(position, rated, 0, limits, status);
  benchmark::DoNotOptimize(rated);
  // The feed check takes no arguments, so a rated evaporator has to be in the records for it. A
  // condenser is not kept.
  if (position == Position::evaporator) records::unit_equipment.evaporator = rated;
  return status;
}

void rate(benchmark::State& state, Int refrigerant, std::string_view type, std::string_view model,
          const records::TwoPhaseDuty& duty) {
  use_refrigerant(refrigerant);
  // The first letter of the type decides: "CSHH" is loaded as a condenser, "EFLA" as an
  // evaporator. An empty type is not allowed.
  const Position position = type[0] == 'C' ? Position::condenser : Position::evaporator;
  load(position, type, model);
  for (auto _ : state)
    if (rate(position, duty) != 0) state.SkipWithError("not rated");
}

BENCHMARK_CAPTURE(rate, flooded_ammonia, r717, "EFLA", "412440", duty_of(200, 12, 6));
BENCHMARK_CAPTURE(rate, flooded_r404a, r404a, "EFLH", "412440", duty_of(200, 12, 6));
BENCHMARK_CAPTURE(rate, condenser_r404a, r404a, "CSHH", "413040", duty_of(200, 25, 30));
BENCHMARK_CAPTURE(rate, dry_expansion_r404a, r404a, "EDRH", "413040", duty_of(200, 12, 7));

void feed_of_dry_expansion(benchmark::State& state) {
  use_refrigerant(r404a);
  load(Position::evaporator, "EDRH", "714820");
  // Rated once before the timed loop, only to fill the records for the check.
  rate(Position::evaporator, duty_of(900, 12, 7));
  for (auto _ : state) check_expansion_feed();
}
BENCHMARK(feed_of_dry_expansion)->Unit(benchmark::kMillisecond);

/// 99 candidates: all models of a type, nine times.
void selection_among_candidates(benchmark::State& state) {
  use_refrigerant(r404a);
  const auto models = find_type("EFLH")->models;
  for (auto _ : state) {
    for (int i = 0; i < 9; ++i) {
      for (const auto& model : models) {
        // Loading is inside the timed loop on purpose, as the limit for 100 candidates includes
        // it. With 11 models, nine rounds make 99.
        load(Position::evaporator, "EFLH", model);
        rate(Position::evaporator, duty_of(200, 12, 6));
      }
    }
  }
}
BENCHMARK(selection_among_candidates)->Unit(benchmark::kMillisecond);

}  // namespace
