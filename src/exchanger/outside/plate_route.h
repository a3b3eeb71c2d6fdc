#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"

// Plate exchangers are designed and rated by the plate library. This is the way from a position's records to it and
// back.

namespace exchanger {

namespace plate_status {
constexpr Status wrong_input = 1, no_report = 2, refused = 3;
}

/// Rates the plate exchanger of evaporator, condenser, subcooler or an oil cooler, or designs it when its pack is not
/// given. Evaporator and condenser come back with capacity and flow of all units, the others per unit. After a failure
/// the duty is as it was, and the position's messages and free texts say why.
void rate_plate_exchanger(Position position, Status& status);
constexpr auto QH1057 = rate_plate_exchanger;

/// Plate evaporator, in one section or in two behind each other. Status 1 more than two sections, 2 rating failed, 3 no
/// convergence.
void rate_plate_evaporator(Status& status);
constexpr auto QH0895 = rate_plate_evaporator;

}  // namespace exchanger
