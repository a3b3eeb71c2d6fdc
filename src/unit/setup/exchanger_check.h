#pragma once
#include <string_view>

#include "base/types.h"
#include "exchanger/common/positions.h"

// Checks of the exchangers that a unit names. Reasons stand in `exchanger_results.message_line`.

namespace unit {

namespace exchanger_check {
constexpr Status unknown_type = 2;
constexpr Status wrong_refrigerant = 4;
constexpr Status not_loaded = 5;
}  // namespace exchanger_check

/// Loads the exchanger of `position` and checks it against the unit's refrigerant; its entry takes the class code. A
/// plate whose model is still to be chosen ("####") passes unloaded.
/// Status 2: unknown type, 4: not for this refrigerant, 5: no geometry data.
Status check_exchanger(exchanger::Position position, records::ExchangerEntry& entry);
constexpr auto QH1597 = check_exchanger;

/// Each program has its own way to the exchanger data. 0: the exchanger is loaded and can be used.
using ExchangerCheck = Status (*)(exchanger::Position position, records::ExchangerEntry& entry);

/// Checks the ice machine and whether it runs on the unit's refrigerant; its entry, and that of a missing evaporator,
/// take the class code. Status 1: unknown, 2: not for this refrigerant.
Status check_ice_machine(std::string_view model);
constexpr auto QH1599 = check_ice_machine;

namespace exchanger_use {
constexpr Status no_such_position = 1, wrong_evaporation = 2, wrong_tubes = 3;
}  // namespace exchanger_use

/// Whether the loaded exchanger of `position` can be used with the plant refrigerant.
Status check_exchanger_refrigerant(exchanger::Position position);
constexpr auto QH1079 = check_exchanger_refrigerant;

}  // namespace unit
