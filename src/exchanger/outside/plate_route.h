#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"

// Plate exchangers are rated by the plate library, which is not part of this system yet: every rating answers that it
// is missing.

namespace exchanger {

/// Rates or designs the plate exchanger of evaporator, condenser, subcooler or an oil cooler. Evaporator and condenser
/// come back with capacity and flow of all units, the others per unit.
/// Status 1 input, 2 the library is missing or gave no report, 3 error in the report; the position's message slot and
/// the free texts say more.
void QH1057(Position position, Status& status);
constexpr auto rate_plate_exchanger = QH1057;

/// Plate evaporator, in one section or in two behind each other. Status 1 more than two sections, 2 rating failed, 3 no
/// convergence.
void QH0895(Status& status);
constexpr auto rate_plate_evaporator = QH0895;

/// Chooses or rates the plate oil cooler of a stage ("H", "L"). Its outcome stands in the stage's entry and messages.
void QH1125(char stage_letter);
constexpr auto select_plate_oil_cooler = QH1125;

}  // namespace exchanger
