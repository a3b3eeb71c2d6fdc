/*
 * Drops the remembered state of the exchangers and of the valve selection together.
 */
#include "screw/run_state.h"

#include "exchanger/run_state.h"
#include "screw/equipment/injection_valves.h"

namespace screw {

void forget_run_state() {
  exchanger::forget_run_state();
  forget_valve_selection();
}

}  // namespace screw
