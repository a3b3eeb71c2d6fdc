#pragma once
#include <string_view>

#include "base/types.h"
#include "records/exchanger_results.h"
#include "records/unit_equipment.h"

namespace exchanger {

/// Checks a liquid separator, also one that serves as open economizer: nozzle velocities, liquid height and vapour
/// velocity for the vapour that `duty` makes. Its warnings go to the current message slot.
/// Status 1: no separator type, 2: duty can't be used, 3: vessel without diameter, 4: refrigerant state failed.
void check_separator_vessel(std::string_view type_code, records::TwoPhaseDuty& duty,
                            const records::ExchangerDefinitionRecord& vessel, Status& status);
constexpr auto QH1855 = check_separator_vessel;

}  // namespace exchanger
