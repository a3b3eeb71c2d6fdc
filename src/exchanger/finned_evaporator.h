#pragma once
#include "base/types.h"
#include "records/unit_equipment.h"

// Evaporators in which the refrigerant boils in finned tubes and may be superheated at their end.

namespace exchanger {

/// Rates the unit's evaporator of this kind for `duty`: completes the secondary side and finds the evaporating
/// temperature and all results. Status 1: no solution.
void QH1872(records::TwoPhaseDuty& duty, Status& status);
constexpr auto rate_finned_evaporator = QH1872;

}  // namespace exchanger
