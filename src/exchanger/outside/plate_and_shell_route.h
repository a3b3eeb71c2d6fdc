#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"

// Plate-and-shell exchangers are rated by a program of their maker, which is not part of this system.

namespace exchanger {

/// Whether the maker's program is installed. Without it no plate-and-shell exchanger can be rated.
bool plate_and_shell_available();

/// Rates a plate-and-shell exchanger with refrigerant on one side: evaporator, condenser, refrigerant-cooled oil
/// cooler. Status 1 input, 2 file, 3 program missing, 4 no answer, 5 error in the answer; the duty keeps its values
/// then, and messages and free texts say why.
void rate_plate_and_shell(Position position, Status& status);
constexpr auto QH0787 = rate_plate_and_shell;

/// The same with two liquids: subcooler, water-cooled oil cooler.
void rate_liquid_plate_and_shell(Position position, Status& status);
constexpr auto QH1058 = rate_liquid_plate_and_shell;

}  // namespace exchanger
