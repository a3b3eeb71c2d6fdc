/*
 * Times ratings of exchangers without phase change: one oil cooler, a suction superheater, a train
 * of three oil coolers, and the loading of a model by itself. `load` resets the shared records and
 * brings in the model, so whatever else a benchmark needs in the records has to be written after
 * it. The ratings then run on copies of a duty or on a newly built one.
 */
#include <benchmark/benchmark.h>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/single_phase/oil_cooler_train.h"
#include "exchanger/single_phase/single_phase_engine.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

// One exchanger has to be rated in less than 20 ms.

using namespace exchanger;

namespace {

constexpr int cooled_side = 0, heated_side = 1;

namespace flow_kind = records::flow_kind;

// Sets up no fluid. A benchmark with a refrigerant in its duty does that itself afterwards,
// because the reset here comes first.
void load(Position position, const char* type, const char* model) {
  records::reset_records();
  records::poller_state.data_path = DATA_FOLDER "/";
  Text<20> class_code;
  LoadFailure detail;
  Status status;
  load_model(position, type, model, class_code, detail, status);
}

records::SinglePhaseDuty oil_cooler_duty() {
  records::SinglePhaseDuty duty;
  duty.tube_side = 2;
  duty.medium[cooled_side] = 353;
  duty.medium[heated_side] = 200;
  duty.companion_value[cooled_side] = 100;
  duty.flow_kind[cooled_side] = duty.flow_kind[heated_side] = flow_kind::volume;
  duty.flow[cooled_side] = duty.flow[heated_side] = 0.002f;
  duty.inlet_temperature[cooled_side] = 75;
  duty.inlet_temperature[heated_side] = 25;
  // Flow and inlet are given on both sides, and the outlet is marked as the unknown of both.
  duty.rating_unknown[cooled_side] = duty.rating_unknown[heated_side] = records::unknown::outlet;
  return duty;
}

void rate(benchmark::State& state, Position position, const records::SinglePhaseDuty& duty) {
  for (auto _ : state) {
    // The rating works on a copy, so that every pass starts from the same duty and not from the
    // results of the last one.
    records::SinglePhaseDuty rated = duty;
    SideVerdict verdict[2];
    Status status;
    rate_single_phase_exchanger(position, rated, verdict, status);
    if (status != 0) state.SkipWithError("not rated");
    benchmark::DoNotOptimize(rated);
  }
}

void oil_cooler(benchmark::State& state) {
  load(Position::high_oil_cooler, "XOCS", "212440");
  rate(state, Position::high_oil_cooler, oil_cooler_duty());
}
BENCHMARK(oil_cooler);

/// R404A on both sides, from its reference equation: the slowest fluid.
void suction_superheater(benchmark::State& state) {
  load(Position::high_superheater, "XSUP", "322410");
  constexpr Int r404a = 61;
  records::refrigerant_selection.code = r404a;
  // Both slots get the same refrigerant, as it flows on both sides. The slot has to be chosen
  // before each set-up, and slot 1 is the last one chosen.
  for (const Int slot : {2, 1}) {
    Status status;
    records::medium_slots.current_slot = slot;
    refrig::set_up_fluid(r404a, status);
  }
  records::SinglePhaseDuty duty;
  duty.tube_side = 2;
  // Both sides carry medium 61 + 100 = 161 at the same flow; they differ in companion value and
  // inlet temperature.
  duty.medium[cooled_side] = duty.medium[heated_side] = r404a + 100;
  duty.companion_value[cooled_side] = 1610000;
  duty.companion_value[heated_side] = 436000;
  duty.flow_kind[cooled_side] = duty.flow_kind[heated_side] = flow_kind::mass;
  duty.flow[cooled_side] = duty.flow[heated_side] = 0.5f;
  duty.inlet_temperature[cooled_side] = 33;
  duty.inlet_temperature[heated_side] = -9;
  rate(state, Position::high_superheater, duty);
}
BENCHMARK(suction_superheater)->Unit(benchmark::kMicrosecond);

void train_of_three_oil_coolers(benchmark::State& state) {
  load(Position::high_oil_cooler, "XOCS", "212440");
  // The same number as the cooled medium of the duty. It is written after `load`, whose reset
  // comes before it.
  records::stage_data.stage.high.oil_number = 353;
  for (auto _ : state) {
    records::SinglePhaseDuty duty = oil_cooler_duty();
    Int first;
    Status status;
    rate_oil_cooler_train(3, 21, Position::high_oil_cooler, duty, first, status);
    if (status != 0) state.SkipWithError("not rated");
  }
}
// The fixed count replaces the library's own search for a number of passes.
BENCHMARK(train_of_three_oil_coolers)->Unit(benchmark::kMicrosecond)->Iterations(2000);

void load_one_model(benchmark::State& state) {
  for (auto _ : state) load(Position::evaporator, "EFLA", "513040");
}
BENCHMARK(load_one_model)->Unit(benchmark::kMicrosecond);

}  // namespace
