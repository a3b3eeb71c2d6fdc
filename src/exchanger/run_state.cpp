/*
 * Clears what the catalogue, selection, two-phase and vessel modules keep between calls, by
 * calling the forget function of each; a module that starts to keep such state needs its call
 * added here.
 */
#include "exchanger/run_state.h"

#include "exchanger/catalogue/plate_models.h"
#include "exchanger/catalogue/type_choice.h"
#include "exchanger/selection/economizer_vessel_selection.h"
#include "exchanger/selection/oil_cooler_selection.h"
#include "exchanger/selection/shell_and_tube_selection.h"
#include "exchanger/two_phase/secondary_medium.h"
#include "exchanger/two_phase/two_phase_rating.h"
#include "exchanger/vessels/oil_rectifier.h"

namespace exchanger {

void forget_run_state() {
  forget_plate_designs();
  forget_replacement_types();
  forget_last_brine();
  forget_last_refrigerant();
  forget_vessel_selection();
  forget_oil_cooler_selection();
  forget_shell_and_tube_selection();
  forget_rectifier_selection();
}

}  // namespace exchanger
