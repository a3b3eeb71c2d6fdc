#pragma once
#include "base/types.h"
#include "exchanger/selection/candidate_selection.h"

namespace exchanger {

struct OilCoolerRequest {
  Position position;       // high_oil_cooler or low_oil_cooler
  ModelPatterns patterns;  // of the models to try
  SizeLimits size;
  Real capacity = 0;        // kW, needed from each cooler
  Real pressure_limit = 0;  // m of oil; Pa when `pressure_unit_switch` is 1
  Int coolers = 1;          // in parallel; in series at most
};

/// Selects the first oil cooler that does the position's duty with water or another coolant, one candidate a call in a
/// resumable run. The entry names the type; each side of the duty leaves one of flow, inlet and outlet open. With
/// `oil_coolers_in_series` trains of 2 and more are tried. A model that the user has fixed (selection 4) is rated and
/// kept. `number` of the duty becomes the coolers used, `pass_count` the place of the chosen one among the candidates.
/// Status 0: going on or ended well, else `selection_status`.
void select_oil_cooler(const OilCoolerRequest& request, Status& status);
constexpr auto QH0518 = select_oil_cooler;

/// Drops a selection that a resumable run has left unfinished.
void forget_oil_cooler_selection();

}  // namespace exchanger
