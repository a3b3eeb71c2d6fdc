#pragma once
#include "base/types.h"
#include "exchanger/selection/candidate_selection.h"

namespace exchanger {

/// Selects the first vessel that separates the flash gas of an open economizer (`position` high_economizer or
/// low_economizer), one candidate a call in a resumable run. The entry names the type, the duty the capacity per
/// vessel. Status 0: going on or ended well, else `selection_status`.
void select_economizer_vessel(Position position, const ModelPatterns& patterns, Status& status);
constexpr auto QH1856 = select_economizer_vessel;

/// Drops a selection that a resumable run has left unfinished.
void forget_vessel_selection();

}  // namespace exchanger
