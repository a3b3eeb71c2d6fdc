/*
 * Shows one compressor's records with the figures of the whole stage while the object lives, and
 * puts its own back at the end.
 */
#include "unit/equipment/shared_load.h"

#include "records/unit_results.h"
#include "unit/compressors/stage_quantities.h"
#include "unit/setup/setup_parts.h"

namespace unit {

SharedLoad::SharedLoad(records::Stage which, bool common, const WholeStage& whole)
    : which_(which), applies_(common && is_repeated(which)) {
  if (!applies_) return;
  run_as(stage_, whole.stage, 1);
  run_as(cycle_, whole.cycle, 1);
  // The record holds the oil flow of one of its compressors.
  stage_.oil_flow = records::unit_results.plant.stage[which_].oil_flow / stage_.number_of_compressors;
}

SharedLoad::~SharedLoad() {
  if (!applies_) return;
  run_as(stage_, own_.stage, 1);
  run_as(cycle_, own_.cycle, 1);
  // The constructor sets the oil flow apart from run_as(), so it has to be put back apart as well.
  stage_.oil_flow = own_.stage.oil_flow;
}

void SharedLoad::take_hottest_gas() {
  if (applies_) cycle_.discharge_temperature = records::unit_results.plant.stage[which_].discharge_temperature;
}

}  // namespace unit
