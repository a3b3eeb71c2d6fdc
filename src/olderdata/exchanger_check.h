#pragma once
#include "base/types.h"
#include "exchanger/common/positions.h"

// The library's checks of the exchangers that a unit names. Reasons stand in `exchanger_results.message_line`.

namespace olderdata {

namespace check_status {
constexpr Status unknown_type = 2, wrong_kind = 3, wrong_refrigerant = 4, not_defined = 5;
}

/// Loads the exchanger of `position` (evaporator to desuperheater, interstage cooler) from the data base or the lists
/// of plates, and checks it against the unit's refrigerant; its entry takes the class code. A package's plate type
/// passes unloaded when its model is still to be chosen.
Status check_exchanger(exchanger::Position position, records::ExchangerEntry& entry);
constexpr auto QH1597 = check_exchanger;

/// Whether the loaded exchanger of `position` can be used with the plant refrigerant. Status 2: the kind of evaporation
/// does not suit it, 3: the tubes don't, 4: no such position.
Status check_exchanger_refrigerant(exchanger::Position position);
constexpr auto QH1079 = check_exchanger_refrigerant;

/// A `unit::ExchangerCheck`: as `check_exchanger`, and an exchanger that fails is taken out of the unit.
Status keep_usable_exchanger(exchanger::Position position, records::ExchangerEntry& entry);

/// Checks and loads evaporator, condenser, subcooler, desuperheater and superheaters, and completes their duties. One
/// that can't be used is taken out, with an error in its slot of the message register.
void set_up_exchangers();

}  // namespace olderdata
