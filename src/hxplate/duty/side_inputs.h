// Which of a side's three blocks (mass flow, inlet, outlet) its inputs determine.
#pragma once

#include <string>

#include "hxplate/duty/duty_side.h"

namespace hxplate {

/// "Hot Side" or "Cold Side".
std::string side_name(const DutySide& side);

/// The cold side of a thermosiphon or behind an expansion valve: its pressure is that of its outlet.
bool outlet_sets_pressure(const DutySide& side);

/// Sets the side's three known-flags. Of inputs that say the same twice, the one that `change` names stays and the
/// other is set free. Finds what the side's flow type needs and lacks.
Finding CheckInputs(DutySide& side, Change change);

}  // namespace hxplate
