#pragma once
#include "base/types.h"
#include "exchanger/selection/candidate_selection.h"

namespace exchanger {

struct ShellAndTubeRequest {
  Position position;       // an economizer, or an oil cooler that is cooled by refrigerant
  ModelPatterns patterns;  // of the models to try
  SizeLimits size;
  Real pressure_limit = 0;      // m of the secondary liquid
  Real wanted_temperature = 0;  // °C at which the refrigerant has to boil
};

/// Selects the first model that does the position's duty at the wanted temperature, one candidate a call in a resumable
/// run. The entry names the type; the duty leaves one of inlet, outlet, capacity and flow open. A model that the user
/// has fixed (selection 4 of the stage) is rated and kept. Status 0: going on or ended well, else `selection_status`.
void select_shell_and_tube(const ShellAndTubeRequest& request, Status& status);
constexpr auto QH0081 = select_shell_and_tube;

/// Drops a selection that a resumable run has left unfinished.
void forget_shell_and_tube_selection();

}  // namespace exchanger
