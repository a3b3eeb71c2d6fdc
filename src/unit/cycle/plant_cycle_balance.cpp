#include <algorithm>
#include <cmath>

#include "records/component_definitions.h"
#include "records/messages.h"
#include "records/unit_results.h"
#include "unit/compressors/compressor_store.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/cycle/plant_cycle_steps.h"

// Two stages agree on the temperature between them, or on the load at which they run.

namespace unit {

namespace {

namespace message = records::message;
using records::has_compressor;
using records::Stage;

constexpr int most_balance_passes = 50;
constexpr Real least_lift = 5;  // K, of each stage

enum class Balance { holds, open, out_of_reach };

/// One stage runs at part load, so that the high stage takes what the low stage rejects.
Balance balance_by_load(const PlantCells& cells, Real duty, Real mismatch, Real tolerance) {
  if (std::fabs(mismatch) < tolerance) return Balance::holds;
  const Real capacity = high().cooling_capacity;
  Real low_load = cells.low_load_at_start;
  if (mismatch > tolerance && stage_load(Stage::high) >= 99.9f) {
    low_load = std::min(100.0f, stage_load(Stage::low) * capacity / std::max(duty, 1.0f));
    stage_load(Stage::high) = 100;
    records::unit_results.part_load_split.low = true;
  } else {
    stage_load(Stage::high) = std::min(100.0f, stage_load(Stage::high) * duty / std::max(capacity, 1.0f));
    records::unit_results.part_load_split.high = true;
  }
  stage_load(Stage::low) = low().load = low_load;
  return Balance::open;
}

/// Finds the intermediate temperature at which the high stage takes what the low stage rejects.
Balance balance_by_temperature(PlantCells& cells, Real duty, Real mismatch, Real tolerance) {
  auto& search = cells.intermediate;
  search.f_curr = mismatch;
  search.x_curr = high().evaporating_temperature;
  if (search.started == 0) {
    search.started = 1;
    search.f_prev = mismatch;
    search.x_prev = search.x_curr;
    if (std::fabs(mismatch) < 0.1f * tolerance) return Balance::holds;
    high().evaporating_temperature += 1;
    return Balance::open;
  }
  search.x_high = high().condensing_temperature - least_lift;
  search.x_low = low().evaporating_temperature + least_lift;
  // Where no temperature is left, a high stage that could do more runs at part load. The load of the low stage is
  // what the job asks for.
  constexpr Real at_end = 0.01f;
  const bool high_too_big = search.x_curr < search.x_low + at_end && mismatch < -tolerance;
  const bool low_too_big = search.x_curr > search.x_high - at_end && mismatch > tolerance;
  if (low_too_big && stage_load(Stage::high) >= 99.9f) return Balance::out_of_reach;
  if (high_too_big || low_too_big) {
    balance_by_load(cells, duty, mismatch, tolerance);
    high().load = stage_load(Stage::high);
    return Balance::open;
  }
  search.x_tol = 0.1f;
  search.f_tol = tolerance;
  base::take_secant_step(search);
  // Both stages have been rated at the present temperature, so it stays when the balance holds.
  if (search.converged()) return Balance::holds;
  high().evaporating_temperature = search.x_curr;
  return Balance::open;
}

/// kW that the oil of the low stage's screws gives to refrigerant from the condenser.
Real low_stage_oil_heat() {
  const auto heat = [](const records::CompressorDefinition& compressor, const records::StageRecord& stage) {
    const bool counts = compressor.is_screw() && stage.oil_cooling_mode == records::oil_cooling::refrigerant;
    return counts ? stage.oil_cooler_capacity : 0.0f;
  };
  const auto& definitions = records::component_definitions;
  if (!definitions.repeat_switch.low) return heat(definitions.compressor.low, low());
  Real sum = 0;
  for (const auto& stored : compressors_stored_for(Stage::low)) sum += heat(stored.compressor, stored.stage);
  return sum;
}

}  // namespace

void add_to_rejected_heat(Stage stage, Real heat) {
  Real& rejected = records::stage_data.stage[stage].condenser_duty;
  if (records::component_definitions.repeat_switch[stage] && rejected > 0) {
    for (auto& stored : compressors_stored_for(stage)) stored.stage.condenser_duty *= 1 + heat / rejected;
  }
  rejected += heat;
  records::unit_results.plant.stage[stage].heating_capacity += heat;
}

void begin_balance(const PlantCells& cells) {
  if (!has_compressor(Stage::high) || !has_compressor(Stage::low) || high().balance_by_load) return;
  stage_load(Stage::high) = high().load = 100;
  stage_load(Stage::low) = low().load = cells.low_load_at_start;
  const Real lowest = low().evaporating_temperature + least_lift;
  high().evaporating_temperature =
      std::max(lowest, std::min(high().evaporating_temperature, high().condensing_temperature - least_lift));
}

PlantStep balance_stages(PlantRun& run) {
  if (!has_compressor(Stage::high) || !has_compressor(Stage::low)) return PlantStep::evaporator;
  auto& cells = run.cells;
  const Real duty = low().condenser_duty + high().external_interstage_load + low().external_interstage_load;
  const Real mismatch = duty - high().cooling_capacity;
  const Real tolerance = duty / (cells.balance_passes < 20 ? 500 : 200);
  const bool by_load = high().balance_by_load;
  const Balance balance = by_load ? balance_by_load(cells, duty, mismatch, tolerance)
                                  : balance_by_temperature(cells, duty, mismatch, tolerance);
  if (balance == Balance::holds) {
    add_to_rejected_heat(Stage::high, low_stage_oil_heat());
    cells.balance_passes = 0;
    return PlantStep::evaporator;
  }
  if (balance == Balance::out_of_reach || ++cells.balance_passes > most_balance_passes) {
    return by_load ? run.fail(cycle_status::iteration, message::unit::intermediate_out_of_reach,
                              high().fixed_intermediate_temperature)
                   : run.fail(cycle_status::iteration, message::unit::stages_not_balanced);
  }
  return PlantStep::high_stage;
}

}  // namespace unit
