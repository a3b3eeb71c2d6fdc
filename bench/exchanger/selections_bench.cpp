/*
 * Times whole selections of economizers and oil coolers in which no candidate is chosen. Every
 * pass resets the shared records, sets up the refrigerant, writes the type and the duty into the
 * records and then starts the selection. The selection gets only position, patterns and limits as
 * arguments, so the preparation has to come before it, and its time is included.
 */
#include <benchmark/benchmark.h>

#include "exchanger/selection/oil_cooler_selection.h"
#include "exchanger/selection/shell_and_tube_selection.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

// A selection over 100 candidates has to end in less than 2 s. No candidate does, so all are rated.

using namespace exchanger;

namespace {

constexpr int oil_side = 0, coolant_side = 1;

namespace flow_kind = records::flow_kind;

// The same pattern thirteen times, so that the models of one type make a long enough list of
// candidates.
const ModelPatterns every_model_13_times(13, "??????");

void prepare(Int refrigerant) {
  records::reset_records();
  records::poller_state.data_path = DATA_FOLDER "/";
  records::refrigerant_selection.code = refrigerant;
  Status status;
  refrig::set_up_fluid(refrigerant, status);
  // Has to follow the set-up, since it copies what slot 0 holds at that moment.
  records::medium_slots.slot[2] = records::medium_slots.slot[0];
}

void economizers(benchmark::State& state) {
  const Int refrigerant = Int(state.range(0));
  for (auto _ : state) {
    prepare(refrigerant);
    records::component_definitions.economizer.high.type_code = refrigerant == 21 ? "EECA" : "EECH";
    auto& duty = records::unit_equipment.economizer.high;
    duty.medium = 100 + refrigerant;
    duty.liquid_temperature = duty.inlet_temperature = 33;
    duty.reference_temperature = 35;
    duty.capacity = 45.6f;
    duty.flow_kind = flow_kind::mass;
    duty.flow = refrigerant == 21 ? 0.368f : 1.5f;
    Status status;
    select_shell_and_tube({Position::high_economizer, every_model_13_times, {}, 5, 30}, status);
    // Here the wanted outcome is that nothing was found: a chosen candidate would mean that the
    // search could have ended early and the time would not stand for a full list.
    if (status != selection_status::none_found) state.SkipWithError("a candidate was chosen");
  }
}
BENCHMARK(economizers)->Arg(21)->Arg(61)->Unit(benchmark::kMillisecond);

void oil_coolers(benchmark::State& state) {
  for (auto _ : state) {
    prepare(21);
    records::component_definitions.oil_cooler.high.type_code = "XOCS";
    auto& duty = records::stage_data.duty.oil_cooler.high;
    duty.tube_side = 2;
    duty.medium[oil_side] = 351;
    duty.companion_value[oil_side] = 100;
    duty.medium[coolant_side] = 200;
    duty.flow_kind[oil_side] = duty.flow_kind[coolant_side] = flow_kind::volume;
    duty.flow[oil_side] = 1.736e-3f;
    duty.inlet_temperature[oil_side] = 70.7f;
    duty.inlet_temperature[coolant_side] = 25;
    // The coolant has both temperatures, 25 and 30, but no flow; the oil has a flow and only its
    // inlet.
    duty.outlet_temperature[coolant_side] = 30;
    Status status;
    select_oil_cooler({Position::high_oil_cooler, every_model_13_times, {}, 1000, 12}, status);
    if (status != selection_status::none_found) state.SkipWithError("a candidate was chosen");
  }
}
BENCHMARK(oil_coolers)->Unit(benchmark::kMillisecond);

}  // namespace
