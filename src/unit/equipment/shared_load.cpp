#include "unit/equipment/shared_load.h"

#include "records/unit_results.h"
#include "unit/setup/setup_parts.h"

namespace unit {

SharedLoad::SharedLoad(records::Stage stage, bool common) : which_(stage), applies_(common && is_repeated(stage)) {
  if (!applies_) return;
  // The record holds the oil flow of one of its compressors.
  stage_.oil_flow = records::unit_results.plant.stage[which_].oil_flow / stage_.number_of_compressors;
}

SharedLoad::~SharedLoad() {
  if (!applies_) return;
  stage_.oil_flow = own_stage_.oil_flow;
  stage_.oil_cooler_capacity = own_stage_.oil_cooler_capacity;
  stage_.oil_cooler_capacity_min_load = own_stage_.oil_cooler_capacity_min_load;
  cycle_.discharge_temperature = own_cycle_.discharge_temperature;
  cycle_.discharge_volume = own_cycle_.discharge_volume;
  cycle_.total_flow = own_cycle_.total_flow;
}

void SharedLoad::take_oil_heat() {
  if (!applies_) return;
  const auto& total = records::unit_results.plant.stage[which_];
  stage_.oil_cooler_capacity = stage_.oil_cooler_capacity_min_load = total.oil_cooler_capacity;
  cycle_.discharge_temperature = total.discharge_temperature;
}

void SharedLoad::take_gas(const records::StageCycleRecord& whole_stage) {
  if (!applies_) return;
  cycle_.discharge_temperature = whole_stage.discharge_temperature;
  cycle_.discharge_volume = whole_stage.discharge_volume;
  cycle_.total_flow = whole_stage.total_flow;
}

}  // namespace unit
