#include <algorithm>
#include <cmath>

#include "records/component_definitions.h"
#include "records/messages.h"
#include "records/stage_view.h"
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
constexpr int most_part_load_passes = 12;
constexpr Real least_lift = 5;  // K, of each stage

enum class Balance { holds, open, out_of_reach };

/// One stage runs at part load, so that the high stage takes what the low stage rejects.
Balance balance_by_load(const PlantCells& cells, Real duty, Real mismatch, Real tolerance) {
  if (std::fabs(mismatch) < tolerance) return Balance::holds;
  const Real capacity = high().cooling_capacity;
  Real low_load = cells.low_load_at_start;
  if (mismatch > tolerance && !records::is_part_load(stage_load(Stage::high))) {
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

/// Finds the intermediate temperature at which the high stage takes what the low stage rejects. Where the high stage
/// could do more at the lowest one that is left, it runs at part load; the load of the low stage is what the job asks
/// for.
Balance balance_by_temperature(PlantCells& cells, Real duty, Real mismatch, Real tolerance) {
  auto& search = cells.intermediate;
  Real& temperature = high().evaporating_temperature;
  if (std::fabs(mismatch) < tolerance) return Balance::holds;
  if (!search.is_closed()) {
    // The capacity grows by the same share with each kelvin, so that the logarithm needs the fewest steps.
    temperature = search.next(temperature, std::log(std::max(duty, 1.0f) / std::max(high().cooling_capacity, 1.0f)));
    if (!search.is_closed()) return Balance::open;
    if (!search.lowest_negative()) return Balance::out_of_reach;
    const bool stands_there = temperature == *search.lowest_negative();
    temperature = *search.lowest_negative();
    if (!stands_there) return Balance::open;
  }
  // Some loads can't be had: of a compressor without part load, or where the next one of several starts. Then the stage
  // gives a little more, for a part of the time.
  if (++cells.part_load_passes > most_part_load_passes && mismatch < 0) {
    run_stage_for(Stage::high, duty / high().cooling_capacity);
    return Balance::holds;
  }
  stage_load(Stage::high) = std::min(100.0f, stage_load(Stage::high) * duty / std::max(high().cooling_capacity, 1.0f));
  high().load = stage_load(Stage::high);
  records::unit_results.part_load_split.high = true;
  return Balance::open;
}

void begin_search(PlantCells& cells) {
  const Real lowest = low().evaporating_temperature + least_lift;
  const Real highest = std::max(lowest, high().condensing_temperature - least_lift);
  high().evaporating_temperature = std::clamp(high().evaporating_temperature, lowest, highest);
  cells.intermediate.begin(lowest, highest);
  cells.balance_passes = cells.part_load_passes = 0;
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

void begin_balance(PlantCells& cells) {
  if (!finds_intermediate_temperature()) return;
  stage_load(Stage::high) = high().load = 100;
  stage_load(Stage::low) = low().load = cells.low_load_at_start;
  begin_search(cells);
}

bool finds_intermediate_temperature() {
  return has_compressor(Stage::high) && has_compressor(Stage::low) && !high().balance_by_load;
}

PlantStep balance_stages(PlantRun& run) {
  if (!has_compressor(Stage::high) || !has_compressor(Stage::low)) return PlantStep::evaporator;
  auto& cells = run.cells;
  const Real duty = low().condenser_duty + high().external_interstage_load + low().external_interstage_load;
  const Real mismatch = duty - high().cooling_capacity;
  const bool by_load = high().balance_by_load;
  const bool is_fine = cells.balance_passes < 20 && (by_load || !cells.intermediate.is_closed());
  const Real tolerance = duty / (is_fine ? 500 : 200);
  const Balance balance = by_load ? balance_by_load(cells, duty, mismatch, tolerance)
                                  : balance_by_temperature(cells, duty, mismatch, tolerance);
  if (balance == Balance::holds) {
    add_to_rejected_heat(Stage::high, low_stage_oil_heat());
    cells.balance_passes = cells.part_load_passes = 0;
    // An exchanger may ask for a balance at another point. A high stage at part load follows that with its load.
    if (!by_load && !cells.intermediate.is_closed()) begin_search(cells);
    return PlantStep::evaporator;
  }
  if (balance == Balance::out_of_reach || ++cells.balance_passes > most_balance_passes) {
    if (step_back(cells)) return PlantStep::unit_pass;
    return by_load ? run.fail(cycle_status::iteration, message::unit::intermediate_out_of_reach,
                              high().fixed_intermediate_temperature)
                   : run.fail(cycle_status::iteration, message::unit::stages_not_balanced);
  }
  return PlantStep::high_stage;
}

}  // namespace unit
