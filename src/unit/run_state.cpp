/*
 * Passes one call on to each part that holds state of its own; a new part with such state needs
 * its line here.
 */
#include "unit/run_state.h"

#include "drives/run_state.h"
#include "screw/run_state.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/equipment/shell_and_tube_oil_cooler.h"
#include "unit/equipment/stage_equipment.h"
#include "unit/table/tabulation.h"

namespace unit {

void forget_run_state() {
  drives::forget_run_state();
  screw::forget_run_state();
  forget_plant_cycle();
  forget_table();
  forget_oil_cooler_search();
  forget_equipment_pass();
}

}  // namespace unit
