/*
 * Times three exchanger ratings that involve a refrigerant: a desuperheater with part
 * condensation, a cascade exchanger and a finned evaporator. Each benchmark first loads its fluid
 * and one model into the shared records, outside the timed loop. The loop then states the duty and
 * rates it, so filling in the duty is part of the measured time.
 */
#include <benchmark/benchmark.h>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/two_phase/cascade_exchanger.h"
#include "exchanger/two_phase/finned_evaporator.h"
#include "exchanger/two_phase/part_condensation.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

// One exchanger has to be rated in less than 20 ms, also where it takes many ratings of its zones.

using namespace exchanger;

namespace {

constexpr int cooled_side = 0, heated_side = 1;

namespace flow_kind = records::flow_kind;

constexpr Int r717 = 21, r404a = 61, r744 = 71, water = 200;

// The reset comes first, so that the data path and the refrigerant code stand when the fluid is
// set up and the model is loaded.
void load(Int refrigerant, Position position, const char* type, const char* model) {
  records::reset_records();
  records::poller_state.data_path = DATA_FOLDER "/";
  records::refrigerant_selection.code = refrigerant;
  Text<20> class_code;
  LoadFailure detail;
  Status status;
  refrig::set_up_fluid(refrigerant, status);
  load_model(position, type, model, class_code, detail, status);
}

/// `state.range(0)` is the refrigerant.
void condensing_desuperheater(benchmark::State& state) {
  const auto refrigerant = Int(state.range(0));
  load(refrigerant, Position::desuperheater, "XDSH", "322440");
  for (auto _ : state) {
    // Duty, split and verdicts are new in every pass, so that nothing a rating writes into them
    // reaches the next one.
    records::SinglePhaseDuty duty;
    duty.number = 1;
    duty.tube_side = 1;
    // The duty wants the refrigerant code plus 100: 21 becomes 121, 61 becomes 161.
    duty.medium[cooled_side] = refrigerant + 100;
    duty.medium[heated_side] = water;
    duty.reference_temperature[cooled_side] = 35;
    duty.flow_kind[cooled_side] = flow_kind::mass;
    duty.flow_kind[heated_side] = flow_kind::volume;
    // Ammonia gets a smaller flow and a hotter inlet than R404A: 0.3 at 110 degrees against 1.5 at
    // 75.
    duty.flow[cooled_side] = refrigerant == r717 ? 0.3f : 1.5f;
    duty.flow[heated_side] = 0.004f;
    duty.inlet_temperature[cooled_side] = refrigerant == r717 ? 110 : 75;
    duty.inlet_temperature[heated_side] = 20;
    SurfaceSplit split;
    SideVerdict verdict[2];
    Status status;
    rate_with_part_condensation(duty, split, false, verdict, status);
    if (status != 0) state.SkipWithError("not rated");
  }
}
BENCHMARK(condensing_desuperheater)->Arg(r717)->Arg(r404a)->Unit(benchmark::kMicrosecond);

void cascade(benchmark::State& state) {
  load(r717, Position::evaporator, "ECAS", "412420");
  for (auto _ : state) {
    // The rating is told only the place, so the duty has to be put into the shared records. It is
    // cleared in each pass, because the record outlives the pass.
    auto& duty = records::unit_definition.cascade.evaporator;
    duty = {};
    duty.hot_medium = r744;
    duty.capacity = 200;
    duty.condensing_temperature = -5;
    duty.hot_gas_temperature = 40;
    Status status;
    rate_cascade_exchanger(CascadePlace::evaporator, status);
    if (status != 0) state.SkipWithError("not rated");
  }
}
BENCHMARK(cascade)->Unit(benchmark::kMicrosecond);

void finned_evaporator(benchmark::State& state) {
  load(r404a, Position::evaporator, "ESPF", "413040");
  for (auto _ : state) {
    records::TwoPhaseDuty duty;
    duty.medium = water;
    duty.liquid_temperature = 30;
    duty.superheat = 5;
    duty.capacity = 200;
    duty.flow_kind = flow_kind::volume;
    duty.inlet_temperature = 12;
    duty.outlet_temperature = 7;
    Status status;
    rate_finned_evaporator(duty, status);
    if (status != 0) state.SkipWithError("not rated");
  }
}
BENCHMARK(finned_evaporator)->Unit(benchmark::kMicrosecond);

}  // namespace
